"""Short forms for the records of a project document. Times are in seconds here and in 1/300 s in the document."""

UP, LEFT, RIGHT, DOWN = 1, 2, 4, 8  # the sides of an object
ALL_SIDES = 15
SELF, COMMON, ONE = -2, 0, -1  # owners of a switch or variable; the only instance of a definition

HP, MAX_HP, X, Y, SPEED_Y, PLAYER_ID, FRAME, DISPLAY_PRIORITY = 2, 3, 9, 10, 12, 13, 18, 34  # of every object
INVINCIBLE = 1  # a switch of every object
SAVE, LOAD, DELETE, QUIT, FILE_EXISTS = 6, 7, 9, 12, 13  # common switches
FILE_SLOT, PLAYERS_DEVICE = 12, 18  # common variables


def ticks(seconds):
    return round(seconds * 300)


def numbered(records, first=1):
    return [{"id": i, **record} for i, record in enumerate(records, first)]


# --- commands of actions ---


def command(number, member=None, **fields):
    return {"commandType": number, "ignored": False, "instanceConfigurable": False} | (
        {member: fields} if member else {}
    )


def change(**fields):
    nothing = dict(swtch=False, switchObjectId=0, switchId=0, switchQualifierId=ONE, switchValue=0)
    nothing |= dict(variableObjectId=0, variableId=0, variableQualifierId=ONE, variableAssignOperator=0)
    nothing |= dict(variableAssignValueType=0, assignValue=0, randomMin=0, randomMax=0, assignScript="")
    nothing |= dict(assignVariableObjectId=0, assignVariableId=0, assignVariableQualifierId=ONE)
    return nothing | fields


def switch(number, on=True, owner=COMMON):
    return command(
        31,
        "switchVariableChange",
        **change(swtch=True, switchObjectId=owner, switchId=number, switchValue=0 if on else 1)
    )


OPERATORS = {"=": 0, "+": 1, "-": 2, "*": 3, "/": 4, "%": 5}


def variable(number, operator, value, owner=SELF):
    """The value is a number or another variable: (owner, number)."""
    fields = dict(variableObjectId=owner, variableId=number, variableAssignOperator=OPERATORS[operator])
    if isinstance(value, tuple):
        fields |= dict(variableAssignValueType=1, assignVariableObjectId=value[0], assignVariableId=value[1])
    else:
        fields["assignValue"] = value
    return command(31, "switchVariableChange", **change(**fields))


def wait(seconds):
    return command(34, "wait", duration300=ticks(seconds), stopGame=False)


def create(thing, x=0, y=0):
    return command(
        2,
        "objectCreate",
        objectId=thing,
        actionId=-1,
        createPosition=0,
        useConnect=False,
        connectId=-1,
        adjustX=x,
        adjustY=y,
        probability=100,
        childObject=False,
        useRotation=False,
        lowerPriority=False,
        gridMagnet=False,
    )


def become(thing, action=-1):
    """Another object takes the place of this one and heads where this one looks."""
    return command(
        3,
        "objectChange",
        objectId=thing,
        actionId=action,
        createPosition=0,
        useConnect=False,
        connectId=-1,
        adjustX=0,
        adjustY=0,
        probability=100,
        takeOverSwitches=True,
        takeOverVariables=True,
        takeOverParentChild=True,
    )


def sound(number):
    """As loud and as high as its record says."""
    fields = dict(soundType=0, seId=number, voiceId=-1, bgmId=-1, loop=False, fadein=False, duration300=0)
    return command(25, "soundPlay", **fields, volume=0, pan=0, pitch=0, specifyAudioPosition=False)


VANISH = command(10)


def layers(run):
    """Stops or wakes all layers of the scene. Menus go on."""
    number, member = (49, "layerEnable") if run else (48, "layerDisable")
    return command(number, member, exceptFlag=True, layerIndex=99)  # excepts a layer that no scene has


# --- conditions of links ---


def condition(number, member=None, **fields):
    return {"type": number, "ignored": False, "condAnd": True, "notFlag": False} | ({member: fields} if member else {})


def no(test):
    return test | {"notFlag": True}


def group(number):
    return dict(objectType=0, objectGroup=number, objectId=-1)


def kind(thing):
    return dict(objectType=1, objectGroup=-1, objectId=thing)


def touches_wall(sides):
    return condition(0, "wallTouched", wallBit=sides, useTileGroup=False, tileGroup=0)


def touches_object(sides, **who):
    return condition(4, "objectWallTouched", wallBit=sides, **who)


def is_hit(sides, **by):
    """An attack area of theirs has met a hit area of this object."""
    return condition(
        5,
        "attackAreaTouched",
        wallBit=sides,
        **by,
        attributeType=0,
        attributePresetId=1,
        attributeValue=0,
        attributeEqual=True
    )


def hits(sides, **whom):
    return condition(25, "objectHit", wallBit=sides, **whom)


def is_near(distance, **who):
    return condition(
        7,
        "objectNear",
        otherDirections=False,
        objectDirection=False,
        directionBit=990,
        distanceType=2,
        distance=distance,
        **who
    )


def lasted(seconds):
    return condition(16, "waitTime", time=seconds)


def switch_is(on, number, owner=COMMON):
    return condition(
        17,
        "switchVariableChanged",
        **compared(swtch=True, switchObjectId=owner, switchId=number, switchCondition=0 if on else 1)
    )


COMPARISONS = {"<": 0, "<=": 1, "==": 2, ">=": 3, ">": 4, "!=": 5}


def variable_is(number, comparison, value, owner=SELF):
    fields = dict(variableObjectId=owner, variableId=number, compareVariableOperator=COMPARISONS[comparison])
    if isinstance(value, tuple):
        fields |= dict(compareValueType=1, compareVariableObjectId=value[0], compareVariableId=value[1])
    else:
        fields["compareValue"] = value
    return condition(17, "switchVariableChanged", **compared(swtch=False, **fields))


def compared(**fields):
    nothing = dict(
        switchObjectId=0, switchId=0, switchQualifierId=ONE, switchCondition=0, variableObjectId=0, variableId=0
    )
    nothing |= dict(variableQualifierId=ONE, compareVariableOperator=0, compareValueType=0, compareValue=0)
    nothing |= dict(compareVariableObjectId=0, compareVariableId=0, compareVariableQualifierId=ONE)
    return nothing | fields


ANIMATION_ENDED = condition(18)
JUMP_TOP = condition(19)

# --- keys ---

HELD, PRESSED, RELEASED, FREE = 0, 1, 2, 3


def key(number, trigger=PRESSED, accept=1):
    return {
        "operationKeyId": number,
        "triggerType": trigger,
        "condAnd": True,
        "directionBit": 0,
        "directionInputType": 0,
        "useKey": True,
        "acceptFrameCount": accept,
    }


def either(*tests):
    """Conditions of which one is enough. A group is a list of conditions that must all hold."""
    result = []
    for test in tests:
        together = test if isinstance(test, list) else [test]
        result += together[:-1] + [together[-1] | {"condAnd": False}]
    return result


# --- objects ---


def action(motion, *commands, **members):
    """What an object does for a while. Speeds are percentages of its own."""
    plain = dict(moveSpeed=100, upDownMoveSpeed=100, turnSpeed=100, jumpSpeed=100, jumpable=False, animDirectionId=-1)
    plain |= dict(takeOverMotion=False, ignoreMoveInput=False, keepDirection=False, ignoreGravity=False, gravity=0)
    return {"motion": motion, "objCommandList": numbered(commands), "memo": ""} | plain | members


def link(source, target, *tests, keys=None):
    """Leads from one action (or several, in one text) to another when all tests hold. Earlier links win."""
    return {"from": source.split(), "to": target, "tests": list(tests), "keys": keys or []}


def thing(name, group, animation, actions, links, **members):
    """An object definition. Actions and motions go by name, links are in the order in which they are tried."""
    ids = {action_name: i for i, action_name in enumerate(actions, 1)}
    records = []
    for action_name, record in actions.items():
        motion = animation["motions"][record["motion"]] if animation else 0
        members_ = {key: value for key, value in record.items() if key != "motion"}
        records.append({"id": ids[action_name], "name": action_name, "animMotionId": motion, **members_})
    arrows = []
    for priority, arrow in enumerate(reversed(links)):
        for source in arrow["from"]:
            arrows.append(
                {
                    "typeIdPair": [[0, ids[source]], [0, ids[arrow["to"]]]],
                    "priority": priority,
                    "changeConditionType": 0 if arrow["tests"] or arrow["keys"] else 3,
                    "noInput": False,
                    "useInput": bool(arrow["keys"]),
                    "inputConditionList": numbered(arrow["keys"]),
                    "linkConditionList": numbered(arrow["tests"]),
                    "memo": "",
                }
            )
    plain = dict(hp=0, maxHp=0, minAttack=0, maxAttack=0, initialDamageRate=100, hitObjectGroupBit=0)
    plain |= dict(collideWithObjectGroupBit=0, collideWithTileGroupBit=1, initialActionId=1, appearCondition=1)
    plain |= dict(reappearCondition=2, priority=0, dispPriority=0, pushedbackByObject=True, gravity=0, moveType=0)
    plain |= dict(upMoveKeyId=-1, downMoveKeyId=-1, leftMoveKeyId=-1, rightMoveKeyId=-1, jumpInputOperationKeyId=-1)
    plain |= dict(commonActionGroup={"name": ""}, databaseId=-1, memo="")
    return (
        {"name": name, "group": group, "animationId": animation["id"] if animation else -1}
        | {"actionList": records, "actionLinkList": numbered(arrows)}
        | plain
        | members
    )
