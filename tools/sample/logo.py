"""The player's own mark, shown before every game."""

from colours import INK, STONE, WHITE
from lettering import write_large
from picture import Picture

LANGUAGES = ("en_US", "ja_JP")


def logo():
    word = write_large("PLAYER", STONE[2:] + [WHITE], 6)
    picture = Picture(word.width, 110 + word.height)
    middle = word.width / 2
    picture.ball(middle, 48, 46, 46, [STONE[4]])
    picture.ball(middle, 48, 40, 40, [INK])
    picture.polygon([(middle - 14, 24), (middle + 27, 48), (middle - 14, 72)], WHITE)
    picture.paste(word, 0, 110)
    return picture


def save_logo(folder):
    for language in LANGUAGES:
        logo().save(folder / "img" / f"logo_{language}.png")
