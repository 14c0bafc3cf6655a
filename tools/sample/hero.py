"""Pip, who carries the light: a red hood, a kind face and a lantern on a stick."""

from math import cos, pi, sin

from colours import EARTH, GOLD, INK, RED, SKIN, WHITE, WOOD
from picture import Picture, mix, with_alpha

LANTERN = {"w": WOOD[1], "g": GOLD[2], "G": GOLD[3], "L": GOLD[4]}
SIZE = 48
FOOT = 46


def pip(bob=0.0, feet=((-4, 0), (4, 0)), lean=0.0, arm=0.2, tip=(-9, 3), eyes="open", squash=0.0):
    """Facing right. Feet are places beside the middle and heights above the ground; the tip is that of the hood."""
    picture = Picture(SIZE, SIZE)
    middle, hip = SIZE / 2, FOOT - 9 + bob
    chest = (middle + lean, hip - 4 + squash)
    head = (middle + 1 + lean * 1.6, hip - 15 + squash * 2)

    def part(draw):
        """Each part has a line of its own, so that it stands out against the one behind it."""
        layer = Picture(SIZE, SIZE)
        draw(layer)
        picture.paste(layer.outlined(INK))

    def boot(place):
        x, height = middle + place[0], FOOT - place[1]

        def draw(layer):
            layer.limb(middle + place[0] * 0.4, hip, x - 0.5, height - 3, 2.2, 2, EARTH[:3])
            layer.ball(x + 1, height - 2, 3.4, 2.4, WOOD[:4])

        part(draw)

    def hood_tip(layer):
        x, y = head
        layer.limb(x - 4, y - 4, x + tip[0], y + tip[1], 5, 1.4, RED)

    def cape(layer):
        x, y = chest
        layer.polygon(
            [(x - 3, y - 5), (x + 4, y - 5), (x + 7, hip + 4), (x - 8 - lean, hip + 4)],
            lambda px, py: RED[2] if px - x < 2 - (py - y) * 0.2 and py < hip + 2 else RED[1],
        )
        layer.box(round(x) - 1, round(y) - 5, 2, 1, GOLD[2])

    def face(layer):
        x, y = head
        layer.ball(x, y, 9.4, 8.8, RED, 0.06)
        layer.ball(x + 2.6, y + 1.6, 6.2, 5.8, [RED[0]])
        layer.ball(x + 3.2, y + 2, 5.6, 5.2, SKIN, 0.1)

    boot(feet[0])
    part(hood_tip)
    boot(feet[1])
    part(cape)
    part(face)
    draw_eyes(picture, round(head[0] + 3), round(head[1] + 1), eyes)
    draw_lantern(picture, part, chest, arm)
    return picture


def draw_eyes(picture, x, y, eyes):
    if eyes == "closed":
        for dx in (0, 1, 4, 5):
            picture.put(x + dx - 1, y + 1, INK)
    elif eyes == "hurt":
        for dx, dy in ((-1, -1), (0, 0), (-1, 1), (4, -1), (3, 0), (4, 1)):
            picture.put(x + dx, y + dy, INK)
    else:
        for dx in (0, 4):
            picture.box(x + dx, y - 1, 1, 3, INK)
            picture.put(x + dx + 1, y, INK)
            picture.put(x + dx + 1, y + 1, INK)
            picture.put(x + dx + 1, y - 1, WHITE)
    for dx in (-2, 6):
        picture.put(x + dx, y + 3, mix(SKIN[1], RED[3], 0.6))


def draw_lantern(picture, part, chest, arm):
    """The hand holds a short stick; the lantern hangs from its end."""
    x, y = chest[0] + 3, chest[1] - 1
    hand = (x + 4 * cos(arm), y + 2 + 5 * sin(arm))
    end = (hand[0] + 5, hand[1] - 4 + 2 * sin(arm))

    def stick(layer):
        layer.limb(x, y, hand[0], hand[1], 2, 1.8, RED[1:])
        layer.limb(hand[0], hand[1], end[0], end[1], 0.8, 0.8, WOOD[1:3])

    def lantern(layer):
        left, top = round(end[0]) - 2, round(end[1]) + 1
        layer.text_art(left, top, [" ww ", "wwww", "gGGg", "GLLG", "GLLG", "gGGg", "wwww"], LANTERN)

    part(stick)
    part(lantern)


def running(phase):
    """One of eight steps of a run."""
    angle = phase / 8 * 2 * pi
    feet = [(7 * cos(angle + side), max(0.0, 5 * sin(angle + side))) for side in (pi, 0)]
    return pip(
        bob=-1.5 * abs(sin(angle)),
        feet=feet,
        lean=1.5,
        arm=0.3 * sin(angle),
        tip=(-12, 1 + 2 * sin(2 * angle)),
    )


def breathing(phase):
    """One of six steps of standing still; he blinks in one of them."""
    breath = sin(phase / 6 * 2 * pi)
    return pip(
        bob=0.0,
        squash=0.35 + 0.35 * breath,
        arm=0.25 + 0.1 * breath,
        tip=(-9, 3 + breath),
        eyes="closed" if phase == 5 else "open",
    )


def light(phase):
    """What is left of him while he is carried back to firm ground."""
    picture, size = Picture(SIZE, SIZE), 6 + phase % 2
    for radius, alpha in ((size + 5, 60), (size + 2, 120)):
        picture.ball(SIZE / 2, FOOT - 14, radius, radius, [with_alpha(GOLD[3], alpha)])
    picture.ball(SIZE / 2, FOOT - 14, size, size, GOLD[3:])
    return picture


def hero_motions():
    """Pictures by the name of the motion."""
    return {
        "idle": [breathing(phase) for phase in range(6)],
        "run": [running(phase) for phase in range(8)],
        "jump": [
            pip(bob=-2, feet=((-5, 1), (4, 5)), lean=1, arm=-0.9, tip=(-9, 8)),
            pip(bob=-2, feet=((-4, 0), (4, 3)), lean=1, arm=-0.7, tip=(-9, 6)),
        ],
        "fall": [
            pip(bob=-2, feet=((-5, 4), (5, 2)), arm=-1.1, tip=(-8, -7)),
            pip(bob=-2, feet=((-5, 3), (5, 3)), arm=-1.3, tip=(-9, -9)),
        ],
        "hurt": [pip(bob=-2, feet=((-6, 3), (6, 5)), lean=-3, arm=-1.4, tip=(-4, -8), eyes="hurt")],
        "sad": [
            pip(bob=2, feet=((-6, 0), (7, 0)), squash=2 + nod, arm=0.9, tip=(-8, 6), eyes="closed") for nod in (0, 0.6)
        ],
        "light": [light(phase) for phase in range(4)],
        "cheer": [
            pip(bob=-lift, feet=((-4, lift), (4, lift)), arm=-1.2, tip=(-8, 3 - lift * 2), eyes="closed")
            for lift in (0, 2, 4, 2)
        ],
    }
