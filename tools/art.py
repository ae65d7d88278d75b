#!/usr/bin/python3
"""Bakes the pictures: art.py ATLAS.json ICONS.json ENCODER FILE.xml...

content/art/README.md tells how the files are written and what lies beside ATLAS.json afterwards.
"""
import glob, json, os, re, sys
from xml.parsers import expat
import cairo
import atlas

WORLD, CANVAS = 120, 8           # pixels of a tile and of a canvas unit: a phone is 1080 wide
CELL = 60                        # pixels of a tile in the Tiled editor
INK = '#14101f'
FEET, HAND, MARGIN = (50, 96), (33, 59), 60  # in a figure's box of 100 x 100; its parts may reach out by the margin


class Node:
    """An element of a file. A layer's content stays text."""
    def __init__(self, tag, values, file, line):
        self.tag, self.values, self.file, self.line, self.nodes, self.text = tag, values, file, line, [], ''

    def fail(self, what):
        problems.add((self.file, self.line, what))

    def numbers(self, key, text):
        try:
            return [float(number) for number in text.split()]
        except ValueError:
            self.fail(f'{key} holds numbers, not "{text}"')
            return []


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
                inherited, groups = self.inherit(base, depth + 1)
                values = inherited | (values if base.file != node.file else {})
            else:
                node.fail(f'there is no {node.values["base"]} to be like')
        if node.values.keys() & self.SIZES:
            values = {key: value for key, value in values.items() if key not in self.SIZES}
        for layer in node.nodes:
            part = layer.values.get('part', 'body')
            groups[part] = groups.get(part, []) + [layer] if layer.tag != 'without' else []
        return values | node.values, groups

    def numbers(self, key):
        return self.node.numbers(key, self.values.get(key, ''))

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
        if self.border:  # the middle of a frame may be flat, where smaller levels would blur its sides
            self.page = 'frames'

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
                hinge = layer.numbers('hinge', values.pop('hinge'))
            if layer.tag == 'icon':
                svg += self.icon(layer, f'f{len(svg)}', **values)
            elif layer.tag == 'svg':
                svg += self.fill(layer.text, layer)
            else:
                layer.fail(f'a layer is an icon or svg, not {layer.tag}')
        drawing = atlas.Drawing(*self.box, self.margin, self.scale, self.values.get('light') == 'true', svg)
        drawings.setdefault(drawing, layers[0])
        return name, hinge, drawing

    def icon(self, layer, shade, name='', colour='', mirror='', **values):
        given = {'x': self.box[0] / 2, 'y': self.box[1] / 2, 'turn': 0, 'edge': self.edge, 'opacity': 1, 'size': ''}
        if wrong := values.keys() - given.keys():
            layer.fail(f'an icon has name, colour, mirror, part, hinge, {", ".join(given)}, but no {", ".join(wrong)}')
        numbers = [number for key in given for number in layer.numbers(key, str(values.get(key, given[key])))]
        if not re.fullmatch('#[0-9a-fA-F]{6}', colour):
            layer.fail(f'a colour is written like #c2453f, not "{colour}"')
        if name not in icons:
            layer.fail(f'there is no icon "{name}"')
        if len(numbers) != len(given):
            layer.fail('an icon needs a size, and one number for each')
        if name not in icons or len(numbers) != len(given):
            return ''
        x, y, turn, edge, opacity, size = numbers
        scale, half = size / 512, size / 2
        place = f'translate({x - half:g} {y - half:g}) rotate({turn:g} {half:g} {half:g}) scale({scale:g})'
        if mirror == 'true':
            place += ' translate(512) scale(-1 1)'
        path = icons[name]['body'].replace('fill="currentColor"', '')
        shape = f'<g fill="{colour}">{path}</g>'
        for i, area in enumerate(layer.nodes):
            points, fill = (self.fill(area.values.get(key, ''), layer) for key in ('points', 'colour'))
            shape += f'''<clipPath id="{shade}c{i}"><polygon transform="scale(5.12)" points="{points}"/></clipPath>
                <g fill="{fill}" clip-path="url(#{shade}c{i})">{path}</g>'''
        if not edge:
            return f'<g transform="{place}" opacity="{opacity:g}">{shape}</g>'

        def rim(x, y, colour, opacity, result):
            """What the shape leaves free when it moves by x, y."""
            return f'''<feOffset in="SourceAlpha" dx="{x * scale:g}" dy="{y * scale:g}" result="moved"/>
                <feComposite in="SourceAlpha" in2="moved" operator="out" result="free"/>
                <feFlood flood-color="{colour}" flood-opacity="{opacity}"/>
                <feComposite in2="free" operator="in" result="{result}"/>'''
        return f'''<g opacity="{opacity:g}">
            <g transform="{place}" fill="{INK}" stroke="{INK}" stroke-width="{2 * edge / scale:g}"
            stroke-linejoin="round">{path}</g>
            <filter id="{shade}" x="-25%" y="-25%" width="150%" height="150%" color-interpolation-filters="sRGB">
            {rim(10, 16, '#fff', 0.5, 'light')}{rim(-12, -26, '#2a1548', 0.45, 'dark')}
            <feMerge><feMergeNode in="SourceGraphic"/><feMergeNode in="dark"/><feMergeNode in="light"/></feMerge>
            </filter><g filter="url(#{shade})"><g transform="{place}">{shape}</g></g></g>'''

    def described(self):
        """As the game reads it: places and sizes in units, from where the sprite stands, y up."""
        parts = []
        for name, hinge, drawing in self.parts:
            picture, (page, x, y) = pictures[drawing], places[self.page, drawing]
            left, top, width, height = (side / self.scale for side in picture[:4])
            middle = left + width / 2 - self.margin, top + height / 2 - self.margin
            hinge = hinge or (middle[0], middle[1] + height / 2)
            at, hinge = ([self.units(px - self.pivot[0]), self.units(self.pivot[1] - py)] for px, py in (middle, hinge))
            parts.append({'name': name, 'page': page, 'rect': [x, y, *picture[2:4]], 'at': at,
                          'size': [self.units(width), self.units(height)], 'hinge': hinge})
        return {'parts': parts, 'size': [*map(self.units, self.box)], 'border': self.border,
                'pivot': [self.pivot[0] / self.box[0], round(1 - self.pivot[1] / self.box[1], 4)]}

    def units(self, length):
        return round(length * self.unit, 4)


def write_set(name, sprites):
    """A tile set: cells of one size, told apart by their names."""
    columns, rows = 8, -(-len(sprites) // 8)
    surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, columns * CELL, rows * CELL)
    for i, sprite in enumerate(sprites):
        cell = surface.create_for_rectangle(i % columns * CELL, i // columns * CELL, CELL, CELL)
        scale = CELL / max(sprite.box) / sprite.scale
        for _, _, drawing in sprite.parts:
            left, top = ((side - sprite.margin * sprite.scale) * scale for side in pictures[drawing][:2])
            atlas.paint(cell, pictures[drawing], left, top, scale)
    surface.write_to_png(f'{folder}/tiles_{name}.png')
    size = f'tilewidth="{CELL}" tileheight="{CELL}" tilecount="{len(sprites)}" columns="{columns}"'
    tiles = ''.join(f' <tile id="{i}" type="{sprite.name}"/>\n' for i, sprite in enumerate(sprites))
    with open(f'{folder}/tiles_{name}.tsx', 'w') as file:
        file.write(f'''<tileset name="{name}" {size}>
 <image source="tiles_{name}.png" width="{columns * CELL}" height="{rows * CELL}"/>
{tiles}</tileset>
''')


def stop_at_problems():
    for file, line, what in sorted(problems):
        print(f'{file}:{line}: {what}', file=sys.stderr)
    if problems:
        sys.exit(1)


output, icons_file, encoder, *paths = sys.argv[1:]
folder = os.path.dirname(output)
os.makedirs(folder, exist_ok=True)
with open(icons_file) as file:
    icons = json.load(file)['icons']

problems, named, drawings = set(), {}, {}
roots = {root.file: root for root in map(read, paths)}
nodes = [node for root in roots.values() for node in root.nodes]
for node in nodes:
    name = node.values.get('name')
    key = {'sprite': name, 'base': (node.file, name), 'palette': ('', name)}.get(node.tag)
    if not key or not name:
        node.fail('here stand sprites, bases and palettes, each with a name')
    elif named.setdefault(key, node) is not node:
        node.fail(f'{name} is there already')
stop_at_problems()
palettes = [{}] + [node.values for node in nodes if node.tag == 'palette']
sprites = [Sprite(node, palette) for palette in palettes for node in nodes
           if node.tag == 'sprite' and ('*' in node.values.get('name', '')) == bool(palette)]
stop_at_problems()

pictures = atlas.draw_all(drawings, f'{folder}/.cache')
for drawing, picture in pictures.items():
    if isinstance(picture, str):
        drawings[drawing].fail(picture)
stop_at_problems()

pages, places = atlas.Pages(), {}
for family in sorted({sprite.page for sprite in sprites}):
    pages.begin()
    members = dict.fromkeys(part[2] for sprite in sprites if sprite.page == family for part in sprite.parts)
    for drawing in sorted(members, key=lambda drawing: -pictures[drawing].height):
        places[family, drawing] = pages.place(pictures[drawing])
files = pages.save(folder, encoder)
for name in {sprite.set for sprite in sprites} - {''}:
    write_set(name, [sprite for sprite in sprites if sprite.set == name])
white = [atlas.PADDING, atlas.PADDING, *atlas.WHITE[2:4]]
one = {'name': 'body', 'page': 0, 'rect': white, 'at': [0, 0], 'size': [1, 1], 'hinge': [0, 0]}
with open(output, 'w') as file:
    json.dump({'premultiplied': True,
               'pages': [{'file': file, 'width': atlas.PAGE, 'height': atlas.PAGE, 'white': white} for file in files],
               'sprites': {'White': {'parts': [one], 'size': [1, 1], 'border': [], 'pivot': [0.5, 0.5]},
                           **{sprite.name: sprite.described() for sprite in sprites}}}, file)
baked = {name for file in files for name in (f'{file}.etc', f'{file}.full', f'{file}.half', f'.{file}.png')}
for old in glob.glob(f'{folder}/atlas_*') + glob.glob(f'{folder}/.atlas_*'):
    if os.path.basename(old) not in baked:
        os.remove(old)
