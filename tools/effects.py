#!/usr/bin/env python3
"""Bakes the sound effects: effects.py BAKED.txt EFFECTS.txt

EFFECTS.txt explains its form. The sounds are written beside BAKED.txt, its copy, which tells the next time what is new.
"""
import os, re, shlex, shutil, sys, tempfile
from concurrent.futures import ThreadPoolExecutor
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


def bake(effect):
    name, (number, (title, *layers)) = effect
    with tempfile.TemporaryDirectory() as folder:
        sounds, last, place = [], [], f'{source}:{number}'
        figure = re.fullmatch(r'\w+(?: +([+-]\d+) dB)?', title) or sys.exit(f'{place}: expected a name, or NAME +3 dB: {title}')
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
        trim = ['silence', '1', '0', '-60d', 'reverse'] * 2
        write(mix, f'{os.path.dirname(baked)}/{name}.ogg', LOUDNESS + int(figure[1] or 0), 0.1, *trim)


tools = [__file__, sys.modules['sound'].__file__]
isCurrent = os.path.exists(baked) and os.path.getmtime(baked) > max(map(os.path.getmtime, tools))
before = read(baked) if isCurrent else {}
with ThreadPoolExecutor() as pool:
    changed = [(name, effect) for name, effect in read(source).items() if effect[1] != before.get(name, (0, None))[1]]
    list(pool.map(bake, changed))
shutil.copy(source, baked)
