"""Role cards, from a side's colour, a figure and an emblem, and the scenarios' emblems."""

from people import HATTED, brimmed_hat, bust
from svg import *

CITY, DERAZ, INDEPENDENT = GREEN, RED, VIOLET

# Emblems that the icon font lacks, about 100 across.
DRAWN = {
    "hat": lambda colour: placed(brimmed_hat(colour, darker(colour, 0.6)), 0, 44, 0.64),
    "pistol": lambda colour: shape("M-44 -28H46V-6H6L2 12H-14L-20 38H-44L-34 -4L-44 -10Z", colour),
    "bomb": lambda colour: (circle(-5, 10, 32, colour) + line("M12 -12L22 -24Q30 -34 36 -30", colour, 9)
                            + placed(star(15, colour, 6), 38, -34)),
    "mask": lambda colour: shape("M-50 -18Q-24 -30 0 -16Q24 -30 50 -18Q52 28 18 22L0 10L-18 22Q-52 28 -50 -18Z"
                                 "M-36 -4Q-24 14 -11 2Q-22 -12 -36 -4ZM36 -4Q24 14 11 2Q22 -12 36 -4Z", colour,
                                 fill_rule="evenodd"),
    "sword": lambda colour: placed(shape("M-8 14V-44L0 -58L8 -44V14Z", colour) + line("M-24 18H24M0 24V40", colour, 10)
                                   + circle(0, 46, 9, colour), 0, 0, turn=45),
    "crown": lambda colour: (shape("M-44 28L-50 -26L-24 -4L0 -42L24 -4L50 -26L44 28Z", colour)
                             + rect(-44, 34, 88, 10, colour, 4)),
    "tooth": lambda colour: shape("M0 -32Q-46 -54 -46 -14Q-44 8 -34 20Q-30 50 -20 48Q-10 46 -9 26Q0 12 9 26Q10 46 20 48"
                                  "Q30 50 34 20Q44 8 46 -14Q46 -54 0 -32Z", colour),
    "bow": lambda colour: placed(line("M-6 -48Q44 0 -6 48", colour, 10) + line("M-6 -48V48M-44 0H34", colour, 5)
                                 + shape("M54 0L28 -14V14Z", colour), -4, 0, turn=-35),
    "feather": lambda colour: placed(shape("M0 -56Q36 -22 14 26L0 34L-14 26Q-36 -22 0 -56Z", colour)
                                     + line("M0 34V54", colour, 7), 0, 0, turn=38),
    "owl": lambda colour: (shape("M-42 -48Q-20 -34 0 -34Q20 -34 42 -48L42 8Q36 46 0 48Q-36 46 -42 8Z"
                                 "M-18 -22A15 15 0 1 0 -18 8A15 15 0 1 0 -18 -22ZM18 -22A15 15 0 1 0 18 8A15 15 0 1 0 18 -22Z",
                                 colour, fill_rule="evenodd") + mirrored(circle(18, -7, 7, colour))),
    "eye": lambda colour: (line("M0 -44L52 42H-52Z", colour, 9)
                           + shape("M-28 18Q0 -14 28 18Q0 44 -28 18ZM0 6A11 11 0 1 0 0 28A11 11 0 1 0 0 6Z", colour,
                                   fill_rule="evenodd")),
    "axe": lambda colour: placed(line("M0 -44V50", colour, 10) + shape("M4 -40Q40 -52 44 -18Q44 8 4 -2Z", colour), -6, 0,
                                 turn=30),
}

COMMON = {0: (CITY, "person"), 2: (CITY, "search"), 4: (CITY, "medical_services"), 8: (DERAZ, "hat"),
          9: (DERAZ, "pistol"), 10: (INDEPENDENT, "pets"), 11: (INDEPENDENT, "theater_comedy")}
GODFATHER = {1: (INDEPENDENT, "auto_awesome"), 2: (CITY, "article"), 3: (CITY, "volunteer_activism"),
             5: (CITY, "gps_fixed"), 6: (DERAZ, "forum"), 7: (DERAZ, "block")}

# For each scenario: its colour, its emblem, how many roles it has, and those that differ from COMMON.
SCENARIOS = [
    ("#E08A4A", "pistol", 12, {1: (CITY, "military_tech"), 3: (CITY, "security"), 5: (CITY, "pistol"),
                               6: (DERAZ, "psychology"), 7: (DERAZ, "lock"), 9: (DERAZ, "mask")}),
    (BLUE, "forum", 12, {1: (CITY, "article"), 3: (CITY, "shield"), 5: (CITY, "gps_fixed"), 6: (DERAZ, "pistol"),
                         7: (DERAZ, "forum"), 9: (INDEPENDENT, "theater_comedy")}),
    (GREEN, "gavel", 12, {1: (CITY, "link"), 3: (CITY, "shield"), 5: (CITY, "gavel"), 6: (DERAZ, "psychology"),
                          7: (DERAZ, "mask")}),
    (RED, "hat", 12, GODFATHER),
    (VIOLET, "whatshot", 12, GODFATHER | {10: (INDEPENDENT, "whatshot")}),
    ("#F58FBE", "gps_fixed", 12, {1: (CITY, "security"), 3: (CITY, "waves"), 5: (CITY, "gps_fixed"), 6: (CITY, "pistol"),
                                  7: (DERAZ, "auto_fix_high"), 9: (DERAZ, "bomb"), 10: (INDEPENDENT, "flare")}),
    ("#A5D46A", "fact_check", 12, {6: (DERAZ, "pistol")}),
    (GOLD, "fingerprint", 15, GODFATHER | {10: (INDEPENDENT, "fingerprint"), 11: (CITY, "pistol"), 12: (CITY, "security"),
                                           13: (CITY, "shield"), 14: (DERAZ, "bomb")}),
    ("#4FC3CF", "architecture", 15, {1: (CITY, "architecture"), 3: (CITY, "security"), 5: (CITY, "gps_fixed"),
                                     6: (DERAZ, "psychology"), 7: (DERAZ, "visibility"), 12: (DERAZ, "mask"),
                                     13: (DERAZ, "bomb"), 14: (DERAZ, "auto_fix_high")}),
]


def emblem(name, colour):
    return DRAWN[name](colour) if name in DRAWN else icon(name, 100, colour)


def rays(colour):
    return around(shape("M0 0L-52 -460H52Z", colour, opacity=0.13), 14)


def medallion(name, colour):
    return circle(0, 0, 82, NIGHT) + ring(0, 0, 76, colour, 6) + emblem(name, lighter(colour, 0.3))


def card(side, name, figure):
    return picture(384, 512, clipped(
        "card", rect(0, 0, 384, 512, "#000", 32),
        rect(0, 0, 384, 512, darker(side, 0.68)), placed(rays(side), 192, 170), circle(192, 176, 140, side, opacity=0.25),
        placed(figure, 192, 176, 1.3), shape("M0 330Q192 372 384 330V512H0Z", darker(side, 0.86)),
        line("M0 330Q192 372 384 330", side, 4), placed(medallion(name, side), 192, 392, 0.95),
        rect(5, 5, 374, 502, "none", 28, stroke=side, stroke_width=10)))


def role_card(scenario, role):
    side, name = (COMMON | SCENARIOS[scenario][3]).get(role, COMMON[0])
    looks = sum(name.encode())
    return card(side, name, bust(looks, HATTED if side == DERAZ and role % 2 == 0 else None, darker(side, 0.45), side == DERAZ))


def scenario_picture(scenario):
    colour, name, *_ = SCENARIOS[scenario]
    return picture(384, 384, rect(-192, -192, 384, 384, darker(colour, 0.62)), rays(colour), glow(0, 0, 230, colour, 0.6),
                   placed(medallion(name, colour), 0, 0, 1.6), centred=True)
