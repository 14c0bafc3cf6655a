"""What is heard when something happens."""

from names import *
from sound import Mix, frequency, noise, slide, tone

BELL = [(1, 1, 0.16), (2, 0.3, 0.1), (4.1, 0.25, 0.05)]


def bells(seconds, *notes, step=0.07):
    mix = Mix(seconds)
    for i, name in enumerate(notes):
        mix.add(tone(frequency(name), 0.5, BELL), i * step, 0.6, (i % 3 - 1) * 0.2)
    return mix


def blow(seconds, start, end, fade, dust, smooth):
    """A falling tone in a cloud of noise."""
    return Mix(seconds).add(slide(start, end, seconds, fade)).add(noise(seconds, fade, smooth), volume=dust)


# With their volume in percent. Two noises at once must leave room for the music, or the sound card would crackle.
NOISES = {
    JUMP_NOISE: ("jump", lambda: Mix(0.18).add(slide(260, 560, 0.18, 0.07)), 35),
    BOUNCE_NOISE: ("bounce", lambda: Mix(0.26).add(slide(200, 760, 0.26, 0.1, wobble=60)), 36),
    HURT_NOISE: ("hurt", lambda: blow(0.35, 620, 130, 0.14, 0.5, 0.5), 60),
    SPLASH_NOISE: ("splash", lambda: blow(0.6, 300, 90, 0.16, 2.5, 0.75), 58),
    SQUASH_NOISE: ("squash", lambda: blow(0.2, 240, 70, 0.07, 0.8, 0.8), 36),
    SPARK_NOISE: ("spark", lambda: bells(0.5, "e6", "b6"), 45),
    LANTERN_NOISE: (
        "lantern",
        lambda: bells(2.2, "g5", "b5", "d6", "g6", "b6", "d6", "g6", "b6", step=0.11).echo((0.21, 0.3), (0.43, 0.2)),
        58,
    ),
    SAVED_NOISE: ("saved", lambda: bells(0.6, "c6", "g6", step=0.1), 50),
    FAILED_NOISE: ("failed", lambda: bells(0.6, "e5", "c5", step=0.14), 50),
    BEGIN_NOISE: ("begin", lambda: bells(0.8, "g5", "c6", "e6", "g6"), 55),
    WHIRL_NOISE: ("whirl", lambda: blow(0.8, 170, 760, 0.35, 1.2, 0.8), 50),
    PAUSE_NOISE: ("pause", lambda: Mix(0.12).add(tone(660, 0.12, [(1, 1, 0.03), (2.7, 0.3, 0.02)])), 45),
}
