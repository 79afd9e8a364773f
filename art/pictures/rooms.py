"""Rooms seen from above, from floor, rug, table and light, their chairs, and the evening of the home clips."""

import math
import random

from people import bust
from svg import *

FLOORS = ["#4A3A35", "#34405C", "#3B4A45", "#4C3644", "#45434F", "#54432F", "#2F4752"]
RUGS = ["#6E2B3A", "#26496B", "#2A5A50", "#54387A", "#7A4A28", "#3A3F66"]
WOODS = ["#7A5236", "#5C3B2B", "#8C6A45", "#42364A"]
CLOTHS = ["#24604F", "#2B4A78", "#6A2C3D", "#3D3F58", "#5E4A2A", "#4A3570", "#1F5A66", "#5A3A2E", "#37552F"]
UPHOLSTERY = ["#A8434F", "#3F6FA8", "#3C8A70", "#C4903A", "#7757B5", "#B8B2A6", "#566080", "#C06A42", "#3B94A5",
              "#B5628F", "#7E9A4A", "#8A5A3C", "#39394A"]

FLOOR_PATTERNS = [
    "".join(f"M{x} 0V1280" + "".join(f"M{x} {y + x * 7 % 260}h60" for y in range(0, 1280, 260)) for x in range(0, 720, 60)),
    "".join(f"M{at} 0V1280M0 {at}H720" for at in range(0, 1280, 120)),
    "".join(f"M{at} 0l1280 1280M{at + 1280} 0l-1280 1280" for at in range(-1280, 720, 130)),
    "".join(f"M0 {y}" + "l60 40l60 -40" * 6 for y in range(-40, 1280, 56)),
]


def rosette(radius, colour):
    return star(radius, colour, 8, 0.72) + ring(0, 0, radius * 1.15, colour, 3)


def background(number):
    floor, rug, wood, cloth = (pick(colours, number) for colours in (FLOORS, RUGS, WOODS, CLOTHS))
    is_sold = number % 4 == 3 and number < 48
    thread = GOLD if is_sold else lighter(rug, 0.35)
    corner = pick([150, 60, 110], number // 2)
    plant = circle(0, 0, 26, darker(wood)) + around(ellipse(0, -26, 11, 26, "#3E7A5A"), 7) + circle(0, 0, 8, "#2A5540")
    corners = [(x, y) for x in (34, 686) for y in (60, 1220)]
    return picture(
        720, 1280, rect(0, 0, 720, 1280, floor), line(pick(FLOOR_PATTERNS, number + number // 4), darker(floor), 3),
        rect(70, 130, 580, 1000, darker(rug, 0.2), 22), rect(106, 166, 508, 928, rug, 10),
        rect(88, 148, 544, 964, "none", 16, stroke=thread, stroke_width=9, stroke_dasharray="9 15", opacity=0.4),
        *(placed(rosette(26, thread), x, y, opacity=0.3) for x in (156, 564) for y in (216, 1044)),
        *(placed(plant, x, y) if number % 2 == 0 else glow(x, y, 170, GOLD, 0.5) + circle(x, y, 22, lighter(GOLD, 0.5))
          for x, y in corners),
        rect(206, 260, 308, 760, NIGHT, corner + 8, opacity=0.4), rect(216, 256, 288, 742, wood, corner),
        rect(236, 276, 248, 702, cloth, corner - 20, stroke=GOLD if is_sold else darker(wood), stroke_width=4),
        placed(rosette(70, GOLD if is_sold else lighter(cloth, 0.5)), 360, 627, opacity=0.12),
        glow(360, 627, 520, "#FFE2A8", 0.2), rect(0, 0, 720, 1280, NIGHT, opacity=0.18))


def chair(number):
    """The backrest is at the left. The newer ones, from 75 on, have arms and gilded trim."""
    cloth, is_fine = pick(UPHOLSTERY, number), number >= 75
    wood = mix(GOLD, WOODS[0], 0.35) if is_fine else pick(WOODS, number // 13)
    corner = pick([26, 58, 12], number // 5)
    stitching = pick(["", line("M-26 -26H44M-26 0H44M-26 26H44", darker(cloth, 0.2), 4),
                      placed(around(circle(0, -28, 5, darker(cloth, 0.3)), 4, 45), 8, 0)], number // 2)
    arms = "".join(rect(-66, y, 124, 22, darker(cloth, 0.2), 11, stroke=wood, stroke_width=5) for y in (-80, 58))
    return picture(192, 192, rect(-80, -74, 160, 154, NIGHT, corner + 10, opacity=0.3),
                   rect(-64, -66, 138, 132, wood, corner), rect(-54, -56, 118, 112, cloth, corner * 0.8), stitching,
                   arms if is_fine else "", line("M-56 -66Q-88 0 -56 66", wood, 34),
                   line("M-54 -62Q-84 0 -54 62", darker(cloth, 0.25), 20), centred=True)


def evening(clip, phase):
    """One frame of a home clip: friends at a table before a window. The phase runs from 0 to 1, and then repeats."""
    chance = random.Random(clip)
    wave = lambda turns=1, shift=0.0: math.sin(2 * math.pi * (phase * turns + shift))
    sky, wall = pick([("#27346B", "#181C33"), ("#4A2F63", "#1D1830")], clip)
    stars = "".join(circle(chance.randint(70, 470), chance.randint(110, 380), chance.uniform(1, 2.4), PAPER,
                           opacity=round(0.6 + 0.4 * wave(2, chance.random()), 2)) for _ in range(40))
    town = ""
    for x in range(60, 480, 42):
        top = chance.randint(370, 450)
        town += rect(x, top, 40, 200, darker(sky, 0.55)) + "".join(
            rect(x + across, y, 7, 10, GOLD, opacity=0.75) for across in (8, 24) for y in range(top + 12, 540, 24)
            if chance.random() < 0.3)
    arch = "M70 560V300Q70 170 270 90Q470 170 470 300V560Z"
    friends = "".join(placed(bust(number + clip * 20), x, y + 2.5 * wave(1, x / 170), 0.62, round(2 * wave(1, x / 90), 2))
                      for number, x, y in ((1, 200, 548), (4, 340, 546), (2, 76, 584), (13, 464, 584)))
    lamp = (line("M0 0V250", NIGHT, 4) + glow(0, 300, 260, GOLD, round(0.4 + 0.03 * wave(3), 3))
            + circle(0, 292, 15, "#FFF1CF") + shape("M-52 292Q-46 246 0 244Q46 246 52 292Z", "#B7812C"))
    cards = "".join(placed(rect(-17, -11, 34, 22, PAPER, 3) + circle(0, 0, 5, colour), x, y, turn=turn) for x, y, turn, colour in
                    ((130, 706, -14, RED), (214, 672, 6, GREEN), (330, 672, -5, GREEN), (410, 706, 16, VIOLET)))
    return picture(
        540, 960, rect(0, 0, 540, 960, wall),
        clipped("window", shape(arch, "#000"), shape(arch, sky), stars, glow(380, 250, 120, PAPER, 0.35),
                circle(380, 250, 30, PAPER), town),
        line(arch, darker(WOODS[0], 0.5), 12), friends, ellipse(270, 790, 370, 158, darker(WOODS[0], 0.35)),
        ellipse(270, 792, 340, 142, darker(pick(CLOTHS, clip * 2), 0.3)), cards, glow(270 + 30 * wave(), 720, 280, GOLD, 0.22),
        placed(lamp, 270, 0, turn=round(-2.5 * wave(), 2)))
