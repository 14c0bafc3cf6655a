#!/usr/bin/env python3
"""Writes a small game for the tests into the folder that is named: rooms in which everything that moves, changes the
screen, flies or reacts is at work, each under a name that the tests ask for. Space starts a room's show, Enter leads to
the next room."""

import json
import sys
from pathlib import Path

sys.dont_write_bytecode = True
sys.path.insert(0, str(Path(__file__).parent / "sample"))

from gallery import ATTACK, HIT, WALL, Gallery
from names import CONFIRM, JUMP, MENU, MOVE_LEFT, MOVE_RIGHT
from picture import Picture
from project import input_mapping
from records import *
from scenes import camera, compared_, placement, scene, way
from terrain import TILE, WALL_ALL, Tileset, lay

SCREEN = (640, 360)
HERO, EXHIBIT, TARGET, BALL, BULLET = range(5)  # groups of objects
MOVES, COMMANDS, BULLETS, TILES, VIEW = range(1, 6)  # the rooms
ONCE = dict(targettingType=1, targetObjectId=SELF)
LOOKING_RIGHT = dict(initialDisplayDirectionFlag=True, initialDisplayDirection=90)
GO = [key(JUMP)]


class Game:
    def __init__(self, folder):
        self.gallery = Gallery(folder)
        self.things, self.placements = [], {}
        self.box = self.add_box("box", 24, (90, 160, 220, 255), [WALL, HIT])
        self.ball = self.add_box("ball", 16, (230, 150, 60, 255), [WALL, HIT])
        self.mark = self.add_box("mark", 24, (220, 80, 90, 255), [WALL, HIT])
        self.dot = self.add_box("dot", 8, (250, 240, 120, 255), [WALL, ATTACK])
        self.walker = self.add_box("walker", 24, (120, 200, 120, 255), [WALL, HIT, ATTACK], stamp=4)

    def add_box(self, name, size, colour, areas, stamp=0):
        picture = Picture(size, size, colour)
        for x in range(size // 2, size):  # a darker edge shows how the picture is turned
            picture.put(x, 1, (30, 30, 40, 255))
        whole = [(use, 0, 0, size, size + (stamp if use == ATTACK else 0)) for use in areas]
        return self.gallery.add_animation(name, {"still": ([picture], 1)}, (size // 2, size // 2), whole)

    def define(self, name, group, animation, actions, links=(), **members):
        """The number of a new definition. Nothing gets into its way but tiles."""
        plain = dict(horizontalMove=2, verticalMove=2, diagonalMoveWithPolar=True, hp=100, maxHp=100)
        self.things.append(thing(name, group, animation, actions, list(links), **plain | members))
        return len(self.things)

    def put(self, room, x, y, definition, layer=1):
        self.placements.setdefault(room, []).append(placement(definition, x, y, layer))

    def show(self, room, x, y, name, *commands, then=None, group=EXHIBIT, animation=None, layer=1, **members):
        """An object that carries its commands out when the show starts."""
        actions = {"wait": action("still"), "go": action("still", *commands)}
        links = [link("wait", "go", keys=GO)]
        if then:
            actions["then"] = action("still", then)
            links.append(link("go", "then", lasted(0.5)))
        self.put(room, x, y, self.define(name, group, animation or self.box, actions, links, **members), layer)

    def stand(self, room, x, y, name, group=TARGET, animation=None, **members):
        self.put(room, x, y, self.define(name, group, animation or self.mark, {"stand": action("still")}, **members))


# --- the rooms ---


def template(kind, **fields):
    plain = dict(horizontalMoveStartRight=True, horizontalMoveDuration300=ticks(0.5), horizontalInfinite=False)
    plain |= dict(verticalMoveStartDown=True, verticalMoveDuration300=ticks(0.5), verticalInfinite=False)
    plain |= dict(randomMoveDuration300=ticks(0.4), randomMoveStop300=ticks(0.2), fallFromStep=True, ignoreWall=False)
    plain |= dict(nearObjectGroup=TARGET, apartNearObjectGroup=TARGET, ignoreOtherObjectWallArea=True)
    return command(0, "templateMove", moveType=kind, **plain | fields)


def moves_by_template(game):
    trail = dict(afterimage=True, afterimageCount=6, afterimageInterval=0.08, afterimageDuration300=ticks(0.5))
    trail |= dict(fadeoutAfterimage=True, fadeoutAfterimageStart300=0, fillAfterimage=True)
    trail |= dict(fillAfterimageA=160, fillAfterimageR=255, fillAfterimageG=120, fillAfterimageB=200)
    game.show(MOVES, 80, 64, "to and fro", template(0), **trail)
    game.show(MOVES, 80, 112, "up and down", template(1))
    game.show(MOVES, 320, 160, "bouncing", template(2), horizontalMove=6, verticalMove=6,
              initialDisplayDirectionFlag=True, initialDisplayDirection=45, **trail | dict(fillAfterimage=False))
    game.show(MOVES, 480, 96, "wandering", template(3))
    game.show(MOVES, 200, 260, "coming", template(4))
    game.show(MOVES, 440, 260, "fleeing", template(5))
    game.show(MOVES, 80, 224, "stopping", template(0, horizontalInfinite=True), then=template(6))
    game.stand(MOVES, 360, 260, "goal")


def moves_by_command(game):
    to_point = dict(moveType=0, angle=90, moveDistance=96, useObjectParameter=False, moveDuration300=ticks(0.5))
    game.show(COMMANDS, 80, 64, "sent", command(4, "objectMove", **to_point, dispWhileMoving=True, **ONCE))
    field = dict(directionType=0, angle=90, rectangle=True, rectangleDistance=96, rectangleHeight=48)
    field |= dict(effectDirectionType=0, effectDirection=90, effectValue=4, oneTimeEffect=True)
    field |= dict(targettingType=0, targetObjectGroup=BALL, effectRangeBaseConnectId=-1, connectId=-1)
    game.show(COMMANDS, 80, 112, "magnet", command(5, "objectPushPull", **field))
    game.stand(COMMANDS, 140, 112, "pushed", BALL, game.ball)
    game.stand(COMMANDS, 300, 112, "out of reach", BALL, game.ball)
    game.show(COMMANDS, 80, 160, "to the back", command(7, "layerMove", layerIndex=1))
    down = dict(direction=180, directionId=-3, moveDistance=64, moveDistanceEnabled=True)
    game.show(COMMANDS, 320, 64, "headed", command(38, "directionMove", **down))
    forth = command(39, "forthBackMoveTurn", moveType=1, turnType=0, directionId=-2)
    game.show(COMMANDS, 80, 208, "driven", forth, moveType=1, forwardMove=2, **LOOKING_RIGHT)
    ahead = command(54, "displayDirectionMove", moveDistance=48, distanceOverride=True, reverse=False)
    game.show(COMMANDS, 80, 256, "ahead", ahead, **LOOKING_RIGHT)


def bullets(game):
    flying = {"fly": action("still"), "gone": action("still", VANISH)}
    spent = [link("fly", "gone", hits(ALL_SIDES, **group(TARGET))), link("fly", "gone", touches_wall(ALL_SIDES))]
    bullet = game.define("bullet", BULLET, game.dot, flying, spent, horizontalMove=4, verticalMove=4, minAttack=1,
                         maxAttack=1, hitObjectGroupBit=1 << TARGET)
    ways = {
        "straight": dict(initialBulletLocus=0, setActionDirectionToFireObjectDirection=True),
        "as it looks": dict(initialBulletLocus=1),
        "aimed": dict(initialBulletLocus=2, towardObjectGroupBit=1 << TARGET),
        "fan": dict(fireBulletCount=3, oneDirectionSpreadRange=60),
        "wiper": dict(fireBulletCount=4, oneDirectionSpreadRange=45, oneDirectionSpreadType=1),
        "scattered": dict(fireBulletCount=4, oneDirectionSpreadRange=30, oneDirectionSpreadType=2),
        "at the locked": dict(nextBulletLocus=1, followLockedObjectPerformance=60),
        "homing": dict(nextBulletLocus=2, followObjectInsideCameraPerformance=60,
                       followObjectInsideCameraTargetObjectGroupBit=1 << TARGET),
        "boomerang": dict(nextBulletLocus=3, boomerangTurnDuration300=ticks(0.5), boomerangComebackPerformance=100),
    }
    lock = command(1, "objectLock", objectType=0, objectGroup=TARGET, useType=2, switchId=-1, variableId=-1)
    for lane, (name, fields) in enumerate(ways.items()):
        plain = dict(name=name, bulletObjectId=bullet, bulletChild=False, fireBulletCount=1, bulletInterval300=0)
        plain |= dict(dispBulletCount=0, dispBulletUnlimited=True, initialBulletLocus=3, oneDirectionAngle=90)
        settings = numbered([plain | fields])
        fire = command(9, "bulletFire", bulletId=1, connectId=-1)
        first = [lock] if name == "at the locked" else []
        game.show(BULLETS, 64, 48 + lane * 32, name, *first, fire, fireBulletSettingList=settings, **LOOKING_RIGHT)
    game.stand(BULLETS, 400, 176, "target")


COUNTS = dict(touched=101, left=102, over=103, struck=104, coins=105)  # common variables
LIT = 101  # a common switch


def tiles(game, walls):
    """A row of cells in the floor and above it, for somebody who walks along."""
    gallery, tileset = game.gallery, Tileset(2)
    sparks = dict(emitVolume=20, duration300=ticks(1), lifetime300=ticks(1), direction=0, directionDispersion=60)
    sparks |= dict(speed=80, startSize=6, endSize=2, startAlpha=255, startR=255, startG=200, startB=80, endR=255)
    frame = dict(frameCount300=ticks(1), scalingX=100, scalingY=100, alpha=255, r=255, g=255, b=255)
    image = gallery.add_image("flash", Picture(40, 40, (255, 255, 160, 160)))
    effect, particles = (len(gallery.animations) + i for i in (1, 2))
    gallery.animations += [
        dict(id=effect, name="flash", type=1, originType=1, infiniteLoop=False, loopCount=1,
             frameList=numbered([frame]), resourceInfo=dict(id=1, image=True, imageId=image, hdivCount=1, vdivCount=1)),
        dict(id=particles, name="sparks", type=2, particleList=numbered([sparks])),
    ]
    figure = {"stand": action("still")}
    grown = game.define("grown", TARGET, game.ball, figure)

    def adds(name):
        return change(variableId=COUNTS[name], variableAssignOperator=1, assignValue=1)

    touched, left, over = 1, 2, 3
    coin = dict(playerMoveType=over, assign=[adds("coins")], changeTileType=0, showParticle=True)
    lamp = dict(switchVariableCondition=True, switchVariableConditionList=[compared_(swtch=True, switchId=LIT)])
    egg = dict(timePassed=True, passedTime=ticks(1), appearObject=True, appearObjectId=grown)
    turns_white = dict(changeTileType=2, changeTileX=0)
    lights = [adds("struck"), change(swtch=True, switchId=LIT)]
    cells = [  # column, row, colour, walls, reaction
        (4, 10, (200, 90, 90), WALL_ALL, dict(playerMoveType=touched, assign=[adds("touched")])),
        (6, 10, (90, 200, 90), WALL_ALL,
         dict(playerMoveType=left, assign=[adds("left")], showEffect=True, showEffectId=effect)),
        (8, 9, (90, 90, 220), 0, dict(playerMoveType=over, assign=[adds("over")])),
        (10, 9, (240, 220, 90), 0, coin | dict(showParticleId=particles)),
        (12, 10, (220, 90, 220), WALL_ALL, dict(tileAttackAreaTouched=True, assign=lights)),
        (14, 5, (90, 220, 220), 0, lamp | turns_white),
        (16, 5, (160, 160, 160), 0, egg | turns_white),
    ]
    laid = dict(walls)
    tileset.add(Picture(TILE, TILE, (240, 240, 240, 255)))  # tiles that change get this picture
    for column, row, colour, sides, fields in cells:
        place = tileset.add(Picture(TILE, TILE, (*colour, 255)), sides)
        assign = fields.pop("assign", [])
        tileset.data[place[0]] = dict(gimmickObjectGroupBit=1 << HERO, switchVariableAssign=bool(assign),
                                      switchVariableAssignList=assign) | fields
        lay(laid, tileset, column, row, place)
    gallery.add_tileset("reacting", tileset)
    gallery.tilesets[-1]["tilesetType"] = 1
    stamps = command(8, "attackSetting", attackChange=100, hitTileFlag=True, tileGroupBit=1)
    hero = game.define("hero", HERO, game.walker, {"stand": action("still", stamps)}, leftMoveKeyId=MOVE_LEFT,
                       rightMoveKeyId=MOVE_RIGHT, gravity=100, operatable=True)
    game.put(TILES, 64, 300, hero)
    return laid


FILTER = dict(effectType=9, fillA=255, fillR=255, fillG=60, fillB=60, duration300=0)
SEPIA = dict(effectType=3, sepia=100, duration300=0)
ALL_FILTERS = 0xFFF


def view(game):
    """One object changes the view, a step further with each press of the key."""
    turned = dict(type=1, rotationFlag=True, rotation=20, absoluteRotation=True, flipX=False, flipY=False)
    layer = dict(exceptFlag=False, layerIndex=1)
    steps = {
        "coloured": command(17, "objectFilterEffect", **FILTER),
        "plain": command(18, "objectFilterEffectRemove", removeBit=ALL_FILTERS, duration300=0),
        "sepia": command(19, "sceneEffect", layerIndex=-1, filterEffect=SEPIA),
        "clear": command(20, "sceneEffectRemove", layerIndex=-1, removeBit=ALL_FILTERS, duration300=0),
        "upward": command(21, "sceneGravityChange", gravity=100, direction=0, duration300=0, durationUnlimited=True),
        "turned": command(23, "sceneRotateFlip", **turned, duration300=30),
        "wide": command(24, "cameraAreaChange", xRate=1.5, yRate=1.5, duration300=30),
        "slow": command(33, "gameSpeedChange", gameSpeed=50, durationUnlimited=True, targetObject=True,
                        targettingType=0, targetObjectGroup=0),
        "shaken": command(43, "sceneShake", duration300=ticks(1), interval300=30, height=16, width=8),
        "hidden": command(46, "layerHide", **layer),
        "shown": command(47, "layerShow", **layer),
        "stopped": command(48, "layerDisable", **layer),
        "woken": command(49, "layerEnable", **layer),
        "menu": command(52, "menuShow", layerId=1, useEffect=True, effectType=0, fadein=True, duration300=30),
        "closed": command(53, "menuHide", useEffect=True, effectType=0, fadeout=True, duration300=30,
                          disableObjects=True),
        "over": command(35),
    }
    names = ["start", *steps]
    actions = {"start": action("still")} | {name: action("still", step) for name, step in steps.items()}
    links = [link(now, then, keys=GO) for now, then in zip(names, names[1:])]
    game.put(VIEW, 320, 160, game.define("director", EXHIBIT, game.box, actions, links))
    patrol = game.define("patrol", EXHIBIT, game.mark, {"go": action("still", template(0))})
    game.put(VIEW, 200, 80, patrol, layer=2)
    game.stand(VIEW, 480, 160, "falling", BALL, game.ball, gravity=100)


# --- all together ---


def room(game, number, name, tiles):
    parts = [camera(initialPlayerPosition=False, followTargetType=0, scaleToShowAllPlayers=False)]
    return scene(
        number,
        name,
        bgColorR=40,
        bgColorG=44,
        bgColorB=60,
        layer1={"name": "Front", "tile": tiles},
        layer2={"name": "Back", "tile": {}},
        limitAreaWidth=SCREEN[0],
        limitAreaHeight=SCREEN[1],
        scenePartList=numbered(parts + game.placements[number]),
    )


def project(folder):
    game = Game(folder)
    stone, walls = Tileset(1), {}
    block = stone.add(Picture(TILE, TILE, (70, 76, 96, 255)), WALL_ALL)
    for column in range(20):
        for row in range(12):
            if column in (0, 19) or row in (0, 10, 11):
                lay(walls, stone, column, row, block)
    game.gallery.add_tileset("stone", stone)

    moves_by_template(game)
    moves_by_command(game)
    bullets(game)
    reacting = tiles(game, walls)
    view(game)
    sign = game.define("sign", EXHIBIT, game.mark, {"stand": action("still")})
    signs = numbered([placement(sign, 320, 60, 1)])
    menu = scene(MENU, "Menus", gravityAccel=0, layer1={"name": "Menu", "tile": {}}, scenePartList=signs)

    rooms = [MOVES, COMMANDS, BULLETS, TILES, VIEW]
    flow = [way(-1, MOVES, seconds=0)]
    flow += [way(here, there, keys=[key(CONFIRM)], seconds=0) for here, there in zip(rooms, rooms[1:])]
    flow.append(way(VIEW, MOVES, seconds=0) | {"sceneTerminated": True})
    names = ["moves", "commands", "bullets", "tiles", "view"]
    information = dict(title="Gallery", author="", genre="", description="", language=["en_US"])
    plain = dict(initialValue=0, toBeSaved=True, memo="")
    return dict(
        gameInformation=information,
        gameIcon="",
        gameType=0,
        playerCount=1,
        tileWidth=TILE,
        tileHeight=TILE,
        screenWidth=SCREEN[0],
        screenHeight=SCREEN[1],
        magnifyWindow=True,
        windowMagnification=2,
        inputMapping=input_mapping(),
        objectGroup=["hero", "exhibit", "target", "ball", "bullet"],
        imageList=game.gallery.images,
        tilesetList=game.gallery.tilesets,
        animationList=game.gallery.animations,
        objectList=numbered(game.things),
        sceneList=[room(game, i, name, reacting if i == TILES else walls) for i, name in zip(rooms, names)] + [menu],
        variableList=[dict(id=number, name=name, **plain) for name, number in COUNTS.items()],
        switchList=[dict(id=LIT, name="lit", **plain | dict(initialValue=False))],
        transitionFlow=dict(
            flowScreenList=[dict(id=i, scene=True, sceneMenuId=i) for i in [-1, *rooms]], flowLinkList=numbered(flow)
        ),
        transitionPortalList=[],
        playerCharacter=[[], [], [], []],
    )


folder = Path(sys.argv[1])
document = folder / "data/project.json"
document.parent.mkdir(parents=True, exist_ok=True)
document.write_text(json.dumps(project(folder), indent=1) + "\n")
