#!/usr/bin/env python3
"""Bakes a tune: music.py OUTPUT.ogg TUNE.abc

It loops without a gap: what still rings after the last bar is laid over the first. The tempo must not change.
"""
import sys, tempfile
from sound import perform, sox, write

LOUDNESS = -24  # dB, leaves the effects room

output, tune = sys.argv[1:]
with tempfile.TemporaryDirectory() as folder:
    seconds = perform(open(tune).read(), lambda line: f'{tune}:{line}', folder)
    played, loop = f'{folder}/played.wav', f'{folder}/loop.wav'
    sox('-m', f'|sox {played} -p trim 0 {seconds}', f'|sox {played} -p trim {seconds}', loop, 'trim', '0', str(seconds))
    write(loop, output, LOUDNESS, 10)
