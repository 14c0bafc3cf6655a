"""Puts the whole project document together."""

from itertools import zip_longest

from gallery import Gallery
from colours import NIGHT_EARTH, NIGHT_GRASS
from effects import darkness
from levels import LEVELS
from names import *
from jukebox import fill_jukebox
from objects import all_objects
from records import QUIT, key, numbered
from scenery import DUSK, MORNING
from scenes import *
from story import fonts, texts

FADE_WHITE = 2
# From the spark in the second pond of the meadow, this portal leads high up into the sky. It doesn't scroll there, since
# the hills of the upper view would end in a straight line on the sky of the lower one.
WHIRL = passage("whirl", MEADOW, (1712, 681, 64, 39), (1712, 160, 64, 64), FADE_WHITE, 0.4, WHIRL_NOISE)

TITLE_SECONDS = 28  # until the view has passed the whole landscape


def flow():
    begin = [key(CONFIRM) | {"condAnd": False}, key(JUMP)]
    fresh = [assign_switch(number, False) for number in (GOAL_REACHED, LEAVE, LOST, GIVEN_UP)]
    first = fresh + [assign_variable(number, value) for number, value in ((SPARKS, 0), (BROUGHT, 0), (LEVEL, 1))]
    again = fresh + [copy_variable(SPARKS, BROUGHT)]  # the sparks of the level are there again
    return [
        way(START, TITLE_SCENE, seconds=0),
        way(TITLE_SCENE, TITLE_SCENE, keys=[key(CANCEL)], then=[assign_switch(QUIT, True)]),
        way(TITLE_SCENE, MEADOW, keys=begin, then=first, noise=BEGIN_NOISE),
        way(TITLE_SCENE, TITLE_SCENE, after=TITLE_SECONDS, music=False),
        way(
            MEADOW,
            RUINS,
            when=[if_switch(LEAVE)],
            then=fresh + [copy_variable(BROUGHT, SPARKS), assign_variable(LEVEL, 2)],
        ),
        way(RUINS, WON, when=[if_switch(LEAVE)], then=fresh),
        way(MEADOW, LOST_SCENE, when=[if_switch(LOST)], then=fresh),
        way(RUINS, LOST_SCENE, when=[if_switch(LOST)], then=fresh),
        way(MEADOW, TITLE_SCENE, when=[if_switch(GIVEN_UP)], then=fresh),
        way(RUINS, TITLE_SCENE, when=[if_switch(GIVEN_UP)], then=fresh),
        way(LOST_SCENE, MEADOW, keys=begin, when=[if_variable(LEVEL, 2, 1)], then=again, noise=BEGIN_NOISE),
        way(LOST_SCENE, RUINS, keys=begin, when=[if_variable(LEVEL, 2, 2)], then=again, noise=BEGIN_NOISE),
        way(LOST_SCENE, TITLE_SCENE, keys=[key(CANCEL)]),
        way(LOST_SCENE, TITLE_SCENE, after=30),
        way(WON, TITLE_SCENE, keys=[key(CANCEL) | {"condAnd": False}, *begin]),
        way(WON, TITLE_SCENE, after=60),
    ]


# Codes of keys: 32 and the letter's code, or the code of a key without a letter.
SPECIAL = 32 + 0x1000000
KEYS = [
    # operation key, keys of the keyboard, inputs of gamepads: with the buttons A and B, with cross and circle, of other
    # kinds
    (MOVE_LEFT, (SPECIAL + 0x12,), (27, 13), (27, 17), (18,)),  # the stick and the cross pad
    (MOVE_RIGHT, (SPECIAL + 0x14,), (25, 11), (25, 15), (19,)),
    (JUMP, (32 + ord(" "), 32 + ord("Z"), SPECIAL + 0x13), (0,), (1,), (0,)),
    (SAVE_KEY, (32 + ord("S"),), (3,), (3,), (3,)),
    (LANGUAGE_KEY, (32 + ord("L"),), (2,), (0,), (2,)),
    (RETURN_KEY, (32 + ord("C"),), (3,), (3,), (3,)),
    (CONFIRM, (SPECIAL + 0x04,), (7,), (9,), (7,)),
    (CANCEL, (SPECIAL + 0x00,), (6,), (8,), (6,)),
]


def input_mapping():
    kinds = "pcInput", "custom1Input", "custom2Input", "diInput"
    rows = [
        {"system": False, "keyId": operation} | dict(zip(kinds, inputs))
        for operation, *devices in KEYS
        for inputs in zip_longest(*devices, fillvalue=-1)
    ]
    return {"inputMappingList": numbered(rows), "operationKeyList": []}


def project(folder):
    gallery = Gallery(folder)
    things = all_objects(gallery)
    morning = Landscape(gallery, "morning", MORNING, 1)
    dusk = Landscape(gallery, "dusk", DUSK, 11, stars=True)
    night = dict(landscape=dusk, grass=NIGHT_GRASS, earth=NIGHT_EARTH, **darkness(65, 1, 2))
    roll = dict(
        screenAutoScroll=True, screenAutoScrollSpeed=1.9, screenAutoScrollDirection=90, screenAutoScrollSwitchId=10
    )
    lanterns = [placement(LIT_LANTERN, x, y) for x, y in ((80, 640), (336, 576), (560, 640))]
    scenes = [
        level(
            gallery,
            TITLE_SCENE,
            "title",
            LEVELS["title"],
            morning,
            view=standing_camera(),
            menu_layer=TITLE_MENU,
            bgmId=TITLE_TUNE,
            loopBgmFlag=True,
            **roll,
        ),
        level(gallery, MEADOW, "meadow", LEVELS["meadow"], morning, bgmId=MEADOW_TUNE, loopBgmFlag=True),
        level(
            gallery,
            RUINS,
            "ruins",
            LEVELS["ruins"],
            parts=[placement(FIREFLIES, x, 660) for x in range(980, 3200, 560)],
            bgmId=RUINS_TUNE,
            loopBgmFlag=True,
            **night,
        ),
        level(
            gallery,
            WON,
            "won",
            LEVELS["won"],
            view=standing_camera(),
            menu_layer=WON_MENU,
            bgmId=WON_TUNE,
            loopBgmFlag=True,
            parts=lanterns + [placement(GLAD_PIP, 296, 576)],
            **night,
        ),
        level(
            gallery,
            LOST_SCENE,
            "lost",
            LEVELS["lost"],
            view=standing_camera(),
            menu_layer=LOST_MENU,
            bgmId=LOST_TUNE,
            parts=[placement(SAD_PIP, 320, 640)],
            **night,
        ),
        menu(),
    ]
    screens = [START, TITLE_SCENE, MEADOW, RUINS, WON, LOST_SCENE]
    variables = {SPARKS: "sparks", LEVEL: "level", LANGUAGE: "language", BROUGHT: "sparks brought"}
    switches = {GOAL_REACHED: "goal reached", LEAVE: "leave", LOST: "lost", GIVEN_UP: "given up", SAVING: "saving"}
    return {
        "gameInformation": {
            "title": "Lantern Hill",
            "author": "",
            "genre": "",
            "description": "",
            "language": ["en_US"],
        },
        "gameIcon": "",
        "gameType": 0,
        "playerCount": 1,
        "tileWidth": TILE,
        "tileHeight": TILE,
        "screenWidth": SCREEN[0],
        "screenHeight": SCREEN[1],
        "screenSettings": 0,
        "magnifyWindow": True,
        "windowMagnification": 2,
        "displayMenuBar": False,
        "displayMousePointer": False,
        "inputMapping": input_mapping(),
        "objectGroup": GROUPS,
        "fontList": fonts(),
        "textList": texts(),
        "imageList": gallery.images,
        "tilesetList": gallery.tilesets,
        "animationList": gallery.animations,
        "soundSetting": {"bgmVolume": 100, "seVolume": 100, "voiceVolume": 100},
        **fill_jukebox(folder),
        "animationOnlyList": gallery.sprite_files,
        "objectList": things,
        "sceneList": scenes,
        "variableList": [
            {"id": i, "name": name, "initialValue": 0, "toBeSaved": True, "memo": ""} for i, name in variables.items()
        ],
        "switchList": [
            {"id": i, "name": name, "initialValue": False, "toBeSaved": i != SAVING, "memo": ""}
            for i, name in switches.items()
        ],
        "transitionFlow": {
            "flowScreenList": [{"id": number, "scene": True, "sceneMenuId": number} for number in screens],
            "flowLinkList": numbered(flow()),
        },
        "transitionPortalList": numbered([WHIRL]),
        "playerCharacter": [[PIP], [], [], []],
    }
