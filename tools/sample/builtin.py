"""Pictures that the player itself brings for every game: its mark, shapes for particles, and the looks of ropes, pins,
springs and axes. Particles are white, so that a game can give them every colour."""

from math import atan2, cos, hypot, pi, sin, sqrt

from colours import GOLD, INK, STONE, WOOD
from logo import save_logo
from picture import Noise, Picture

SIZE, FINE = 32, 4  # pixels of a particle, and samples along each side of one
cloud = Noise(31)


# --- Shapes: the covered share of a place (x, y); the picture reaches from -1 to 1, and y points up ---


def glow(sharpness):
    return lambda x, y: max(0, 1 - hypot(x, y)) ** sharpness


def disc(radius, inner=0, x0=0.0, y0=0.0):
    return lambda x, y: inner <= hypot(x - x0, y - y0) <= radius


def star(points, inner, outer=0.96):
    """With straight sides from tip to notch; a regular polygon when the inner radius is on its sides."""

    def covers(x, y):
        turn = pi / points
        angle = abs((atan2(x, y) + turn) % (2 * turn) - turn)  # from the nearest tip
        reach = outer * inner * sin(turn) / (inner * sin(turn - angle) + outer * sin(angle))
        return hypot(x, y) <= reach

    return covers


def regular(sides):
    return star(sides, 0.96 * cos(pi / sides))


def glint(rays, thin):
    """Soft rays of light that cross in the middle."""

    def light(x, y):
        best = 0
        for i in range(rays):
            angle = i * pi / rays
            along, across = x * sin(angle) + y * cos(angle), x * cos(angle) - y * sin(angle)
            best = max(best, max(0, 1 - abs(along)) ** 1.5 * max(0, 1 - abs(across) / (thin * (1.05 - abs(along)))))
        return min(1, best + glow(5)(x, y))

    return light


def smoke(seed):
    """Balls of mist, thinner towards their edges."""
    balls = [(0.42 * cos(i * 2.4), 0.42 * sin(i * 2.4), 0.34 + 0.24 * cloud(seed, i)) for i in range(7)]

    def mist(x, y):
        clear = 1
        for x0, y0, radius in balls:
            clear *= 1 - 0.75 * max(0, 1 - (hypot(x - x0, y - y0) / radius) ** 2)
        return 1 - clear

    return mist


def both(*shapes):
    return lambda x, y: max(shape(x, y) for shape in shapes)


def without(shape, hole):
    return lambda x, y: shape(x, y) * (1 - hole(x, y))


def outline(*points):
    """A polygon."""

    def covers(x, y):
        inside = False
        for (x1, y1), (x2, y2) in zip(points, points[1:] + points[:1]):
            if (y1 > y) != (y2 > y) and x < x1 + (y - y1) * (x2 - x1) / (y2 - y1):
                inside = not inside
        return inside

    return covers


def bar(x1, y1, x2, y2, half):
    def covers(x, y):
        along = ((x - x1) * (x2 - x1) + (y - y1) * (y2 - y1)) / ((x2 - x1) ** 2 + (y2 - y1) ** 2)
        along = min(max(along, 0), 1)
        return hypot(x - x1 - along * (x2 - x1), y - y1 - along * (y2 - y1)) <= half

    return covers


def drop(x, y):
    """A ball at the bottom that runs out into a tip."""
    return hypot(x, y + 0.35) <= 0.58 or (-0.35 <= y <= 0.96 and abs(x) <= 0.58 * ((0.96 - y) / 1.31) ** 1.25)


def flame(x, y):
    height = (y + 0.96) / 1.92
    if not 0 < height < 1:
        return 0
    half = 1.5 * sqrt(height) * (1 - height) ** 1.1
    return min(1, 1.8 * max(0, 1 - abs(x - 0.12 * sin(height * 6)) / half))


def heart(x, y):
    x, y = x * 1.22, y * 1.2 + 0.12
    return (x * x + y * y - 1) ** 3 - x * x * y**3 <= 0


def snow(x, y):
    angle = (atan2(x, y) + pi / 6) % (pi / 3) - pi / 6
    x, y = abs(hypot(x, y) * sin(angle)), hypot(x, y) * cos(angle)
    return y <= 0.96 and (x <= 0.06 or any(abs(y - x - start) <= 0.08 and x <= 0.26 for start in (0.36, 0.62)))


def leaf(x, y):
    half = 0.52 * max(0, 1 - y * y / 0.92) * (1 - 0.35 * y)
    return (abs(x) <= half) * (0.55 if abs(x) < 0.05 else 1)


def feather(x, y):
    half = 0.3 * max(0, 1 - ((y - 0.15) / 0.8) ** 4)
    barbs = 0.6 if (y * 7 + abs(x) * 6) % 1 < 0.18 else 1
    return 1 if abs(x) <= 0.05 and -0.96 <= y <= 0.9 else barbs * (abs(x) <= half)


def swirl(x, y):
    distance = hypot(x, y)
    arm = cos(atan2(y, x) * 2 + distance * 7)
    return max(0, 1 - distance) ** 0.7 * max(0, arm)


PETALS = [disc(0.4, 0, 0.5 * sin(i * pi * 0.4), 0.5 * cos(i * pi * 0.4)) for i in range(5)]
PARTICLES = [
    glow(1.6),
    disc(0.94),
    disc(0.94, 0.72),
    both(disc(0.94, 0.84), lambda x, y: 0.25 * disc(0.94)(x, y), disc(0.17, 0, -0.4, 0.42)),  # a bubble
    lambda x, y: max(abs(x), abs(y)) <= 0.82,
    regular(3),
    outline((0, 0.96), (0.6, 0), (0, -0.96), (-0.6, 0)),
    regular(6),
    star(4, 0.26),
    star(5, 0.42),
    star(6, 0.52),
    star(12, 0.55),
    glint(2, 0.14),
    glint(4, 0.1),
    flame,
    drop,
    smoke(1),
    smoke(2),
    snow,
    leaf,
    without(both(*PETALS), lambda x, y: 0.55 * disc(0.2)(x, y)),  # a blossom
    heart,
    both(disc(0.34, 0, -0.34, -0.58), bar(-0.06, -0.5, -0.06, 0.84, 0.07), bar(-0.06, 0.84, 0.5, 0.4, 0.12)),  # a note
    without(disc(0.94), disc(0.8, 0, 0.42, 0.16)),  # a moon
    outline((0.25, 0.96), (-0.5, -0.1), (-0.05, -0.1), (-0.3, -0.96), (0.5, 0.18), (0.06, 0.18)),  # lightning
    feather,
    lambda x, y: max(0, 1 - abs(y)) * max(0, 1 - abs(x) / 0.14),  # a streak
    outline((-0.2, 0.94), (0.62, 0.3), (0.3, -0.9), (-0.56, -0.42)),  # a splinter
    both(bar(0, -0.7, 0, 0.7, 0.24), bar(-0.7, 0, 0.7, 0, 0.24)),
    swirl,
    lambda x, y: max(0, 1 - abs(hypot(x, y) - 0.7) / 0.28) ** 1.5,  # a wave
]


def particle(shape):
    picture = Picture(SIZE, SIZE)
    places = [(i + 0.5) * 2 / (SIZE * FINE) - 1 for i in range(SIZE * FINE)]
    for py in range(SIZE):
        for px in range(SIZE):
            covered = sum(
                shape(x, -y) for y in places[py * FINE : (py + 1) * FINE] for x in places[px * FINE : (px + 1) * FINE]
            )
            picture.put(px, py, (255, 255, 255, round(255 * covered / FINE**2)))
    return picture


def rope():
    """Repeats along its length, from left to right."""
    picture = Picture(16, 8)
    picture.box(0, 0, 16, 8, lambda x, y: INK if y in (0, 7) else WOOD[(2, 3, 4, 3)[(x + y) % 8 // 2]])
    return picture


def spring():
    picture = Picture(16, 16)
    for x in range(16):
        height = 7.5 - 6 * cos(x * pi / 8)
        picture.limb(x + 0.5, height, x + 1.5, 7.5 - 6 * cos((x + 1) * pi / 8), 1.3, 1.3, STONE[1:])
    return picture


def round_head(ramp, radius):
    picture = Picture(16, 16)
    picture.ball(8, 8, radius, radius, ramp)
    picture = picture.outlined(INK)
    picture.box(7, 7, 2, 2, INK)
    return picture


def save_builtin(folder):
    save_logo(folder)
    pictures = {f"particle{number:02}": particle(shape) for number, shape in enumerate(PARTICLES, 1)}
    pictures |= {"rope_tex": rope(), "spring_tex": spring()}
    pictures |= {"pin_tex": round_head(GOLD[:4], 5), "axis_tex": round_head(STONE, 7)}
    for name, picture in pictures.items():
        picture.save(folder / "img" / f"{name}.png")
