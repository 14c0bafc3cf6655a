"""Pictures pixel by pixel: shapes shaded from the upper left, outlines, and the PNG files they end up in."""

import math
import struct
import zlib

LIGHT = (-0.48, -0.68, 0.55)


class Picture:
    """Colours are (red, green, blue, alpha); None is a pixel that nothing covers."""

    def __init__(self, width, height, fill=None):
        self.width, self.height = width, height
        self.rows = [[fill] * width for _ in range(height)]

    def get(self, x, y):
        return self.rows[y][x] if 0 <= x < self.width and 0 <= y < self.height else None

    def put(self, x, y, colour):
        if 0 <= x < self.width and 0 <= y < self.height:
            self.rows[y][x] = colour

    def paste(self, other, left=0, top=0, flip=False):
        """Pixels that let light through are mixed with what lies below them."""
        for y, row in enumerate(other.rows):
            for x, colour in enumerate(reversed(row) if flip else row):
                if colour is None:
                    continue
                below = self.get(left + x, top + y) if colour[3] < 255 else None
                self.put(left + x, top + y, mix(below, colour, colour[3] / 255) if below else colour)

    def cut(self, left, top, width, height):
        piece = Picture(width, height)
        piece.rows = [row[left : left + width] for row in self.rows[top : top + height]]
        return piece

    def key(self):
        return tuple(tuple(row) for row in self.rows)

    def is_empty(self):
        return all(colour is None for row in self.rows for colour in row)

    # --- shapes; a ramp holds the tones of one material from dark to light ---

    def ball(self, x, y, radius_x, radius_y, ramp, gloss=0.0):
        for py in range(math.floor(y - radius_y), math.ceil(y + radius_y) + 1):
            for px in range(math.floor(x - radius_x), math.ceil(x + radius_x) + 1):
                nx, ny = (px + 0.5 - x) / radius_x, (py + 0.5 - y) / radius_y
                if nx * nx + ny * ny <= 1:
                    self.put(px, py, tone(ramp, nx, ny, gloss))

    def limb(self, x1, y1, x2, y2, radius1, radius2, ramp):
        """A rounded stick from one point to another that may grow thinner."""
        reach = max(radius1, radius2) + 1
        length2 = (x2 - x1) ** 2 + (y2 - y1) ** 2 or 1e-9
        for py in range(math.floor(min(y1, y2) - reach), math.ceil(max(y1, y2) + reach)):
            for px in range(math.floor(min(x1, x2) - reach), math.ceil(max(x1, x2) + reach)):
                x, y = px + 0.5, py + 0.5
                along = min(max(((x - x1) * (x2 - x1) + (y - y1) * (y2 - y1)) / length2, 0), 1)
                radius = radius1 + (radius2 - radius1) * along
                nx, ny = (x - x1 - along * (x2 - x1)) / radius, (y - y1 - along * (y2 - y1)) / radius
                if nx * nx + ny * ny <= 1:
                    self.put(px, py, tone(ramp, nx, ny))

    def polygon(self, points, colour):
        """The colour may be a function of the pixel's place."""
        top, bottom = min(y for _, y in points), max(y for _, y in points)
        for py in range(math.floor(top), math.ceil(bottom) + 1):
            crossings = []
            for (x1, y1), (x2, y2) in zip(points, points[1:] + points[:1]):
                if (y1 <= py + 0.5) != (y2 <= py + 0.5):
                    crossings.append(x1 + (py + 0.5 - y1) * (x2 - x1) / (y2 - y1))
            crossings.sort()
            for left, right in zip(crossings[::2], crossings[1::2]):
                for px in range(math.ceil(left - 0.5), math.ceil(right - 0.5)):
                    self.put(px, py, colour(px, py) if callable(colour) else colour)

    def box(self, left, top, width, height, colour):
        for y in range(top, top + height):
            for x in range(left, left + width):
                self.put(x, y, colour(x, y) if callable(colour) else colour)

    def text_art(self, left, top, lines, colours):
        """Small things drawn by hand: a character for each pixel, a blank for none."""
        for y, line in enumerate(lines):
            for x, character in enumerate(line):
                if character != " ":
                    self.put(left + x, top + y, colours[character])

    def outlined(self, colour):
        """The same with a line around it, for which there must be room."""
        result = Picture(self.width, self.height)
        result.rows = [list(row) for row in self.rows]
        for y in range(self.height):
            for x in range(self.width):
                if self.rows[y][x] is None and any(
                    self.get(x + dx, y + dy) for dx, dy in ((1, 0), (-1, 0), (0, 1), (0, -1))
                ):
                    result.rows[y][x] = colour
        return result

    def save(self, path):
        clear = (0, 0, 0, 0)
        lines = (b"\0" + bytes(part for colour in row for part in colour or clear) for row in self.rows)
        header = struct.pack(">IIBBBBB", self.width, self.height, 8, 6, 0, 0, 0)
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_bytes(
            b"\x89PNG\r\n\x1a\n"
            + chunk(b"IHDR", header)
            + chunk(b"IDAT", zlib.compress(b"".join(lines), 9))
            + chunk(b"IEND", b"")
        )


def chunk(name, data):
    return struct.pack(">I", len(data)) + name + data + struct.pack(">I", zlib.crc32(name + data))


def tone(ramp, nx, ny, gloss=0.0):
    """The tone of a round surface whose normal points to (nx, ny)."""
    nz = math.sqrt(max(0.0, 1 - nx * nx - ny * ny))
    light = nx * LIGHT[0] + ny * LIGHT[1] + nz * LIGHT[2]
    level = min(max(light * 0.62 + 0.42 + gloss, 0), 0.999)
    return ramp[int(level * len(ramp))]


def mix(first, second, share):
    """Solid, with that share of the second colour."""
    return tuple(round(a + (b - a) * share) for a, b in zip(first[:3], second[:3])) + (max(first[3], second[3]),)


def with_alpha(colour, alpha):
    return colour[:3] + (alpha,)


def sheet(pictures, columns=None):
    """Pictures of one size side by side, row by row."""
    columns = columns or len(pictures)
    width, height = pictures[0].width, pictures[0].height
    result = Picture(width * columns, height * math.ceil(len(pictures) / columns))
    for i, picture in enumerate(pictures):
        result.paste(picture, i % columns * width, i // columns * height)
    return result


class Noise:
    """The same random numbers for the same place, in every run and on every machine."""

    def __init__(self, seed):
        self.seed = seed

    def __call__(self, *place):
        value = self.seed * 374761393 & 0xFFFFFFFF
        for part in place:
            value = (value ^ (part & 0xFFFFFFFF)) * 2654435761 & 0xFFFFFFFF
            value ^= value >> 15
        return (value * 2246822519 & 0xFFFFFFFF) / 0x100000000
