#!/usr/bin/env python3
"""Writes sprite-animation files (.ssbp) from a readable description.

    sprite_animation.py hero.json hero.ssbp        "-" reads the description from the standard input

The description is JSON; everything but names may be left out:

    {"images": "",                                 the pictures' folder; empty: that of the file
     "maps": [{"image": "hero.png", "size": [64, 64], "wrap": 0, "filter": 0}],
     "cells": [{"map": 0, "rect": [0, 0, 16, 16], "pivot": [0, 0]}],
     "packs": [{"name": "hero",
       "parts": [{"name": "root"}, {"name": "arm", "parent": "root", "type": "plain", "blend": "mix",
                  "masked": false, "instance": "pack/animation", "effect": "name"}],
       "animations": [{"name": "run", "fps": 30, "frames": 10, "start": 0, "end": 9,
         "order": ["root", "arm"],                 what is drawn first stands first
         "parts": {"arm": {"cell": 0, "x": 5, "rotation": {"0": -40, "5": 40, "9": -40}}}}]}],
     "effects": [{"name": "sparks", "scale": [100, 100], "seed": 7,
       "nodes": [{"parent": -1}, {"parent": 0, "emitter": true, "cell": 0, "add": true,
                  "elements": [["basic", 0, 50, 1, 1, 30, 2, 4, 10, 20, 0, 60]]}]}]}

A part's value is a number, a list with one for each frame (null: the default), or key frames with straight lines between
them. The values are those of VALUES below, "instance" and "effect" with theirs as a list, "corners" (four [x, y]),
"colors" ({"blend": "mix", "all": [share, r, g, b, a]} or "each": four [r, g, b, a]), "points" of a mesh, "flip" ("x",
"y", "xy") and "hidden". "defaults" beside "parts" holds values that no frame names. A part of type "mesh" has its
"mesh" in the animation's "meshes": {"arm": {"bound": false, "texture": [[u, v], ...], "triangles": [[0, 1, 2]]}}.
"""

import json
import struct
import sys

TYPES = {"plain": 0, "effect": 2, "instance": 3, "mesh": 6, "mask": 9}
BLENDS = ["mix", "multiply", "add", "subtract", "alpha multiply", "screen", "exclusion", "invert"]

# Each value's name, its flag in a frame, its format there, its place in the defaults and its default. The order is that
# of the values in a frame.
VALUES = {
    "cell": (0x8, "h", 14, -1),
    "x": (0x10, "f", 24, 0),
    "y": (0x20, "f", 28, 0),
    "z": (0x40, "f", 32, 0),
    "pivot x": (0x80, "f", 36, 0),
    "pivot y": (0x100, "f", 40, 0),
    "rotation x": (0x200, "f", 44, 0),
    "rotation y": (0x400, "f", 48, 0),
    "rotation": (0x800, "f", 52, 0),
    "scale x": (0x1000, "f", 56, 1),
    "scale y": (0x2000, "f", 60, 1),
    "local scale x": (0x4000, "f", 64, 1),
    "local scale y": (0x8000, "f", 68, 1),
    "opacity": (0x10000, "H", 16, 255),
    "local opacity": (0x20000, "H", 18, 255),
    "width": (0x100000, "f", 72, 1),
    "height": (0x200000, "f", 76, 1),
    "shift u": (0x400000, "f", 80, 0),
    "shift v": (0x800000, "f", 84, 0),
    "texture rotation": (0x1000000, "f", 88, 0),
    "texture scale u": (0x2000000, "f", 92, 1),
    "texture scale v": (0x4000000, "f", 96, 1),
    "mask threshold": (0x10000000, "H", 20, 255),
}
INSTANCE, EFFECT, CORNERS, COLORS = 0x40000000, 0x80000000, 0x80000, 0x40000
WHOLE = ("cell", "opacity", "local opacity", "mask threshold")  # numbers

# Number and values of each element: i whole numbers, f other numbers, c colours [r, g, b, a].
ELEMENTS = {
    "basic": (1, "iiiiiffiiff"),
    "seed": (2, "i"),
    "delay": (3, "i"),
    "gravity": (4, "ff"),
    "position": (5, "ffff"),
    "rotation": (6, "ffff"),
    "rotation change": (7, "ff"),
    "end speed": (8, "ff"),
    "tangential": (9, "ff"),
    "color": (10, "cc"),
    "end color": (11, "cc"),
    "fade": (12, "ff"),
    "size": (13, "ffffff"),
    "end size": (14, "ffffff"),
    "point": (15, "fff"),
    "turn": (16, "f"),
    "infinite": (17, ""),
}


class File:
    """Bytes that are filled in as it grows: whoever refers to something writes that first."""

    def __init__(self, header_size):
        self.bytes = bytearray(header_size)
        self.texts = {}

    def add(self, data):
        place = len(self.bytes)
        self.bytes += data
        return place

    def text(self, text):
        if text not in self.texts:
            self.texts[text] = self.add(text.encode() + b"\0")
        return self.texts[text]


def packed_color(red, green, blue, alpha):
    return struct.pack("<4B", blue, green, red, alpha)


def value_at(value, frame):
    """None where nothing is said."""
    if isinstance(value, list):
        return value[frame] if frame < len(value) else None
    if not isinstance(value, dict):
        return value
    keys = sorted((int(key), number) for key, number in value.items())
    before = [key for key in keys if key[0] <= frame] or keys[:1]
    after = [key for key in keys if key[0] > frame]
    (start, first), (end, last) = before[-1], after[0] if after else before[-1]
    return first if end <= start else first + (last - first) * max(frame - start, 0) / (end - start)


def sized(part, frame, default_cell, cells):
    """Pivots are a share of the size, so a cell of another size than the default one brings its own."""
    cell = value_at(part.get("cell"), frame)
    if cell is None or default_cell is None or cells[cell]["rect"][2:] == cells[default_cell]["rect"][2:]:
        return part
    width, height = cells[cell]["rect"][2:]
    return {"width": width, "height": height} | part


def frame_record(number, part, frame):
    flags, more_flags, body = 0, 0, b""
    for name, (flag, layout, _, _) in VALUES.items():
        value = value_at(part.get(name), frame)
        if value is not None:
            flags |= flag
            body += struct.pack("<" + layout, round(value) if name in WHOLE else value)
    if "instance" in part:
        flags |= INSTANCE
        body += struct.pack("<iiiifi", *part["instance"])
    if "effect" in part:
        flags |= EFFECT
        body += struct.pack("<iifi", *part["effect"])
    if "corners" in part:
        flags |= CORNERS
        body += struct.pack("<H8f", 15, *(number for corner in part["corners"] for number in corner))
    if "colors" in part:
        flags |= COLORS
        colors = part["colors"]
        blend = BLENDS.index(colors["blend"])
        if "all" in colors:
            share, *color = colors["all"]
            body += struct.pack("<Hf", blend | 0x1000, share) + packed_color(*color)
        else:
            body += struct.pack("<H", blend | 0x0F00)
            body += b"".join(struct.pack("<f", 1) + packed_color(*color) for color in colors["each"])
    if "points" in part:
        more_flags = 1
        body += b"".join(struct.pack("<3f", *point) for point in part["points"])
    flags |= 1 if value_at(part.get("hidden", False), frame) else 0
    flip = part.get("flip", "")
    flags |= (2 if "x" in flip else 0) | (4 if "y" in flip else 0)
    return struct.pack("<hII", number, flags, more_flags) + body


def default_record(values, cells):
    record = bytearray(144)
    for name, (_, layout, place, default) in VALUES.items():
        struct.pack_into("<" + layout, record, place, values.get(name, default))
    if "width" not in values and "cell" in values:  # pivots are a share of the cell's size
        struct.pack_into("<ff", record, 72, *cells[values["cell"]]["rect"][2:])
    struct.pack_into("<iiiifi", record, 104, *values.get("instance", (0, 0, 0, 1, 1, 0)))
    struct.pack_into("<iifi", record, 128, *values.get("effect", (0, 0, 1, 0)))
    return bytes(record)


def add_offsets(file, offsets):
    return file.add(struct.pack(f"<{len(offsets)}i", *offsets))


def animation_record(file, animation, names, cells):
    parts = animation.get("parts", {})
    frame_count = animation.get("frames", 1)
    defaults = animation.get("defaults", {})
    first_cells = [value_at(parts.get(name, {}).get("cell"), 0) for name in names]
    values = [
        ({} if cell is None else {"cell": cell}) | defaults.get(name, {}) for name, cell in zip(names, first_cells)
    ]
    defaults_place = file.add(b"".join(default_record(own, cells) for own in values))
    order = animation.get("order", names)

    def part_record(name, frame):
        index = names.index(name)
        return frame_record(index, sized(parts.get(name, {}), frame, values[index].get("cell"), cells), frame)

    frames = [file.add(b"".join(part_record(name, frame) for name in order)) for frame in range(frame_count)]
    points, triangles = [], []
    for name in names:
        mesh = animation.get("meshes", {}).get(name, {"texture": [], "triangles": []})
        points.append(file.add(struct.pack("<ii", mesh.get("bound", False), len(mesh["texture"]))))
        file.add(b"".join(struct.pack("<ff", *point) for point in mesh["texture"]))
        triangles.append(file.add(struct.pack("<i", len(mesh["triangles"]))))
        file.add(b"".join(struct.pack("<3i", *triangle) for triangle in mesh["triangles"]))
    return struct.pack(
        "<7i4h16x",
        file.text(animation["name"]),
        defaults_place,
        add_offsets(file, frames),
        0,
        0,
        add_offsets(file, points),
        add_offsets(file, triangles),
        animation.get("start", 0),
        animation.get("end", frame_count - 1),
        frame_count,
        animation.get("fps", 30),
    )


def pack_record(file, pack, cells):
    names = [part["name"] for part in pack["parts"]]
    parts = b"".join(
        struct.pack(
            "<i6hiii2h",
            file.text(part["name"]),
            index,
            names.index(part["parent"]) if "parent" in part else 0 if index else -1,
            TYPES[part.get("type", "instance" if "instance" in part else "effect" if "effect" in part else "plain")],
            0,
            BLENDS.index(part.get("blend", "mix")),
            0,
            file.text(part.get("instance", "")),
            file.text(part.get("effect", "")),
            0,
            part.get("masked", False),
            0,
        )
        for index, part in enumerate(pack["parts"])
    )
    animations = b"".join(animation_record(file, animation, names, cells) for animation in pack["animations"])
    return struct.pack(
        "<3i2h", file.text(pack["name"]), file.add(parts), file.add(animations), len(names), len(pack["animations"])
    )


def element_record(name, *values):
    number, layout = ELEMENTS[name]
    formats = {"i": lambda v: struct.pack("<i", v), "f": lambda v: struct.pack("<f", v), "c": lambda v: packed_color(*v)}
    return struct.pack("<i", number) + b"".join(formats[kind](value) for kind, value in zip(layout, values, strict=True))


def effect_record(file, effect):
    nodes = b""
    for index, node in enumerate(effect["nodes"]):
        elements = [file.add(element_record(*element)) for element in node.get("elements", [])]
        nodes += struct.pack(
            "<6hi",
            index,
            node.get("parent", -1),
            1 if node.get("emitter") else 2,
            node.get("cell", -1),
            node.get("add", False),
            len(elements),
            add_offsets(file, elements),
        )
    scale = effect.get("scale", (100, 100))
    seed = effect.get("seed")
    return struct.pack(
        "<i6hi",
        file.text(effect["name"]),
        effect.get("fps", 30),
        seed is not None,
        seed or 0,
        *scale,
        len(effect["nodes"]),
        file.add(nodes),
    )


def sprite_animation(description):
    """The file's bytes."""
    file = File(34)
    maps, cells = description.get("maps", []), description.get("cells", [])
    map_places = [
        file.add(struct.pack("<ii4h", file.text(""), file.text(map["image"]), index, map.get("wrap", 0), map.get("filter", 0), 0))
        for index, map in enumerate(maps)
    ]
    cell_records = b""
    for cell in cells:
        left, top, width, height = cell["rect"]
        whole_width, whole_height = maps[cell["map"]]["size"]
        cell_records += struct.pack(
            "<ii3h2Hh6f",
            file.text(""),
            map_places[cell["map"]],
            0,
            left,
            top,
            width,
            height,
            0,
            *cell.get("pivot", (0, 0)),
            left / whole_width,
            top / whole_height,
            (left + width) / whole_width,
            (top + height) / whole_height,
        )
    packs = [pack_record(file, pack, cells) for pack in description.get("packs", [])]
    effects = [effect_record(file, effect) for effect in description.get("effects", [])]
    struct.pack_into(
        "<4i3h",
        file.bytes,
        12,
        file.text(description.get("images", "")),
        file.add(cell_records),
        file.add(b"".join(packs)),
        file.add(b"".join(effects)),
        len(cells),
        len(packs),
        len(effects),
    )
    return bytes(file.bytes)


if __name__ == "__main__":
    source, target = sys.argv[1:]
    with sys.stdin if source == "-" else open(source, encoding="utf-8") as text:
        description = json.load(text)
    with open(target, "wb") as output:
        output.write(sprite_animation(description))
