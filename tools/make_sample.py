#!/usr/bin/env python3
"""Writes the project document of the sample game: sample/Resources/data/project.json."""

import json
from pathlib import Path

SCREEN = (640, 480)
TILE = 32
START_SCREEN, FIELD_SCREEN = 0, 1
FIELD_SCENE = 1


def scene(scene_id, name):
    return {
        "id": scene_id,
        "name": name,
        "horzScreenCount": 1,
        "vertScreenCount": 1,
        "bgColorR": 96,
        "bgColorG": 160,
        "bgColorB": 224,
        "gravityAccel": 9.8,
        "gravityDirection": 180,
        "layer1": {"name": "Layer 1"},
        "scenePartList": [],
    }


project = {
    "gameInformation": {"title": "Sample", "language": ["en_US"]},
    "tileWidth": TILE,
    "tileHeight": TILE,
    "screenWidth": SCREEN[0],
    "screenHeight": SCREEN[1],
    "sceneList": [scene(FIELD_SCENE, "Field")],
    "transitionFlow": {
        "flowScreenList": [
            {"id": START_SCREEN, "scene": True, "sceneMenuId": -1},
            {"id": FIELD_SCREEN, "scene": True, "sceneMenuId": FIELD_SCENE},
        ],
        "flowLinkList": [{"id": 1, "typeIdPair": [[0, START_SCREEN], [0, FIELD_SCREEN]]}],
    },
    "transitionPortalList": [],
    "playerCharacter": [],
}

target = Path(__file__).parent.parent / "sample/Resources/data/project.json"
target.parent.mkdir(parents=True, exist_ok=True)
target.write_text(json.dumps(project, indent=1) + "\n")
