"""What lies over the scenes: hearts, the number of sparks, titles."""

import creatures
from colours import GOLD, INK
from lettering import write, write_large
from names import *
from picture import Picture, with_alpha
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


def label(gallery, name, picture, **members):
    animation = gallery.add_animation(name, {"show": ([picture], 1)}, (picture.width // 2, picture.height // 2))
    return thing(name, THINGS, animation, {"show": action("show")}, [], **members)


def spark_sign():
    """A spark in the middle, and room for a number on its right."""
    picture = Picture(88, 24)
    picture.limb(43, 12, 75, 12, 11, 11, [with_alpha(INK, 130)])
    picture.paste(creatures.spark(0), 32, 0)
    return picture


def keeper(gallery):
    """Saves the game when asked to, and says whether that went well: there is a file where none was before. Therefore he
    writes to slot 1 and 2 in turn, and the older file goes when the new one is there. A loaded game goes on in his action
    "write" and has nothing to say."""
    notes = [write("SAVED"), write("NOT SAVED")]
    width, height = notes[1].width, notes[1].height
    pictures = [Picture(width, height) for _ in range(3)]
    for picture, note in zip(pictures[1:], notes):
        picture.paste(note, (width - note.width) // 2, 0)
    motions = {name: ([picture], 1) for name, picture in zip(("wait", "saved", "failed"), pictures)}
    animation = gallery.add_animation("saved", motions, (width // 2, 4))
    exists = switch_is(True, FILE_EXISTS)

    def slot(operator, value):
        return variable(FILE_SLOT, operator, value, COMMON)

    actions = {
        "wait": action("wait"),
        "first": action("wait", slot("=", 1), switch(SAVING)),
        "second": action("wait", slot("=", 2), switch(DELETE)),
        "write": action("wait", switch(SAVE)),
        "saved": action("saved", sound(SAVED_NOISE), slot("*", -1), slot("+", 3), switch(DELETE)),
        "failed": action("failed", sound(FAILED_NOISE)),
    }
    links = [
        link("wait", "first", keys=[key(SAVE_KEY)]),
        link("first", "second", lasted(0.05), exists),
        link("second", "failed", lasted(0.05), exists),
        link("first second", "write", lasted(0.05)),
        link("write", "wait", switch_is(False, SAVING)),
        link("write", "saved", lasted(0.05), exists),
        link("write", "failed", lasted(0.05)),
        link("saved failed", "wait", lasted(1.2)),
    ]
    return thing("Keeper", THINGS, animation, actions, links)


def pause(gallery):
    """Stops the level, until the player goes on or leaves it."""
    board = Picture(150, 70)
    board.box(0, 0, board.width, board.height, with_alpha(INK, 235))
    title = write_large("PAUSED", GOLD[1:], 2)
    lines = [(title, 6), (write("SPACE - GO ON"), 38), (write("ESC - TO THE TITLE"), 53)]
    for picture, top in lines:
        board.paste(picture, (board.width - picture.width) // 2, top)
    motions = {"hidden": ([Picture(board.width, board.height)], 1), "shown": ([board], 1)}
    animation = gallery.add_animation("paused", motions, (board.width // 2, board.height // 2))
    actions = {
        "play": action("hidden"),
        "pause": action("shown", sound(PAUSE_NOISE), layers(False)),
        "go-on": action("hidden", wait(0.15), layers(True)),  # or Pip would jump at the same key
        "leave": action("shown", switch(GIVEN_UP)),
    }
    links = [
        link("play", "pause", keys=[key(CANCEL)]),
        link("pause", "leave", keys=[key(CANCEL)]),
        link("pause", "go-on", keys=[key(CONFIRM) | {"condAnd": False}, key(JUMP)]),
        link("go-on", "play", lasted(0.2)),
    ]
    return thing("Pause", THINGS, animation, actions, links)


def press_key(gallery):
    text = write_large("PRESS SPACE", GOLD[3:], 2)
    frames = [text, Picture(text.width, text.height)]
    animation = gallery.add_animation("press_key", {"blink": (frames, 0.5)}, (text.width // 2, text.height // 2))
    return thing("Press key", THINGS, animation, {"blink": action("blink")}, [])


def return_to_saved(gallery):
    """Offers on the title to go on where the game was saved: in slot 1 or 2."""
    text = write("C - GO ON WHERE YOU SAVED")
    motions = {"hidden": ([Picture(text.width, text.height)], 1), "shown": ([text], 1)}
    animation = gallery.add_animation("return", motions, (text.width // 2, 4))
    exists = switch_is(True, FILE_EXISTS)
    actions = {
        "first": action("hidden", variable(FILE_SLOT, "=", 1, COMMON)),
        "second": action("hidden", variable(FILE_SLOT, "=", 2, COMMON)),
        "nothing": action("hidden"),
        "offer": action("shown"),
        "load": action("shown", switch(LOAD)),
    }
    links = [
        link("first second", "offer", lasted(0.05), exists),
        link("first", "second", lasted(0.05)),
        link("second", "nothing", lasted(0.05)),
        link("offer", "load", keys=[key(RETURN_KEY)]),
    ]
    return thing("Return", THINGS, animation, actions, links)


def statue(name, animation, motion, **members):
    """Shows one motion of somebody else's pictures."""
    return thing(name, THINGS, animation, {"show": action(motion)}, [], dispPriority=10, **members)
