#!/usr/bin/env python3
"""Bakes the sound effects: effects.py LIST EFFECTS.txt

EFFECTS.txt explains its form. The sounds are written beside LIST, which gets their names.
"""
import os, re, shlex, sys, tempfile
from concurrent.futures import ThreadPoolExecutor
from sound import perform, sox, write

LOUDNESS = -15  # dB, of the loudest tenth of a second; a sound's own figure is added

names, source = sys.argv[1:]


def read():
    """Gives the line, name, own loudness and layers of each sound."""
    effects = []
    for number, line in enumerate(open(source), 1):
        line = line.split('#')[0].rstrip()
        if line.startswith(' ') and effects:
            effects[-1][3].append((number, shlex.split(line)))
        elif name := re.fullmatch(r'([A-Za-z0-9]+)(?: +([+-]\d+) dB)?', line):
            effects.append((number, name[1], int(name[2] or 0), []))
        elif line:
            sys.exit(f'{source}:{number}: expected a name, or a layer after some blanks: {line}')
    return effects


def bake(effect):
    number, name, loudness, layers = effect
    with tempfile.TemporaryDirectory() as folder:
        sounds, last, place = [], [], f'{source}:{number}'
        for number, (kind, *words) in layers:
            place, sound = f'{source}:{number}', f'{folder}/{number}.wav'
            if kind == 'all':
                last = words
                continue
            if kind == 'play':
                program, notes, *words = words
                os.mkdir(inner := f'{folder}/{number}')
                perform(f'X:1\nM:none\nL:1/16\nQ:1/4=120\nK:C\n%%MIDI program {program}\n{notes}\n', lambda _: place, inner)
                sox(f'{inner}/played.wav', '-c', '1', sound, *words, place=place)
            elif kind == 'synth':
                sox('-n', '-r', '44100', '-c', '1', sound, kind, *words, place=place)
            else:
                sys.exit(f'{place}: expected synth, play or all: {kind}')
            sounds.append(sound)
        sox(*(['-m'] if len(sounds) > 1 else []), *sounds, mix := f'{folder}/mix.wav', *last, place=place)
        trim = ['silence', '1', '0', '-60d', 'reverse'] * 2
        write(mix, f'{os.path.dirname(names)}/{name}.ogg', LOUDNESS + loudness, 0.1, *trim)


effects = read()
with ThreadPoolExecutor() as pool:
    list(pool.map(bake, effects))
with open(names, 'w') as file:
    file.writelines(f'{name}\n' for _, name, *_ in effects)
