"""The sticker packs. Each has a creature of its own, which shows every mood once."""

from emoji import BROWN, CLOSED_EYES, DOT_EYES, DROP, FLAT, FROWN, GRIN, HAPPY_EYES, SMILE, WIDE_EYES
from svg import *

CAT = ("M-70 -20L-74 -96L-34 -68Q0 -78 34 -68L74 -96L70 -20Q92 30 52 66Q0 92 -52 66Q-92 30 -70 -20Z", "#F0A04B")
GHOST = ("M-66 84V-12Q-66 -92 0 -92Q66 -92 66 -12V84L44 66L22 84L0 66L-22 84L-44 66Z", "#DCE3FF")
MOON = ("M-78 0A78 78 0 1 1 78 0A78 78 0 1 1 -78 0Z", "#F7D774")
TEA = ("M-62 -74H62Q60 -36 44 -6Q66 30 50 84H-50Q-66 30 -44 -6Q-60 -36 -62 -74Z", "#C9663A")


def cat(colour):
    whiskers = mirrored(line("M50 20L86 14M50 30L84 34", darker(colour, 0.5), 4))
    return mirrored(shape("M-62 -34L-64 -76L-40 -60Z", lighter(colour, 0.5))) + whiskers + ellipse(0, 10, 8, 6, BROWN)


def ghost(colour):
    return mirrored(ellipse(-40, 14, 11, 7, RED, opacity=0.35))


def moon(colour):
    return circle(-48, 30, 9, darker(colour, 0.1)) + circle(44, -44, 12, darker(colour, 0.1)) + circle(54, 34, 6, darker(colour, 0.1))


def tea(colour):
    rim = rect(-64, -80, 128, 15, "#EAF3FF", 7) + line("M-46 -62Q-44 -34 -34 -14", "#FFFFFF", 6, opacity=0.45)
    return rim + ellipse(0, 90, 76, 12, "#F4F1EA") + ellipse(0, 88, 48, 6, darker("#F4F1EA", 0.15))


PACKS = [(CAT, cat, BLUE), (GHOST, ghost, VIOLET), (MOON, moon, "#3C4A8C"), (TEA, tea, GREEN)]


def note(name, colour, x=70, y=-66, size=52):
    return placed(icon(name, size, colour), x, y)


MOODS = [
    DOT_EYES + SMILE,
    HAPPY_EYES + GRIN,
    mirrored(placed(icon("favorite", 48, "#E5384F"), -27, -16)) + SMILE + note("favorite", "#E5384F"),
    CLOSED_EYES + FROWN + mirrored(placed(DROP, -36, 18)),
    DOT_EYES + FROWN + mirrored(line("M-42 -38L-12 -24", BROWN, 8)) + note("whatshot", "#E5384F"),
    WIDE_EYES + ellipse(0, 34, 13, 17, BROWN) + note("priority_high", "#E5384F"),
    DOT_EYES + line("M-16 34L22 26", BROWN, 7) + note("help", BLUE),
    CLOSED_EYES + FLAT + note("nights_stay", VIOLET),
    HAPPY_EYES + SMILE + note("thumb_up", "#2FAF86"),
]


def creature(pack, face):
    (outline, colour), details, _ = PACKS[pack - 1]
    edge = shape(outline, "#FFFFFF", stroke="#FFFFFF", stroke_width=20, stroke_linejoin="round")
    return edge + shape(outline, colour) + details(colour) + placed(face, 0, 8, 0.86)


def sticker(pack, number):
    return picture(256, 256, placed(creature(pack, MOODS[number]), 0, 4, 1.12), centred=True)


def cover(pack):
    colour = PACKS[pack - 1][2]
    return picture(256, 256, rect(-124, -124, 248, 248, colour, 48), rect(-124, -124, 248, 248, "#FFFFFF", 48, opacity=0.12),
                   placed(creature(pack, MOODS[1]), -34, 22, 0.9, -6), placed(creature(pack, MOODS[8]), 62, -48, 0.5, 10),
                   centred=True)
