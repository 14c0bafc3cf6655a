"""What lies over the scenes: hearts, the number of sparks, titles."""

import creatures
from colours import GOLD
from lettering import write, write_large
from names import *
from picture import Picture
from records import *


def hearts(gallery):
    pictures = {
        "full": ([creatures.heart(True)], 1),
        "beat": ([creatures.heart(True, beat) for beat in (0, 1, 2, 1)], 0.1),
        "empty": ([creatures.heart(False)], 1),
    }
    animation = gallery.add_animation("heart", pictures, (10, 10))
    for i in (1, 2, 3):
        yield thing(
            f"Heart {i}",
            THINGS,
            animation,
            {"full": action("beat" if i == 1 else "full"), "empty": action("empty")},
            [link("full", "empty", variable_is(HP, "<", i, PIP)), link("empty", "full", variable_is(HP, ">=", i, PIP))],
        )


def digits(gallery):
    """The picture's frame is the digit."""
    pictures = []
    for digit in "0123456789":
        picture = Picture(16, 20)
        picture.paste(write_large(digit, GOLD[2:], 2), -1, -1)
        pictures.append(picture)
    animation = gallery.add_animation("digit", {"show": (pictures, 1 / 60)}, (0, 0))
    shown = 101
    for name, *sums in (("Tens", variable(FRAME, "/", 10)), ("Ones", variable(FRAME, "%", 10))):
        read = variable(shown, "=", (COMMON, SPARKS)), variable(FRAME, "=", (COMMON, SPARKS)), *sums
        yield thing(
            name,
            THINGS,
            animation,
            {"show": action("show", *read), "again": action("show")},
            [link("show", "again", variable_is(shown, "!=", (COMMON, SPARKS))), link("again", "show")],
            variableList=numbered([{"name": "shown", "initialValue": 0, "toBeSaved": False, "memo": ""}], shown),
        )


def label(gallery, name, picture, **members):
    animation = gallery.add_animation(name, {"show": ([picture], 1)}, (picture.width // 2, picture.height // 2))
    return thing(name, THINGS, animation, {"show": action("show")}, [], **members)


def keeper(gallery):
    """Saves the game when asked to, and says so."""
    note = write("SAVED")
    animation = gallery.add_animation(
        "saved", {"wait": ([Picture(note.width, note.height)], 1), "show": ([note], 1)}, (note.width // 2, 4)
    )
    return thing(
        "Keeper",
        THINGS,
        animation,
        {"wait": action("wait"), "save": action("show", variable(FILE_SLOT, "=", 1, COMMON), switch(SAVE))},
        [link("wait", "save", keys=[key(SAVE_KEY)]), link("save", "wait", lasted(1.2))],
    )


def press_key(gallery):
    text = write_large("PRESS SPACE", GOLD[3:], 2)
    frames = [text, Picture(text.width, text.height)]
    animation = gallery.add_animation("press_key", {"blink": (frames, 0.5)}, (text.width // 2, text.height // 2))
    return thing("Press key", THINGS, animation, {"blink": action("blink")}, [])


def statue(name, animation, motion):
    """Shows one motion of somebody else's pictures."""
    return thing(name, THINGS, animation, {"show": action(motion)}, [], dispPriority=10)
