"""Draws the ground of a level cell by cell: earth with grass on it, planks and water."""

from colours import GOLD, INK, RED, WATER, WHITE, WOOD
from picture import Noise, Picture, with_alpha

TILE = 32
PATTERN = 4  # number of cells after which the soil repeats
SLOPES = {"a": (32, 16), "b": (16, 0), "c": (0, 16), "d": (16, 32)}  # heights of the left and the right end

BLADES = (0, 1, 0, 3, 2, 0, 0, 2, 1, 0, 4, 2, 0, 1, 0, 0, 2, 0, 0, 3, 1, 0, 2, 0, 0, 1, 3, 0, 0, 2, 0, 1)
FRINGE = (6, 8, 9, 7, 6, 9, 11, 8, 7, 6, 8, 10, 9, 7, 6, 7)
DEEPEST = max(FRINGE) + 2


def solid_rows(cell):
    """For each pixel of a cell whether there is ground."""
    if cell not in SLOPES:
        return [[cell == "#"] * TILE] * TILE
    left, right = SLOPES[cell]
    surface = [left + (right - left) * (x + 0.5) / TILE for x in range(TILE)]
    return [[y >= top for top in surface] for y in range(TILE)]


SOLID = {cell: solid_rows(cell) for cell in ("", "#", *SLOPES)}


class Ground:
    def __init__(self, lines, grass, earth):
        self.lines, self.grass, self.earth = lines, grass, earth
        self.noise = Noise(7)

    def around(self, column, row):
        """The cell with its eight neighbours, row by row. Beyond the edges the ground goes on as it is there."""
        rows = [self.lines[min(max(y, 0), len(self.lines) - 1)] for y in (row - 1, row, row + 1)]
        return tuple(line[min(max(x, 0), len(line) - 1)] for line in rows for x in (column - 1, column, column + 1))

    def draw(self, column, row):
        picture, cells = Picture(TILE, TILE), self.around(column, row)
        if cells[4] in PLANTS:
            PLANTS[cells[4]](picture, self.grass, self.noise(column % PATTERN))
        rows = [SOLID.get(cell, SOLID[""]) for cell in cells]
        solid = [left + middle + right for i in (0, 3, 6) for left, middle, right in zip(*rows[i : i + 3])]
        for y in range(TILE):
            for x in range(TILE):
                shade = self.soil if solid[TILE + y][TILE + x] else self.blade
                colour = shade(solid, x, y, column % PATTERN * TILE + x, row % PATTERN * TILE + y)
                if colour:
                    picture.put(x, y, colour)
        return picture

    def soil(self, solid, x, y, pattern_x, pattern_y):
        x, y = x + TILE, y + TILE
        above = next((way for way in range(DEEPEST) if not solid[y - way - 1][x]), DEEPEST)
        fringe = FRINGE[pattern_x // 2 % 16]
        if above < fringe:
            if above == fringe - 1:
                return self.grass[0]
            if above < 2:
                return self.grass[4 if above == 0 or pattern_x % 7 == 3 else 3]
            return self.grass[2 if above < fringe - 3 else 1]
        edge = next(
            (i for i in range(9) if not (solid[y][x - i - 1] and solid[y][x + i + 1] and solid[y + i + 1][x])), 9
        )
        if edge == 0:
            return INK
        return self.earth[1] if above < fringe + 2 else self.stones(edge, pattern_x, pattern_y)

    def stones(self, edge, x, y):
        """Earth, lighter near the edge, with stones in it."""
        row = y // 16
        place = (x + row % 2 * 16) % (PATTERN * TILE)
        seed = self.noise(place // 32, row, 5)
        if seed < 0.45 and edge > 4:
            dx, dy = place % 32 - 10 - int(seed * 26), y % 16 - 8
            if dx * dx / 30 + dy * dy / 9 <= 1:
                return self.earth[1 if dy > 1 else 3]
            if dx * dx / 46 + dy * dy / 16 <= 1:
                return self.earth[1]
        return self.earth[3 if edge + self.noise(x // 4, y // 4) * 3 < 4 else 2]

    def blade(self, solid, x, y, pattern_x, pattern_y):
        """Grass that stands above the ground."""
        x, y = x + TILE, y + TILE
        below = next((way for way in range(1, 5) if solid[y + way][x]), 5)
        return self.grass[3 if below == 1 else 4] if below <= BLADES[pattern_x % TILE] else None


def draw_flowers(picture, grass, chance):
    for i, (x, height) in enumerate(((5, 9), (14, 13), (23, 8))):
        x += int(chance * 5)
        picture.limb(x, TILE, x + i - 1, TILE - height, 0.6, 0.6, grass[1:3])
        petal = (RED[2], GOLD[2], WHITE)[int(chance * 9 + i) % 3]
        for dx, dy in ((-1, 0), (2, 0), (0, -1), (1, -1), (0, 2), (1, 2), (-1, 1), (2, 1)):
            picture.put(x + i - 1 + dx, TILE - height - 1 + dy, petal)
        picture.box(x + i - 1, TILE - height - 1, 2, 2, GOLD[3] if petal != GOLD[2] else RED[1])


def draw_bush(picture, grass, chance):
    bush = Picture(TILE, TILE)
    for x, y, radius in ((9, 25, 7), (22, 26, 6.5), (15.5, 21, 8)):
        bush.ball(x, y, radius, radius, grass[:4], -0.05)
    for i in range(5):
        bush.put(7 + i * 4, 19 + (i * 5 + int(chance * 7)) % 8, RED[2])
    picture.paste(bush.outlined(INK))


PLANTS = {",": draw_flowers, ";": draw_bush}


def draw_planks(begins, ends):
    picture = Picture(TILE, TILE)
    picture.box(0, 0, TILE, 9, lambda x, y: WOOD[(4, 3, 3, 3, 2, 2, 1, 1, 0)[y]] if x % 16 else WOOD[0])
    for x in (3, 12, 19, 28):
        picture.put(x, 3, WOOD[0])
    picture.box(0, 9, TILE, 1, INK)
    for is_end, x, step in ((begins, 0, 1), (ends, TILE - 1, -1)):
        if is_end:
            picture.box(x, 0, 1, 10, INK)
            for y in range(8):  # a strut
                picture.box(min(x + step * (y + 1), x + step * (y + 2)), 10 + y, 2, 1, WOOD[1])
    return picture


def draw_water(is_surface, phase):
    """The surface moves by a quarter of a tile from one phase to the next of four."""
    picture = Picture(TILE, TILE)
    for x in range(TILE):
        wave = (0, 0, 1, 1, 2, 2, 3, 3, 3, 3, 2, 2, 1, 1, 0, 0)[(x + phase * 8) % 32 // 2]
        top = 5 + wave if is_surface else 0
        for y in range(top, TILE):
            depth = y - top if is_surface else TILE
            colour = WATER[4] if depth < 2 else WATER[3] if depth < 4 else WATER[2] if depth < 9 else WATER[1]
            if depth >= 9 and (x + y * 3 + phase * 8) % 32 < 5 and y % 9 == 4:
                colour = WATER[2]  # a glint
            picture.put(x, y, with_alpha(colour, 255 if depth < 2 else 190))
    return picture
