"""The scenes with their layers, and the ways that lead from one to another."""

from colours import EARTH, GRASS
from levels import FENCE, PLACED
from names import *
from picture import Picture
from records import change, numbered, ticks
from scenery import hills, sky, woods
from terrain import TILE, Tileset, WALL_ALL, lay, lay_ground, lay_water, slopes

SCREEN = (640, 360)
WIDEST = 960  # width that the camera shows in its widest view
GRAVITY = 0.32  # pixels per frame and frame


def cut(picture, tileset, top, columns):
    """A picture that repeats from left to right, as tiles of a layer. Its lowest row goes on downwards."""
    tiles, count = {}, picture.width // TILE
    places = [
        [tileset.add(picture.cut(column * TILE, row * TILE, TILE, TILE)) for column in range(count)]
        for row in range(-(-picture.height // TILE))
    ]
    for row, line in enumerate(places + places[-1:] * 4):
        for column in range(columns):
            lay(tiles, tileset, column, top + row, line[column % count])
    return tiles


class Landscape:
    """What lies behind a level. Each layer has a share of the camera's way, in percent."""

    def __init__(self, gallery, name, weather, number, stars=False):
        self.image = gallery.add_image(f"{name}_sky", sky(weather, stars))
        self.layers = []
        pictures = (
            (60, woods(weather.trees, 1280, 384, 285)),
            (35, hills(weather.near, 960, 384, 232, ((2, 18, 2), (3, 9, 0), (8, 3, 1)), 40)),
            (18, hills(weather.far, 960, 384, 190, ((1, 22, 0), (3, 12, 1), (7, 4, 2)))),
        )
        for i, (speed, picture) in enumerate(pictures):
            tileset = Tileset(number + i)
            columns = -(-(WIDEST + SCREEN[0] * 5 * speed // 100) // TILE)  # for levels of six screens
            tiles = cut(picture, tileset, SCREEN[1] * speed // 100 // TILE, columns)
            gallery.add_tileset(f"{name}_{('woods', 'hills', 'ridge')[i]}", tileset)
            self.layers.append((speed, tiles))


def scene(number, name, **members):
    plain = dict(horzScreenCount=1, vertScreenCount=1, tileset=[], memo="", playBgmType=0, bgmId=-1, loopBgmFlag=False)
    plain |= dict(
        bgColorR=93, bgColorG=159, bgColorB=214, setBgImageFlag=False, gravityAccel=GRAVITY, gravityDirection=180
    )
    plain |= dict(initialMenuLayerId=-1, scenePartList=[], objectSingleIdHash={}, sceneFilterEffectList=[])
    return {"id": number, "name": name} | plain | members


def behind(landscape):
    """The members of a scene that show a landscape behind its two front layers."""
    speeds = [100, 100] + [speed for speed, _ in landscape.layers]
    members = {
        f"layer{i}": {"name": f"Landscape {i}", "tile": tiles} for i, (_, tiles) in enumerate(landscape.layers, 3)
    }
    members |= dict(setBgImageFlag=True, bgImageId=landscape.image, bgImagePlacement=0, bgImageMoveSpeed=0.12)
    members |= dict(bgImageMoveDirection=270, bgMoveSpeed=6, bgMoveSpeedY=0, layerMoveSpeed=speeds)
    return members


def placement(thing, x, y, layer=2, **members):
    plain = dict(
        partType=0, layerIndex=layer - 1, visible=True, locked=False, priority=0, initialActionId=-1, rotation=0
    )
    plain |= dict(scalingX=100, scalingY=100, courseScenePartId=-1, courseStartPointId=-1, name="")
    return {"objectId": thing, "x": x, "y": y} | plain | members


def others(kind, member, **fields):
    plain = dict(partType=2, layerIndex=1, visible=True, locked=False, priority=0, name="")
    return plain | {"othersType": kind, member: fields}


def camera(**members):
    plain = dict(
        initialPlayerPosition=True, x=0, y=0, width=SCREEN[0], height=SCREEN[1], followTargetType=1, objectId=-1
    )
    plain |= dict(courseScenePartId=-1, startPointId=-1, scrollToShowAllPlayers=False, scaleToShowAllPlayers=True)
    return others(
        0, "camera", **plain | dict(maxScaling=150, switchObjectId=0, switchQualifierId=-1, switchId=10) | members
    )


def slope(x1, y1, x2, y2):
    return others(
        4,
        "slope",
        startX=x1,
        startY=y1,
        endX=x2,
        endY=y2,
        passableFromUpper=False,
        passableFromLower=True,
        objectGroupBit=1023,
    )


def standing_camera(**members):
    """Shows the lower left screen of a scene; not even players make it move."""
    return camera(initialPlayerPosition=False, y=SCREEN[1], followTargetType=0, scaleToShowAllPlayers=False, **members)


def level(
    gallery, number, name, lines, landscape, parts=(), view=None, menu_layer=1, grass=GRASS, earth=EARTH, **members
):
    """A scene of two screens' height with the ground of a map and what the map places on it."""
    tileset = Tileset(100 + number)
    ground, water = lay_ground(lines, tileset, grass, earth), lay_water(lines, tileset)
    fence = tileset.add(Picture(TILE, TILE), WALL_ALL)
    tileset.data[fence[0] + fence[1] * tileset.COLUMNS] = {"tileGroup": 1}
    parts = [view or camera(), *parts] + [slope(*ends) for ends in slopes(lines)]
    for row, line in enumerate(lines):
        for column, cell in enumerate(line):
            if cell == FENCE:
                lay(ground, tileset, column, row, fence)
            if cell in PLACED:
                thing, x, y, more = PLACED[cell]
                parts.append(placement(thing, column * TILE + x, row * TILE + y, **more))
    gallery.add_tileset(f"{name}_ground", tileset)
    width = len(lines[0]) * TILE
    return scene(
        number,
        name,
        horzScreenCount=width // SCREEN[0],
        vertScreenCount=2,
        **behind(landscape),
        layer1={"name": "Water", "tile": water},
        layer2={"name": "Ground", "tile": ground},
        limitAreaWidth=width,
        limitAreaHeight=2 * SCREEN[1],
        initialMenuLayerId=menu_layer,
        scenePartList=numbered(parts),
        **members,
    )


def menu():
    """What lies over the scenes, by the number of its layer."""
    middle = SCREEN[0] // 2
    sparks = [(SPARK_SIGN, 584, 20)]
    layers = {
        PLAY_MENU: [(HEART_1 + i, 20 + i * 22, 20) for i in range(3)] + sparks + [(KEEPER, middle, 20), (PAUSE, middle, 110)],
        TITLE_MENU: [(TITLE, middle, 96), (PRESS_KEY, middle, 190), (RETURN, middle, 222)]
        + [(RUNNER, 220, 312), (LANGUAGE_CHOICE, 580, 20), (KEY_HINTS, middle, 343)],
        WON_MENU: [(HEADLINE_WON, middle, 80), (PRESS_KEY, middle, 334)] + sparks,
        LOST_MENU: [(HEADLINE_LOST, middle, 100), (PRESS_KEY, middle, 170)],
    }
    parts = [placement(thing, x, y, layer) for layer, places in layers.items() for thing, x, y in places]
    tiles = {f"layer{layer}": {"name": f"Menu {layer}", "tile": {}} for layer in layers}
    return scene(MENU, "Menus", gravityAccel=0, scenePartList=numbered(parts), **tiles)


# --- ways ---


def assign_switch(number, on):
    return change(swtch=True, switchId=number, switchValue=0 if on else 1)


def assign_variable(number, value, operator=0):
    return change(variableId=number, assignValue=value, variableAssignOperator=operator)


def copy_variable(number, source):
    return change(variableId=number, variableAssignValueType=1, assignVariableId=source)


def if_switch(number):
    return compared_(swtch=True, switchId=number)


def if_variable(number, operator, value):
    return compared_(variableId=number, compareOperator=operator, comparedValue=value)


def compared_(**fields):
    plain = dict(swtch=False, switchObjectId=0, switchQualifierId=-1, switchId=0, switchValue=0, variableObjectId=0)
    plain |= dict(variableQualifierId=-1, variableId=0, compareOperator=2, compareValueType=0, comparedValue=0)
    return plain | dict(comparedVariableObjectId=0, comparedVariableQualifierId=-1, comparedVariableId=0) | fields


def effects(effect, seconds, then=(), music=True, noise=-1):
    """What is seen and heard of a change of scenes, and the switches and variables that change with it. The music fades
    out and that of the next scene begins, unless it is to go on."""
    settings = {}
    for half, change_music in (("preMove", 1), ("postMove", 2)):
        settings |= {f"{half}Effect": effect, f"{half}Duration300": ticks(seconds)}
        settings |= {f"{half}BgmChangeType": change_music if music else 3, f"{half}BgmChangeTiming": 0 if music else 2}
        settings |= {f"{half}BgmFadeout": music, f"{half}BgmId": -1, f"{half}BgmLoop": False}
        settings |= {f"{half}PlaySe": False, f"{half}SeId": -1}
    settings |= dict(preMovePlaySe=noise > 0, preMoveSeId=noise)
    return settings | dict(
        postMoveChangeSwitchVariable=bool(then),
        postMoveSwitchVariableAssignList=list(then),
        postMoveExecuteObjectAction=False,
    )


def way(source, target, *, keys=(), after=None, when=(), then=(), effect=1, seconds=0.4, music=True, noise=-1):
    """Leads from one scene to another once all that is asked for holds; then it changes switches and variables."""
    return effects(effect, seconds, then, music, noise) | dict(
        typeIdPair=[[0, source], [0, target]],
        priority=0,
        startPointGroup=0,
        memo="",
        changeConditionType=0,
        noInput=False,
        useInput=bool(keys),
        inputConditionList=numbered(keys),
        sceneTerminated=False,
        timeElapsed=after is not None,
        timeElapsed300=ticks(after or 0),
        switchVariableChanged=bool(when),
        switchVariableConditionList=list(when),
    )


def passage(name, scene_number, source, target, effect, seconds, noise):
    """A portal from one area of a scene to another one, and not back. Areas are x, y, width and height."""
    sides = ("x", "y", "width", "height")
    ends = [dict(zip(sides, place), sceneId=scene_number, layerIndex=1) for place in (source, target)]
    plain = dict(preMoveConditionType=1, preMoveConditionDuration300=0, preMoveSwitchVariableCondition=False)
    plain |= dict(preMoveInvalidateTouchedPlayer=True, preMoveKeepDisplay=True, preMoveChangeSwitchVariable=False)
    plain |= dict(preMoveKeyInput=False, preMoveOperationKeyId=0, preMoveTouchedSwitchVariableCondition=False)
    plain |= dict(postMoveShowPlayersInTouchedOrder=False, postMoveShowDuration300=0)
    return dict(
        name=name,
        folder=False,
        reverseMoveSettingSame=True,
        areaSettingList=[
            end | dict(keepHorzPosition=False, keepVertPosition=False, rePortalDirectionBit=0) for end in ends
        ],
        movableList=[True, False],
        moveSettingList=[effects(effect, seconds, music=False, noise=noise) | plain] * 2,
    )
