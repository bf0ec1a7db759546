#!/usr/bin/python3
"""check.py [NAME...]: measures what lies in assets/sounds/ and assets/music/, reads the scores, and says
what nobody plays. Tells every broken rule, and ends with 1 then."""
import json
import re
import sys

import numpy as np

import band
import studio
from make import ASSETS, ITEMS, SOUNDS, TUNES, file_of

RANGES = {
    "charango": (60, 86),
    "guitar": (40, 76),
    "harp": (36, 90),
    "musicbox": (65, 96),
    "pizzicato": (43, 84),
    "bass": (28, 53),
    "flute": (62, 88),
    "bassoon": (34, 65),
    "accordion": (53, 84),
    "tuba": (28, 52),
}
BANDS = ((0, 250), (250, 1000), (1000, 4000), (4000, 22050))
faults = []


def rule(kept, name, text):
    if not kept:
        faults.append(f"{name}: {text}")


def bar(tune, beat):
    return f"{beat / tune.bar + 1:.2f}"


def sounding(player, beat):
    """The highest note shortly after a beat."""
    return max((note.key for note in player.notes if note.beat <= beat + 0.2 < note.beat + note.length), default=0)


def parallels(one, other, beats):
    """Beats to which two voices move together in fifths or octaves. Three in a row are no mistake: they double."""
    keys = [(sounding(one, beat), sounding(other, beat)) for beat in range(beats)]
    found = [
        beat
        for beat in range(1, beats)
        if min(*keys[beat - 1], *keys[beat]) > 0
        and keys[beat][0] - keys[beat - 1][0] == keys[beat][1] - keys[beat - 1][1] != 0
        and (keys[beat][0] - keys[beat][1]) % 12 in (0, 7)
    ]
    return [beat for beat in found if sum(abs(beat - near) < 5 for near in found) < 3]


def score(tune):
    """Can it be played, and does every voice go its own way?"""
    lines = []
    drums = [int(key) for key in re.findall(r"drummap \S+ (\d+)", TUNES[tune.name].read_text())]
    for player in tune.players:
        if player.instrument in ("drums", "brushes"):
            strange = [bar(tune, note.beat) for note in player.notes if note.key not in drums]
            rule(not strange, tune.name, f"{player.voice} hits something unknown in bar {strange[:1]}: a flat of the key?")
        if player.instrument in RANGES:
            low, high = RANGES[player.instrument]
            for note in player.notes:
                rule(low <= note.key <= high, tune.name, f"{player.voice} can't play bar {bar(tune, note.beat)}")
            is_chords = len({note.beat for note in player.notes}) < 0.8 * len(player.notes)
            if not is_chords and player.instrument != "guitar":
                lines.append(player)
    for number, one in enumerate(lines):
        for other in lines[number + 1 :]:
            for beat in parallels(one, other, tune.beats):
                rule(False, tune.name, f"{one.voice} and {other.voice} go in parallel to bar {bar(tune, beat)}")


def measured(name):
    sound = studio.read(file_of(name))
    moments = studio.momentary(sound)
    power = np.abs(np.fft.rfft(sound.mean(0), studio.handy(sound.shape[1]))) ** 2
    hertz = np.linspace(0, studio.RATE / 2, len(power))
    shares = [10 * np.log10(power[(hertz >= low) & (hertz < high)].sum() / power.sum() + 1e-9) for low, high in BANDS]
    phone = studio.tuned(np.pad(sound, ((0, 0), (0, 4410))).mean(0), studio.above(400, 10))
    lost = moments.max() - studio.momentary(np.array([phone] * len(sound))).max()
    highest = studio.peak(sound)
    loud = studio.loudness(sound) if name in TUNES else moments.max()
    print(
        f"{name:14}{sound.shape[1] / studio.RATE:7.2f} s  {loud:6.1f} LUFS  peak {highest:5.1f} dB  "
        f"low to high {' '.join(f'{share:4.0f}' for share in shares)} dB  a phone loses {lost:4.1f}"
    )
    rule(highest <= studio.HIGHEST, name, "is too high")
    rule(lost < 8, name, "can hardly be heard on a phone")
    if name in TUNES or not SOUNDS[name][2]:
        bends = np.abs(np.diff(np.roll(sound, sound.shape[1] // 2, 1), 2)).max(0)
        seam = sound.shape[1] // 2
        usual = np.percentile(bends[max(0, seam - studio.RATE) :][: 2 * studio.RATE], 99.5)
        rule(bends[seam - 4 : seam + 2].max() <= usual + 0.002, name, "clicks where it begins again")
    if name in TUNES:
        tune = band.read(TUNES[name])
        score(tune)
        rule(abs(loud - studio.MUSIC) < 0.5, name, "isn't as loud as the other tunes")
        rule(sound.shape[1] == tune.samples, name, "has lost its length: it would stumble at the end of each round")
        rule(studio.momentary(sound, 1.0, 0.5).min() > -45, name, "falls silent")
    else:
        wanted, longest = SOUNDS[name][1:]
        rule(abs(loud - wanted) < 1.5, name, f"should be at {wanted} LUFS")
        if not longest:
            return
        rule(sound.shape[1] <= (longest + 0.01) * studio.RATE, name, "is too long")
        early = np.flatnonzero(np.abs(sound[0]) > np.abs(sound[0]).max() * 0.1)[0] / studio.RATE
        rule(early < 0.05 or longest > 0.8, name, "begins too late for a finger")


def unplayed():
    """Sounds that no code of the game asks for, and clips that no sound has."""
    code = "".join(path.read_text() for path in (ASSETS.parent / "src").rglob("*.cpp") if path.name != "sound_type.cpp")
    words = set(re.findall(r"\w+", code))
    entries = json.loads((ASSETS / "sounds/catalogue.json").read_text())["SoundData"]
    clips = {clip for entry in entries for clip in entry["AudioClips"] + entry.get("Evening", [])}
    print("Nobody plays:", *[entry["SoundType"] for entry in entries if entry["SoundType"] not in words])
    named = "".join(path.read_text() for path in ASSETS.rglob("*.xml")) + code
    print("No sound has:", *[name for name in SOUNDS if ITEMS.get(name, name) not in clips and f'"{re.sub("_[23]$", "", name)}"' not in named])


if __name__ == "__main__":
    if not sys.argv[1:]:
        unplayed()
    for wanted_name in sys.argv[1:] or [*TUNES, *SOUNDS]:
        measured(wanted_name)
    sys.exit("\n".join(faults) if faults else 0)
