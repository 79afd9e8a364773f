"""Portraits, put together by number from face, hair, clothes and colour, and what is worn with them."""

from svg import *

SKINS = ["#F6CFA8", "#E8B287", "#D39566", "#F3C19C", "#A96C44"]
HAIR_COLOURS = ["#2B2230", "#5A3825", "#8C4A2B", "#1D1D27", "#C9C6CE", "#3F2A22", "#C98F3D"]
CLOTH_COLOURS = ["#C4485A", "#2F6FB3", "#2E8B72", "#E39B2F", "#6E4BB5", "#ECE6DA", "#30364F", "#D2683C", "#1F8A9E"]
BACKDROPS = ["#F2B84B", "#6CC4FF", "#FF9C8A", "#5CD6B0", "#B79CFF", "#F58FBE", "#A5D46A", "#FFD9A0", "#7F9CF5",
             "#4FC3CF", "#E6E0D2"]


def cap_of_hair(colour):
    return shape("M-52 -8C-62 -92 62 -92 52 -8L44 -34Q10 -34 -14 -52Q-26 -36 -44 -32Z", colour)


def parted_hair(colour):
    return mirrored(shape("M0 -76Q-60 -76 -54 0Q-44 -34 0 -54Z", colour))


def brimmed_hat(colour, band):
    return (shape("M-46 -46L-38 -96Q-16 -104 0 -94Q16 -104 38 -96L46 -46Z", colour) + rect(-45, -64, 90, 15, band)
            + ellipse(0, -44, 78, 12, darker(colour, 0.2)))


# Each style gives what lies behind the head and what lies over it, from the hair's and a cloth's colour.
HAIR_STYLES = [
    lambda hair, cloth: ("", cap_of_hair(hair)),
    lambda hair, cloth: (rect(-66, -76, 132, 166, hair, 62), parted_hair(hair)),
    lambda hair, cloth: ("", "".join(circle(x, y, 21, hair) for x, y in
                                     ((-44, -38), (-32, -60), (-10, -68), (14, -68), (34, -58), (45, -37)))),
    lambda hair, cloth: (shape("M-66 -14C-66 -104 66 -104 66 -14Q66 50 40 70L70 110H-70L-40 70Q-66 50 -66 -14Z", cloth),
                         parted_hair(hair) + line("M-56 -6C-56 -92 56 -92 56 -6C56 78 -56 78 -56 -6", cloth, 15)),
    lambda hair, cloth: ("", cap_of_hair(hair) + brimmed_hat("#4A4560", cloth)),
    lambda hair, cloth: (circle(0, -84, 26, hair), parted_hair(hair)),
    lambda hair, cloth: ("", mirrored(shape("M-52 -4Q-58 -34 -42 -50Q-44 -24 -46 -4Z", hair))),
    lambda hair, cloth: (rect(-64, -76, 128, 122, hair, 52), shape("M-52 -28C-56 -92 56 -92 52 -28Q0 -40 -52 -28Z", hair)),
    lambda hair, cloth: ("", cap_of_hair(hair) + shape("M-54 -38C-56 -100 56 -100 54 -38Z", cloth)
                         + rect(-56, -46, 132, 13, darker(cloth), 6)),
    lambda hair, cloth: (mirrored("".join(circle(-56, y, 15, hair) for y in (0, 24, 48, 70))), parted_hair(hair)),
]
HATTED = 4

FACIAL_HAIR = [
    lambda hair: mirrored(shape("M0 14Q-18 8 -30 26Q-12 28 0 21Z", hair)),
    lambda hair: "",
    lambda hair: shape("M-49 -2Q-50 66 0 68Q50 66 49 -2Q42 22 20 17Q0 10 -20 17Q-42 22 -49 -2Z", hair),
]

CLOTHES = [
    lambda cloth, skin: shape("M-22 66Q0 98 22 66Z", darker(skin, 0.12)),
    lambda cloth, skin: (shape("M-26 68L0 128L26 68Z", PAPER) + shape("M0 76L-8 86L0 128L8 86Z", "#B0344A")
                         + mirrored(shape("M-26 66L-44 88L-30 96L0 132Z", darker(cloth)))),
    lambda cloth, skin: rect(-26, 56, 52, 26, darker(cloth, 0.2), 11),
    lambda cloth, skin: mirrored(shape("M0 82L-22 60L-36 74L-18 98Z", lighter(cloth, 0.55))),
]

GLASSES = mirrored(ring(-21, -6, 16, INK, 4)) + line("M-5 -8H5", INK, 4)
SHADES = mirrored(shape("M-42 -18H-4Q-4 10 -23 10Q-42 10 -42 -18Z", INK)) + line("M-48 -16H48", INK, 5)


def bust(number, style=None, cloth=None, shades=False):
    """About 200 wide, the face around the origin, the shoulders cut off 140 below it."""
    style = number % len(HAIR_STYLES) if style is None else style
    skin, hair = pick(SKINS, number // 3 + number // 10), pick(HAIR_COLOURS, number)
    cloth = cloth or pick(CLOTH_COLOURS, number * 4)
    is_man = style % 2 == 0
    behind, over = HAIR_STYLES[style](hair, pick(CLOTH_COLOURS, number * 4 + 3))
    return "".join([
        behind,
        shape("M-100 140Q-100 72 -24 66H24Q100 72 100 140Z", cloth),
        rect(-19, 36, 38, 38, darker(skin, 0.12), 12),
        pick(CLOTHES, number // 2)(cloth, skin),
        mirrored(circle(-49, 0, 10, darker(skin, 0.08))),
        rect(-48, -66, 96, 122, skin, 47),
        pick(FACIAL_HAIR, number // 4)(hair) if is_man else mirrored(circle(-30, 16, 9, RED, opacity=0.3)),
        mirrored(ellipse(-20, -5, 5, 6.5, INK) + line("M-30 -21Q-20 -27 -11 -22", darker(hair), 4.5 if is_man else 3)),
        line("M1 -2L-4 11H2", darker(skin, 0.22), 3.5),
        line("M-12 30Q0 39 12 30", "#9B3F45", 4.5 if is_man else 6),
        over,
        SHADES if shades else GLASSES if number % 7 == 3 else "",
    ])


def disc(colour, *parts):
    return picture(256, 256, clipped("disc", circle(0, 0, 128, "#000"), circle(0, 0, 128, colour), *parts), centred=True)


def avatar(number):
    backdrop = pick(BACKDROPS, number)
    return disc(backdrop, circle(0, 0, 100, lighter(backdrop)), placed(bust(number), 0, -4, 1.08))


def frame(number):
    colour = pick(["#8C94B2", GOLD, GREEN, BLUE, RED, VIOLET, "#E08A4A", "#E8EAF2", "#F58FBE"], number)
    crown = shape("M-44 -120L-52 -156L-24 -140L0 -160L24 -140L52 -156L44 -120Z", GOLD)
    leaf = placed(ellipse(0, 0, 8, 18, lighter(colour, 0.2)), 0, -140, turn=50)
    ornament = pick([
        "",
        around(circle(0, -130, 11, lighter(colour, 0.5)), 8),
        around(leaf, 22),
        around(shape("M-16 -128L0 -158L16 -128Z", colour), 16),
        around(placed(star(22, lighter(colour, 0.4)), 0, -134), 5),
        ring(0, 0, 147, colour, 5, stroke_dasharray="22 11") + crown,
    ], number + number // 6)
    band = ring(0, 0, 128, colour, 14) + ring(0, 0, 122, darker(colour, 0.4), 3) if number else ring(0, 0, 126, colour, 7)
    return picture(320, 320, band, ornament, centred=True)


def tombstone(number):
    stone = pick(["#9AA1B8", "#B8AFA0", "#7F8AA3"], number)
    outline = pick(["M-54 90V-20C-54 -96 54 -96 54 -20V90Z", "M-52 90V-36L0 -88L52 -36V90Z",
                    "M-56 90V-40H-36C-36 -96 36 -96 36 -40H56V90Z", "M-54 90V-20Q-54 -60 0 -92Q54 -60 54 -20V90Z"], number)
    emblem = pick(["local_florist", "nights_stay", "favorite", "hourglass_bottom", "star", "spa", "whatshot", "eco"], number)
    return disc(mix(RAISED, pick(BACKDROPS, number + 1), 0.1), circle(72, -62, 16, PAPER, opacity=0.6),
                placed(shape(outline, darker(stone, 0.35)), 9, 0), shape(outline, stone),
                placed(icon(emblem, 60, darker(stone, 0.55)), 0, -14), line("M-26 34H26M-16 50H16", darker(stone, 0.4), 6),
                ellipse(0, 122, 130, 46, "#27423F"))


def hand(number):
    colour = pick([SKINS[0], PAPER, GOLD, BLUE, RED, VIOLET], number)
    fingers = "M-33 20V-52M-11 10V-70M11 10V-66M33 20V-44M-30 44L-64 2"
    palm = dict(x=-43, y=-6, width=86, height=74, corner=32)
    return picture(192, 192, placed(
        line(fingers, INK, 29) + rect(**palm, fill=INK, stroke=INK, stroke_width=9) + line(fingers, colour, 19)
        + rect(**palm, fill=colour) + rect(-34, 62, 68, 24, pick(CLOTH_COLOURS, number + 1), 7, stroke=INK, stroke_width=5),
        10, 0), centred=True)


def microphone(number):
    colour = pick([GREEN, GOLD, BLUE, RED, VIOLET, PAPER], number)
    stand = "M-50 -6C-50 62 50 62 50 -6M0 46V76M-30 78H30"
    return picture(192, 192, line(stand, INK, 22), line(stand, PAPER, 11),
                   rect(-31, -86, 62, 112, colour, 31, stroke=INK, stroke_width=6),
                   line("M-28 -50H-6M-28 -30H-6M-28 -10H-6", darker(colour, 0.5), 6), centred=True)
