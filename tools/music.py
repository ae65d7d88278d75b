#!/usr/bin/env python3
"""Bakes a tune: music.py OUTPUT.ogg TUNE.abc [LAYER.abc]

A layer is more voices for the same bars, for the second half of a run.
It loops without a gap: what still rings after the last bar is laid over the first. The tempo must not change.
"""
import sys, tempfile
from sound import perform, sox, write

LOUDNESS = -25  # dB on the average, leaves the effects room

output, *parts = sys.argv[1:]
lines = [(line, f'{part}:{number}') for part in parts for number, line in enumerate(open(part), 1)]
with tempfile.TemporaryDirectory() as folder:
    seconds = perform(''.join(line for line, _ in lines), lambda number: lines[number - 1][1], folder)
    played, loop = f'{folder}/played.wav', f'{folder}/loop.wav'
    sox('-m', f'|sox {played} -p trim 0 {seconds}', f'|sox {played} -p trim {seconds}', loop, 'trim', '0', str(seconds), 'repeat', '1')
    write(loop, output, LOUDNESS, seconds, 'trim', str(seconds))  # filters begin with a jump: only the second round is kept
