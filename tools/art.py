#!/usr/bin/python3
"""Bakes the pictures: art.py ATLAS.json ICONS.json FILE.xml...

content/art/README.md tells how the files are written. Beside ATLAS.json lie its pages, whose colours are multiplied with
their alpha (so that edges stay clean and lights can do without alpha), and an image and a .tsx file for each tile set.
"""
import hashlib, json, multiprocessing, os, pickle, re, struct, sys, zlib
from xml.parsers import expat

WORLD, CANVAS = 120, 8           # pixels of a tile and of a canvas unit: a phone is 1080 wide
PAGE, PADDING, CELL = 2048, 2, 60  # pixels; old phones have no larger textures
INK = '#14101f'
FEET, HAND, MARGIN = (50, 96), (33, 59), 60  # in a figure's box of 100 x 100; its parts may reach out by the margin

WHITE = 0, 0, 4, 4, zlib.compress(b'\xff' * 64)


class Node:
    """An element of a file. A layer's content stays text."""
    def __init__(self, tag, values, file, line):
        self.tag, self.values, self.file, self.line, self.nodes, self.text = tag, values, file, line, [], ''

    def fail(self, what):
        problems.add((self.file, self.line, what))


def read(path):
    with open(path, 'rb') as file:
        text = file.read()
    name = '/'.join(path.split('/')[-3:])
    parser = expat.ParserCreate()
    top = Node('', {}, name, 1)
    stack, starts = [top], []

    def start(tag, values):
        stack.append(Node(tag, values, name, parser.CurrentLineNumber))
        stack[-2].nodes.append(stack[-1])
        starts.append(parser.CurrentByteIndex)

    def end(_):
        content = text[starts.pop():parser.CurrentByteIndex].decode()
        stack.pop().text = re.sub(r'^<([^>"]|"[^"]*")*>', '', content)

    parser.StartElementHandler, parser.EndElementHandler = start, end
    try:
        parser.Parse(text, True)
    except expat.ExpatError as error:
        Node('', {}, name, error.lineno).fail(expat.errors.messages[error.code])
    return top.nodes[0] if top.nodes else top


class Sprite:
    SIZES = {'height', 'tiles', 'canvas'}
    KNOWN = SIZES | {'name', 'base', 'page', 'set', 'light', 'border', 'edge', 'detail'}

    def __init__(self, node, palette):
        self.node, self.used = node, set(self.KNOWN)
        values, groups = self.inherit(node)
        self.values = palette | {key: value.replace('*', palette.get('name', '*')) for key, value in values.items()}
        self.name, self.page, self.set = (self.values.get(key, '') for key in ('name', 'page', 'set'))
        self.measure()
        self.parts = [self.part(*group) for group in groups.items() if group[1]]
        for key in node.values.keys() - self.used:
            node.fail(f'no layer of {self.name} uses ${key}')

    def inherit(self, node, depth=0):
        """Values and layers, grouped by part. A sprite's own come over those of its base."""
        values, groups = roots[node.file].values, {}
        if 'base' in node.values:
            base = named.get((node.file, node.values['base'])) or named.get(node.values['base'])
            if base and depth < 9:
                values, groups = self.inherit(base, depth + 1)
            else:
                node.fail(f'there is no {node.values["base"]} to be like')
        if node.values.keys() & self.SIZES:
            values = {key: value for key, value in values.items() if key not in self.SIZES}
        for layer in node.nodes:
            part = layer.values.get('part', 'body')
            groups[part] = groups.get(part, []) + [layer] if layer.tag != 'without' else []
        return values | node.values, groups

    def numbers(self, key):
        try:
            return [float(number) for number in self.values.get(key, '').split()]
        except ValueError:
            self.node.fail(f'{key} holds numbers, not "{self.values[key]}"')
            return []

    def measure(self):
        match {key: self.numbers(key) for key in self.SIZES if key in self.values}:
            case {'height': [height]}:
                self.box, self.unit, self.scale, self.margin, rim = (100, 100), height / 100, WORLD, MARGIN, 0.04
            case {'tiles': [width, height]}:
                self.box, self.unit, self.scale, self.margin, rim = (width * 100, height * 100), 0.01, WORLD, 0, 0.04
            case {'canvas': [width, height]}:
                self.box, self.unit, self.scale, self.margin, rim = (width, height), 1, CANVAS, 0, 0.64
            case _:
                self.node.fail('a sprite needs height="1.3", tiles="1 1" or canvas="20 20"')
                self.box, self.unit, self.scale, self.margin, rim = (1, 1), 1, 1, 0, 0
        self.scale *= self.unit * (self.numbers('detail') or [1])[0]  # pixels of one unit of the drawing
        self.pivot = FEET if self.margin else (self.box[0] / 2, self.box[1] / 2)
        self.edge = (self.numbers('edge') or [rim / self.unit])[0]
        self.border = self.numbers('border')

    def fill(self, text, layer):
        """Puts the sprite's or palette's value in the place of each $name."""
        def value(match):
            self.used.add(match[1])
            if match[1] not in self.values:
                self.node.fail(f'{self.name} needs {match[1]}="...", used in {layer.file}:{layer.line}')
            return self.fill(self.values.get(match[1], '#000000'), layer)
        return re.sub(r'\$(\w+)', value, text)

    def part(self, name, layers):
        svg, hinge = '', HAND if name == 'weapon' else None
        for layer in layers:
            values = {key: self.fill(value, layer) for key, value in layer.values.items() if key != 'part'}
            if 'hinge' in values:
                hinge = tuple(float(number) for number in values.pop('hinge').split())
            if layer.tag == 'icon':
                svg += self.icon(layer, f'f{len(svg)}', **values)
            elif layer.tag == 'svg':
                svg += self.fill(layer.text, layer)
            else:
                layer.fail(f'a layer is an icon or svg, not {layer.tag}')
        drawing = (*self.box, self.margin, self.scale, self.values.get('light') == 'true', svg)
        key = hashlib.md5(repr(drawing).encode()).digest()
        drawings[key] = drawing, layers[0]
        return name, hinge, key

    def icon(self, layer, shade, name='', colour='', mirror='', **values):
        given = {'x': self.box[0] / 2, 'y': self.box[1] / 2, 'turn': 0, 'edge': self.edge, 'opacity': 1, 'size': ''} | values
        if len(given) > 6:
            layer.fail(f'an icon has name, colour, mirror, part, hinge, {", ".join(given)}')
        if not re.fullmatch('#[0-9a-fA-F]{6}', colour):
            layer.fail(f'a colour is written like #c2453f, not "{colour}"')
        if name not in icons:
            layer.fail(f'there is no icon "{name}"')
            return ''
        try:
            x, y, turn, edge, opacity, size = (float(value) for value in list(given.values())[:6])
        except ValueError:
            layer.fail('an icon needs a size; size, x, y, turn, edge and opacity are numbers')
            return ''
        scale = size / 512
        place = f'translate({x - size / 2:g} {y - size / 2:g}) rotate({turn:g} {size / 2:g} {size / 2:g}) scale({scale:g})'
        if mirror == 'true':
            place += ' translate(512) scale(-1 1)'
        path = icons[name]['body'].replace('fill="currentColor"', '')
        shape = f'<g fill="{colour}">{path}</g>'
        for i, area in enumerate(layer.nodes):
            points, fill = (self.fill(area.values.get(key, ''), layer) for key in ('points', 'colour'))
            shape += f'''<clipPath id="{shade}c{i}"><polygon transform="scale(5.12)" points="{points}"/></clipPath>
                <g fill="{fill}" clip-path="url(#{shade}c{i})">{path}</g>'''
        shape = f'<g transform="{place}">{shape}</g>'
        if not edge:
            return f'<g opacity="{opacity:g}">{shape}</g>'
        # A dark outline, light from the upper left and shade below.
        return f'''<g opacity="{opacity:g}"><g transform="{place}" fill="{INK}" stroke="{INK}" stroke-width="{2 * edge / scale:g}"
            stroke-linejoin="round">{path}</g><filter id="{shade}" x="-25%" y="-25%" width="150%" height="150%" color-interpolation-filters="sRGB">
            <feOffset in="SourceAlpha" dx="{10 * scale:g}" dy="{16 * scale:g}" result="o"/>
            <feComposite in="SourceAlpha" in2="o" operator="out" result="r"/><feFlood flood-color="#fff" flood-opacity=".5"/>
            <feComposite in2="r" operator="in" result="light"/>
            <feOffset in="SourceAlpha" dx="{-12 * scale:g}" dy="{-26 * scale:g}" result="p"/>
            <feComposite in="SourceAlpha" in2="p" operator="out" result="q"/><feFlood flood-color="#2a1548" flood-opacity=".45"/>
            <feComposite in2="q" operator="in" result="dark"/>
            <feMerge><feMergeNode in="SourceGraphic"/><feMergeNode in="dark"/><feMergeNode in="light"/></feMerge></filter>
            <g filter="url(#{shade})">{shape}</g></g>'''


def draw(item):
    """A drawing as (left, top, width, height, pixels), cut to what can be seen of a figure."""
    import cairo, gi
    gi.require_version('Rsvg', '2.0')
    from gi.repository import GLib, Rsvg
    key, (width, height, margin, scale, light, svg) = item
    wide, high = round((width + 2 * margin) * scale), round((height + 2 * margin) * scale)
    text = f'''<svg xmlns="http://www.w3.org/2000/svg" preserveAspectRatio="none"
        viewBox="{-margin} {-margin} {width + 2 * margin} {height + 2 * margin}">{svg}</svg>'''
    surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, wide, high)
    area = Rsvg.Rectangle()
    area.width, area.height = wide, high
    try:
        Rsvg.Handle.new_from_data(text.encode()).render_document(cairo.Context(surface), area)
    except GLib.Error as error:
        return key, error.message
    data = bytearray(surface.get_data())
    if light:
        data[3::4] = bytes(wide * high)
    left, top, right, bottom = 0, 0, wide, high
    if margin:
        rows = [data[y * wide * 4 + 3:(y + 1) * wide * 4:4] for y in range(high)]
        seen = [y for y, row in enumerate(rows) if any(row)] or [1]
        # One clear pixel stays around it.
        top, bottom = seen[0] - 1, seen[-1] + 2
        left = min(wide - len(rows[y].lstrip(b'\0')) for y in seen) - 1
        right = max(len(rows[y].rstrip(b'\0')) for y in seen) + 1
    pixels = b''.join(data[(y * wide + left) * 4:(y * wide + right) * 4] for y in range(top, bottom))
    return key, (left, top, right - left, bottom - top, zlib.compress(pixels, 1))


def paint(surface, picture, x, y, scale=1, padding=0):
    """Puts a picture on a surface, its outermost pixels repeated around it."""
    import cairo
    _, _, width, height, pixels = picture
    source = cairo.ImageSurface.create_for_data(bytearray(zlib.decompress(pixels)), cairo.FORMAT_ARGB32, width, height)
    context = cairo.Context(surface)
    context.translate(x, y)
    context.scale(scale, scale)
    context.set_source_surface(source)
    context.get_source().set_extend(cairo.EXTEND_PAD)
    context.rectangle(-padding, -padding, width + 2 * padding, height + 2 * padding)
    context.fill()


def save(surface, file):
    """PNG, with the colours as they are. Cairo's own would divide them by their alpha."""
    data = bytearray(surface.get_data())
    data[0::4], data[2::4] = data[2::4], data[0::4]
    width, height = surface.get_width(), surface.get_height()
    rows = b''.join(b'\0' + data[y * width * 4:(y + 1) * width * 4] for y in range(height))
    with open(file, 'wb') as png:
        png.write(b'\x89PNG\r\n\x1a\n')
        head = struct.pack('>IIBBBBB', width, height, 8, 6, 0, 0, 0)
        for kind, content in (b'IHDR', head), (b'IDAT', zlib.compress(rows, 3)), (b'IEND', b''):
            png.write(struct.pack('>I', len(content)) + kind + content + struct.pack('>I', zlib.crc32(kind + content)))


def write_page(page):
    import cairo
    number, places = page
    surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, PAGE, PAGE)
    for picture, x, y in places:
        paint(surface, picture, x, y, padding=PADDING)
    save(surface, f'{folder}/atlas{number}.png')


def write_set(item):
    """A set as the Tiled editor wants it: cells of one size, told apart by their names."""
    import cairo
    name, sprites = item
    columns = 8
    rows = -(-len(sprites) // columns)
    surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, columns * CELL, rows * CELL)
    for i, sprite in enumerate(sprites):
        scale = CELL / max(sprite.box) / sprite.scale
        for _, _, key in sprite.parts:
            left, top = (pictures[key][side] - sprite.margin * sprite.scale for side in (0, 1))
            paint(surface, pictures[key], i % columns * CELL + left * scale, i // columns * CELL + top * scale, scale)
    surface.write_to_png(f'{folder}/tiles_{name}.png')
    tiles = ''.join(f' <tile id="{i}" type="{sprite.name}"/>\n' for i, sprite in enumerate(sprites))
    with open(f'{folder}/tiles_{name}.tsx', 'w') as file:
        file.write(f'<tileset name="{name}" tilewidth="{CELL}" tileheight="{CELL}" tilecount="{len(sprites)}" columns="{columns}">\n'
                   f' <image source="tiles_{name}.png" width="{columns * CELL}" height="{rows * CELL}"/>\n{tiles}</tileset>\n')


class Pages:
    """Rows of pictures of one height, filled from the highest picture to the lowest."""
    def __init__(self):
        self.pages, self.rows = [], {}

    def place(self, family, picture):
        width, height = picture[2] + 2 * PADDING, picture[3] + 2 * PADDING
        rows = self.rows.setdefault(family, [])
        row = next((row for row in rows if row['right'] + width <= PAGE), None)
        if not row:
            top = rows[-1]['bottom'] if rows else PAGE
            if top + height > PAGE:                              # each page begins with a white spot
                self.pages.append([(WHITE, PADDING, PADDING)])
                top = WHITE[3] + 2 * PADDING
            row = {'page': len(self.pages) - 1, 'top': top, 'bottom': top + height, 'right': 0}
            rows.append(row)
        x, y = row['right'] + PADDING, row['top'] + PADDING
        row['right'] += width
        self.pages[row['page']].append((picture, x, y))
        return row['page'], x, y


def stop_at_problems():
    for file, line, what in sorted(problems):
        print(f'{file}:{line}: {what}', file=sys.stderr)
    if problems:
        sys.exit(1)


def described(sprite):
    def part(name, hinge, key):
        left, top, width, height, _ = pictures[key]
        page, x, y = places[sprite.page, key]
        def place(px, py):
            return [round((px - sprite.pivot[0]) * sprite.unit, 4), round((sprite.pivot[1] - py) * sprite.unit, 4)]
        units = 1 / sprite.scale
        middle = (left + width / 2) * units - sprite.margin, (top + height / 2) * units - sprite.margin
        return {'name': name, 'page': page, 'rect': [x, y, width, height], 'at': place(*middle),
                'size': [round(side * units * sprite.unit, 4) for side in (width, height)],
                'hinge': place(*(hinge or (middle[0], middle[1] + height / 2 * units)))}
    parts = [part(*each) for each in sprite.parts]
    data = {'parts': parts, 'size': [round(side * sprite.unit, 4) for side in sprite.box],
            'pivot': [sprite.pivot[0] / sprite.box[0], 1 - sprite.pivot[1] / sprite.box[1]]}
    return data | ({'border': sprite.border} if sprite.border else {})


atlas, icons_file, *paths = sys.argv[1:]
folder, cache = os.path.dirname(atlas), atlas.replace('.json', '.cache')
os.makedirs(folder, exist_ok=True)
problems = set()

# Nothing to do, or only some pictures to draw again?
version = hashlib.md5(b''.join(open(path, 'rb').read() for path in (__file__, icons_file))).digest()
wanted = hashlib.md5(version + b''.join(open(path, 'rb').read() for path in paths)).digest()
pictures = {}
if os.path.exists(cache):
    with open(cache, 'rb') as file:
        made, made_with = pickle.load(file)
        if made == wanted:
            os.utime(atlas)
            sys.exit()
        if made_with == version:
            pictures = pickle.load(file)

with open(icons_file) as file:
    icons = json.load(file)['icons']
drawings = {}
roots = {root.file: root for root in map(read, paths)}
nodes = [node for root in roots.values() for node in root.nodes]
named = {}
for node in nodes:
    name = node.values.get('name')
    key = {'sprite': name, 'base': (node.file, name), 'palette': ('', name)}.get(node.tag)
    if named.setdefault(key, node) is not node:
        node.fail(f'{name} is there already')
palettes = [node.values for node in nodes if node.tag == 'palette']
sprites = [Sprite(node, palette) for palette in [{}, *palettes] for node in nodes
           if node.tag == 'sprite' and ('*' in node.values.get('name', '')) == bool(palette)]
stop_at_problems()

with multiprocessing.Pool() as pool:
    missing = [(key, drawing) for key, (drawing, _) in drawings.items() if key not in pictures]
    for key, picture in pool.imap_unordered(draw, missing, 8):
        if isinstance(picture, str):
            drawings[key][1].fail(picture)
        pictures[key] = picture
stop_at_problems()
pictures = {key: pictures[key] for key in drawings}

pages = Pages()
each = dict.fromkeys((sprite.page, key) for sprite in sprites for _, _, key in sprite.parts)
places = {item: pages.place(item[0], pictures[item[1]]) for item in sorted(each, key=lambda item: (item[0], -pictures[item[1]][3]))}
sets = {}
for sprite in sprites:
    if sprite.set:
        sets.setdefault(sprite.set, []).append(sprite)
with multiprocessing.Pool() as pool:
    pool.map(write_page, enumerate(pages.pages))
    pool.map(write_set, sets.items())
with open(atlas, 'w') as file:
    json.dump({'premultiplied': True,
               'pages': [{'file': f'atlas{i}.png', 'width': PAGE, 'height': PAGE, 'white': [PADDING, PADDING, *WHITE[2:4]]}
                         for i in range(len(pages.pages))],
               'sprites': {sprite.name: described(sprite) for sprite in sprites}}, file)
with open(cache, 'wb') as file:
    pickle.dump((wanted, version), file)
    pickle.dump(pictures, file)
