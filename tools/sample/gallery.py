"""Turns pictures into image files and the records that show them."""

import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).parent.parent))

from picture import sheet
from records import numbered
from sprite_animation import sprite_animation

WALL, HIT, ATTACK = 0, 1, 2  # the use of a picture's area
FACING_RIGHT, FACING_LEFT, EVERY_WAY = 1 << 6 | 1 << 9 | 1 << 3 | 1 << 8 | 1 << 2, 1 << 4 | 1 << 7 | 1 << 1, 990


class Gallery:
    def __init__(self, folder):
        self.folder, self.images, self.animations, self.tilesets = folder, [], [], []
        self.sprite_files = []

    def add_image(self, name, picture, columns=1, rows=1):
        picture.save(self.folder / "img" / f"{name}.png")
        number = len(self.images) + 1
        file = f"img/{name}.png"
        self.images.append(
            {
                "id": number,
                "name": name,
                "filename": file,
                "srcFilename": file,
                "horzDivCount": columns,
                "vertDivCount": rows,
            }
        )
        return number

    def add_tileset(self, name, tileset):
        """To be called once all tiles are in it."""
        columns = tileset.COLUMNS
        rows = -(-len(tileset.pictures) // columns)
        image = self.add_image(name, sheet(tileset.pictures, columns), columns, rows)
        plain = dict(changeTileType=1, conditionType=0, a=255, r=255, g=255, b=255, memo="", playerMoveType=0)
        plain |= dict(gimmickDescription="", gimmickMemo="")
        self.tilesets.append(
            {
                "id": tileset.number,
                "name": name,
                "tilesetType": 0,
                "imageId": image,
                "memo": "",
                "horzTileCount": columns,
            }
            | {"vertTileCount": rows, "wallSetting": tileset.walls}
            | {"tileData": {str(place): plain | data for place, data in sorted(tileset.data.items())}}
        )

    def add_limbs(self, name, pictures, size, limbs):
        """A sprite-animation file whose parts show these pictures, cells in their order. Every motion lasts 18 frames of
        1/60 s and is there once more, looking left."""
        sheet(pictures).save(self.folder / "img" / f"{name}.png")
        width, height = pictures[0].width, pictures[0].height
        cells = [
            {"map": 0, "rect": [i * width, 0, width, height], **cell} for i, cell in enumerate(limbs["cells"])
        ]
        root = limbs["parts"][0]["name"]
        animations = []
        for motion, parts in limbs["motions"].items():
            mirrored = parts | {root: parts.get(root, {}) | {"scale x": -1}}
            for animation, own in ((motion, parts), (f"{motion} left", mirrored)):
                animations.append({"name": animation, "fps": 60, "frames": 18, "parts": own})
        file = {
            "maps": [{"image": f"{name}.png", "size": [width * len(pictures), height]}],
            "cells": cells,
            "packs": [{"name": name, "parts": limbs["parts"], "animations": animations}],
        }
        (self.folder / "img" / f"{name}.ssbp").write_bytes(sprite_animation(file))
        infos = [
            {"name": animation["name"], "totalFrameCount": 18, "imageWidth": size[0], "imageHeight": size[1]}
            for animation in animations
        ]
        number = len(self.sprite_files) + 1
        self.sprite_files.append(
            {"id": number, "name": name, "filename": f"img/{name}.sspj", "animationInfoList": infos}
        )
        return {"id": number, "size": size}

    def add_animation(self, name, motions, origin, areas=(), both_ways=False, limbs=None):
        """Motions by name: (pictures, seconds for each) or with False at the end when they don't start again. Areas are
        (use, x, y, width, height), of all motions or by the motion's name. Those that look both ways are drawn facing
        right. With limbs their file is shown, and only the number of pictures counts."""
        if limbs:
            width, height = limbs["size"]
            resource = {"id": 1, "image": False, "imageId": limbs["id"]}
        else:
            pictures = [picture for motion in motions.values() for picture in motion[0]]
            width, height = pictures[0].width, pictures[0].height
            image = self.add_image(name, sheet(pictures), len(pictures))
            resource = {"id": 1, "image": True, "imageId": image, "hdivCount": len(pictures), "vdivCount": 1}
        records, first = [], 0
        for motion_name, (frames, seconds, *loops) in motions.items():
            own = areas.get(motion_name, areas[""]) if isinstance(areas, dict) else areas
            ways = ((FACING_RIGHT, False), (FACING_LEFT, True)) if both_ways else ((EVERY_WAY, False),)
            records.append(
                {
                    "name": motion_name,
                    "dispFrameCount300": round(seconds * 300) * len(frames),
                    "infiniteLoop": not loops,
                    "loopCount": 1,
                    "directionList": numbered(
                        {
                            "name": "",
                            "directionBit": bits,
                            "resourceInfoId": 1,
                            "animationName": motion_name + (" left" if flip else "") if limbs else "",
                            "imageWidth": width,
                            "imageHeight": height,
                            "frameList": numbered(show(first + i, seconds, flip) for i in range(len(frames))),
                            "timelineInfoList": numbered(area(*record, width if flip else 0) for record in own),
                        }
                        for bits, flip in ways
                    ),
                }
            )
            first += len(frames)
        self.animations.append(
            {
                "id": len(self.animations) + 1,
                "name": name,
                "type": 0,
                "originType": 3,
                "originX": origin[0],
                "originY": origin[1],
                "resourceInfoList": [resource],
                "motionList": numbered(records),
                "memo": "",
            }
        )
        return self.find(name)

    def add_particles(self, name, *emitters):
        number = len(self.animations) + 1
        particles = {"id": number, "name": name, "type": 2, "memo": "", "particleList": numbered(emitters)}
        self.animations.append(particles | {"motionList": [], "resourceInfoList": []})

    def find(self, name):
        """What definitions need to know of an animation."""
        record = next(record for record in self.animations if record["name"] == name)
        return {"id": record["id"], "motions": {motion["name"]: motion["id"] for motion in record["motionList"]}}


def show(place, seconds, flip):
    return {
        "frameCount300": round(seconds * 300),
        "interpType": 0,
        "scalingX": 100,
        "scalingY": 100,
        "flipX": flip,
        "alpha": 255,
        "r": 255,
        "g": 255,
        "b": 255,
        "imageTileX": place,
        "imageTileY": 0,
    }


def area(use, x, y, width, height, mirrored_in):
    left = mirrored_in - x - width if mirrored_in else x
    key = {"frame": 0, "x": left, "y": y, "width": width, "height": height, "valid": True, "interpType": 0}
    return {"name": "", "timelineType": use, "areaList": [key]}
