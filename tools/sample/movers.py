"""Those that move by themselves: enemies and lifts.

They head to one side for good, and their speed says whether they go there or back. At first they head nowhere; becoming
themselves gives them the direction in which they look.
"""

import creatures
from gallery import ATTACK, HIT, WALL
from names import *
from records import *

STOMPED = is_hit(UP, **group(PLAYER)), variable_is(SPEED_Y, ">", 1.3, PIP)  # faster than Pip runs down a slope
HURTS = dict(minAttack=1, maxAttack=1, hitObjectGroupBit=1 << PLAYER)


HOME, FAR = 2001, 2002  # variables of each mover


def between(axis, way):
    """Two places, noted where a mover begins, and the tests whether it is there and back. By time alone it would go
    astray with every game that is loaded on its way, since what it does begins anew."""
    notes = variable(HOME, "=", (SELF, axis)), variable(FAR, "=", (SELF, axis)), variable(FAR, "+", way)
    there, back = (">=", "<=") if way > 0 else ("<=", ">=")
    return notes, variable_is(axis, there, (SELF, FAR)), variable_is(axis, back, (SELF, HOME))


def mover(name, group_, animation, definition, actions, links, motion, notes=(), **members):
    if notes:
        places = [{"name": name, "initialValue": 0, "toBeSaved": True, "memo": ""} for name in ("home", "far")]
        members["variableList"] = numbered(places, HOME)
    actions = {"wake": action(motion, *notes), "set-out": action(motion, become(definition, 3))} | actions
    return thing(name, group_, animation, actions, [link("wake", "set-out"), *links], **members)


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
    right = dict(ignoreMoveInput=True, animDirectionId=1)
    left = dict(ignoreMoveInput=True, animDirectionId=2, moveSpeed=-100)
    return mover(
        "Moss ball",
        ENEMY,
        animation,
        MOSS_BALL,
        {
            "right": action("walk", **right),
            "left": action("walk", **left),
            "flat": action("flat", sound(SQUASH_NOISE), wait(0.5), create(PUFF), VANISH, ignoreMoveInput=True, moveSpeed=0),
        },
        [
            link("right left", "flat", *STOMPED),
            link("right", "left", touches_wall(RIGHT)),
            link("left", "right", touches_wall(LEFT)),
        ],
        "walk",
        **HURTS,
        collideWithTileGroupBit=3,
        gravity=100,
        horizontalMove=0.8,
        limitFalldownAmount=True,
        maxFalldownAmount=7,
        dispPriority=5,
        appearCondition=0,
        appearConditionTileCount=4,
        initialDisplayDirectionFlag=True,
        initialDisplayDirection=90,
    )


def moth(gallery):
    """Flutters, each wing a part of its own. 40 x 32."""
    areas = [(HIT, 14, 7, 20, 18), (ATTACK, 17, 14, 14, 9)]
    pictures = [
        creatures.moth_wing(creatures.PLUM[2]),
        creatures.moth_wing(creatures.PLUM[3]),
        creatures.moth_body(),
        creatures.moth_body(hurt=True),
    ]
    hinge = (0.45, -0.2)  # of a wing, as a share of its size from its middle
    limbs = {
        "cells": [{"pivot": hinge}, {"pivot": hinge}, {}, {}],
        "parts": [{"name": "moth"}, {"name": "far wing"}, {"name": "body"}, {"name": "near wing"}],
        "motions": {
            "fly": {
                "moth": {"y": {"0": -1, "9": 2, "17": -1}},
                "far wing": {"cell": 0, "x": 5, "rotation": {"0": -50, "9": 10, "17": -50}},
                "body": {"cell": 2, "x": 4},
                "near wing": {"cell": 1, "x": 1, "rotation": {"0": -20, "9": 60, "17": -20}},
            },
            "fallen": {
                "far wing": {"cell": 0, "x": 5, "rotation": -80},
                "body": {"cell": 3, "x": 4},
                "near wing": {"cell": 1, "x": 1, "rotation": -45},
            },
        },
    }
    animation = gallery.add_animation(
        "moth",
        {"fly": (range(6), 0.05), "fallen": (range(1), 0.1)},
        (20, 16),
        {"": areas, "fallen": []},
        both_ways=True,
        limbs=gallery.add_limbs("moth", pictures, (40, 32), limbs),
    )
    flight = dict(ignoreMoveInput=True, ignoreGravity=True, gravity=100, animDirectionId=2)
    notes, is_up, is_down = between(Y, -68)
    return mover(
        "Moth",
        ENEMY,
        animation,
        MOTH,
        {
            "up": action("fly", **flight),
            "down": action("fly", **flight | dict(upDownMoveSpeed=-100)),
            "fallen": action("fallen", sound(SQUASH_NOISE), wait(0.6), VANISH, ignoreMoveInput=True, upDownMoveSpeed=0),
        },
        [link("up down", "fallen", *STOMPED), link("up", "down", is_up), link("down", "up", is_down)],
        "fly",
        notes,
        **HURTS,
        gravity=60,
        verticalMove=0.9,
        collideWithTileGroupBit=0,
        dispPriority=6,
        initialDisplayDirectionFlag=True,
        initialDisplayDirection=0,
    )


def lift(animation, definition, axis, way, speed):
    """Goes to and fro."""
    float_ = dict(ignoreMoveInput=True, ignoreGravity=True, gravity=100)
    rest = 0.8
    notes, is_there, is_back = between(axis, way)
    return mover(
        "Lift",
        CARRIER,
        animation,
        definition,
        {
            "rest-here": action("float", **float_ | dict(moveSpeed=0, upDownMoveSpeed=0)),
            "there": action("float", **float_),
            "rest-there": action("float", **float_ | dict(moveSpeed=0, upDownMoveSpeed=0)),
            "back": action("float", **float_ | dict(moveSpeed=-100, upDownMoveSpeed=-100)),
        },
        [
            link("there", "rest-there", is_there),
            link("rest-there", "back", lasted(rest)),
            link("back", "rest-here", is_back),
            link("rest-here", "there", lasted(rest)),
        ],
        "float",
        notes,
        collideWithObjectGroupBit=1 << PLAYER,
        collideWithTileGroupBit=0,
        pushedbackByObject=False,
        horizontalMove=speed,
        verticalMove=speed,
        initialDisplayDirectionFlag=True,
        initialDisplayDirection=90 if axis == X else 0,
    )
