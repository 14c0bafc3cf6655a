"""What lies behind the ground: sky, hills and woods. All of it repeats from left to right."""

from math import pi, sin

from colours import colour, ramp
from picture import Noise, Picture, mix

SCREEN = (640, 360)


class Weather:
    """The colours of a time of day, from the upper edge of the sky down."""

    def __init__(self, sky, cloud, far, near, trees):
        self.sky, self.cloud = ramp(sky), ramp(cloud)
        self.far, self.near, self.trees = ramp(far), ramp(near), ramp(trees)


MORNING = Weather(
    "5a9fd6 74b4e0 93c9e8 b4dcec d3ebe9 eaf3e0",
    "cfe6f0 e9f4f4 ffffff",
    "86b6cd 98c4d2 acd1d6",
    "68a6a4 7cb7a4 98c9a8",
    "3f8183 4f9484 66aa84",
)
DUSK = Weather(
    "3c3a70 574a86 7d5a96 a96d9a d78993 f3b08c",
    "b06f9a d88f9d f5bba6",
    "6c5590 7a5f96 8c6c9c",
    "514480 5e4d88 705a90",
    "382f62 443a70 544a7c",
)


def dithered(shades, place, x, y):
    """Between two shades the pixels mix in a fixed pattern."""
    level = min(max(place, 0), len(shades) - 1.001)
    step = (0.2, 0.7, 0.95, 0.45)[x % 2 + y % 2 * 2]
    sharp = min(max((level % 1 - 0.5) * 4 + 0.5, 0), 1)
    return shades[int(level) + (sharp > step)]


def cloud(picture, x, y, size, shades):
    """Balls on a flat base, lit from above. What leaves the picture on one side comes in on the other."""
    noise = Noise(round(x * 7 + y))
    balls = []
    for i in range(7):
        radius = size * (0.3 + 0.38 * sin(pi * (i + 1) / 8)) * (0.75 + noise(i) * 0.5)
        balls.append((x + i * size * 0.42, y - radius * 0.45, radius))
    for shade, (dx, dy), share in ((0, (0, 0), 1), (1, (-0.06, -0.1), 0.92), (2, (-0.14, -0.22), 0.76)):
        for centre, middle, radius in balls:
            for py in range(int(middle - radius), min(int(middle + radius), int(y)) + 1):
                for px in range(int(centre - radius), int(centre + radius) + 1):
                    nx, ny = (px - centre) / radius - dx, (py - middle) / radius - dy
                    if nx * nx + ny * ny <= share * share:
                        picture.put(px % picture.width, py, shades[shade])


def sky(weather, stars=False):
    width, height = SCREEN
    picture = Picture(width, height)
    for y in range(height):
        for x in range(width):
            picture.put(x, y, dithered(weather.sky, y / height * len(weather.sky), x, y))
    noise = Noise(3)
    for i in range(90 if stars else 0):
        x, y = int(noise(i, 1) * width), int(noise(i, 2) ** 1.5 * 190)
        picture.put(x, y, mix(picture.get(x, y), colour("fff8e8"), 0.4 + noise(i, 3) * 0.6))
    for x, y, size in ((40, 92, 34), (190, 150, 22), (300, 66, 26), (430, 126, 38), (560, 178, 20), (585, 60, 18)):
        cloud(picture, x, y, size, weather.cloud)
    return picture


def ridge(x, width, waves):
    """The height of a line of hills that meets itself after that width."""
    return sum(size * sin(2 * pi * count * x / width + shift) for count, size, shift in waves)


def hills(shades, width, height, top, waves, firs=0, seed=1):
    """Hills down to the lower edge, lighter along the top, with small firs on them."""
    picture, noise = Picture(width, height), Noise(seed)
    for x in range(width):
        start = round(top + ridge(x, width, waves))
        for y in range(start, height):
            picture.put(x, y, dithered(shades[::-1], (y - start) / 46, x, y))
    for i in range(firs):
        x = int((i + noise(i) * 0.8) * width / firs)
        size = 9 + int(noise(i, 1) * 9)
        base = round(top + ridge(x, width, waves)) + 3
        for y in range(size):
            half = (y % (size // 3 + 1)) * 0.55 + y * 0.16
            for dx in range(-round(half), round(half) + 1):
                picture.put((x + dx) % width, base - size + y, shades[1 if dx < 0 else 0])
    return picture


def woods(shades, width, height, top, seed=5):
    """Round trees side by side in two rows, and the slope that they stand on."""
    picture, noise = Picture(width, height), Noise(seed)
    for row, (count, lift) in enumerate(((26, 10), (20, -4))):
        dark, middle, light = shades if row else [mix(shade, shades[2], 0.35) for shade in shades]
        for i in range(count):
            x = (i + 0.2 + noise(i, row) * 0.6) * width / count
            radius = 17 + noise(i, row, 1) * 15
            y = top - lift - radius * 0.5 + ridge(x, width, ((2, 12, row), (5, 5, 0))) - noise(i, row, 2) * 14
            for py in range(int(y - radius), height):
                for px in range(int(x - radius), int(x + radius) + 1):
                    nx, ny = (px - x) / radius, (py - y) / radius
                    if (nx * nx + ny * ny > 1 or ny > 0.75) and not (abs(px - x) < 2.6 and ny > 0):
                        continue
                    bumps = noise(px % width // 3, py // 3) * 0.5
                    shade = light if nx + ny * 1.3 + bumps < -0.55 else middle if nx + ny + bumps < 0.75 else dark
                    picture.put(px % width, py, dark if ny > 0.75 else shade)
        for x in range(width):
            start = round(top + 16 - lift + ridge(x, width, ((2, 12, row), (5, 5, 0))))
            for y in range(start, height):
                picture.put(x, y, light if y - start < 2 else dithered([middle, dark], (y - start) / 40, x, y))
    return picture
