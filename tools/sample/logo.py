"""The player's own mark, shown before every game and as the icon of games without one."""

from colours import INK, STONE, WHITE
from lettering import write_large
from picture import Picture

LANGUAGES = ("en_US", "ja_JP")


def draw_mark(picture, middle):
    picture.ball(middle, 48, 46, 46, [STONE[4]])
    picture.ball(middle, 48, 40, 40, [INK])
    picture.polygon([(middle - 14, 24), (middle + 27, 48), (middle - 14, 72)], WHITE)
    return picture


def logo():
    word = write_large("PLAYER", STONE[2:] + [WHITE], 6)
    picture = draw_mark(Picture(word.width, 110 + word.height), word.width / 2)
    picture.paste(word, 0, 110)
    return picture


def save_logo(folder):
    draw_mark(Picture(96, 96), 48).save(folder / "img" / "icon.png")
    for language in LANGUAGES:
        logo().save(folder / "img" / f"logo_{language}.png")
