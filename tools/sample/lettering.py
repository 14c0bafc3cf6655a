"""Letters: small ones of 5 x 7 pixels, and large round ones made from the same."""

from colours import INK, WHITE
from picture import Picture

LETTERS = {
    "A": ".###. #...# #...# ##### #...# #...# #...#",
    "B": "####. #...# #...# ####. #...# #...# ####.",
    "C": ".#### #.... #.... #.... #.... #.... .####",
    "D": "####. #...# #...# #...# #...# #...# ####.",
    "E": "##### #.... #.... ####. #.... #.... #####",
    "F": "##### #.... #.... ####. #.... #.... #....",
    "G": ".#### #.... #.... #..## #...# #...# .###.",
    "H": "#...# #...# #...# ##### #...# #...# #...#",
    "I": "###.. .#... .#... .#... .#... .#... ###..",
    "J": "..### ...#. ...#. ...#. ...#. #..#. .##..",
    "K": "#...# #..#. #.#.. ##... #.#.. #..#. #...#",
    "L": "#.... #.... #.... #.... #.... #.... #####",
    "M": "#...# ##.## #.#.# #.#.# #...# #...# #...#",
    "N": "#...# ##..# #.#.# #..## #...# #...# #...#",
    "O": ".###. #...# #...# #...# #...# #...# .###.",
    "P": "####. #...# #...# ####. #.... #.... #....",
    "Q": ".###. #...# #...# #...# #.#.# #..#. .##.#",
    "R": "####. #...# #...# ####. #.#.. #..#. #...#",
    "S": ".#### #.... #.... .###. ....# ....# ####.",
    "T": "##### ..#.. ..#.. ..#.. ..#.. ..#.. ..#..",
    "U": "#...# #...# #...# #...# #...# #...# .###.",
    "V": "#...# #...# #...# #...# #...# .#.#. ..#..",
    "W": "#...# #...# #...# #.#.# #.#.# ##.## #...#",
    "X": "#...# #...# .#.#. ..#.. .#.#. #...# #...#",
    "Y": "#...# #...# .#.#. ..#.. ..#.. ..#.. ..#..",
    "Z": "##### ....# ...#. ..#.. .#... #.... #####",
    "0": ".###. #...# #..## #.#.# ##..# #...# .###.",
    "1": "..#.. .##.. ..#.. ..#.. ..#.. ..#.. .###.",
    "2": ".###. #...# ....# ..##. .#... #.... #####",
    "3": "####. ....# ....# .###. ....# ....# ####.",
    "4": "#..#. #..#. #..#. ##### ...#. ...#. ...#.",
    "5": "##### #.... ####. ....# ....# #...# .###.",
    "6": ".###. #.... #.... ####. #...# #...# .###.",
    "7": "##### ....# ...#. ..#.. ..#.. .#... .#...",
    "8": ".###. #...# #...# .###. #...# #...# .###.",
    "9": ".###. #...# #...# .#### ....# ....# .###.",
    ".": "..... ..... ..... ..... ..... ..... .#...",
    "!": ".#... .#... .#... .#... .#... ..... .#...",
    "-": "..... ..... ..... .###. ..... ..... .....",
    "<": "..... ..#.. .#... ##### .#... ..#.. .....",
    ">": "..... ..#.. ...#. ##### ...#. ..#.. .....",
}
NARROW = {"I": 3, ".": 3, "!": 3, " ": 3}


def pixels(text):
    """Places (x, y) of the letters' pixels, and the width of the whole."""
    found, left = set(), 0
    for character in text:
        for y, row in enumerate(LETTERS.get(character, "").split()):
            found |= {(left + x, y) for x, mark in enumerate(row) if mark == "#"}
        left += NARROW.get(character, 5) + 1
    return found, left - 1


def write(text, colour=WHITE):
    """Small letters with a dark line around them."""
    places, width = pixels(text)
    picture = Picture(width + 2, 9)
    for x, y in places:
        picture.put(x + 1, y + 1, colour)
    return picture.outlined(INK)


def write_large(text, ramp, size):
    """Round letters, lit from above; the line around them is as thick as they are large."""
    places, width = pixels(text)
    margin = size // 2 + 3
    picture = Picture(width * size + margin * 2, 7 * size + margin * 2)
    for radius, shades in ((0.62, [INK]), (0.5, None)):
        for x, y in places:
            left, top = margin + (x + 0.5) * size, margin + (y + 0.5) * size
            shade = shades or [ramp[len(ramp) - 1 - min(int(y * len(ramp) / 7), len(ramp) - 1)]]
            thick = size * radius + (2 if shades else 0)
            picture.ball(left, top, thick, thick, shade)
            for dx, dy in ((1, 0), (0, 1), (1, 1), (-1, 1)):
                diagonal = dx and dy and ((x + dx, y) in places or (x, y + dy) in places)
                if (x + dx, y + dy) in places and not diagonal:
                    picture.limb(left, top, left + dx * size, top + dy * size, thick, thick, shade)
    return picture
