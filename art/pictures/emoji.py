"""The emoji. Each is a list of layers, and each layer a drawing with the poses it passes through."""

from svg import *

SECONDS = 1.6
YELLOW, BROWN = "#FFC94A", "#5B3415"

DOT_EYES = mirrored(ellipse(-25, -14, 8, 11, BROWN))
HAPPY_EYES = mirrored(line("M-38 -12Q-26 -30 -13 -12", BROWN, 7))
CLOSED_EYES = mirrored(line("M-38 -12Q-26 0 -13 -12", BROWN, 7))
WIDE_EYES = mirrored(circle(-26, -16, 17, "#FFFFFF") + circle(-26, -16, 7, BROWN))
SMILE = line("M-32 20Q0 52 32 20", BROWN, 8)
FROWN = line("M-26 40Q0 16 26 40", BROWN, 8)
FLAT = line("M-20 32H20", BROWN, 8)
GRIN = shape("M-42 10H42Q38 56 0 56Q-38 56 -42 10Z", BROWN) + rect(-34, 12, 68, 12, "#FFFFFF", 5)
DROP = shape("M0 -18Q20 12 0 16Q-20 12 0 -18Z", BLUE)


def face(*features, colour=YELLOW):
    return circle(0, 0, 76, darker(colour, 0.15)) + circle(0, -3, 72, colour) + "".join(features)


def sign(name, colour):
    return circle(0, 0, 76, colour) + icon(name, 96, "#FFFFFF")


def swing(**reach):
    """To and fro about the resting pose, twice."""
    return [{name: (1 if name == "scale" else 0) + far * side for name, far in reach.items()}
            for side in (0, 1, -1, 1, -1, 0)]


STILL = [{}]
FALL = [{"y": 0, "opacity": 1}, {"y": 0.2, "opacity": 0}, {"y": 0}, {"opacity": 1}, {"y": 0.1}]

EMOJI = [
    [(face(DOT_EYES, SMILE), swing(rotation=10))],
    [(face(HAPPY_EYES, GRIN), swing(rotation=14, y=0.03)), (mirrored(placed(DROP, -66, 4, turn=40)), swing(scale=0.1))],
    [(face(SMILE), STILL), (mirrored(placed(icon("favorite", 48, "#E5384F"), -27, -16)), swing(scale=0.14))],
    [(face(CLOSED_EYES, FROWN), swing(y=0.02)), (mirrored(placed(DROP, -36, 16)), FALL)],
    [(face(DOT_EYES, FROWN, mirrored(line("M-42 -38L-12 -24", BROWN, 8)), colour="#F2674B"), swing(x=0.04))],
    [(face(WIDE_EYES, ellipse(0, 34, 14, 19, BROWN)), swing(scale=0.08))],
    [(face(DOT_EYES, line("M-16 34L22 26M-38 -38H-14M14 -40Q28 -52 40 -40", BROWN, 7)), swing(rotation=6)),
     (placed(icon("help", 56, BLUE), 60, -60), swing(y=0.03))],
    [(face(line("M-22 30Q8 46 32 20", BROWN, 8)), STILL),
     (mirrored(shape("M-60 -32H-4Q-4 6 -32 6Q-60 6 -60 -32Z", INK)) + line("M-68 -29H68", INK, 8),
      [{"y": -0.25}, {"y": 0}, {}, {}])],
    [(face(ellipse(-25, -14, 8, 11, BROWN), line("M13 -12Q26 -22 40 -12", BROWN, 7), SMILE), swing(rotation=-12))],
    [(face(CLOSED_EYES, ellipse(0, 34, 10, 8, BROWN)), swing(y=0.015)),
     (line("M40 -80H62L40 -56H62M70 -50H84L70 -34H84", BLUE, 7), swing(y=0.03))],
    [(mirrored(shape("M-62 -36Q-80 -62 -66 -88Q-56 -66 -34 -62Z", "#6E4BB5"))
      + face(DOT_EYES, SMILE, mirrored(line("M-42 -36L-12 -24", BROWN, 7)), colour=VIOLET), swing(rotation=9))],
    [(face(DOT_EYES, line("M-34 32H34M-22 22V42M-7 22V42M8 22V42M23 22V42", BROWN, 6)), swing(x=0.02))],
    [(face(WIDE_EYES, FLAT), swing(x=0.015)), (placed(DROP, 56, -40, 1.2), FALL)],
    [(sign("thumb_up", "#2FAF86"), swing(rotation=12, scale=0.06))],
    [(sign("thumb_down", "#E0566A"), swing(y=0.05))],
    [(icon("favorite", 170, "#E5384F"), swing(scale=0.1))],
]


def drawing(*layers):
    return picture(192, 192, *layers, centred=True)


def keys(poses):
    return [{"time": round(SECONDS * step / max(len(poses) - 1, 1), 3), **pose} for step, pose in enumerate(poses)]
