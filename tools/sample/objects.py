"""All objects of the game: how they look and what they do."""

from math import sin

import creatures
from colours import GOLD, INK, RED
from gallery import ATTACK, HIT, WALL
from hero import hero_motions
from lettering import write, write_large
from picture import Picture
from records import *

# Groups
PLAYER, ENEMY, FIND, CARRIER, THINGS = range(5)
GROUPS = ["player", "enemy", "find", "carrier", "things"]

# Definitions
PIP, MOSS_BALL, MOTH, SPARK, LIFT, THORNS, GREAT_LANTERN, SKY_LANTERN, PUFF, SIGN = range(1, 11)
FERRY = 13
HEART, TENS, ONES, SPARK_SIGN, KEEPER = 20, 23, 24, 25, 26
TITLE, PRESS_KEY, HEADLINE_WON, HEADLINE_LOST, RUNNER, GLAD_PIP, SAD_PIP, LIT_LANTERN = range(30, 38)

# Common switches and variables
GOAL_REACHED, LEAVE, LOST, ASKED_TO_START = 101, 102, 103, 104
SPARKS = 101

# Operation keys
JUMP, MOVE_UP, MOVE_DOWN, MOVE_LEFT, MOVE_RIGHT, CONFIRM, CANCEL, SAVE_KEY = 1, 9, 10, 11, 12, 26, 27, 3

ABYSS = 690  # below this height one has fallen off the world
HEARTS = 3

ON_GROUND = [touches_wall(DOWN)], [condition(21, "slopeTouched", directionType=0, downwardType=2)], [touches_object(DOWN, **group(CARRIER))]
IN_AIR = no(touches_wall(DOWN)), no(condition(21, "slopeTouched", directionType=0, downwardType=2)), no(touches_object(DOWN, **group(CARRIER)))


def on_ground(*also):
    return either(*([*also, *ground] for ground in ON_GROUND))


def walking():
    return [key(MOVE_LEFT, HELD) | {"condAnd": False}, key(MOVE_RIGHT, HELD)]


def standing():
    return [key(MOVE_LEFT, FREE), key(MOVE_RIGHT, FREE)]


def pip(gallery):
    wall, hit, body = (WALL, 17, 17, 14, 30), (HIT, 18, 19, 12, 25), (ATTACK, 15, 17, 18, 29)
    falling = [wall, (HIT, 18, 17, 12, 18), (ATTACK, 15, 17, 18, 31)]
    pictures = hero_motions()
    animation = gallery.add_animation(
        "pip",
        {
            "idle": (pictures["idle"], 0.2),
            "run": (pictures["run"], 0.06),
            "jump": (pictures["jump"], 0.1),
            "fall": (pictures["fall"], 0.1),
            "hurt": (pictures["hurt"], 0.1),
            "land": (pictures["land"], 0.1),
            "cheer": (pictures["cheer"], 0.1),
            "light": (pictures["light"], 0.08),
            "sad": (pictures["sad"], 0.8),
        },
        (24, 47),
        {"": [wall, hit, body], "fall": falling, "hurt": [wall], "cheer": [wall], "light": [], "sad": [wall]},
        both_ways=True,
    )
    safe_x, safe_y, way_x, way_y, steps = own = range(101, 106)  # safe is where he last stood on firm ground
    remember = variable(safe_x, "=", (SELF, X)), variable(safe_y, "=", (SELF, Y))
    fly_on = [variable(steps, "+", 1)]  # a ninth of the way that is left
    for place, safe, way in ((X, safe_x, way_x), (Y, safe_y, way_y)):
        fly_on += [variable(way, "=", (SELF, safe)), variable(way, "-", (SELF, place)), variable(way, "/", 9)]
        fly_on += [variable(place, "+", (SELF, way))]
    leap = dict(jumpable=True, enableCustomizedJump=True)
    still = dict(ignoreMoveInput=True, moveSpeed=0)
    floating = still | dict(ignoreGravity=True, gravity=100)
    actions = {
        "idle": action("idle"),
        "run": action("run"),
        "land": action("fall", *remember, takeOverMotion=True),  # one frame only
        "jump": action("jump", **leap),
        "edge": action("fall"),  # for a moment it is not too late to jump
        "fall": action("fall"),
        "bounce": action("jump", **leap | dict(jumpSpeed=90)),
        "hurt": action("hurt", jumpable=True, jumpSpeed=60, ignoreMoveInput=True),
        "sunk": action("hurt", variable(HP, "-", 1), variable(steps, "=", 0), **floating),
        "carried": action("light", *fly_on, **floating),
        "carried-on": action("light", *fly_on, **floating),
        "back": action("fall", switch(INVINCIBLE, True, SELF), **still),
        "lost": action("hurt", wait(1.2), switch(LOST), jumpable=True, jumpSpeed=90, **still),
        "cheer": action("cheer", **still),
    }
    alive = "idle run land jump fall bounce hurt"
    links = [
        link(alive + " sunk", "lost", variable_is(HP, "<=", 0)),
        link(alive, "sunk", variable_is(Y, ">", ABYSS)),
        link("idle run land", "cheer", switch_is(True, GOAL_REACHED)),
        link("idle run land jump fall bounce", "hurt", is_hit(ALL_SIDES, **group(ENEMY))),
        link("fall", "bounce", hits(DOWN, **group(ENEMY))),
        link("sunk", "carried", lasted(0.4)),
        link("carried carried-on", "back", variable_is(steps, ">", 45)),
        link("carried", "carried-on"),
        link("carried-on", "carried"),
        link("back", "fall"),
        link("idle run land", "jump", keys=[key(JUMP, accept=7)]),
        link("edge", "jump", keys=[key(JUMP)]),
        link("edge", "fall", lasted(0.09)),
        link("edge", "land", *on_ground()),
        link("idle run land", "edge", *IN_AIR),
        link("jump bounce", "fall", JUMP_TOP),
        link("jump bounce", "fall", *either(*([lasted(0.1), *ground] for ground in ON_GROUND))),
        link("fall", "idle", touches_object(DOWN, **group(CARRIER))),
        link("fall", "land", *on_ground()),
        link("hurt", "fall", lasted(0.4)),
        link("idle land", "run", keys=walking()),
        link("run land", "idle", keys=standing()),
    ]
    return thing(
        "Pip", PLAYER, animation, actions, links,
        operatable=True, hp=HEARTS, maxHp=HEARTS, hitObjectGroupBit=1 << ENEMY | 1 << FIND | 1 << THINGS,
        collideWithObjectGroupBit=1 << CARRIER, invincibleOnDamaged=True, invincibleDuration300=ticks(1.5),
        winkWhenInvincible=True, winkInterval300=ticks(0.12), initialDisplayDirectionFlag=True, initialDisplayDirection=90,
        leftMoveKeyId=MOVE_LEFT, rightMoveKeyId=MOVE_RIGHT, normalAccelMove=True, horizontalAccel=0.22, horizontalMaxMove=2.7,
        horizontalDecel=0.3, jumpInitialSpeed=5.6, jumpInputOperationKeyId=JUMP, affectInputDuration300=ticks(0.16),
        gravity=100, limitFalldownAmount=True, maxFalldownAmount=7, dispPriority=10,
        moveAroundWithinDots=True, dotsToMoveAround=6,
        variableList=numbered([{"name": name, "initialValue": 0, "toBeSaved": True, "memo": ""} for name in ("safe x", "safe y", "way x", "way y", "steps")], own[0]),
    )


# Those that move by themselves head to one side for good, and their speed says whether they go there or back. At first
# they head nowhere; becoming themselves gives them the direction in which they look.


def mover(name, group_, animation, definition, actions, links, motion, **members):
    actions = {"wake": action(motion), "set-out": action(motion, become(definition, 3))} | actions
    return thing(name, group_, animation, actions, [link("wake", "set-out"), *links], ignoreGravity=False, **members)


def moss_ball(gallery):
    walking = [creatures.moss_ball(phase) for phase in range(4)]
    areas = [(WALL, 5, 7, 22, 25), (HIT, 4, 5, 24, 26), (ATTACK, 7, 15, 18, 15)]
    animation = gallery.add_animation(
        "moss_ball",
        {"walk": (walking, 0.14), "flat": ([creatures.moss_ball(0, True)], 0.1)},
        (16, 16),
        {"": areas, "flat": [(WALL, 5, 7, 22, 25)]},
        both_ways=True,
    )
    right, left = dict(ignoreMoveInput=True, animDirectionId=1), dict(ignoreMoveInput=True, animDirectionId=2, moveSpeed=-100)
    stomped = is_hit(UP, **group(PLAYER)), variable_is(SPEED_Y, ">", 1.3, PIP)
    return mover(
        "Moss ball", ENEMY, animation, MOSS_BALL,
        {
            "right": action("walk", **right),
            "left": action("walk", **left),
            "flat": action("flat", wait(0.5), create(PUFF), VANISH, ignoreMoveInput=True, moveSpeed=0),
        },
        [
            link("right left", "flat", *stomped),
            link("right", "left", touches_wall(RIGHT)),
            link("left", "right", touches_wall(LEFT)),
        ],
        "walk", minAttack=1, maxAttack=1, hitObjectGroupBit=1 << PLAYER, collideWithTileGroupBit=3, gravity=100,
        horizontalMove=0.8, limitFalldownAmount=True, maxFalldownAmount=7, dispPriority=5, appearCondition=0, appearConditionTileCount=4,
        initialDisplayDirectionFlag=True, initialDisplayDirection=90,
    )


def moth(gallery):
    areas = [(HIT, 14, 7, 20, 18), (ATTACK, 17, 14, 14, 9)]
    animation = gallery.add_animation(
        "moth",
        {"fly": ([creatures.moth(phase) for phase in range(6)], 0.05), "fallen": ([creatures.moth(0, True)], 0.1)},
        (20, 16),
        {"": areas, "fallen": []},
        both_ways=True,
    )
    flight = dict(ignoreMoveInput=True, ignoreGravity=True, gravity=100, animDirectionId=2)
    stomped = is_hit(UP, **group(PLAYER)), variable_is(SPEED_Y, ">", 1.3, PIP)
    return mover(
        "Moth", ENEMY, animation, MOTH,
        {
            "up": action("fly", **flight),
            "down": action("fly", **flight | dict(upDownMoveSpeed=-100)),
            "fallen": action("fallen", wait(0.6), VANISH, ignoreMoveInput=True, upDownMoveSpeed=0),
        },
        [link("up down", "fallen", *stomped), link("up", "down", lasted(1.3)), link("down", "up", lasted(1.3))],
        "fly", minAttack=1, maxAttack=1, hitObjectGroupBit=1 << PLAYER, gravity=60, verticalMove=0.9, collideWithTileGroupBit=0,
        dispPriority=6, initialDisplayDirectionFlag=True, initialDisplayDirection=0,
    )


def lift(animation, definition, way, speed, direction):
    """Goes to and fro; the way is in seconds."""
    float_ = dict(ignoreMoveInput=True, ignoreGravity=True, gravity=100)
    rest = 0.8
    return mover(
        "Lift", CARRIER, animation, definition,
        {
            "rest-here": action("float", **float_ | dict(moveSpeed=0, upDownMoveSpeed=0)),
            "there": action("float", **float_),
            "rest-there": action("float", **float_ | dict(moveSpeed=0, upDownMoveSpeed=0)),
            "back": action("float", **float_ | dict(moveSpeed=-100, upDownMoveSpeed=-100)),
        },
        [
            link("there", "rest-there", lasted(way)),
            link("rest-there", "back", lasted(rest)),
            link("back", "rest-here", lasted(way)),
            link("rest-here", "there", lasted(rest)),
        ],
        "float", collideWithObjectGroupBit=1 << PLAYER, collideWithTileGroupBit=0, pushedbackByObject=False,
        horizontalMove=speed, verticalMove=speed, initialDisplayDirectionFlag=True, initialDisplayDirection=direction,
    )


def spark(gallery):
    animation = gallery.add_animation(
        "spark",
        {"glow": ([creatures.spark(phase) for phase in range(6)], 0.12), "found": ([creatures.spark_found(phase) for phase in range(4)], 0.05, False)},
        (12, 12),
        {"": [(HIT, 3, 3, 18, 18)], "found": []},
    )
    return thing(
        "Spark", FIND, animation,
        {"glow": action("glow"), "found": action("found", variable(SPARKS, "+", 1, COMMON)), "gone": action("found", VANISH)},
        [link("glow", "found", is_hit(ALL_SIDES, **group(PLAYER))), link("found", "gone", ANIMATION_ENDED)],
        dispPriority=3,
    )


def thorns(gallery):
    picture = Picture(32, 32)
    for x, height in ((3, 12), (9, 18), (15, 14), (21, 19), (27, 13)):
        picture.limb(x, 32, x + (x % 4) - 1, 32 - height, 2.6, 0.6, creatures.PLUM)
    animation = gallery.add_animation("thorns", {"stand": ([picture.outlined(INK)], 1)}, (16, 32), [(ATTACK, 4, 18, 24, 14)])
    return thing("Thorns", ENEMY, animation, {"stand": action("stand")}, [], minAttack=1, maxAttack=1, hitObjectGroupBit=1 << PLAYER)


def great_lantern(gallery):
    animation = gallery.add_animation(
        "great_lantern",
        {"dark": ([creatures.great_lantern(False)], 1), "lit": ([creatures.great_lantern(True, phase) for phase in range(4)], 0.15)},
        (32, 95),
        {"": [(HIT, 20, 20, 24, 75)], "lit": []},
    )
    return thing(
        "Great lantern", THINGS, animation,
        {"dark": action("dark"), "lit": action("lit", switch(GOAL_REACHED), create(SKY_LANTERN, 0, -20), wait(3.5), switch(GOAL_REACHED, False), switch(LEAVE))},
        [link("dark", "lit", is_hit(ALL_SIDES, **group(PLAYER)))],
        dispPriority=-5,
    )


def sky_lantern(gallery):
    """Rises from a great lantern that was lit. The view widens to keep it in sight, as if it were a second player."""
    pictures = []
    for phase in range(4):
        picture = Picture(32, 40)
        picture.ball(16, 17, 14 + phase % 2, 14 + phase % 2, [GOLD[3][:3] + (50,)])
        body = Picture(32, 40)
        body.polygon([(9, 8), (23, 8), (20, 27), (12, 27)], lambda x, y: GOLD[min(4, 2 + (y - 8) // 7)])
        body.ball(16, 8.5, 7, 4, RED[1:])
        picture.paste(body.outlined(INK))
        picture.box(14, 25 - phase % 2, 4, 2, RED[3])
        pictures.append(picture)
    animation = gallery.add_animation("sky_lantern", {"rise": (pictures, 0.12)}, (16, 20))
    return thing(
        "Sky lantern", THINGS, animation,
        {"rise": action("rise", variable(PLAYER_ID, "=", 2), ignoreGravity=True, gravity=110)},
        [], gravity=100, limitFalldownAmount=True, maxFalldownAmount=1.6, collideWithTileGroupBit=0, dispPriority=20,
    )


def puff(gallery):
    animation = gallery.add_animation("puff", {"rise": ([creatures.puff(phase) for phase in range(4)], 0.06, False)}, (12, 12))
    actions = {"rise": action("rise"), "gone": action("rise", VANISH)}
    return thing("Puff", THINGS, animation, actions, [link("rise", "gone", ANIMATION_ENDED)], dispPriority=15)


def sign(gallery, number, text):
    board = creatures.sign([" "])
    letters = write(text, creatures.WHITE)
    board.paste(letters, 24 - letters.width // 2, 10)
    animation = gallery.add_animation(f"sign_{number}", {"stand": ([board], 1)}, (24, 39))
    return thing(f"Sign {text}", THINGS, animation, {"stand": action("stand")}, [], dispPriority=-8)


# --- what lies over the scene ---


def hearts(gallery):
    pictures = {"full": ([creatures.heart(True)], 1), "beat": ([creatures.heart(True, beat) for beat in (0, 1, 2, 1)], 0.1), "empty": ([creatures.heart(False)], 1)}
    animation = gallery.add_animation("heart", pictures, (10, 10))
    for i in range(1, HEARTS + 1):
        yield thing(
            f"Heart {i}", THINGS, animation,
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
            name, THINGS, animation, {"show": action("show", *read), "again": action("show")},
            [link("show", "again", variable_is(shown, "!=", (COMMON, SPARKS))), link("again", "show")],
            variableList=numbered([{"name": "shown", "initialValue": 0, "toBeSaved": False, "memo": ""}], shown),
        )


def label(gallery, name, picture, **members):
    animation = gallery.add_animation(name, {"show": ([picture], 1)}, (picture.width // 2, picture.height // 2))
    return thing(name, THINGS, animation, {"show": action("show")}, [], **members)


def keeper(gallery):
    """Saves the game when asked to, and says so."""
    note = write("SAVED")
    animation = gallery.add_animation("saved", {"wait": ([Picture(note.width, note.height)], 1), "show": ([note], 1)}, (note.width // 2, 4))
    return thing(
        "Keeper", THINGS, animation,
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


def all_objects(gallery):
    planks = gallery.add_animation("lift", {"float": ([creatures.lift_plank()], 1)}, (32, 12), [(WALL, 2, 2, 60, 12)])
    records = {
        PIP: pip(gallery), MOSS_BALL: moss_ball(gallery), MOTH: moth(gallery), SPARK: spark(gallery),
        FERRY: lift(planks, FERRY, 4.2, 1.2, 90), LIFT: lift(planks, LIFT, 2.6, 1, 0),
        THORNS: thorns(gallery), GREAT_LANTERN: great_lantern(gallery), SKY_LANTERN: sky_lantern(gallery), PUFF: puff(gallery),
        KEEPER: keeper(gallery), PRESS_KEY: press_key(gallery),
        TITLE: label(gallery, "title", write_large("LANTERN HILL", GOLD[1:], 6)),
        SPARK_SIGN: label(gallery, "spark_sign", creatures.spark(0)),
        HEADLINE_WON: label(gallery, "headline_won", write_large("THE HILL SHINES!", GOLD[1:], 4)),
        HEADLINE_LOST: label(gallery, "headline_lost", write_large("THE LIGHT WENT OUT", RED, 3)),
        RUNNER: statue("Running Pip", gallery.find("pip"), "run"),
        GLAD_PIP: statue("Glad Pip", gallery.find("pip"), "cheer"),
        SAD_PIP: statue("Sad Pip", gallery.find("pip"), "sad"),
        LIT_LANTERN: statue("Lit lantern", gallery.find("great_lantern"), "lit"),
    }
    records |= dict(enumerate(hearts(gallery), HEART)) | dict(enumerate(digits(gallery), TENS))
    records |= {SIGN + i: sign(gallery, i, text) for i, text in enumerate(("< >", "SPACE", "S SAVE"))}
    return [{"id": number, **record} for number, record in sorted(records.items())]
