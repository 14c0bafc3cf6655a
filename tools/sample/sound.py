"""Tones, their mix, and sound files. Sounds are lists of samples from -1 to 1."""

import subprocess
from array import array
from itertools import accumulate, chain, islice, repeat
from math import cos, exp, pi, sin
from operator import add, mul
from random import Random

RATE = 24000
# The coder takes a block of samples at once. A loop of whole blocks sounds the same on both sides of its jump, if the
# coder has forgotten the file's beginning before the loop, and the file goes on behind it.
BLOCK = 1024
LEAD = 32 * BLOCK
TRAIL = 3 * BLOCK
NOTES = {name: i for i, name in enumerate("c c# d d# e f f# g g# a a# b".split())}


def frequency(name):
    """Of "a4" or "f#5"."""
    return 440 * 2 ** ((NOTES[name[:-1]] + 12 * int(name[-1]) - 57) / 12)


def scaled(samples, volume):
    return list(map(mul, samples, repeat(volume)))


def fading(length, seconds):
    """Falls to a third in this time."""
    return islice(accumulate(repeat(exp(-1 / (seconds * RATE))), mul), length)


def ramp(samples, seconds, at_end=False):
    """No click where a sound begins or is cut off."""
    length = min(int(seconds * RATE), len(samples))
    for i in range(length):
        samples[-1 - i if at_end else i] *= (1 - cos(pi * i / length)) / 2
    return samples


def tone(pitch, seconds, partials, attack=0.005, release=0.03):
    """Partials are (multiple of the pitch, volume, seconds in which it fades)."""
    length = int(seconds * RATE)
    sound = [0.0] * length
    for multiple, volume, fade in partials:
        if pitch * multiple > 0.45 * RATE:
            continue
        wave = map(sin, map(mul, range(length), repeat(2 * pi * pitch * multiple / RATE)))
        sound = list(map(add, sound, map(mul, wave, scaled(fading(length, fade), volume))))
    return ramp(ramp(sound, attack), release, at_end=True)


def slide(start, end, seconds, fade, wobble=0):
    """A tone that glides from one pitch to another."""
    length = int(seconds * RATE)
    steps = ((start * (end / start) ** (i / length) + wobble * sin(i / RATE * 80)) / RATE for i in range(length))
    wave = map(sin, map(mul, accumulate(steps), repeat(2 * pi)))
    return ramp(ramp(list(map(mul, wave, fading(length, fade))), 0.004), 0.02, at_end=True)


def noise(seconds, fade, smooth, seed=1):
    """The more it is smoothed, from 0 to 1, the darker it is; below 0 only what is bright remains."""
    random, length = Random(seed), int(seconds * RATE)
    white = [random.uniform(-1, 1) for _ in range(length)]
    dark = list(accumulate(white, lambda last, new: last * abs(smooth) + new * (1 - abs(smooth))))
    sound = dark if smooth >= 0 else [a - b for a, b in zip(white, dark)]
    return ramp(ramp(list(map(mul, sound, fading(length, fade))), 0.002), 0.02, at_end=True)


class Mix:
    """Two channels of a fixed length. In a loop, what rings beyond the end is heard at the beginning."""

    def __init__(self, seconds, loops=False):
        self.length, self.loops = round(seconds * RATE), loops
        self.sides = [[0.0] * self.length, [0.0] * self.length]

    def add(self, sound, seconds=0.0, volume=1.0, pan=0.0):
        for side, share in zip(self.sides, (1 - pan, 1 + pan)):
            self.lay(side, scaled(sound, volume * share), round(seconds * RATE))
        return self

    def lay(self, side, sound, place):
        while sound and place < self.length:
            part = sound[: self.length - place]
            side[place : place + len(part)] = map(add, side[place : place + len(part)], part)
            sound, place = sound[len(part) :] if self.loops else [], 0

    def echo(self, *taps):
        """Taps are (seconds, volume). They cross over from side to side."""
        dry = [list(side) for side in self.sides]
        for i, (seconds, volume) in enumerate(taps):
            for side, heard in zip(self.sides, dry if i % 2 else dry[::-1]):
                self.lay(side, scaled(heard, volume), round(seconds * RATE))
        return self

    def save(self, file, peak=0.8):
        """As Ogg Vorbis."""
        loudest = max(max(map(abs, side)) for side in self.sides)
        left, right = (scaled(side, 32767 * peak / loudest) for side in self.sides)
        comments = []
        if self.loops:
            # The very beginning is heard once only: what rings over from the end must not start with a click.
            left, right = (ramp(side[:LEAD], 0.01) + side[LEAD:] + side[: LEAD + TRAIL] for side in (left, right))
            comments = ["-c", f"LOOPSTART={LEAD}", "-c", f"LOOPLENGTH={self.length}"]
        else:
            left, right = (ramp(side, 0.02, at_end=True) for side in (left, right))
        samples = array("h", map(round, chain.from_iterable(zip(left, right))))
        file.parent.mkdir(parents=True, exist_ok=True)
        quality = "0" if self.length > 9 * RATE else "4"  # short files are small anyhow
        command = ["oggenc", "-Q", "-r", "-R", str(RATE), "-C", "2", "-B", "16", "--serial", "1", "-q", quality]
        subprocess.run([*command, *comments, "-o", str(file), "-"], input=samples.tobytes(), check=True)
