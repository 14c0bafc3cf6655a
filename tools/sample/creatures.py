"""Those that Pip meets, and what he finds."""

from math import cos, pi, sin

from colours import EARTH, GOLD, GRASS, INK, LEAF, PLUM, RED, STONE, WHITE, WOOD
from picture import Picture, mix, with_alpha


def eyes(picture, x, y, gap, height=3):
    for dx in (0, gap):
        picture.box(x + dx, y, 2, height, INK)
        picture.put(x + dx + 1, y, WHITE)


def moss_ball(phase, squashed=False):
    """Walks on two feet and bobs; facing right. 32 x 32."""
    picture = Picture(32, 32)
    if squashed:
        picture.ball(16, 28, 13, 3.6, LEAF)
        picture = picture.outlined(INK)
        for dx in (10, 18):
            picture.box(dx, 27, 4, 1, INK)
        return picture
    swing = phase / 4 * 2 * pi
    for side in (0, pi):
        lift = max(0, sin(swing + side)) * 3
        picture.ball(16 + 5 * cos(swing + side), 29 - lift, 3.6, 2.4, WOOD[:3])
    picture = picture.outlined(INK)
    body = Picture(32, 32)
    bob = abs(sin(swing))
    body.ball(16, 18 - bob, 11, 10 + bob * 0.5, LEAF, 0.04)
    for x, y in ((9, 13), (13, 10), (12, 19), (19, 11), (8, 20)):  # tufts
        body.box(x, y - round(bob), 2, 1, LEAF[4])
        body.put(x + 1, y + 1 - round(bob), LEAF[1])
    body.limb(15, 9 - bob, 12, 4 - bob, 1.2, 0.8, LEAF[1:3])
    body.ball(10.5, 3.5 - bob, 3, 1.8, GRASS[2:])
    picture.paste(body.outlined(INK))
    for x in (17, 22):
        picture.box(x, round(14 - bob), 4, 5, WHITE)
        picture.box(x + 2, round(15 - bob), 2, 3, INK)
    picture.box(20, round(21 - bob), 3, 1, INK)
    return picture


def moth_wing(shade):
    """Spread to the upper left of its hinge, which is in the lower right corner. 24 x 24."""
    picture = Picture(24, 24)
    picture.polygon([(22, 15), (8, 3), (4, 10), (11, 15), (21, 21)], shade)
    picture.ball(10.5, 8.5, 2.2, 2.2, [PLUM[4]])
    return picture.outlined(INK)


def moth_body(hurt=False):
    """Facing right. 24 x 24."""
    picture = Picture(24, 24)
    picture.limb(4, 18, 11, 14, 4, 5.4, PLUM[1:])
    picture.ball(13, 12, 6, 5.6, PLUM[2:])
    for x in (14, 17):
        picture.limb(x, 7, x + 3, 2, 0.7, 0.7, [PLUM[0]])
    picture = picture.outlined(INK)
    if hurt:
        picture.box(13, 12, 2, 1, INK)
        picture.box(17, 12, 2, 1, INK)
    else:
        eyes(picture, 13, 10, 4)
    return picture


def spark(phase):
    """A firefly to collect: a soft light that breathes. Its dark line keeps it apart from a bright sky. 24 x 24."""
    picture = Picture(24, 24)
    glow = 7.5 + 1.5 * sin(phase / 6 * 2 * pi)
    for radius, alpha in ((glow + 2.5, 40), (glow, 80)):
        picture.ball(12, 12, radius, radius, [with_alpha(GOLD[3], alpha)])
    wings, core = Picture(24, 24), Picture(24, 24)
    spread = (3, 2, 1, 2, 3, 2)[phase]
    for side in (-1, 1):
        wings.ball(12 + side * 4.5, 8.5 - spread * 0.4, 2.6, 1.2 + spread * 0.4, [WHITE])
    core.ball(12, 12, 4.6, 4.6, GOLD[2:], 0.12)
    for part in (wings, core):
        picture.paste(part.outlined(GOLD[0]))
    for x in (10, 13):
        picture.put(x, 12, INK)
    return picture


def spark_found(phase):
    """It bursts into smaller ones."""
    picture = Picture(24, 24)
    for i in range(8):
        angle, way = i * pi / 4, 3 + phase * 2.4
        size = 2.4 - phase * 0.55
        picture.ball(12 + way * cos(angle), 12 + way * sin(angle), size, size, [GOLD[4 if phase < 2 else 3]])
    return picture


def heart(full, beat=0):
    """For the upper left of the screen. 20 x 20."""
    picture = Picture(20, 20)
    ramp = RED if full else STONE[:2]
    size = 4.6 + beat * 0.5
    picture.ball(6.8, 7.5, size, size, ramp, 0.05)
    picture.ball(13.2, 7.5, size, size, ramp, -0.05)
    picture.polygon(
        [(2.6 - beat / 2, 9.5), (17.4 + beat / 2, 9.5), (10, 17.5 + beat / 2)], ramp[1] if full else ramp[0]
    )
    picture.polygon([(3.6, 9), (14, 9), (9, 14.5)], ramp[2] if full else ramp[1])
    picture = picture.outlined(INK)
    if full:
        picture.box(5, 5, 2, 1, WHITE)
        picture.put(4, 6, WHITE)
    return picture


def great_lantern(lit, phase=0):
    """The goal of a level: a lantern on a post. 64 x 96."""
    picture = Picture(64, 96)
    if lit:
        glow = 23 + 2 * sin(phase / 4 * 2 * pi)
        for radius, alpha in ((glow + 5, 36), (glow - 2, 60)):
            picture.ball(32, 32, radius, radius, [with_alpha(GOLD[3], alpha)])
    post = Picture(64, 96)
    post.limb(32, 52, 32, 95, 3, 4, WOOD[:4])
    post.ball(32, 94, 13, 5, STONE)
    post.polygon([(18, 50), (46, 50), (42, 56), (22, 56)], WOOD[2])
    post.polygon([(20, 50), (44, 50), (40, 22), (24, 22)], GOLD[3] if lit else STONE[1])
    post.polygon([(26, 48), (38, 48), (36, 26), (28, 26)], GOLD[4] if lit else STONE[0])
    post.polygon([(32, 10), (46, 23), (18, 23)], lambda x, y: RED[2] if x < 30 else RED[1])
    post.ball(32, 9, 2.5, 2.5, GOLD)
    for x in (21, 31, 42):
        post.limb(32 + (x - 31.5) * 0.75, 23, x + 0.5, 50, 0.9, 0.9, WOOD[1:2])
    picture.paste(post.outlined(INK))
    if lit:
        flame = Picture(64, 96)
        sway = (0, 1, 0, -1)[phase % 4]
        flame.polygon([(28, 47), (36, 47), (35, 40), (32 + sway, 31), (29, 40)], GOLD[2])
        flame.ball(32, 43, 3, 4, [WHITE])
        picture.paste(flame)
    return picture


def lift_plank():
    """A slab that floats; one can stand on it. 64 x 24."""
    picture = Picture(64, 24)
    picture.limb(6, 6, 57, 6, 5.4, 5.4, STONE[1:])
    picture.polygon([(6, 9), (58, 9), (46, 16), (18, 16)], STONE[1])
    picture.polygon([(22, 14), (44, 14), (33, 21)], STONE[0])
    for x in range(4, 60, 3):
        picture.box(x, 1 + x * 7 % 2, 2, 2, GRASS[2 + x % 2])
    picture = picture.outlined(INK)
    for x in (20, 32, 44):
        picture.box(x - 1, 8, 3, 3, GOLD[3])
        picture.put(x, 9, GOLD[4])
    return picture


def sign(lines):
    """A board with a picture on it. 48 x 40."""
    picture = Picture(48, 40)
    picture.limb(24, 24, 24, 39, 2, 2.4, WOOD[:3])
    picture.box(4, 4, 40, 21, lambda x, y: WOOD[3] if y % 7 else WOOD[2])
    picture.box(4, 4, 40, 1, WOOD[4])
    picture = picture.outlined(INK)
    picture.text_art(24 - len(lines[0]) // 2, 14 - len(lines) // 2, lines, {"#": INK, "o": WHITE, "*": GOLD[3]})
    return picture


def puff(phase):
    """Dust. 24 x 24."""
    picture = Picture(24, 24)
    for i in range(5):
        angle = i * 2 * pi / 5 + 0.5
        size = 3.6 - phase * 0.9
        picture.ball(
            12 + (3 + phase * 2) * cos(angle), 15 + (2 + phase) * sin(angle), size, size, [mix(WHITE, EARTH[4], 0.25)]
        )
    return picture
