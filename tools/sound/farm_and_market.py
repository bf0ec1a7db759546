"""The rarer sounds, made of the same things: people, pets, building, travelling, the market's tricks and heroes, and the air
over the farm. People speak through instruments: women through the recorder, men through the bassoon."""
from effects import MOODS
from materials import *


def says(instrument, melody):
    return Mix().add(play(instrument, melody, 0.1, 0.11)).finish(0.1, 0.5)


def cat():
    return Mix().add(voice("0 c, .3 f, 1 A", "0 .1, .35 1, 1 .2", 0.55, 0.75)).finish(0.1, 0.4)


def dog():
    wuff = voice("0 A, .3 c, 1 F", "0 .5, .4 1, 1 .2", 0.14, 0.95, 0.3)
    return Mix().add(wuff).add(wuff, 0, 0.24).finish(0.1, 0.4)


def hen():
    """Bok, bok, bokaak."""
    bok = voice("0 C, .4 F, 1 D", "0 .3, .5 .8, 1 0", 0.09, 0.7, 0.2)
    return Mix().add(bok, -3).add(bok, -2, 0.15).add(voice("0 D, .3 c, 1 A", "0 .4, .4 1, 1 .3", 0.24, 0.7, 0.3), 0, 0.3).finish(0.06, 0.2)


def chick():
    peep = bubble(1900, 3100, 0.06)
    return Mix().add(peep).add(peep, -2, 0.13).finish(0.05, 0.15)


def hammer():
    return (
        Mix()
        .add(knock(330, 0.02))
        .add(knock(300, 0.02), 0, 0.2)
        .add(knock(340, 0.03), 2, 0.4)
        .add(play("marimba", "F - F - c", 0.1, 0.2), -2)
        .finish()
    )


def built():
    return (
        Mix()
        .add(hammer(), -3)
        .add(play("charango", "F A c f", 0.08, 0.5), 0, 0.5)
        .add(play("guitar", "- - - F,CFA", 0.08, 0.9), -3, 0.5)
        .finish(0.2, 0.8)
    )


def upgrade(step):
    """The call grows by a piece with each step."""
    return (
        Mix()
        .add(play("charango", ("c", "c A", "c A d c - f")[step - 1], 0.1, 0.3))
        .add(metal(pitch("c") * 2, 0.06), -8)
        .add(play("musicbox", ("c'", "c' a", "c' a d' c' - f'")[step - 1], 0.1, 0.4), -6)
        .finish(0.15, 0.6)
    )


def fill():
    """1.8 seconds of something that fills up."""
    mix = Mix()
    for number, note in enumerate("C D F G A c d f g a".split() + ["c'", "d'"]):
        mix.add(play("kalimba", note, length=0.3), -3 + number * 0.4, number * 0.14)
    return mix.finish()


def newborn():
    """Harp, and a very small voice."""
    return (
        Mix()
        .add(play("harp", "F A c d f a c' f'", 0.07, 1.4))
        .add(play("musicbox", "c' a d' c' - f'", 0.14, 0.7), -3, 0.3)
        .add(voice("0 c, .5 c, 1 f", "0 0, .6 0, 1 .5", 0.45, 0.7), -2, 1.3)
        .finish(0.25, 1.0)
    )


def clouds():
    return Mix().add(draught(1.3, 350, 900, top=0.4)).add(play("flute", "c f", 0.25, 0.5), -7, 0.3).finish(0.3, 1.2)


def new_area():
    return (
        Mix()
        .add(draught(1.6, 300, 1200, top=0.5), -6)
        .add(play("flute", "c A d c - f", 0.2, 0.35), 0, 0.2)
        .add(play("guitar", "- - - - - F,CFAc", 0.2, 1.5), -3, 0.2)
        .add(play("harp", "F A c f a c'", 0.06, 1.0), -5, 1.2)
        .finish(0.3, 1.4)
    )


def tick():
    return Mix().add(knock(620, 0.012)).add(play("marimba", "f", length=0.05), -2).finish(0.05, 0.2)


def horn():
    return Mix().add(play("tuba", "F, - F,", 0.14, 0.2)).add(play("accordion", "FAc - FAc", 0.14, 0.2)).finish(0.2, 0.7)


def sleep():
    return Mix().add(play("musicbox", "f' d' c' a f", 0.16, 0.8)).add(wool(0.9), -8).finish(0.25, 0.9)


def treat():
    return Mix().add(crunch(0.1, 3)).add(crunch(0.1, 5), -2, 0.13).add(MOODS["happy"](), 0, 0.3).finish()


def prestige():
    return Mix().add(play("harp", "F A c f", 0.06, 0.8)).add(bell("f", 0.4), -6, 0.1).finish(0.2, 0.8)


def confetti():
    return (
        Mix()
        .add(paper(0.12, 8, 0.15))
        .add(paper(0.7, 9, 0.25), -5, 0.08)
        .add(play("kalimba", "f a c' a f c'", 0.07, 0.3), -2, 0.05)
        .finish()
    )


def rain():
    random = np.random.default_rng(3)
    mix = Mix().add(tuned(cracks(1.8, 500, 0.002, 6), lambda f: above(700)(f) * below(5000)(f)) * hump(1.8, 0.4), -4)
    for at in np.sort(random.uniform(0.1, 1.5, 14)):
        mix.add(bubble(500, random.choice([pitch("f"), pitch("a"), pitch("c'")]), 0.03), -6 + random.uniform(-4, 0), at)
    return mix.add(play("tuba", "F,,", length=0.5), -3).finish()


def snip():
    return Mix().add(draught(0.08, 2500, 5500)).add(metal(2600, 0.015), -6, 0.05).finish(0.05, 0.2)


def shears():
    """Goes round: two snips in half a second."""
    loop = np.zeros(studio.RATE // 2)
    for at, loud in ((0, 1.0), (0.25, 0.8)):
        sound = snip() * loud
        np.add.at(loop, (np.arange(len(sound)) + int(at * studio.RATE)) % len(loop), sound)
    return loop


def applause():
    """Sixty hooves and hands."""
    random = np.random.default_rng(5)
    claps = [(at, 0.1, 39, int(random.uniform(35, 80))) for at in np.sort(random.beta(1.3, 2.2, 110) * 2.6)]
    hands = band.synthesise(claps, "drums")
    return (
        Mix().add(tuned(hands, lambda f: above(500)(f) * below(5000)(f))).add(MOODS["happy"](), -9, 0.3).finish(0.35, 0.9)
    )


def point():
    return (
        Mix()
        .add(bell("f", 0.4))
        .add(play("musicbox", "c' f'", 0.09, 0.6))
        .add(play("charango", "FAcf", length=0.5), -2, 0.09)
        .finish(0.2, 0.8)
    )


def bus(note, beats, step, slower=1.0):
    """A tuba with four wheels."""
    times = np.concatenate([[0], np.cumsum(step * slower ** np.arange(beats - 1))])
    return band.synthesise([(at, step * 0.5, key(note), 85) for at in times], "tuba")


def bus_in():
    return Mix().add(bus("F,,", 9, 0.09, 1.09)).add(play("accordion", "FA - FA", 0.13, 0.12), 0, 1.1).finish()


def bus_out():
    return Mix().add(play("accordion", "FA", length=0.15)).add(bus("C,,", 11, 0.17, 0.92), 1, 0.2).finish()


def bus_by():
    drive = bus("F,,", 20, 0.1)[: 2 * studio.RATE]
    return Mix().add(drive * hump(2.0)[: len(drive)]).add(draught(1.9, 300, 700), -6).finish()


def robot():
    """Clockwork: wood and strings that never miss."""
    mix = (
        Mix()
        .add(play("pizzicato", "F, - A, F, - A, C - " * 5, 0.11, 0.1))
        .add(play("marimba", "f - - c - - f c " * 5, 0.11, 0.1), -3)
    )
    for beat in range(40):
        mix.add(knock(500 if beat % 4 == 0 else 700, 0.01), -8, beat * 0.11)
    return mix.finish(0.1, 0.4)


def angel():
    """Eight seconds without a care."""
    chords = "F A c f a c' a f  D F A d f a f d  F, C F A c f c A  F A c f a c' f' c'"
    return (
        Mix()
        .add(play("harp", chords, 0.22, 1.5))
        .add(play("flute", "c - - - A - - - d - - - c - - - f", 0.22, 0.9), -4, 0.1)
        .add(play("musicbox", "- - f' - - - - - - - a' - - - - - - - f'", 0.22, 0.9), -9, 0.1)
        .finish(0.4, 1.6)
    )


def ray():
    return Mix().add(play("harp", "c f a c' f'", 0.05, 0.8)).add(bell("f", 0.5), -6).finish(0.3, 1.0)


def devil():
    """He knows the call as well, and doesn't mean it."""
    return (
        Mix()
        .add(play("bassoon", "C, A,, D, C, - F,,", 0.3, 0.28))
        .add(play("tuba", "F,, - F,, - - F,,", 0.3, 0.4), -2)
        .add(play("accordion", "- - - - - C", 0.3, 1.5), -5)
        .add(draught(2.4, 900, 250), -9, 0.5)
        .finish(0.3, 1.2)
    )


def vampire():
    return (
        Mix()
        .add(draught(0.9, 300, 1200))
        .add(play("accordion", "D F A d", 0.16, 0.3), 0, 0.1)
        .add(play("pizzicato", "- - - - D,", 0.16, 0.4), 0, 0.1)
        .finish(0.3, 1.0)
    )


def bats():
    """Goes round: leather, or paper."""
    t = seconds(1.0)
    flutter = tuned(noise(1.0, 12), lambda f: above(500)(f) * below(2600)(f))
    return flutter * sum(
        share * np.clip(np.sin(2 * np.pi * (beats * t + shift)), 0, 1) ** 2
        for beats, share, shift in ((11, 1, 0), (13, 0.7, 0.3), (9, 0.6, 0.6))
    )


def air(sounds, length=40, seed=1):
    """What one hears when the music is off; it goes round. Sounds: (sound, decibel, left -1 to right 1, times)."""
    samples = studio.handy(length * studio.RATE)
    share = np.arange(samples) / samples
    random = np.random.default_rng(seed)
    gusts = 1 + 0.5 * np.sin(2 * np.pi * 3 * share) + 0.3 * np.sin(2 * np.pi * (7 * share + 0.3))
    wind = tuned(random.normal(size=(2, samples)), lambda f: above(180)(f) * below(600, 6)(f)) * gusts
    near, far = wind * studio.gain(-7 - studio.momentary(wind).max()), np.zeros(samples)
    for sound, decibel, side, times in sounds:
        sound = sound * studio.gain(decibel - studio.momentary(sound, 0.1, 0.02).max())
        angle = (side + 1) * np.pi / 4
        for at in times:
            places = (np.arange(len(sound)) + int(at * studio.RATE)) % samples
            near[:, places] += np.outer([np.cos(angle), np.sin(angle)], sound) * random.uniform(0.6, 1)
            far[places] += sound * 0.5
    return near + studio.in_room(far, studio.room(1.8), loops=True)


def chirp(notes, each=0.07, bend=0.04):
    """A bird: notes of the scale, three octaves up."""
    parts = []
    for name in notes.split():
        t = seconds(each)
        share = t / each
        hertz = pitch(name) * 4 * (1 + bend * np.sin(np.pi * share))
        parts += [
            np.sin(2 * np.pi * np.cumsum(hertz) / studio.RATE) * np.sin(np.pi * share) ** 1.5,
            np.zeros(int(each * 0.3 * studio.RATE)),
        ]
    return np.concatenate(parts)


def day():
    dove = tuned(play("flute", "F A - F F", 0.38, 0.3, 60), below(900))
    return air(
        [
            (chirp("c a c a c a", 0.11), -5, -0.7, (2, 4.1, 23, 25.2)),
            (chirp("f g a g f d f g a f", 0.05, 0.1), -7, 0.6, (9, 17.5, 33)),
            (chirp("a f", 0.16, -0.1), -8, 0.1, (13, 14.2, 29, 30.1, 37)),
            (dove, -3, 0.8, (6, 20, 35)),
            (bell("f", 0.5), -8, -0.4, (11, 27)),
            (MOODS["curious"](), -6, 0.4, (31.5,)),
        ]
    )


def evening():
    """Crickets with long rests, an owl, and somebody who sleeps standing."""
    t = seconds(0.11)
    cricket = np.sin(2 * np.pi * 4190 * t) * np.sin(np.pi * 3 * t / 0.11) ** 2
    owl = tuned(play("flute", "F - F F", 0.45, 0.35, 60), below(800))
    return air(
        [
            (cricket, -13, -0.6, [*np.arange(1, 7, 0.5), *np.arange(21, 29, 0.5)]),
            (cricket, -15, 0.7, np.arange(11, 18, 0.625)),
            (owl, -2, 0.3, (8, 30)),
            (MOODS["sleepy"](), -6, -0.3, (19, 35)),
            (bell("F", 0.6), -8, 0.5, (32.5,)),
        ],
        seed=2,
    )


def crowd():
    """Everybody talks and nobody says a word: recorders, bassoons and small hums, a cup, a coin, a laugh."""
    random = np.random.default_rng(8)
    talk = []
    for speaker in range(14):
        instrument, notes = ("bassoon", ("F,", "A,", "C", "D")) if speaker % 2 else ("recorder", ("F", "A", "c", "d"))
        for _ in range(3):
            words = " ".join(random.choice([*notes, "-"]) for _ in range(random.integers(5, 11)))
            phrase = tuned(play(instrument, words, random.uniform(0.11, 0.17), 0.1, 55), below(1500))
            talk.append((phrase, random.uniform(-13, -8), random.uniform(-0.9, 0.9), random.uniform(0, 40, 3)))
    return air(
        [
            *talk,
            (says("recorder", "c A c A"), -9, -0.5, (7, 24)),
            (metal(pitch("c'"), 0.08), -12, 0.5, (4, 11.5, 19, 28, 36)),
            (knock(420, 0.02), -10, -0.3, (2, 2.3, 15, 22, 22.4, 33)),
            (MOODS["curious"](), -8, 0.4, (13, 31)),
        ],
        seed=3,
    )


# name: how it is made, how loud its loudest moment is (LUFS), and its longest duration; without one it goes round
SOUNDS = {
    "woman": (lambda: says("recorder", "A c"), -22, 0.6),
    "woman_cheer": (lambda: says("recorder", "A c - f"), -21, 0.8),
    "man": (lambda: says("bassoon", "F, A,"), -22, 0.6),
    "man_cheer": (lambda: says("bassoon", "F, A, - C"), -21, 0.8),
    "cat": (cat, -21, 0.8),
    "dog": (dog, -21, 0.7),
    "hen": (hen, -22, 0.7),
    "chick": (chick, -24, 0.4),
    "newborn": (newborn, -17, 3),
    "hammer": (hammer, -21, 0.9),
    "built": (built, -18, 1.8),
    "fill": (fill, -20, 2),
    "upgrade_1": (lambda: upgrade(1), -20, 0.9),
    "upgrade_2": (lambda: upgrade(2), -19, 1.3),
    "upgrade_3": (lambda: upgrade(3), -18, 1.7),
    "whoosh": (lambda: draught(0.35, 500, 1800), -23, 0.4),
    "whoosh_2": (lambda: draught(0.35, 1600, 600), -23, 0.4),
    "whoosh_3": (lambda: draught(0.5, 400, 2600, top=0.3), -22, 0.5),
    "clouds": (clouds, -20, 1.8),
    "new_area": (new_area, -17, 3.2),
    "tick": (tick, -22, 0.25),
    "shears": (shears, -24, None),
    "horn": (horn, -17, 1),
    "whistle": (lambda: says("flute", "f' - f' a'"), -19, 0.9),
    "sleep": (sleep, -20, 1.8),
    "treat": (treat, -20, 1.3),
    "confetti": (confetti, -19, 1.1),
    "rain": (rain, -20, 2),
    "trend_eco": (lambda: says("flute", "c A d c"), -20, 0.9),
    "trend_fun": (lambda: says("charango", "c f c' f c"), -20, 0.9),
    "trend_prestige": (prestige, -20, 1.1),
    "bus_in": (bus_in, -19, 1.8),
    "bus_out": (bus_out, -19, 1.8),
    "bus_by": (bus_by, -19, 2.1),
    "applause": (applause, -19, 3),
    "point": (point, -18, 1.3),
    "hero_robot": (robot, -19, 5),
    "hero_angel": (angel, -19, 8),
    "hero_ray": (ray, -20, 1.3),
    "hero_devil": (devil, -18, 4.5),
    "hero_vampire": (vampire, -19, 1.8),
    "hero_bats": (bats, -26, None),
    "farm_air": (day, -30, None),
    "farm_air_evening": (evening, -30, None),
    "market_air": (crowd, -30, None),
}
