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


def role_card(scenario, role):
    side, name = (COMMON | SCENARIOS[scenario][3]).get(role, COMMON[0])
    looks = sum(name.encode())
    figure = bust(looks, HATTED if side == DERAZ and role % 2 == 0 else None, darker(side, 0.45), side == DERAZ)
    return picture(384, 512, clipped(
        "card", rect(0, 0, 384, 512, "#000", 32),
        rect(0, 0, 384, 512, darker(side, 0.68)), placed(rays(side), 192, 170), circle(192, 176, 140, side, opacity=0.25),
        placed(figure, 192, 176, 1.3), shape("M0 330Q192 372 384 330V512H0Z", darker(side, 0.86)),
        line("M0 330Q192 372 384 330", side, 4), placed(medallion(name, side), 192, 392, 0.95),
        rect(5, 5, 374, 502, "none", 28, stroke=side, stroke_width=10)))


def scenario_picture(scenario):
    colour, name, *_ = SCENARIOS[scenario]
    return picture(384, 384, rect(-192, -192, 384, 384, darker(colour, 0.62)), rays(colour), glow(0, 0, 230, colour, 0.6),
                   placed(medallion(name, colour), 0, 0, 1.6), centred=True)
