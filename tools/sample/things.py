"""What stands about in the levels."""

import creatures
from colours import GOLD, INK, PLUM, RED, WHITE
from effects import shines, show_particles
from gallery import ATTACK, HIT
from lettering import write
from names import *
from picture import Picture, with_alpha
from records import *
from story import say


def spark(gallery):
    animation = gallery.add_animation(
        "spark",
        {
            "glow": ([creatures.spark(phase) for phase in range(6)], 0.12),
            "found": ([creatures.spark_found(phase) for phase in range(4)], 0.05, False),
        },
        (12, 12),
        {"": [(HIT, 3, 3, 18, 18)], "found": []},
    )
    return thing(
        "Spark",
        FIND,
        animation,
        {
            "glow": action("glow"),
            "found": action("found", sound(SPARK_NOISE), show_particles(gallery, "found")),
            # At once, so that no saved game counts the spark twice.
            "gone": action("found", variable(SPARKS, "+", 1, COMMON), VANISH),
        },
        [link("glow", "found", is_hit(ALL_SIDES, **group(PLAYER))), link("found", "gone", ANIMATION_ENDED)],
        dispPriority=3,
        **shines(48, GOLD[3]),
    )


def thorns(gallery):
    picture = Picture(32, 32)
    for x, height in ((3, 12), (9, 18), (15, 14), (21, 19), (27, 13)):
        picture.limb(x, 32, x + (x % 4) - 1, 32 - height, 2.6, 0.6, PLUM)
    animation = gallery.add_animation(
        "thorns", {"stand": ([picture.outlined(INK)], 1)}, (16, 32), [(ATTACK, 4, 18, 24, 14)]
    )
    return thing(
        "Thorns",
        ENEMY,
        animation,
        {"stand": action("stand")},
        [],
        minAttack=1,
        maxAttack=1,
        hitObjectGroupBit=1 << PLAYER,
    )


def great_lantern(gallery):
    animation = gallery.add_animation(
        "great_lantern",
        {
            "dark": ([creatures.great_lantern(False)], 1),
            "lit": ([creatures.great_lantern(True, phase) for phase in range(4)], 0.15),
        },
        (32, 95),
        {"": [(HIT, 20, 20, 24, 75)], "lit": []},
    )
    return thing(
        "Great lantern",
        THINGS,
        animation,
        {
            "dark": action("dark"),
            "lit": action(
                "lit",
                sound(LANTERN_NOISE),
                switch(GOAL_REACHED),
                show_particles(gallery, "lantern_lit", 0, -16),
                create(SKY_LANTERN, 0, -20),
                say("light", 0, adjustX=-170),
                wait(3.5),
                switch(GOAL_REACHED, False),
                switch(LEAVE),
            ),
        },
        [link("dark", "lit", is_hit(ALL_SIDES, **group(PLAYER)))],
        dispPriority=-5,
        **shines(130, GOLD[3], 0, -16),
    )


def sky_lantern(gallery):
    """Rises from a great lantern that was lit. The view widens to keep it in sight, as if it were a second player."""
    pictures = []
    for phase in range(4):
        picture = Picture(32, 40)
        picture.ball(16, 17, 14 + phase % 2, 14 + phase % 2, [with_alpha(GOLD[3], 50)])
        body = Picture(32, 40)
        body.polygon([(9, 8), (23, 8), (20, 27), (12, 27)], lambda x, y: GOLD[min(4, 2 + (y - 8) // 7)])
        body.ball(16, 8.5, 7, 4, RED[1:])
        picture.paste(body.outlined(INK))
        picture.box(14, 25 - phase % 2, 4, 2, RED[3])
        pictures.append(picture)
    animation = gallery.add_animation("sky_lantern", {"rise": (pictures, 0.12)}, (16, 20))
    return thing(
        "Sky lantern",
        THINGS,
        animation,
        {"rise": action("rise", variable(PLAYER_ID, "=", 2), ignoreGravity=True, gravity=110)},
        [],
        gravity=100,
        limitFalldownAmount=True,
        maxFalldownAmount=1.6,
        collideWithTileGroupBit=0,
        dispPriority=20,
        **shines(90, GOLD[3]),
    )


def fireflies(gallery):
    """Nothing but a swarm of lights."""
    swarm = show_particles(gallery, "fireflies", lasting=True)
    return thing("Fireflies", THINGS, None, {"glow": action(None, swarm)}, [])


def puff(gallery):
    animation = gallery.add_animation(
        "puff", {"rise": ([creatures.puff(phase) for phase in range(4)], 0.06, False)}, (12, 12)
    )
    actions = {"rise": action("rise"), "gone": action("rise", VANISH)}
    return thing("Puff", THINGS, animation, actions, [link("rise", "gone", ANIMATION_ENDED)], dispPriority=15)


def sign(gallery, number, text, story):
    """Tells a part of the story to whoever stands before it."""
    board = creatures.sign([" "])
    letters = write(text, WHITE)
    board.paste(letters, 24 - letters.width // 2, 10)
    animation = gallery.add_animation(f"sign_{number}", {"stand": ([board], 1)}, (24, 39))
    actions = {"stand": action("stand"), "speak": action("stand", say(story, -102))}
    links = [
        link("stand", "speak", is_near(72, **group(PLAYER))),
        link("speak", "stand", no(is_near(96, **group(PLAYER)))),
    ]
    return thing(f"Sign {text}", THINGS, animation, actions, links, dispPriority=-8)
