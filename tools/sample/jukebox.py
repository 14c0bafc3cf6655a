"""Writes the music and the sounds, and the records that name them."""

from concurrent.futures import ProcessPoolExecutor

import tunes
from names import *
from noises import NOISES

TUNES = {  # with their volume in percent
    TITLE_TUNE: ("title", tunes.title, 50),
    MEADOW_TUNE: ("meadow", tunes.meadow, 45),
    RUINS_TUNE: ("ruins", tunes.ruins, 50),
    WON_TUNE: ("won", tunes.won, 50),
    LOST_TUNE: ("lost", tunes.lost, 50),
}


SHELVES = {"bgm": TUNES, "se": NOISES}  # by folder


def write(resources, folder, number):
    name, play, _ = SHELVES[folder][number]
    play().save(resources / folder / f"{name}.ogg")


def records(folder):
    result = []
    for number, (name, _, volume) in SHELVES[folder].items():
        file = f"{folder}/{name}.ogg"
        result.append({"id": number, "name": name, "filename": file, "srcFilename": file, "volume": volume})
        result[-1] |= {"pan": 0, "pitch": 0, "loop": False, "srcLoop": False}
    return result


def fill_jukebox(resources):
    with ProcessPoolExecutor() as workers:
        jobs = [workers.submit(write, resources, folder, number) for folder, shelf in SHELVES.items() for number in shelf]
        for job in jobs:
            job.result()
    return {"bgmList": records("bgm"), "seList": records("se")}
