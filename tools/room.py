#!/usr/bin/python3
"""Turns drawings of rooms into files for the Tiled editor, where they live from then on: room.py DRAWINGS.txt

    Graveyard: the short way lies between the graves, over spikes; the long one is watched
    ##T#D#T##      # wall   . floor   : road   , bones   % grate   @ rune   (blank) hole
    #x..^..g#      = fence   E entrance   D exit   T torch   B banner
    #gg.^.gg#      ^ spikes   S---- saw   * ice   ~ swamp   _ rotten floor   ! sleeper   w web
    #..m....#      x box   o pot   s stone   g grave   c column   k crate   b barrel   h bookshelf   i candles
    #.#...S-#
    ####E####      Other letters are explained below: what stands there, each with its fields; first the floor, unless plain.
      m RedDarkMage
      S Saw Trap_Saw.sawSpeed=3
      K NPC name=Knight
      > # ArrowTrap Trap_Fire.direction=Right

After the name can stand its class, if it is no MapStage, fields such as safeAreaEndX=2, and "choke": some place has only one
way, and that is the idea."""
import os, re, sys
from xml.etree import ElementTree

content = os.path.dirname(os.path.dirname(os.path.abspath(__file__))) + '/content'
layers = {'Dungeon': 'Trap', 'Enemies': 'Enemy', 'Obstacles': 'Obstacle', 'Boxes': 'Obstacle'}
folders = {file[:-4]: folder for folder in layers for file in os.listdir(f'{content}/templates/{folder}')}
tiles = {'#': 13, ' ': 0, ':': 11, ',': 8, '%': 9, '@': 10, '=': 25}  # in tiles_Dungeon.tsx; all else stands on 1, plain floor
things = {'E': 'Door', 'D': 'Door', 'T': 'Torch', 'B': 'Banner', '^': 'Thorn', '-': 'SawRail', 'S': 'Saw', '*': 'Frozen', '~': 'Swamp', '_': 'DropFloor',
          '!': 'ThornMonster', 'w': 'Web', 'x': 'Trap_Box', 'o': 'Pot', 's': 'Stone', 'g': 'Grave', 'c': 'Column', 'k': 'Crate', 'b': 'Barrel',
          'h': 'Bookshelf', 'i': 'Candles', '.': ''} | dict.fromkeys(tiles, '')


def add(parent, tag, **attributes):
    return ElementTree.SubElement(parent, tag, {name.strip('_'): str(value) for name, value in attributes.items()})


def add_properties(parent, properties):
    if properties:
        below = add(parent, 'properties')
        for name, value in properties.items():
            add(below, 'property', name=name, value=value)


def write(drawing):
    title, *lines = drawing.split('\n')
    name, *words = title.split(':')[0].split()
    file = f'{content}/rooms/{name}.tmx'
    if os.path.exists(file):
        sys.exit(f'{name} is there already: change it in the editor, or remove its file first')
    rows = [line for line in lines if not line.startswith('  ')]
    legend = things | {line[2]: line[4:] for line in lines if line.startswith('  ')}
    size = {'width': len(rows[0]), 'height': len(rows)}
    if any(len(row) != size['width'] for row in rows):
        sys.exit(f'{name}: its rows are not equally long')
    kind = next((word for word in words if word.startswith('Map')), 'MapStage')
    room = ElementTree.Element('map', {'version': '1.10', 'class': kind}, orientation='orthogonal', renderorder='right-down',
                               **{key: str(value) for key, value in size.items()}, tilewidth='60', tileheight='60', infinite='0')
    add_properties(room, {'entranceDoor': 'Entrance', 'question': title.split(':', 1)[1].strip()} |
                   dict(f'{word}=true'.split('=')[:2] for word in words if word != kind))
    add(room, 'tileset', firstgid=1, source='../../build/content/art/tiles_Dungeon.tsx')
    ground = add(add(room, 'layer', id=1, name='Ground', **size), 'data', encoding='csv')
    numbers = {letter: tiles['#'] if text in ('Torch', 'Banner') else tiles.get((text or letter)[0], 1) for letter, text in legend.items()}
    ground.text = '\n' + ',\n'.join(','.join(str(numbers.get(letter)) for letter in row) for row in rows) + '\n'
    people = ['NPC'] if any(text.startswith('NPC') for text in legend.values()) else []
    groups = {layer: add(room, 'objectgroup', id=i, name=layer) for i, layer in enumerate(['Trap', 'Enemy', 'Obstacle'] + people, 2)}
    count = {}

    def place(x, y, template, fields):
        count[template] = count.get(template, 0) + 1
        called = 'Entrance' if rows[y][x] == 'E' else template if count[template] == 1 else f'{template} {count[template]}'
        called = fields.pop('name', called)
        thing = add(groups['NPC' if template == 'NPC' else layers[folders[template]]], 'object', id=sum(count.values()), name=called, type=f'{folders[template]}/{template}',
                    x=60 * x, y=60 * y, width=60, height=60)
        add_properties(thing, fields)

    for y, row in enumerate(rows):
        for x, letter in enumerate(row):
            if letter not in legend:
                sys.exit(f'{name}: nobody says what {letter} is')
            for template, fields in re.findall(r'(\w+)((?: \S+=\S+)*)', legend[letter]):
                if template not in folders:
                    sys.exit(f'{name}: there is no template {template}')
                fields = dict(field.split('=') for field in fields.split())
                if template == 'Door':
                    fields['Door.direction'] = 'Up' if y == 0 else 'Down' if y == len(rows) - 1 else 'Left' if x == 0 else 'Right'
                if template == 'Saw':  # it runs to the far end of its rail
                    place(x, y, 'SawRail', {})
                    ends = len(row[:x].rstrip('-')), len(row) - 1 - len(row[x + 1:].lstrip('-'))
                    fields = {'Trap_Saw.sawStartX': x, 'Trap_Saw.sawEndX': max(ends, key=lambda end: abs(end - x)), 'Trap_Saw.sawSpeed': 2} | fields
                place(x, y, template, fields)
    room.set('nextlayerid', str(2 + len(groups)))
    room.set('nextobjectid', str(sum(count.values()) + 1))
    ElementTree.indent(room, ' ')
    ElementTree.ElementTree(room).write(file, 'UTF-8', xml_declaration=True)


if sys.argv[1:] in ([], ['-h'], ['--help']):
    sys.exit(print(__doc__))
for path in sys.argv[1:]:
    with open(path) as file:
        for drawing in file.read().strip('\n').split('\n\n'):
            write(drawing)
