"""The ground of a level: drawn as one picture from the map's text, then cut into tiles.

A map is a list of lines, a character for each cell of 32 x 32:

    #       ground                      = a floor of planks that one can jump through
    a b     a gentle slope up, two cells: its lower and its upper half
    c d     a gentle slope down: its upper and its lower half
    ~       water                         , ;     flowers and a bush
"""

from colours import GOLD, INK, RED, WATER, WHITE, WOOD
from picture import Noise, Picture, mix, with_alpha

TILE = 32
PATTERN = 4  # cells after which the soil looks the same
SLOPES = {"/": (32, 0), "\\": (0, 32), "a": (32, 16), "b": (16, 0), "c": (0, 16), "d": (16, 32)}
WALL_ALL, WALL_TOP = 15, 1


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


class Ground:
    """Answers for single pixels what the ground is like there."""

    def __init__(self, lines, grass, earth):
        self.lines, self.grass, self.earth = lines, grass, earth
        self.columns, self.count = len(lines[0]), len(lines)
        self.noise = Noise(7)

    def cell(self, column, row):
        """Beyond the edges the ground goes on as it is there."""
        row = min(max(row, 0), self.count - 1)
        return self.lines[row][min(max(column, 0), self.columns - 1)]

    def is_solid(self, x, y):
        cell = self.cell(x // TILE, y // TILE)
        if cell in SLOPES:
            left, right = SLOPES[cell]
            return y % TILE >= left + (right - left) * (x % TILE + 0.5) / TILE
        return cell == "#"

    def way_out(self, x, y, dx, dy, most):
        """How many pixels of ground there are in a direction."""
        for way in range(1, most + 1):
            if not self.is_solid(x + dx * way, y + dy * way):
                return way - 1
        return most

    def draw(self, column, row):
        picture = Picture(TILE, TILE)
        if self.cell(column, row) in PLANTS:
            PLANTS[self.cell(column, row)](picture, self.grass, self.noise(column % PATTERN))
        for y in range(TILE):
            for x in range(TILE):
                colour = self.pixel(column * TILE + x, row * TILE + y)
                if colour:
                    picture.put(x, y, colour)
        return picture

    def pixel(self, x, y):
        if not self.is_solid(x, y):
            return self.blade(x, y)
        above = self.way_out(x, y, 0, -1, 14)
        fringe = 6 + (0, 2, 3, 1, 0, 3, 5, 2, 1, 0, 2, 4, 3, 1, 0, 1)[x // 2 % 16]
        if above < fringe:
            if above == fringe - 1:
                return self.grass[0]
            if above < 2:
                return self.grass[4 if above == 0 or x % 7 == 3 else 3]
            return self.grass[2 if above < fringe - 3 else 1]
        side = min(self.way_out(x, y, -1, 0, 9), self.way_out(x, y, 1, 0, 9), self.way_out(x, y, 0, 1, 9))
        if side == 0:
            return INK
        if above < fringe + 2:
            return self.earth[1]
        return self.soil(x, y, side)

    def soil(self, x, y, side):
        """Lighter near the edge, with stones in it; the pattern returns every 128 pixels."""
        ragged = self.noise(x % 128 // 4, y % 128 // 4) * 3
        colour = self.earth[3 if side + ragged < 4 else 2]
        row = y % 128 // 16
        place = (x + row % 2 * 16) % 128
        seed = self.noise(place // 32, row, 5)
        if seed < 0.45 and side > 4:
            dx = place % 32 - 10 - int(seed * 26)
            dy = y % 16 - 8
            if dx * dx / 30 + dy * dy / 9 <= 1:
                return self.earth[1] if dy > 1 else self.earth[3]
            if dx * dx / 46 + dy * dy / 16 <= 1:
                return self.earth[1]
        return colour

    def blade(self, x, y):
        """Grass that stands above the ground."""
        if not self.is_solid(x, y + 4):
            return None
        height = (0, 1, 0, 3, 2, 0, 0, 2, 1, 0, 4, 2, 0, 1, 0, 0, 2, 0, 0, 3, 1, 0, 2, 0, 0, 1, 3, 0, 0, 2, 0, 1)[x % 32]
        below = next(way for way in range(1, 5) if self.is_solid(x, y + way))
        return self.grass[3 if below == 1 else 4] if below <= height else None


def draw_planks(column, lines):
    picture = Picture(TILE, TILE)
    line, left = lines, column
    picture.box(0, 0, TILE, 9, lambda x, y: WOOD[(4, 3, 3, 3, 2, 2, 1, 1, 0)[y]] if x % 16 else WOOD[0])
    for x in (3, 12, 19, 28):
        picture.put(x, 3, WOOD[0])
    picture.box(0, 9, TILE, 1, INK)
    for at_end, x in ((left == 0 or line[left - 1] != "=", 0), (left + 1 >= len(line) or line[left + 1] != "=", 31)):
        if at_end:
            picture.box(x, 0, 1, 10, INK)
            for y in range(10, 18):
                picture.box(1 + (y - 10) if x == 0 else 29 - (y - 10), y, 2, 1, WOOD[1])
    return picture


def draw_water(surface, phase, alpha=190):
    """The surface moves by a quarter of a tile from one phase to the next of four."""
    picture = Picture(TILE, TILE)
    for x in range(TILE):
        wave = (0, 0, 1, 1, 2, 2, 3, 3, 3, 3, 2, 2, 1, 1, 0, 0)[(x + phase * 8) % 32 // 2]
        top = 5 + wave if surface else 0
        for y in range(top, TILE):
            depth = y - top if surface else 12
            colour = WATER[4] if depth < 2 else WATER[3] if depth < 4 else WATER[2] if depth < 9 else WATER[1]
            if depth >= 9 and (x + y * 3 + phase * 8) % 32 < 5 and y % 9 == 4:
                colour = WATER[2]
            picture.put(x, y, with_alpha(colour, 255 if depth < 2 else alpha))
    return picture


class Tileset:
    """Collects the different cells of a picture and gives them places in one image, 16 to a row."""

    COLUMNS = 16

    def __init__(self, number):
        self.number = number
        self.pictures, self.walls, self.places = [], [], {}
        self.data = {}

    def add(self, picture, wall=0):
        """The cell's (column, row) in the image; None for an empty one."""
        if not wall and picture.is_empty():
            return None
        key = (picture.key(), wall)
        if key not in self.places:
            self.places[key] = len(self.pictures)
            self.pictures.append(picture)
            self.walls.append(wall)
        return self.place(self.places[key])

    def add_animated(self, pictures, ticks, wall=0):
        """The frames stand side by side; the first one is the tile."""
        key = tuple(picture.key() for picture in pictures)
        if key not in self.places:
            first = self.places[key] = len(self.pictures)
            self.pictures += pictures
            self.walls += [wall] * len(pictures)
            self.data[first] = {"tileAnimation": [[*self.place(first + i), ticks] for i in range(len(pictures))]}
        return self.place(self.places[key])

    def place(self, number):
        return number % self.COLUMNS, number // self.COLUMNS


def lay(tiles, tileset, column, row, place):
    if place:
        tiles[f"{column},{row}"] = {"tilesetId": tileset.number, "x": place[0], "y": place[1]}


def lay_ground(lines, tileset, grass, earth):
    """The tiles of a map's ground, for a layer of a scene."""
    ground, tiles, known = Ground(lines, grass, earth), {}, {}
    for row, line in enumerate(lines):
        for column, cell in enumerate(line):
            if cell == "=":
                lay(tiles, tileset, column, row, tileset.add(draw_planks(column, line), WALL_TOP))
                continue
            around = tuple(ground.cell(column + dx, row + dy) for dx in (-1, 0, 1) for dy in (-1, 0, 1))
            if not any(other == "#" or other in SLOPES for other in around):
                continue
            key = (around, column % PATTERN, row % PATTERN)
            if key not in known:
                known[key] = tileset.add(ground.draw(column, row), WALL_ALL if cell == "#" else 0)
            lay(tiles, tileset, column, row, known[key])
    return tiles


def lay_water(lines, tileset):
    tiles = {}
    for row, line in enumerate(lines):
        for column, cell in enumerate(line):
            if cell == "~":
                surface = row == 0 or lines[row - 1][column] != "~"
                frames = [draw_water(surface, phase) for phase in range(4)]
                lay(tiles, tileset, column, row, tileset.add_animated(frames, 50))
    return tiles


def slopes(lines):
    """Their ends (x1, y1, x2, y2), from left to right; cells that go on in one line are one slope."""
    found = []
    for row, line in enumerate(lines):
        for column, cell in enumerate(line):
            if cell in SLOPES:
                left, right = SLOPES[cell]
                found.append((column * TILE, row * TILE + left, (column + 1) * TILE, row * TILE + right))
    found.sort()
    joined = []
    for slope in found:
        for i, other in enumerate(joined):
            rise = (other[3] - other[1]) / (other[2] - other[0])
            if other[2:] == slope[:2] and rise == (slope[3] - slope[1]) / TILE:
                joined[i] = other[:2] + slope[2:]
                break
        else:
            joined.append(slope)
    return joined
