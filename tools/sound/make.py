#!/usr/bin/python3
"""make.py [NAME...]: plays the tunes (tunes/*.abc) and the short sounds (effects.py, farm_and_market.py, places.py) into
assets/sounds/, what goes round for long into assets/music/.

Needs the packages abcmidi, fluidsynth, fluid-soundfont-gm, python3-numpy and vorbis-tools. check.py measures the result."""
import pathlib
import sys

import numpy as np

import band
import effects
import farm_and_market
import places
import studio

HERE = pathlib.Path(__file__).resolve().parent
ASSETS = HERE.parents[1] / "assets"
TUNES = {path.stem: path for path in sorted(HERE.glob("tunes/*.abc"))}
SOUNDS = effects.SOUNDS | farm_and_market.SOUNDS | places.SOUNDS


ITEMS = {  # what a match and the talent show load as items of their own
    "talent_show": "Talent_Sound_BG",
    "applause": "Talent_Show_Applaus",
    "point": "Talent_Show_PointAdd",
    "hero_robot": "RobotHeroSFX",
    "hero_angel": "AngelHeroAbility",
    "hero_ray": "AngelHeroGodray",
    "hero_devil": "DevilHeroSFX",
    "hero_vampire": "VampireHeroAbility",
    "hero_bats": "VampireHeroBats",
}


def file_of(name):
    """Music has bundles of its own: the game opens only those it plays."""
    if name in ITEMS:
        return ASSETS / f"items/{ITEMS[name]}.ogg"
    return ASSETS / ("music" if name in TUNES or "_air" in name else "sounds") / f"{name}.ogg"


def short(name):
    """As loud as its place in the family; it ends when nobody can hear it any more beside the music."""
    build, loud, longest = SOUNDS[name]
    sound = np.atleast_2d(build())
    if longest:
        sound = sound[:, : int(longest * studio.RATE)]
    for _ in range(2):
        sound = studio.held(sound * studio.gain(loud - studio.momentary(sound).max()), min(-4, loud + 16))
    if longest:
        moments = studio.momentary(sound, 0.03, 0.01)
        sound = sound[:, : int((np.flatnonzero(moments > moments.max() - 42)[-1] * 0.01 + 0.05) * studio.RATE)]
        end = int(min(0.4 * sound.shape[1], 0.5 * studio.RATE))
        sound[:, -end:] *= np.cos(np.linspace(0, np.pi / 2, end)) ** 2
    return sound


if __name__ == "__main__":
    for name in sys.argv[1:] or [*TUNES, *SOUNDS]:
        file = file_of(name)
        if name in TUNES:
            studio.write_loop(file, band.play(band.read(TUNES[name])), quality=2)
        elif name in SOUNDS:
            (studio.write if SOUNDS[name][2] else studio.write_loop)(file, short(name), quality=2)
        else:
            sys.exit(f"Neither a tune nor a short sound is called {name}")
        print(f"{name}: {file.stat().st_size / 1024:.0f} KB")
