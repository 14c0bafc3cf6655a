#!/usr/bin/env python3
"""Writes the project document of the sample game: sample/Resources/data/project.json."""

import json
from pathlib import Path

SCREEN = (640, 480)
TILE = 32
START_SCREEN, FIELD_SCREEN = 0, 1
FIELD_SCENE = 1
QUIT_GAME = 12  # a switch that every project has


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


def scene_change_effect():
    """One screen follows the other at once, with the music of the new scene."""
    effect = {}
    for half in ("preMove", "postMove"):
        effect |= {
            half + "Effect": 0,
            half + "Duration300": 0,
            half + "BgmChangeType": 0,
            half + "BgmFadeout": False,
            half + "BgmId": -1,
            half + "BgmLoop": False,
            half + "BgmChangeTiming": 0,
            half + "PlaySe": False,
            half + "SeId": -1,
        }
    return effect | {"postMoveChangeSwitchVariable": False, "postMoveExecuteObjectAction": False}


def link(link_id, source, target, **conditions):
    """Leads from one flow screen to another once all conditions hold; at once without any."""
    return (
        {"id": link_id, "typeIdPair": [[0, source], [0, target]], "priority": 0, "startPointGroup": 0, "memo": ""}
        | {"changeConditionType": 0, "noInput": False, "useInput": False, "inputConditionList": []}
        | {"sceneTerminated": False, "timeElapsed": False, "timeElapsed300": 0}
        | {"switchVariableChanged": False, "switchVariableConditionList": []}
        | scene_change_effect()
        | conditions
    )


def turn_on(switch_id):
    """A change of one of the common switches."""
    target = {"ObjectId": 0, "QualifierId": 0, "Id": 0}
    return (
        {"swtch": True, "switchObjectId": 0, "switchQualifierId": 0, "switchId": switch_id, "switchValue": 0}
        | {"variable" + key: value for key, value in target.items()}
        | {"assignVariable" + key: value for key, value in target.items()}
        | {"variableAssignValueType": 0, "variableAssignOperator": 0, "assignValue": 0, "assignScript": ""}
        | {"randomMin": 0, "randomMax": 0}
    )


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
        "flowLinkList": [
            link(1, START_SCREEN, FIELD_SCREEN),
            # Until there is more to do, the game ends after a second.
            link(
                2,
                FIELD_SCREEN,
                FIELD_SCREEN,
                timeElapsed=True,
                timeElapsed300=300,
                postMoveChangeSwitchVariable=True,
                postMoveSwitchVariableAssignList=[turn_on(QUIT_GAME)],
            ),
        ],
    },
    "transitionPortalList": [],
    "playerCharacter": [],
}

target = Path(__file__).parent.parent / "sample/Resources/data/project.json"
target.parent.mkdir(parents=True, exist_ok=True)
target.write_text(json.dumps(project, indent=1) + "\n")
