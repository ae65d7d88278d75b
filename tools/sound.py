"""What the bakers of music and effects share."""
import os, re, subprocess, sys
from array import array
from math import log10

INSTRUMENTS = '/usr/share/sounds/sf2/FluidR3_GM.sf2'


def run(*command, place=None, **options):
    """Runs a command and gives back what it said. Ends with that when it failed, at this place of a file if given."""
    done = subprocess.run(command, stdout=subprocess.PIPE, stderr=subprocess.STDOUT, text=True, errors='replace', **options)
    if done.returncode:
        sys.exit('\n'.join([f'{place or " ".join(command)}:', *done.stdout.splitlines()[:3]]))
    return done.stdout


def sox(*words, place=None):
    return run('sox', '-R', *words, place=place)  # the same noise each time


def perform(abc, place, folder):
    """Plays ABC notation into FOLDER/played.wav, with the ringing out, and gives back its length without that. An error
    names the file and line; PLACE tells both for a line number of the notation."""
    midi = f'{folder}/tune.mid'
    told = run('abc2midi', '-', '-o', midi, input=abc)
    if problems := re.findall(r'^(?:Error|Warning) in line-char (\d+)-\d+ : (.*)', told, re.M):
        sys.exit('\n'.join(f'{place(int(line))}: {problem}' for line, problem in problems))
    events = run('mftext', midi)
    tempo = int(re.search(r'quarter-note=(\d+)', events)[1])                  # microseconds
    end = max(int(time) for time in re.findall(r'Time=(\d+)  Meta event, end of track', events))
    run('fluidsynth', '-qni', '-o', 'synth.dynamic-sample-loading=1', '-g', '0.5', '-r', '44100', '-O', 'float',
        '-F', f'{folder}/played.wav', INSTRUMENTS, midi)
    return end // 480 * tempo / 1e6                                           # 480 ticks a quarter, some to spare


def write(sound, output, loudness, window, *effects):
    """Writes a sound as Ogg Vorbis, as loud as this in dB in its loudest WINDOW seconds, or less where it would clip."""
    heard = ['highpass', '80', 'treble', '4', '1500']  # as ears weigh it
    raw = subprocess.run(['sox', sound, '-t', 'f32', '-c', '2', '-r', '16000', '-', *heard], check=True, capture_output=True).stdout
    squares = [sample * sample for sample in array('f', raw)]
    window = int(window * 16000) * 2
    loudest = max(sum(squares[start:start + window]) / window for start in range(0, len(squares), window // 2))
    peak = float(re.search(r'Pk lev dB\s+(\S+)', sox(sound, '-n', 'stats'))[1])
    os.makedirs(os.path.dirname(output), exist_ok=True)
    part = f'{output}.part.ogg'  # nobody takes half a file for a whole one
    sox(sound, '-C', '4', part, 'highpass', '40', 'gain', str(min(loudness - 10 * log10(loudest), -1 - peak)), *effects)
    os.replace(part, output)
