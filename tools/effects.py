#!/usr/bin/env python3
"""Bakes the sound effects: effects.py BAKED.txt EFFECTS.txt

EFFECTS.txt explains its form. The sounds are written beside BAKED.txt, its copy, which tells the next time what is new.
"""
import os, re, shlex, shutil, sys, tempfile
from concurrent.futures import ThreadPoolExecutor
from glob import glob
from sound import perform, sox, write

LOUDNESS = -15  # dB, of the loudest tenth of a second; a sound's own figure is added

baked, source = sys.argv[1:]


def read(path):
    """Gives the number of its first line and all its lines for each sound."""
    effects = {}
    for number, line in enumerate(open(path), 1):
        line = line.split('#')[0].rstrip()
        if name := re.match(r'\w+', line):
            effects[name[0]] = number, (lines := [line])
        elif effects:
            lines.append(line)
    return effects


def remove(name):
    for sound in glob(f'{os.path.dirname(baked)}/{name}.*ogg'):  # with its shades
        os.remove(sound)


def bake(effect):
    name, (number, (title, *layers)) = effect
    with tempfile.TemporaryDirectory() as folder:
        sounds, last, place = [], [], f'{source}:{number}'
        figures = re.fullmatch(r'\w+(?: +([+-]\d+) dB)?(?: +~(\d+) cents)?', title) or \
            sys.exit(f'{place}: expected a name, or NAME +3 dB ~60 cents: {title}')
        for number, line in enumerate(layers, number + 1):
            if not line:
                continue
            place, sound = f'{source}:{number}', f'{folder}/{number}.wav'
            kind, *words = shlex.split(line)
            if kind == 'all':
                last = words
                continue
            if kind == 'play' and len(words) > 1:
                program, notes, *words = words
                os.mkdir(inner := f'{folder}/{number}')
                perform(f'X:1\nM:none\nL:1/16\nQ:1/4=120\nK:C\n%%MIDI program {program}\n{notes}\n', lambda _: place, inner)
                sox(f'{inner}/played.wav', '-c', '1', sound, *words, place=place)
            elif kind == 'synth':
                sox('-n', '-r', '44100', '-c', '1', sound, kind, *words, place=place)
            else:
                sys.exit(f'{place}: expected "synth ...", "play INSTRUMENT NOTES ..." or "all ...": {line.strip()}')
            sounds.append(sound)
        sox(*(['-m'] if len(sounds) > 1 else []), *sounds, mix := f'{folder}/mix.wav', *last, place=place)
        trim = ['silence', '1', '0', '-60d', 'reverse']
        ends = [*trim, *trim[:-1], 'fade', '.005', 'reverse']  # backwards, a fade in is one out: no click at the end
        apart = int(figures[2] or 0)
        remove(name)
        for shade, cents in [('', 0), ('.2', -apart), ('.3', apart)][:3 if apart else 1]:
            speed = ['speed', f'{cents}c'] if cents else []
            write(mix, f'{os.path.dirname(baked)}/{name}{shade}.ogg', LOUDNESS + int(figures[1] or 0), 0.1, *ends, *speed)


tools = [__file__, sys.modules['sound'].__file__]
before, now = read(baked) if os.path.exists(baked) else {}, read(source)
isCurrent = before and os.path.getmtime(baked) > max(map(os.path.getmtime, tools))
changed = [effect for effect in now.items() if not isCurrent or effect[1][1] != before.get(effect[0], (0, None))[1]]
with ThreadPoolExecutor() as pool:
    list(pool.map(bake, changed))
for name in before.keys() - now.keys():
    remove(name)
shutil.copy(source, baked)
