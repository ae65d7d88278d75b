"""Draws pictures and packs them into pages."""
import collections, hashlib, multiprocessing, os, pickle, struct, subprocess, zlib
import cairo, gi
gi.require_version('Rsvg', '2.0')
from gi.repository import GLib, Rsvg

PAGE, PADDING = 2048, 2  # pixels; old phones have no larger textures
BLOCK = 4                # pixels that are compressed together: two pictures never share them
PROCESSES = multiprocessing.get_context('fork')  # Python 3.14 would begin each by running the whole tool

# What decides how a picture looks. It has width x height units, and a figure reaches out by the margin.
Drawing = collections.namedtuple('Drawing', 'width height margin scale is_light svg')
# Its pixels, packed, and where they begin in the drawing.
Picture = collections.namedtuple('Picture', 'left top width height pixels')
Place = collections.namedtuple('Place', 'page x y')
WHITE = Picture(0, 0, 4, 4, zlib.compress(b'\xff' * 64))


def draw(drawing):
    """A picture, or what is wrong with the drawing."""
    width, height, margin, scale, is_light, svg = drawing
    wide, high = round((width + 2 * margin) * scale), round((height + 2 * margin) * scale)
    surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, wide, high)
    area = Rsvg.Rectangle()
    area.width, area.height = wide, high
    try:
        Rsvg.Handle.new_from_data(f'''<svg xmlns="http://www.w3.org/2000/svg" preserveAspectRatio="none"
            viewBox="{-margin} {-margin} {width + 2 * margin} {height + 2 * margin}">{svg}</svg>'''.encode()
        ).render_document(cairo.Context(surface), area)
    except GLib.Error as error:
        return error.message.strip()
    data = bytearray(surface.get_data())
    if is_light:
        data[3::4] = bytes(wide * high)
    left, top, right, bottom = 0, 0, wide, high
    if margin:  # cut to what can be seen, with one clear pixel around it
        rows = [data[y * wide * 4 + 3:(y + 1) * wide * 4:4] for y in range(high)]
        seen = [y for y, row in enumerate(rows) if any(row)] or [0]
        top, bottom = max(0, seen[0] - 1), min(high, seen[-1] + 2)
        left = max(0, min(wide - len(rows[y].lstrip(b'\0')) for y in seen) - 1)
        right = min(wide, max(len(rows[y].rstrip(b'\0')) for y in seen) + 1)
    pixels = b''.join(data[(y * wide + left) * 4:(y * wide + right) * 4] for y in range(top, bottom))
    return Picture(left, top, right - left, bottom - top, zlib.compress(pixels, 1))


def draw_all(drawings, cache):
    """Pictures by drawing. The cache is a file that keeps those of the last time."""
    with open(__file__, 'rb') as file:
        version = hashlib.md5(file.read()).digest()
    try:
        with open(cache, 'rb') as file:
            known = pickle.load(file) if file.read(16) == version else {}
    except FileNotFoundError:
        known = {}
    new = [drawing for drawing in drawings if drawing not in known]
    with PROCESSES.Pool() as pool:
        known.update(zip(new, pool.imap(draw, new, 8)))
    pictures = {drawing: known[drawing] for drawing in drawings}
    with open(cache, 'wb') as file:
        file.write(version)
        pickle.dump({drawing: picture for drawing, picture in pictures.items() if isinstance(picture, Picture)}, file)
    return pictures


def slot(side):
    return -(-(side + 2 * PADDING) // BLOCK) * BLOCK


def paint(surface, picture, x, y, scale=1, in_slot=False):
    """Puts a picture on a surface, its outermost pixels repeated in all of its slot."""
    _, _, width, height, pixels = picture
    source = cairo.ImageSurface.create_for_data(bytearray(zlib.decompress(pixels)), cairo.FORMAT_ARGB32, width, height)
    context = cairo.Context(surface)
    context.translate(x, y)
    context.scale(scale, scale)
    context.set_source_surface(source)
    context.get_source().set_extend(cairo.EXTEND_PAD)
    context.rectangle(*((-PADDING, -PADDING, slot(width), slot(height)) if in_slot else (0, 0, width, height)))
    context.fill()


def rgba(surface):
    data = bytearray(surface.get_data())
    data[0::4], data[2::4] = data[2::4], data[0::4]
    return data


def save(surface, file):
    """PNG with the colours as they are; Cairo's own would divide them by their alpha."""
    data = rgba(surface)
    width, height = surface.get_width(), surface.get_height()
    rows = b''.join(b'\0' + data[y * width * 4:(y + 1) * width * 4] for y in range(height))
    with open(file, 'wb') as png:
        png.write(b'\x89PNG\r\n\x1a\n')
        head = struct.pack('>IIBBBBB', width, height, 8, 6, 0, 0, 0)
        for kind, content in (b'IHDR', head), (b'IDAT', zlib.compress(rows, 3)), (b'IEND', b''):
            png.write(struct.pack('>I', len(content)) + kind + content + struct.pack('>I', zlib.crc32(kind + content)))


def load(file):
    """A page that save() wrote."""
    with open(file, 'rb') as png:
        png.seek(16)
        width, height = struct.unpack('>II', png.read(8))
        png.seek(33)
        length, = struct.unpack('>I4x', png.read(8))
        rows = zlib.decompress(png.read(length))
    data = bytearray().join(rows[y * (width * 4 + 1) + 1:(y + 1) * (width * 4 + 1)] for y in range(height))
    data[0::4], data[2::4] = data[2::4], data[0::4]
    return cairo.ImageSurface.create_for_data(data, cairo.FORMAT_ARGB32, width, height)


class Pages:
    """Rows of pictures, to be filled from the highest picture to the lowest. Each page begins with a white spot."""
    def __init__(self):
        self.pages, self.rows = [], []

    def begin(self):
        self.rows = []

    def place(self, picture):
        width, height = slot(picture.width), slot(picture.height)
        row = next((row for row in self.rows if row['right'] + width <= PAGE), None)
        if not row:
            top = self.rows[-1]['bottom'] if self.rows else PAGE
            if top + height > PAGE:
                self.pages.append([(WHITE, PADDING, PADDING)])
                top = slot(WHITE.height)
            row = {'page': len(self.pages) - 1, 'top': top, 'bottom': top + height, 'right': 0}
            self.rows.append(row)
        x, y = row['right'] + PADDING, row['top'] + PADDING
        row['right'] += width
        self.pages[row['page']].append((picture, x, y))
        return Place(row['page'], x, y)

    def save(self, folder, encoder):
        """The names of the files. They tell the content, so that a page that is there already stays."""
        encoder = encoder if runs(encoder) else None
        with PROCESSES.Pool() as pool:
            return pool.starmap(save_page, [(folder, encoder, page) for page in self.pages])


def runs(encoder):
    """It exists for x86-64 only."""
    try:
        subprocess.run([encoder], stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL)
        return True
    except OSError:
        return False


def save_page(folder, encoder, pictures):
    """For phones ETC2, which takes a quarter of the memory, with the smaller levels that a device draws small pictures
    from, or all their pixels where no encoder runs; for small windows, where blocks could be seen, pixels of the half. The
    hidden PNG is for our own tools."""
    name = f'atlas_{hashlib.md5(pickle.dumps(pictures)).hexdigest()[:8]}'
    kind = 'etc' if encoder else 'full'
    if os.path.exists(f'{folder}/{name}.{kind}'):
        return name
    surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, PAGE, PAGE)
    for picture, x, y in pictures:
        paint(surface, picture, x, y, in_slot=True)
    save(surface, f'{folder}/.{name}.png')
    half = halve(surface)
    levels = [compress(level, encoder, f'{folder}/.{name}') if encoder else rgba(level) for level in (surface, half, halve(half))]
    for end, content in ('half', rgba(half)), (kind, b''.join(levels)):
        with open(f'{folder}/{name}.{end}', 'wb') as file:
            file.write(zlib.compress(content, 3))
    return name


def halve(surface):
    half = cairo.ImageSurface(cairo.FORMAT_ARGB32, surface.get_width() // 2, surface.get_height() // 2)
    context = cairo.Context(half)
    context.scale(0.5, 0.5)
    context.set_source_surface(surface)
    context.get_source().set_filter(cairo.FILTER_BILINEAR)
    context.paint()
    return half


def compress(surface, encoder, name):
    """The blocks of a picture. Colours and alpha count the same, as colours are multiplied with their alpha."""
    save(surface, f'{name}.level.png')
    folder, file = os.path.split(name)  # it works there, since a shell reads the name of the folder that it writes to
    subprocess.run([encoder, f'./{file}.level.png', '-format', 'RGBA8', '-errormetric', 'rgbx', '-effort', '0',
                    '-jobs', str(os.cpu_count()), '-output', f'./{file}.ktx'], cwd=folder, check=True, stdout=subprocess.DEVNULL)
    with open(f'{name}.ktx', 'rb') as file:
        file.seek(60)
        extra, = struct.unpack('<I', file.read(4))
        file.seek(extra + 4, os.SEEK_CUR)
        blocks = file.read()
    os.remove(f'{name}.level.png')
    os.remove(f'{name}.ktx')
    return blocks
