"""What has a number in the project, and the rules that many objects share."""

from records import condition, either, group, no, touches_object, touches_wall, DOWN

# Groups
PLAYER, ENEMY, FIND, CARRIER, THINGS = range(5)
GROUPS = ["player", "enemy", "find", "carrier", "things"]

# Definitions of objects
PIP, MOSS_BALL, MOTH, SPARK, LIFT, FERRY, THORNS, GREAT_LANTERN, SKY_LANTERN, PUFF = range(1, 11)
SIGN_MOVE, SIGN_JUMP, SIGN_SAVE = range(11, 14)
HEART_1, HEART_2, HEART_3 = range(20, 23)
KEY_HINTS, SPARK_SIGN, KEEPER, PAUSE, LANGUAGE_CHOICE, RETURN = range(24, 30)
TITLE, PRESS_KEY, HEADLINE_WON, HEADLINE_LOST, RUNNER, GLAD_PIP, SAD_PIP, LIT_LANTERN, FIREFLIES = range(30, 39)

# Scenes, and the layers of menus
START, TITLE_SCENE, MEADOW, RUINS, WON, LOST_SCENE, MENU = -1, 1, 2, 3, 4, 5, 99999999
PLAY_MENU, TITLE_MENU, WON_MENU, LOST_MENU = range(1, 5)

# Music and sounds
TITLE_TUNE, MEADOW_TUNE, RUINS_TUNE, WON_TUNE, LOST_TUNE = range(1, 6)
JUMP_NOISE, BOUNCE_NOISE, HURT_NOISE, SPLASH_NOISE, SQUASH_NOISE, SPARK_NOISE, LANTERN_NOISE = range(1, 8)
SAVED_NOISE, FAILED_NOISE, BEGIN_NOISE, PAUSE_NOISE, WHIRL_NOISE = range(8, 13)

# Common switches and variables
GOAL_REACHED, LEAVE, LOST, GIVEN_UP, SAVING = range(101, 106)  # SAVING isn't saved itself, so it is off after a load
SPARKS, LEVEL, LANGUAGE, BROUGHT = range(101, 105)  # BROUGHT is the number of sparks at the beginning of the level

# Operation keys
JUMP, SAVE_KEY, LANGUAGE_KEY, RETURN_KEY, MOVE_LEFT, MOVE_RIGHT, CONFIRM, CANCEL = 1, 3, 4, 5, 11, 12, 26, 27

ON_SLOPE, ON_CARRIER = condition(21, "slopeTouched", directionType=0, downwardType=2), touches_object(
    DOWN, **group(CARRIER)
)
ON_FIRM_GROUND = touches_wall(DOWN), ON_SLOPE
IN_AIR = [no(test) for test in (*ON_FIRM_GROUND, ON_CARRIER)]


def on_ground(*also):
    """Some ground below, and whatever else must hold."""
    return either(*([*also, ground] for ground in (*ON_FIRM_GROUND, ON_CARRIER)))
