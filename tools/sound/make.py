#!/usr/bin/python3
"""make.py [NAME...]: plays the scores below and writes assets/sounds/*.ogg. Needs python3-numpy and vorbis-tools.

Everything is made of wood, wool and breath: bars that are struck, strings that are plucked, a clay flute.
Nothing is sharp or loud, since players hear the short ones a thousand times."""
import pathlib
import subprocess
import sys
import wave

import numpy as np

RATE = 44100
OUT = pathlib.Path(__file__).resolve().parents[2] / "assets/sounds"
NOTES = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}


def pitch(name):
    """"A4" is 440; "Bb3" and "F#5" work too."""
    half = NOTES[name[0]] + name.count("#") - name.count("b") + 12 * int(name[-1])
    return 440 * 2 ** ((half - 57) / 12)


def seconds(length):
    return np.arange(int(length * RATE)) / RATE


def soft(signal, cutoff):
    """Takes away what lies above the cutoff, gently."""
    spectrum = np.fft.rfft(signal)
    spectrum /= 1 + (np.fft.rfftfreq(len(signal), 1 / RATE) / cutoff) ** 4
    return np.fft.irfft(spectrum, len(signal))


def noise(length, seed=1):
    return np.random.default_rng(seed).uniform(-1, 1, int(length * RATE))


def attack(t, length):
    return np.clip(t / length, 0, 1) ** 2


# Instruments: frequency and length in seconds.

def bar(f, length=1.2):
    """A wooden bar over a tube, struck with wool."""
    t = seconds(length)
    ring = np.sin(2 * np.pi * f * t) * np.exp(-t * (3.5 + f / 300))
    ring += 0.32 * np.sin(2 * np.pi * f * 3.93 * t) * np.exp(-t * (12 + f / 90))
    ring += 0.05 * np.sin(2 * np.pi * f * 9.2 * t) * np.exp(-t * 70)
    return ring * attack(t, 0.002)


def string(f, length=1.5, warmth=0.9):
    """A nylon string, plucked with the thumb."""
    t = seconds(length)
    sound = sum(np.sin(2 * np.pi * f * k * (1 + 0.0002 * k * k) * t) * np.sin(np.pi * k * 0.23) / k ** warmth
                * np.exp(-t * (2.2 + 1.1 * k)) for k in range(1, 12) if f * k < 9000)
    return sound * attack(t, 0.003)


def flute(f, length):
    """A clay flute that breathes a little."""
    t = seconds(length + 0.12)
    sway = 1 + 0.004 * np.sin(2 * np.pi * 5.2 * t) * np.clip((t - 0.18) * 4, 0, 1)
    phase = 2 * np.pi * np.cumsum(f * sway) / RATE
    tone = np.sin(phase) + 0.12 * np.sin(2 * phase) + 0.05 * np.sin(3 * phase)
    air = soft(noise(length + 0.12, int(f)), 2500)[:len(t)] * 0.10
    return (tone + air) * np.clip(t / 0.05, 0, 1) * np.clip((length + 0.12 - t) / 0.12, 0, 1)


def seed_shaker(length=0.09, seed=3):
    t = seconds(length)
    hiss = noise(length, seed)
    return (hiss - soft(hiss, 4000)) * np.clip(t / 0.02, 0, 1) * np.exp(-t * 45)


def knock(f=180):
    """Fingers on the body of the guitar."""
    t = seconds(0.25)
    return np.sin(2 * np.pi * f * t * (1 + 0.3 * np.exp(-t * 60))) * np.exp(-t * 28) * attack(t, 0.002)


class Score:
    """Sounds laid side by side. What rings on beyond the end of a loop goes on at its beginning."""

    def __init__(self, length, loops=False):
        self.track, self.loops = np.zeros(int(length * RATE)), loops

    def add(self, at, sound, volume=1.0):
        places = int(at * RATE) + np.arange(len(sound))
        if self.loops:
            np.add.at(self.track, places % len(self.track), sound * volume)
        else:
            fits = places < len(self.track)
            self.track[places[fits]] += sound[fits] * volume
        return self

    def in_room(self, share, length=0.9):
        """In a small wooden room."""
        t = seconds(length)
        room = soft(noise(length, 11), 3200)[:len(t)] * np.exp(-t * 6.5)
        size = len(self.track) if self.loops else len(self.track) + len(room)
        echo = np.fft.irfft(np.fft.rfft(self.track, size) * np.fft.rfft(room, size), size)[:len(self.track)]
        self.track += echo * share * np.abs(self.track).max() / max(np.abs(echo).max(), 1e-9)
        return self


def tap():
    t = seconds(0.09)
    click = soft(noise(0.09), 1800)[:len(t)] * np.exp(-t * 260) * 0.5
    return Score(0.16).add(0, bar(520, 0.16)).add(0, click).add(0, knock(240), 0.6)


def open_panel():
    t = seconds(0.3)
    wool = soft(noise(0.3, 5), 900)[:len(t)] * np.sin(np.pi * t / 0.3) ** 2
    return Score(0.7).add(0, wool, 1.1).add(0.04, bar(pitch("F4"), 0.5), 0.6).add(0.11, bar(pitch("C5"), 0.55), 0.6).in_room(0.12)


def close_panel():
    t = seconds(0.22)
    wool = soft(noise(0.22, 6), 700)[:len(t)] * np.sin(np.pi * t / 0.22) ** 2
    return Score(0.55).add(0, wool, 1.1).add(0.02, bar(pitch("C5"), 0.4), 0.5).add(0.09, bar(pitch("F4"), 0.45), 0.6).in_room(0.1)


def coin():
    return Score(0.75).add(0, bar(pitch("C6"), 0.4), 0.7).add(0.07, bar(pitch("G6"), 0.65), 0.8).in_room(0.15)


def pop():
    t = seconds(0.14)
    bubble = np.sin(2 * np.pi * np.cumsum(260 + 640 * (t / 0.14) ** 1.5) / RATE) * np.exp(-t * 22) * attack(t, 0.004)
    return Score(0.2).add(0, bubble)


def reward():
    score = Score(1.7)
    for i, note in enumerate(["F4", "A4", "C5", "F5"]):
        score.add(i * 0.09, bar(pitch(note), 1.2), 0.7).add(i * 0.09, string(pitch(note) / 2, 1.3), 0.4)
    return score.add(0.36, flute(pitch("A5"), 0.5), 0.16).in_room(0.2)


def nope():
    return Score(0.5).add(0, bar(pitch("E4"), 0.3), 0.8).add(0.11, bar(pitch("C4"), 0.38)).add(0.11, knock(120), 0.5)


def farm_music():
    """An afternoon on the farm: sixteen bars for guitar, wooden bars and a clay flute, without a seam."""
    beat = 60 / 92
    score = Score(16 * 4 * beat, loops=True)
    chords = {"F": ["F2", "A3", "C4", "F4"], "Dm": ["D2", "A3", "D4", "F4"], "Bb": ["Bb2", "Bb3", "D4", "F4"],
              "C": ["C2", "G3", "C4", "E4"], "Am": ["A2", "A3", "C4", "E4"], "Gm": ["G2", "Bb3", "D4", "G4"],
              "C7": ["C2", "Bb3", "C4", "E4"]}
    order = ["F", "Dm", "Bb", "C", "F", "Am", "Bb", "C7", "Dm", "Am", "Bb", "F", "Gm", "Dm", "Bb", "C7"]
    rng = np.random.default_rng(7)
    for number, name in enumerate(order):
        start = number * 4 * beat
        bass, *upper = [pitch(note) for note in chords[name]]
        score.add(start, string(bass, 1.9, 1.7), 0.55).add(start + 2.5 * beat, string(bass * 1.5, 1.0, 1.7), 0.3)
        for step, voice in [(1, 0), (1.5, 1), (2, 2), (3, 1), (3.5, 2)]:   # the picking hand, never quite even
            late = rng.uniform(0, 0.012)
            score.add(start + step * beat + late, string(upper[voice], 1.3), rng.uniform(0.26, 0.36))
        for half in range(8):
            swing = 0.06 * beat if half % 2 else 0
            score.add(start + half * beat / 2 + swing, seed_shaker(seed=half), 0.22 if half % 2 else 0.12)
        score.add(start + 2 * beat, knock(), 0.16)
    # beat, note and length in beats; the first half is sung by the bars, the second by the flute
    bars = [(0, "C5", 1), (1, "A4", .5), (1.5, "C5", .5), (2, "F5", 1.5), (4, "E5", .5), (4.5, "D5", .5), (5, "A4", 2),
            (8, "D5", 1), (9, "F5", .5), (9.5, "D5", .5), (10, "C5", 1.5), (12, "Bb4", .5), (12.5, "C5", .5), (13, "G4", 2),
            (16, "C5", 1), (17, "A4", .5), (17.5, "C5", .5), (18, "A5", 1.5), (20, "G5", .5), (20.5, "E5", .5), (21, "C5", 2),
            (24, "D5", .5), (24.5, "F5", .5), (25, "Bb5", 1), (26, "A5", .5), (26.5, "F5", .5), (27, "D5", 1),
            (28, "E5", 1), (29, "G5", .5), (29.5, "E5", .5), (30, "C5", 1.5)]
    song = [(32, "F5", 1.5), (33.5, "E5", .5), (34, "D5", 1.8), (36, "C5", 1), (37, "E5", 1), (38, "A4", 1.8), (40, "D5", 1.5),
            (41.5, "F5", .5), (42, "Bb5", 1.8), (44, "A5", 1), (45, "F5", 1), (46, "C5", 1.8), (48, "D5", 1), (49, "G5", 1),
            (50, "Bb5", 1.5), (52, "A5", 1), (53, "F5", 1), (54, "D5", 1.8), (56, "F5", .5), (56.5, "G5", .5), (57, "F5", 1),
            (58, "D5", 1.5), (60, "C5", 1), (61, "E5", 1), (62, "G5", 1.6)]
    for at, note, _ in bars:
        score.add(at * beat, bar(pitch(note), 1.1), 0.34)
    for at, note, length in song:
        score.add(at * beat, flute(pitch(note), length * beat), 0.15)
        if at % 4 == 0:
            score.add((at + 2.5) * beat, bar(pitch(note) / 2, 1.1), 0.2)
    return score.in_room(0.16)


SOUNDS = {"tap": (tap, -9), "open": (open_panel, -10), "close": (close_panel, -11), "coin": (coin, -10), "pop": (pop, -9),
          "reward": (reward, -7), "nope": (nope, -10), "farm_music": (farm_music, -4)}   # and their peaks in dB


def write(name):
    make, peak = SOUNDS[name]
    score = make()
    track = score.track
    if not score.loops:
        track[-400:] *= np.linspace(1, 0, 400)
    track *= 10 ** (peak / 20) / np.abs(track).max()
    loudness = 20 * np.log10(np.sqrt(np.mean(track ** 2)))
    spectrum = np.abs(np.fft.rfft(track)) ** 2
    centre = (spectrum * np.fft.rfftfreq(len(track), 1 / RATE)).sum() / spectrum.sum()
    step = abs(track[0] - track[-1]) if score.loops else abs(track[-1])
    print(f"{name:12} {len(track) / RATE:6.2f} s  {loudness:6.1f} dB on average, centre {centre:5.0f} Hz, step at the end {step:.4f}")
    OUT.mkdir(parents=True, exist_ok=True)
    plain = OUT / f"{name}.wav"
    with wave.open(str(plain), "wb") as file:
        file.setparams((1, 2, RATE, 0, "NONE", ""))
        file.writeframes((track * 32767).astype("<i2").tobytes())
    subprocess.run(["oggenc", "-Q", "-q", "3", "-s", "1", str(plain), "-o", str(OUT / f"{name}.ogg")], check=True)
    plain.unlink()


if __name__ == "__main__":
    for wanted in sys.argv[1:] or SOUNDS:
        write(wanted)
