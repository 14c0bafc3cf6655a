"""Particles, and the lights that shine into the dusk."""

from colours import GOLD, GRASS, WHITE
from records import command, numbered, ticks

GLOW, STAR, GLINT, LEAF = -1, -9, -13, -20  # shapes that the player itself brings


def particles(gallery, name, shape, colour, count, life, *, fades=True, **members):
    """Times in seconds, speeds in pixels a second, directions in degrees from above."""
    plain = dict(description="", playSe=False, playSeId=-1, playVoice=False, playVoiceId=-1, loop=False)
    plain |= dict(duration300=ticks(life), lifetime300=ticks(life), lifetimeDispersion=ticks(life) // 3)
    plain |= dict(emitVolume=count, instantEmit=True, previousEmit=False, direction=0, directionDispersion=180)
    plain |= dict(disableAntiAlias=False, speed=60, speedDispersion=30, addMode=True, emitterMode=0, templateId=shape)
    plain |= dict(startSize=10, startSizeDispersion=4, endSize=2, endSizeDispersion=0, x=0, xDispersion=0)
    plain |= dict(y=0, yDispersion=0, startRotation=0, startRotationDispersion=0, endRotation=0)
    plain |= dict(endRotationDispersion=0, endRotationIsRelative=False, rotations=0, rotationsDispersion=0)
    plain |= dict(startRotationWidth=0, startRotationWidthDispersion=0, endRotationWidth=0)
    plain |= dict(endRotationWidthDispersion=0, normalAccel=0, normalAccelDispersion=0, tangentAccel=0)
    plain |= dict(tangentAccelDispersion=0, gravityDirection=180, gravity=0, middlePercent=50)
    plain |= dict(check=False, touchDisappear=False, disappearCount=1, touchBound=False, repulsion=0)
    for moment, alpha in (("start", 255), ("middle", 255), ("end", 0 if fades else 255)):
        plain |= dict(zip((f"{moment}R", f"{moment}G", f"{moment}B", f"{moment}Alpha"), (*colour[:3], alpha)))
        plain |= {f"{moment}{part}Dispersion": 0 for part in ("R", "G", "B", "Alpha")}
    return gallery.add_particles(name, plain | members)


def all_particles(gallery):
    """By name; what shows them asks for them by their number."""
    particles(gallery, "found", GLINT, GOLD[4], 14, 0.6, startSize=16, speed=70, gravity=60)
    particles(gallery, "lantern_lit", STAR, GOLD[3], 60, 1.6, startSize=18, speed=130, speedDispersion=70, gravity=90)
    particles(
        gallery,
        "fireflies",
        GLOW,
        GRASS[4],
        12,
        4,
        loop=True,
        instantEmit=False,
        previousEmit=True,
        speed=8,
        speedDispersion=8,
        startSize=7,
        xDispersion=70,
        yDispersion=30,
    )
    particles(gallery, "dust", GLOW, WHITE, 6, 0.4, addMode=False, startSize=8, endSize=14, speed=24, y=22)


def show_particles(gallery, name, x=0, y=0, lasting=False):
    """At the object, in whose centre they begin."""
    return command(
        41,
        "particleShow",
        particleId=gallery.find(name)["id"],
        positionType=0,
        useConnect=False,
        connectId=-1,
        adjustX=x,
        adjustY=y,
        duration300=ticks(3),
        durationUnlimited=lasting,
    )


def shines(radius, colour, x=0, y=0):
    """Members of an object that carries a light. It is seen where the layer is dark."""
    light = dict(name="", viewport=False, angleRange=360, radius=radius, scaleX=100, scaleY=100, rotation=0)
    light |= dict(coloring=True, a=60, r=colour[0], g=colour[1], b=colour[2])
    light |= dict(defocusCircumferenceFlag=True, defocusCircumference=60, positionType=0, connectionId=-1)
    light |= dict(adjustX=x, adjustY=y, objectSwitch=False, objectSwitchId=-1, systemSwitchId=-1)
    return dict(viewportLightSettingFlag=True, viewportLightSettingList=numbered([light]))


def darkness(percent, *layers):
    """A member of a scene whose layers lie in the dark."""
    effect = dict(effectType=7, noise=0, mosaic=0, monochrome=0, sepia=0, negaPosiReverse=0, defocus=0)
    effect |= dict(darkness=percent, imageId=-1, imageTransparency=0, imagePlacement=0, fillA=0, fillR=0, fillG=0)
    effect |= dict(fillB=0, duration300=0)
    records = numbered({"layerIndex": layer - 1, "disabled": False, "filterEffect": effect} for layer in layers)
    return dict(sceneFilterEffectList=records)
