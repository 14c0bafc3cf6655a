"""The music. A tune is a melody over chords; the instruments below play what accompanies it."""

from functools import lru_cache

from sound import BLOCK, RATE, Mix, frequency, noise, slide, tone

CHORDS = {  # from the lowest note up; the first is the bass
    "C": "c3 e4 g4 c5",
    "G": "g2 d4 g4 b4",
    "G7": "g2 f4 g4 b4",
    "Am": "a2 e4 a4 c5",
    "F": "f2 c4 f4 a4",
    "Em": "e3 e4 g4 b4",
    "E": "e2 e4 g#4 b4",
    "Dm": "d3 d4 f4 a4",
    "D": "d3 d4 f#4 a4",
}


@lru_cache(maxsize=None)
def note(instrument, name, seconds):
    pitch = frequency(name)
    if instrument == "box":  # small metal tongues
        return tone(pitch, max(seconds, 1.1), [(1, 1, 0.45), (2, 0.15, 0.3), (4, 0.22, 0.1), (6.8, 0.08, 0.04)])
    if instrument == "harp":
        partials = [(i, 0.9 / i**1.3, 0.5 / i) for i in range(1, 7)]
        return tone(pitch, max(seconds, 0.8), partials)
    if instrument == "bass":
        return tone(pitch, seconds, [(1, 1, 0.6), (2, 0.45, 0.25), (3, 0.2, 0.12)], attack=0.01, release=0.06)
    if instrument == "pad":
        partials = [(shift * i, 0.5 / i**2, 9) for shift in (0.998, 1.002) for i in (1, 2, 3)]
        return tone(pitch, seconds * 1.25, partials, attack=seconds / 4, release=seconds / 4)
    if instrument == "flute":  # two flutes of almost the same pitch, which sound livelier
        partials = [(1, 0.7, 2), (1.003, 0.3, 2), (2, 0.22, 0.9), (3, 0.08, 0.4)]
        return tone(pitch, seconds + 0.06, partials, attack=0.045, release=0.07)
    raise KeyError(instrument)


@lru_cache(maxsize=None)
def beat(drum):
    return {
        "kick": slide(130, 45, 0.16, 0.06),
        "shaker": noise(0.09, 0.025, -0.5),
        "block": tone(880, 0.09, [(1, 1, 0.02), (2.7, 0.4, 0.01)]),
    }[drum]


class Tune:
    """Chords last one bar each, all lengths are counted in eighths."""

    def __init__(self, tempo, chords, bar=8, loops=True, rest=0):
        self.bar, self.chords = bar, chords.split()
        eighths = len(self.chords) * bar + rest
        seconds = round(eighths * 30 / tempo * RATE / BLOCK) * BLOCK / RATE
        self.eighth, self.mix = seconds / eighths, Mix(seconds, loops)

    def melody(self, instrument, notes, volume, pan=0.0):
        """Notes with their lengths: "e5*2 g5 .*4"; a point is a rest."""
        place = 0
        for word in notes.split():
            name, _, length = word.partition("*")
            length = int(length or 1)
            if name != ".":
                self.mix.add(note(instrument, name, length * self.eighth), place * self.eighth, volume, pan)
            place += length
        assert place == len(self.chords) * self.bar, place
        return self

    def accompany(self, instrument, pattern, volume, pan=0.0):
        """One sign for each eighth of a bar: the number of a note of the chord, or a point."""
        hold = {"pad": self.bar, "bass": 2}.get(instrument, 1) * self.eighth
        for i, chord in enumerate(self.chords):
            names = CHORDS[chord].split()
            for j, sign in enumerate(pattern):
                if sign != ".":
                    place = (i * self.bar + j) * self.eighth
                    self.mix.add(note(instrument, names[int(sign)], hold), place, volume, pan)
        return self

    def chorus(self, volume):
        for number, pan in ((1, -0.5), (2, 0), (3, 0.5)):
            self.accompany("pad", str(number), volume, pan)
        return self

    def drum(self, name, pattern, volume, pan=0.0):
        for i in range(len(self.chords) * self.bar):
            if pattern[i % len(pattern)] != ".":
                self.mix.add(beat(name), i * self.eighth, volume * int(pattern[i % len(pattern)]) / 9, pan)
        return self


def title():
    """Slow and in threes, like a toy that somebody has wound up."""
    tune = Tune(104, "G Em C D G Em Am D C D G Em Am D G G", bar=6)
    tune.melody(
        "box",
        """d5*2 b5*2 a5*2  g5*4 e5*2      e5*2 g5*2 c6*2  a5*6
           d5*2 b5*2 a5*2  g5*4 b5*2      c6*2 b5*2 a5*2  f#5*6
           e5*2 g5*2 c6*2  d6*2 c6*2 a5*2 b5*4 g5*2       g5*2 f#5*2 e5*2
           c5*2 e5*2 a5*2  f#5*2 a5*2 d6*2 g5*6           .*6""",
        0.5,
        0.15,
    )
    tune.accompany("harp", "0.2.3.", 0.3, -0.3).accompany("bass", "0.....", 0.3).chorus(0.08)
    return tune.mix.echo((0.29, 0.22), (0.47, 0.14), (0.71, 0.09))


def meadow():
    """A walk in the morning."""
    tune = Tune(132, "C G Am F C F G7 C F G Em Am F G C G7")
    tune.melody(
        "flute",
        """e5*2 g5 e5 c5*2 d5 e5     d5*2 b4 d5 g4*4       c5*2 e5 c5 a4*2 b4 c5   a4*2 c5 a4 f5*3 e5
           e5*2 g5 e5 c6*2 b5 a5     a5*2 f5 a5 c6*2 a5 f5 g5*3 f5 d5*2 b4*2       c5*4 .*4
           a5 . a5 . c6*2 a5*2       b5*2 g5*2 d5*4        g5 . g5 . b5*2 g5*2     a5*2 e5*2 c5*4
           f5*2 a5 g5 f5*2 e5 d5     d5*2 g5 f5 d5*2 b4*2  c5*2 e5*2 g5*2 e5*2     d5*4 g4*2 b4*2""",
        0.42,
        0.1,
    )
    tune.accompany("harp", ".12.3.21", 0.3, -0.4).accompany("bass", "0..0..0.", 0.5).chorus(0.05)
    tune.drum("kick", "9...9...", 0.45).drum("shaker", "3292", 0.16, 0.5).drum("block", "..5...5.....5.5.", 0.14, -0.6)
    return tune.mix.echo((0.227, 0.14), (0.34, 0.08))


def ruins():
    """Old stones at night."""
    tune = Tune(108, "Am Am F E Am C Dm E F C Dm E")
    tune.melody(
        "flute",
        """a4*3 b4 c5*4        e5*4 d5*2 c5*2  a4*3 c5 f5*4         e5*3 d5 b4*4
           a4*3 b4 c5*2 e5*2   g5*4 e5*2 c5*2  f5*3 e5 d5*2 a4*2    g#4*2 b4*2 e5*4
           c6*3 a5 f5*4        g5*3 e5 c5*4    d5*2 f5*2 a5*2 f5*2  e5*4 g#4*4""",
        0.36,
        -0.1,
    )
    tune.accompany("box", "1.32.1.3", 0.2, 0.4).accompany("bass", "0.....0.", 0.5).chorus(0.1)
    tune.drum("kick", "9.....5.", 0.4).drum("shaker", "..4...4.", 0.14, -0.5)
    return tune.mix.echo((0.278, 0.26), (0.417, 0.2), (0.694, 0.12))


def won():
    tune = Tune(126, "G C D G Em C D G")
    tune.melody(
        "box",
        """g5*2 b5*2 d6*4  c6*2 e6 d6 c6*4       d6*2 c6 b5 a5*4           b5*4 g5*4
           e5*2 g5*2 b5*4  c6*2 b5 a5 g5*2 e5*2  f#5*2 a5*2 d6*2 c6*2      b5*2 g5*6""",
        0.45,
        0.1,
    )
    tune.accompany("harp", "12321232", 0.28, -0.4).accompany("bass", "0...0...", 0.5).chorus(0.08)
    tune.drum("kick", "9...6...", 0.4).drum("shaker", "3191", 0.15, 0.5)
    return tune.mix.echo((0.238, 0.2), (0.476, 0.12))


def lost():
    """Heard once."""
    tune = Tune(84, "Am F Dm Am", loops=False, rest=6)
    tune.melody("box", "e5*2 d5*2 c5*4  a4*2 c5*2 f5*4  e5*2 d5*2 a4*2 f4*2  e4*8", 0.45)
    tune.accompany("harp", "0.1.2.3.", 0.2, -0.3).chorus(0.1)
    return tune.mix.echo((0.357, 0.25), (0.536, 0.18), (0.893, 0.1))
