"""All objects of the game by their numbers."""

import creatures
from colours import GOLD, RED
from effects import all_particles, shines
from gallery import WALL
from lettering import write, write_large
from movers import lift, moss_ball, moth
from names import *
from overlays import hearts, keeper, label, pause, press_key, return_to_saved, spark_sign, statue
from pip_actions import pip
from records import X, Y, numbered
from story import count, language_choice
from things import fireflies, great_lantern, puff, sign, sky_lantern, spark, thorns


def all_objects(gallery):
    all_particles(gallery)
    planks = gallery.add_animation("lift", {"float": ([creatures.lift_plank()], 1)}, (32, 12), [(WALL, 2, 2, 60, 12)])
    records = {
        PIP: pip(gallery),
        MOSS_BALL: moss_ball(gallery),
        MOTH: moth(gallery),
        SPARK: spark(gallery),
        FERRY: lift(planks, FERRY, X, 295, 1.2),
        LIFT: lift(planks, LIFT, Y, -150, 1),
        THORNS: thorns(gallery),
        GREAT_LANTERN: great_lantern(gallery),
        SKY_LANTERN: sky_lantern(gallery),
        PUFF: puff(gallery),
        KEEPER: keeper(gallery),
        PAUSE: pause(gallery),
        PRESS_KEY: press_key(gallery),
        RETURN: return_to_saved(gallery),
        TITLE: label(gallery, "title", write_large("LANTERN HILL", GOLD[1:], 6)),
        KEY_HINTS: label(gallery, "key_hints", write("< > RUN     SPACE JUMP     S SAVE     ESC PAUSE")),
        SPARK_SIGN: label(
            gallery, "spark_sign", spark_sign(), additionalDisplayList=numbered([count(SPARKS, 24, 0)])
        ),
        LANGUAGE_CHOICE: language_choice(),
        HEADLINE_WON: label(gallery, "headline_won", write_large("THE HILL SHINES!", GOLD[1:], 4)),
        HEADLINE_LOST: label(gallery, "headline_lost", write_large("THE LIGHT WENT OUT", RED[2:], 3)),
        RUNNER: statue("Running Pip", gallery.find("pip"), "run"),
        GLAD_PIP: statue("Glad Pip", gallery.find("pip"), "cheer"),
        SAD_PIP: statue("Sad Pip", gallery.find("pip"), "sad"),
        FIREFLIES: fireflies(gallery),
        LIT_LANTERN: statue("Lit lantern", gallery.find("great_lantern"), "lit", **shines(150, GOLD[3], 0, -16)),
    }
    records |= dict(enumerate(hearts(gallery), HEART_1))
    records |= {
        number: sign(gallery, number, text, story)
        for number, text, story in (
            (SIGN_MOVE, "< >", "dusk"),
            (SIGN_JUMP, "SPACE", "moths"),
            (SIGN_SAVE, "S SAVE", "rest"),
        )
    }
    return [{"id": number, **record} for number, record in sorted(records.items())]
