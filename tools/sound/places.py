"""What the rooms say when they are chosen, and what else deserves a sound of its own. Each room is one thing one does in it,
and two or three notes: downstairs low, in the workshops in the middle, where people meet high."""
from effects import MOODS
from materials import *


def room(noise_, instrument, melody, step=0.09, length=0.35, loud=0):
    return Mix().add(noise_).add(play(instrument, melody, step, length), loud, 0.05).finish(0.1, 0.4)


def several(sound, times, decibel=-2):
    mix = Mix()
    for at in times:
        mix.add(sound, decibel, at)
    return mix.finish(0.02, 0.1)


def stable():
    return Mix().add(wool(0.35, 21), -4).add(MOODS["curious"](), 0, 0.12).finish(0.1, 0.4)


def keyboard():
    """Somebody orders socks."""
    return several(knock(900, 0.006), (0, 0.07, 0.12, 0.2, 0.25))


def needles():
    return several(metal(2100, 0.02), (0, 0.11, 0.22, 0.33))


def machine():
    """A sewing machine, two short seams."""
    return several(knock(700, 0.008), (0, 0.045, 0.09, 0.135, 0.18, 0.3, 0.345, 0.39))


def wheel():
    return Mix().add(draught(0.5, 500, 900, top=0.6), -5).add(several(knock(520, 0.01), (0.05, 0.2, 0.33, 0.44)), -4).finish(0.05)


def weights():
    return Mix().add(metal(700, 0.08)).add(metal(620, 0.08), -2, 0.12).add(MOODS["grumpy"](), -5, 0.2).finish(0.1, 0.4)


def flask():
    return Mix().add(bubble(350, 700)).add(bubble(450, 900), -1, 0.1).add(bubble(600, 1300), 0, 0.18).finish(0.05)


def brush():
    return several(tuned(noise(0.1, 31), lambda f: above(900)(f) * below(3500)(f)) * hump(0.1), (0, 0.14, 0.28))


def door(melody):
    """A small bell over the door, and the door."""
    return Mix().add(knock(260, 0.03), -5).add(play("musicbox", melody, 0.08, 0.5), 0, 0.06).add(bell("f", 0.25), -9, 0.06).finish()


def grown():
    """The call again, by somebody whose voice has just broken."""
    return (
        Mix()
        .add(play("pizzicato", "c A d c - f", 0.09, 0.3))
        .add(play("recorder", "- - - - - f", 0.09, 0.6), -3)
        .add(play("harp", "- - - - - FAcf", 0.09, 1.0), -4)
        .finish(0.2, 0.8)
    )


def promotion():
    return (
        Mix()
        .add(knock(240, 0.03))
        .add(paper(0.2, 41), -3, 0.1)
        .add(play("accordion", "FA FA Ac - Acf", 0.12, 0.3), -2, 0.2)
        .add(play("musicbox", "c' - f' - a'", 0.12, 0.6), -4, 0.3)
        .finish(0.2, 0.9)
    )


def diamonds():
    mix = Mix()
    for number, note in enumerate("f a c' f' a' c''".split()):
        mix.add(metal(pitch(note) * 2, 0.16), -3 - number, number * 0.055)
    return mix.add(play("musicbox", "f' a' c''", 0.11, 0.7), 0, 0.1).finish(0.25, 0.9)


def trained():
    return Mix().add(play("marimba", "F A c f", 0.07, 0.3)).add(MOODS["happy"](), -3, 0.3).finish(0.15, 0.6)


def style():
    """A curtain is drawn."""
    return (
        Mix()
        .add(draught(0.6, 600, 2400, top=0.7), -4)
        .add(play("harp", "F A c f a c' f'", 0.05, 1.1), 0, 0.35)
        .add(play("flute", "c - f", 0.14, 0.6), -4, 0.6)
        .finish(0.25, 1.0)
    )


def auction():
    """Three knocks of a hammer, and the curtain rises."""
    return (
        Mix()
        .add(several(knock(330, 0.03), (0, 0.2, 0.4)))
        .add(play("charango", "FAcf", length=0.9), -1, 0.65)
        .add(play("harp", "c f a c' f'", 0.05, 0.9), -3, 0.65)
        .finish(0.2, 0.8)
    )


def farewell():
    return Mix().add(MOODS["curious"](), -2).add(play("musicbox", "c' a f", 0.12, 0.6), 0, 0.45).finish(0.15, 0.6)


def expecting():
    """A heart under wool, and the call without its end."""
    beats = several(knock(110, 0.05), (0, 0.18, 0.8, 0.98, 1.6, 1.78))
    return Mix().add(beats, -1).add(play("musicbox", "c' - a - d' - c'", 0.27, 0.9), 0, 0.1).add(wool(1.8, 44), -9).finish(0.2, 0.7)


def logo():
    return Mix().add(play("tuba", "F,, - C, - F,,", 0.11, 0.15)).add(play("accordion", "- FA - Ac - FAcf", 0.11, 0.5), 0).finish(0.2, 0.8)


def lid():
    """A knuckle on a chest: is somebody in?"""
    return Mix().add(knock(230, 0.03)).add(knock(270, 0.03), 0, 0.11).add(play("kalimba", "c", length=0.3), -6, 0.11).finish()


def unlock():
    return Mix().add(metal(1500, 0.03)).add(knock(420, 0.02), 0, 0.1).add(play("charango", "A c f", 0.08, 0.4), 0, 0.16).finish()


def shown():
    return Mix().add(paper(0.15, 51), -4).add(play("kalimba", "F c f a", 0.06, 0.6)).add(play("harp", "F c f a", 0.06, 0.8), -4).finish(0.2, 0.7)


SOUNDS = {
    "room_stable": (stable, -22, 1.3),
    "room_kitchen": (lambda: room(several(crunch(0.07, 61), (0, 0.12, 0.24)), "pizzicato", "F A - c"), -22, 0.8),
    "room_lumbermill": (lambda: room(draught(0.3, 900, 600, top=0.25), "marimba", "A F - c"), -22, 0.8),
    "room_onlineshop": (lambda: room(keyboard(), "musicbox", "- - - c' f'"), -22, 0.9),
    "room_recyclingyard": (lambda: room(several(metal(900, 0.06), (0, 0.13)), "marimba", "F - A F"), -22, 0.8),
    "room_loveshack": (lambda: room(several(knock(140, 0.05), (0, 0.16), -6), "harp", "A c f a", 0.11, 0.7), -22, 1.1),
    "room_showcase": (lambda: room(paper(0.2, 62), "accordion", "FA - Ac", 0.1, 0.18), -22, 0.8),
    "room_storage": (lambda: room(several(knock(430, 0.04), (0, 0.17)), "marimba", "A - F c"), -22, 0.8),
    "room_shearing": (lambda: room(several(draught(0.06, 2500, 5000), (0, 0.12, 0.24)), "harp", "F c - A"), -22, 0.9),
    "room_knittery": (lambda: room(needles(), "harp", "c A c f", 0.11), -22, 0.9),
    "room_stitchery": (lambda: room(machine(), "kalimba", "f - c - a", 0.08), -22, 0.9),
    "room_tailor": (lambda: room(draught(0.22, 1800, 4200), "charango", "c f - a"), -22, 0.8),
    "room_office": (lambda: room(Mix().add(knock(300, 0.03)).add(paper(0.2, 63), -2, 0.08).finish(0.02, 0.1), "bassoon", "F, A, C", 0.1, 0.12), -22, 0.8),
    "room_livingquarter": (lambda: room(knock(210, 0.05), "guitar", "F,C A, CF", 0.12, 0.6), -22, 1.1),
    "room_default": (lambda: room(knock(280, 0.03), "charango", "F c", 0.09), -23, 0.7),
    "room_research": (lambda: room(flask(), "kalimba", "- - c - f", 0.09), -22, 0.9),
    "room_barbershop": (lambda: room(several(draught(0.05, 3000, 5500), (0, 0.08, 0.2)), "recorder", "c f a f", 0.08, 0.07), -22, 0.8),
    "room_fitnessroom": (weights, -22, 1.2),
    "room_decorationworkshop": (lambda: room(brush(), "musicbox", "f' c' - a'", 0.1), -22, 0.9),
    "room_spindle": (lambda: room(wheel(), "harp", "F A c A F", 0.09), -22, 1.0),
    "grown": (grown, -17, 1.7),
    "promotion": (promotion, -17, 1.8),
    "diamonds": (diamonds, -18, 1.5),
    "trained": (trained, -19, 1.3),
    "style": (style, -17, 2),
    "auction": (auction, -17, 1.9),
    "farewell": (farewell, -20, 1.4),
    "expecting": (expecting, -20, 2.6),
    "bus_logo": (logo, -18, 1.3),
    "lid": (lid, -22, 0.5),
    "unlock": (unlock, -20, 0.9),
    "shown": (shown, -19, 1.1),
    "shop": (lambda: door("c' f'"), -21, 0.9),
    "speed_up": (lambda: Mix().add(draught(0.4, 400, 2600)).add(several(knock(620, 0.01), (0, 0.12, 0.22, 0.3, 0.36)), -5).finish(0.05), -22, 0.6),
    "slice": (lambda: Mix().add(paper(0.12, 71, 0.3)).add(crunch(0.1, 72), 0, 0.03).add(knock(380, 0.02), -7, 0.08).finish(0.03, 0.15), -23, 0.25),
}
