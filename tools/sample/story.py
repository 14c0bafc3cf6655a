"""What the game says in words: its story in message windows, in the language that the player has chosen, and numbers."""

from names import *
from records import *

FONT = 1
LANGUAGES = ("English", "日本語")  # by the value of the variable

# By language.
TEXTS = {
    "dusk": ("Night falls on Lantern Hill.\nBring the sparks home, Pip!", "灯りの丘に夜がくる。\n火の粉をあつめて、ピップ！"),
    "moths": ("Since the moths came, the\ngreat lantern has been dark.", "蛾がきてから、大きな灯籠は\n消えたままだ。"),
    "rest": ("Rest a while. The hill\nremembers who was here.", "ここで少し休もう。\n丘はきみを覚えている。"),
    "light": (
        "\\S[20]It shines again!\\S[]\nSparks brought home: \\C[#fd6]\\V[0,%d]\\C[]" % SPARKS,
        "\\S[20]また光った！\\S[]\n火の粉が\\C[#fd6]\\V[0,%d]\\C[]個もどった。" % SPARKS,
    ),
    "choice": ("L: 日本語", "L: English"),
}


def fonts():
    size = dict(fontName="mplus-1m-regular", ttfName="", fontSize=16, antialiasDisabled=True, aliasThreshold=110)
    picture = dict(imageFontFlag=False, imageId=-1, letterLayout="", fixedWidth=True, hankakuWidth=8, zenkakuWidth=16)
    return [{"id": FONT, "name": "words", "folder": False, **size, **picture}]


def texts():
    """A text stands for one of those that have its name and the number of a language."""
    lines = {name: f"\\T[{name}\\V[0,{LANGUAGE}]]" for name in TEXTS}
    lines |= {f"{name}{i}": text for name, versions in TEXTS.items() for i, text in enumerate(versions)}
    plain = dict(folder=False, fontId=FONT, letterSpacing=0, lineSpacing=2)
    return numbered([{"name": name, "text": {"en_US": text}, **plain} for name, text in lines.items()])


def say(name, y, width=246, height=54, **members):
    """A window above the object, for as long as it does the same."""
    text = dict(textFlag=True, textId=list(TEXTS).index(name) + 1, colorR=255, colorG=255, colorB=255, colorA=255)
    value = dict(variableObjectId=0, variableQualifierId=ONE, variableId=0, fontId=-1, digitFlag=False, digits=0)
    value |= dict(zeroPadding=False, comma=False, withoutDecimalPlaces=False)
    window = dict(windowType=0, templateId=0, imageId=-1, windowTransparency=15, windowWidth=width, windowHeight=height)
    place = dict(positionType=0, useConnect=False, connectId=-1, adjustX=0, adjustY=y, horzAlign=1, vertAlign=1)
    place |= dict(topBottomMargin=4, leftRightMargin=8, priority=True, priorityType=2)
    end = dict(duration300=0, durationUnlimited=True, actionChangeHide=True, closeByKey=False, keyId=-1)
    return command(
        26, "messageShow", **text | value | window | place | end | dict(objectStop=False, gameStop=False) | members
    )


def count(number, x, y):
    """A common variable as a number beside an object."""
    text = dict(showText=False, textId=-1, textColorR=0, textColorG=0, textColorB=0, textColorA=0)
    value = dict(paramDisplayType=0, variableObjectId=COMMON, variableId=number, useParentVariable=False)
    value |= dict(paramTextColorR=255, paramTextColorG=221, paramTextColorB=102, paramTextColorA=255)
    return text | value | dict(paramTextFontId=FONT, adjustX=x, adjustY=y, scaleX=100, scaleY=100, rotation=0, hide=False)


def language_choice():
    """Says on the title how to get the other language."""
    look = dict(windowType=-1, priority=False)
    actions = {"begin": action(None)}
    for i, name in enumerate(LANGUAGES):
        actions[name] = action(None, variable(LANGUAGE, "=", i, COMMON), say("choice", 0, 120, 24, **look))
    first, second = LANGUAGES
    links = [
        link("begin", second, variable_is(LANGUAGE, "==", 1, COMMON)),
        link("begin", first),
        link(first, second, keys=[key(LANGUAGE_KEY)]),
        link(second, first, keys=[key(LANGUAGE_KEY)]),
    ]
    return thing("Language", THINGS, None, actions, links)
