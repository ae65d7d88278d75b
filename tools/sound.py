"""What the bakers of music and effects share."""
import os, re, subprocess, sys


def run(*command):
    """Runs a command and gives back what it said, or ends with that when it failed."""
    done = subprocess.run(command, stdout=subprocess.PIPE, stderr=subprocess.STDOUT, text=True, errors='replace')
    if done.returncode:
        sys.exit(f'{" ".join(command)}\n{done.stdout}')
    return done.stdout


def bake(sound, output, loudness):
    """Writes a sound as Ogg Vorbis, at this loudness in dB. Peaks that would clip are pressed down."""
    now = float(re.search(r'RMS lev dB\s+(\S+)', run('sox', sound, '-n', 'stats'))[1])
    os.makedirs(os.path.dirname(output), exist_ok=True)
    run('sox', sound, '-C', '4', output, 'gain', '-l', str(loudness - now))
