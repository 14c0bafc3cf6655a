"""The one palette of the game. Ramps go from dark to light."""


def colour(code):
    return tuple(int(code[i : i + 2], 16) for i in (0, 2, 4)) + (255,)


def ramp(codes):
    return [colour(code) for code in codes.split()]


INK = colour("241b36")
WHITE = colour("fff8e8")

GRASS = ramp("235450 2f7a58 54a45a 93cc62 d5ea86")
EARTH = ramp("40283f 633b48 8a5450 b57a5c d9a873")
STONE = ramp("3c3a5c 5b6084 8890ac b9c3cf e8eee8")
WOOD = ramp("4a2b3c 774442 a8674a d2955c f0c583")
RED = ramp("64203f a02f48 d64a4c f27a5c")
SKIN = ramp("c47a5c eeb088 ffd9b0 ffe9c9")
GOLD = ramp("a4502f e08a36 ffc24a ffe98a fffbd8")
WATER = ramp("2a4a86 3a78b4 58aed0 98ddd9 e2fbee")
LEAF = ramp("1f4650 2b6656 3f8a58 6db35a a9d46c")
PLUM = ramp("352553 553a78 8456a0 b985c0 e6bfdc")
NIGHT_GRASS = ramp("25315c 2f5070 3f7d7c 77ab7e c6d792")
NIGHT_EARTH = ramp("2e2347 46305c 6a4a74 8e688a bb949c")
