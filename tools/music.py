#!/usr/bin/env python3
"""Bakes a tune: music.py OUTPUT.ogg TUNE.abc

It loops without a gap: what still rings after the last bar is laid over the first. The tempo must not change.
"""
import re, subprocess, sys, tempfile
from sound import bake, run

SOUNDS = '/usr/share/sounds/sf2/FluidR3_GM.sf2'
LOUDNESS = -22  # dB, leaves the effects room

output, tune = sys.argv[1:]
with tempfile.TemporaryDirectory() as folder:
    midi, raw, loop = (f'{folder}/{name}' for name in ('tune.mid', 'raw.wav', 'loop.wav'))
    told = run('abc2midi', tune, '-o', midi)
    if problems := re.findall(r'^(?:Error|Warning) in line-char (\d+)-\d+ : (.*)', told, re.M):
        sys.exit('\n'.join(f'{tune}:{line}: {problem}' for line, problem in problems))
    events = run('mftext', midi)
    tempo = int(re.search(r'quarter-note=(\d+)', events)[1])                  # microseconds
    end = max(int(time) for time in re.findall(r'Time=(\d+)  Meta event, end of track', events))
    seconds = end // 480 * tempo / 1e6                                        # 480 ticks a quarter, some to spare
    run('fluidsynth', '-qni', '-g', '0.5', '-r', '44100', '-O', 'float', '-F', raw, SOUNDS, midi)
    run('sox', '-m', f'|sox {raw} -p trim 0 {seconds}', f'|sox {raw} -p trim {seconds}', loop, 'trim', '0', str(seconds))
    bake(loop, output, LOUDNESS)
