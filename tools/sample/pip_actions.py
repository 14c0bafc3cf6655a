"""Pip's actions: running, jumping, being hurt, and what happens when he falls off the world."""

from colours import GOLD
from effects import shines, show_particles
from gallery import ATTACK, HIT, WALL
from hero import hero_motions
from names import *
from records import *

ABYSS = 690  # below this height Pip has fallen off the world
HEARTS = 3
HOVER = 12  # pixels above the place to which Pip is carried back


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
            "cheer": (pictures["cheer"], 0.1),
            "light": (pictures["light"], 0.08),
            "sad": (pictures["sad"], 0.8),
        },
        (24, 47),
        {"": [wall, hit, body], "fall": falling, "hurt": [wall], "cheer": [wall], "light": [], "sad": [wall]},
        both_ways=True,
    )
    # Safe: just above the place where Pip last came to firm ground.
    safe_x, safe_y, way_x, way_y, steps, left = own = range(101, 107)
    remember = variable(safe_x, "=", (SELF, X)), variable(safe_y, "=", (SELF, Y)), variable(safe_y, "-", HOVER)
    fly_on = [variable(steps, "+", 1)]  # a ninth of the way that is left
    for place, safe, way in ((X, safe_x, way_x), (Y, safe_y, way_y)):
        fly_on += [variable(way, "=", (SELF, safe)), variable(way, "-", (SELF, place)), variable(way, "/", 9)]
        fly_on += [variable(place, "+", (SELF, way))]
    leap = dict(jumpable=True, enableCustomizedJump=True)
    still = dict(ignoreMoveInput=True, moveSpeed=0)
    floating = still | dict(ignoreGravity=True, gravity=100)
    actions = {
        # This action ends when the key that began the level is up. From then on, Pip obeys the first device that is
        # used.
        "arrive": action("idle", wait(0.1), variable(PLAYERS_DEVICE, "=", -1, COMMON)),
        "idle": action("idle"),
        "run": action("run"),
        "land": action("fall", show_particles(gallery, "dust"), *remember, takeOverMotion=True),  # one frame only
        "jump": action("jump", sound(JUMP_NOISE), **leap),
        "edge": action("fall", takeOverMotion=True),  # for a moment Pip can still jump
        "fall": action("fall"),
        "bounce": action("jump", sound(BOUNCE_NOISE), **leap | dict(jumpSpeed=90)),
        "hurt": action("hurt", sound(HURT_NOISE), jumpable=True, jumpSpeed=60, ignoreMoveInput=True),
        # Two steps, so that a game that was saved between them, and repeats the action, takes no second heart.
        "sink": action("hurt", variable(left, "=", (SELF, HP)), variable(left, "-", 1), **floating),
        "sunk": action("hurt", sound(SPLASH_NOISE), variable(HP, "=", (SELF, left)), variable(steps, "=", 0), **floating),
        "carried": action("light", *fly_on, **floating),
        "carried-on": action("light", *fly_on, **floating),
        # Until the player moves Pip, who may have stood on the last pixel of a ledge.
        "back": action("light", **floating),
        "glide": action("light", ignoreGravity=True, gravity=100),
        "let-go": action("fall", switch(INVINCIBLE, True, SELF)),
        "lost": action("hurt", wait(1.2), switch(LOST), jumpable=True, jumpSpeed=90, **still),
        "cheer": action("cheer", **still),
    }
    grounded = "arrive idle run land"
    awake = grounded + " jump fall bounce"
    alive = awake + " hurt"
    links = [
        link(alive + " sunk", "lost", variable_is(HP, "<=", 0)),
        link(alive, "sink", variable_is(Y, ">", ABYSS)),
        link("sink", "sunk"),
        link(grounded, "cheer", switch_is(True, GOAL_REACHED)),
        link(awake, "hurt", is_hit(ALL_SIDES, **group(ENEMY))),
        link("fall", "bounce", hits(DOWN, **group(ENEMY))),
        link("sunk", "carried", lasted(0.4)),
        link("carried carried-on", "back", variable_is(steps, ">", 45)),
        link("carried", "carried-on"),
        link("carried-on", "carried"),
        link("back", "jump", keys=[key(JUMP)]),
        link("back", "glide", keys=walking()),
        link("glide", "let-go", lasted(0.2)),
        link("let-go", "fall"),
        link("arrive", "jump", keys=[key(JUMP, HELD)]),  # the key press itself only chose the device
        link("idle run land", "jump", keys=[key(JUMP, accept=7)]),
        link("edge", "jump", keys=[key(JUMP)]),
        link("edge", "fall", lasted(0.09)),
        link("edge", "land", *on_ground()),
        link(grounded, "edge", *IN_AIR),
        link("jump bounce", "fall", JUMP_TOP),
        link("jump bounce", "fall", *on_ground(lasted(0.1))),
        link("fall", "idle", touches_object(DOWN, **group(CARRIER))),
        link("fall", "land", *either(*ON_FIRM_GROUND)),
        link("hurt", "fall", lasted(0.4)),
        link("arrive idle land", "run", keys=walking()),
        link("run land", "idle", keys=standing()),
    ]
    return thing(
        "Pip",
        PLAYER,
        animation,
        actions,
        links,
        operatable=True,
        hp=HEARTS,
        maxHp=HEARTS,
        hitObjectGroupBit=1 << ENEMY | 1 << FIND | 1 << THINGS,
        collideWithObjectGroupBit=1 << CARRIER,
        invincibleOnDamaged=True,
        invincibleDuration300=ticks(1.5),
        winkWhenInvincible=True,
        winkInterval300=ticks(0.12),
        initialDisplayDirectionFlag=True,
        initialDisplayDirection=90,
        leftMoveKeyId=MOVE_LEFT,
        rightMoveKeyId=MOVE_RIGHT,
        normalAccelMove=True,
        horizontalAccel=0.22,
        horizontalMaxMove=2.7,
        horizontalDecel=0.3,
        jumpInitialSpeed=5.6,
        jumpInputOperationKeyId=JUMP,
        affectInputDuration300=ticks(0.16),
        gravity=100,
        limitFalldownAmount=True,
        maxFalldownAmount=7,
        dispPriority=10,
        moveAroundWithinDots=True,
        dotsToMoveAround=6,
        variableList=numbered(
            [
                {"name": name, "initialValue": 0, "toBeSaved": True, "memo": ""}
                for name in ("safe x", "safe y", "way x", "way y", "steps", "hearts left")
            ],
            own[0],
        ),
        **shines(170, GOLD[3], 10, 4),
    )
