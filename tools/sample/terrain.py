"""Turns the text of a map into tiles and slopes.

A map is a list of lines, a character for each cell of 32 x 32:

    #       ground                      = a floor of planks that one can jump through
    a b     a gentle slope up, two cells: its lower and its upper half
    c d     a gentle slope down: its upper and its lower half
    ~       water                         , ;     flowers and a bush
"""

from ground import SLOPES, TILE, PATTERN, Ground, draw_planks, draw_water

WALL_ALL, WALL_TOP = 15, 1  # sides of a tile that are walls: 1 above, 2 left, 4 right, 8 below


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
            around = ground.around(column, row)
            if cell == "=":
                planks = draw_planks(around[3] != "=", around[5] != "=")
                lay(tiles, tileset, column, row, tileset.add(planks, WALL_TOP))
            elif any(other == "#" or other in SLOPES for other in around):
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
