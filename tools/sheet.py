#!/usr/bin/python3
"""Shows baked pictures side by side on the dungeon's floor: sheet.py OUTPUT.png REGEX [PIXELS]"""
import json, os, re, sys
import cairo
import atlas

folder = os.path.dirname(os.path.dirname(os.path.abspath(__file__))) + '/build/content/art'
output, pattern, cell = sys.argv[1], sys.argv[2], int((sys.argv[3:] or [120])[0])
with open(f'{folder}/atlas.json') as file:
    table = json.load(file)
pages = {}


def page(number):
    if number not in pages:
        pages[number] = atlas.load(f'{folder}/.{table["pages"][number]["file"]}.png')
    return pages[number]


names = [name for name in table['sprites'] if re.search(pattern, name)]
columns = max(1, min(len(names), 1500 // cell))
rows = -(-len(names) // columns)
surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, columns * cell, rows * (cell + 14))
context = cairo.Context(surface)
context.set_source_rgb(0x4a / 255, 0x41 / 255, 0x6a / 255)
context.paint()
context.select_font_face('sans')
for i, name in enumerate(names):
    sprite = table['sprites'][name]
    x, y = i % columns * cell, i // columns * (cell + 14)
    width, height = sprite['size']
    scale = cell / max(width, height) * (0.8 if sprite['pivot'][1] < 0.5 else 0.92)  # weapons reach out
    context.save()
    across, up = sprite['pivot']
    context.translate(x + cell / 2 + (across - 0.5) * width * scale, y + cell / 2 - (up - 0.5) * height * scale)
    for part in sprite['parts']:
        left, top, wide, high = part['rect']
        context.save()
        context.translate((part['at'][0] - part['size'][0] / 2) * scale, -(part['at'][1] + part['size'][1] / 2) * scale)
        context.scale(part['size'][0] * scale / wide, part['size'][1] * scale / high)
        context.set_source_surface(page(part['page']), -left, -top)
        context.rectangle(0, 0, wide, high)
        context.fill()
        context.restore()
    context.restore()
    context.set_source_rgb(1, 1, 1)
    context.set_font_size(min(10, 1.7 * cell / len(name)))
    context.move_to(x + 2, y + cell + 9)
    context.show_text(name)
surface.write_to_png(output)
