"""What players and clans are honoured with: badges, the pictures of milestones, prize cards, and clan crests."""

from roles import emblem
from svg import *

BRONZE, SILVER, PINK = "#D08F5E", "#C5CCE0", "#F58FBE"

BADGES = [(GOLD, "star"), (BLUE, "search"), (GREEN, "medical_services"), (VIOLET, "record_voice_over"),
          (BRONZE, "gps_fixed"), (SILVER, "whatshot"), (RED, "mask"), (PINK, "favorite")]

# Each ladder of milestones has an emblem, and each of its steps a finer metal.
LADDERS = ["hourglass_bottom", "gavel", "emoji_events", "group_add"]
METALS = [BRONZE, SILVER, GOLD, GREEN, BLUE, VIOLET]

PRIZES = [(GOLD, "emoji_events"), (VIOLET, "flare"), (GREEN, "star"), (RED, "whatshot"), (BLUE, "nights_stay"),
          (BRONZE, "gavel"), (PINK, "favorite"), (SILVER, "mask"), (GOLD, "crown"), (SILVER, "sword"),
          (BLUE, "shield"), (VIOLET, "owl"), (GREEN, "eye"), (PINK, "feather"), (BRONZE, "bow"), (RED, "axe"),
          (BLUE, "waves"), (PINK, "local_florist"), (SILVER, "hat"), (BRONZE, "pets"), (GREEN, "fingerprint"),
          (VIOLET, "auto_awesome"), (BLUE, "psychology"), (GOLD, "military_tech"), (RED, "theater_comedy"),
          (PINK, "volunteer_activism"), (GREEN, "location_city"), (VIOLET, "forum"), (RED, "bomb"),
          (GOLD, "record_voice_over")]

CRESTS = [(VIOLET, "nights_stay"), (GOLD, "flare"), (GREEN, "location_city"), (RED, "mask"),
          (BLUE, "waves"), (BRONZE, "pets"), (PINK, "local_florist"), (SILVER, "hat")]


def face(radius, name, colour):
    return (circle(0, 0, radius, darker(colour, 0.75)) + glow(0, 0, radius, colour, 0.45)
            + ring(0, 0, radius, lighter(colour, 0.45), 4) + placed(emblem(name, lighter(colour, 0.35)), 0, 0, radius / 80))


def badge(number):
    colour, name = BADGES[number]
    ribbons = mirrored(shape("M8 40L52 20L84 104L54 98L38 124Z", darker(colour, 0.4))
                       + line("M33 40L58 92", lighter(colour, 0.2), 7))
    rosette = around(circle(0, -82, 22, darker(colour, 0.15)), 14) + circle(0, 0, 86, colour) + face(68, name, colour)
    return picture(256, 256, ribbons, placed(rosette, 0, -20), centred=True)


def milestone(number):
    ladder, step = divmod(number, len(METALS))
    colour = METALS[step]
    plate = (star(124, darker(colour, 0.3), 6 + step, 0.8) + placed(star(112, colour, 6 + step, 0.82), 0, 0, turn=180 / (6 + step)))
    return picture(256, 256, plate, face(74, LADDERS[ladder], colour), centred=True)


def crest(number):
    colour, name = CRESTS[number]
    outline = "M0 -116Q50 -88 100 -90V10Q96 84 0 120Q-96 84 -100 10V-90Q-50 -88 0 -116Z"
    return picture(256, 256, shape(outline, darker(colour, 0.7)), glow(0, 0, 96, colour, 0.5), line(outline, colour, 10),
                   placed(emblem(name, lighter(colour, 0.35)), 0, -4, 1.1), centred=True)


def prize_card(number):
    colour, name = PRIZES[number]
    sparks = "".join(placed(star(size, lighter(colour, 0.5), 4, 0.35), x, y)
                     for x, y, size in ((-62, -88, 14), (60, -94, 9), (66, 72, 12), (-58, 82, 8)))
    plate = line("M-52 96H52", colour, 8) + line("M-28 80H28", darker(colour, 0.4), 6)
    return picture(256, 256, rect(-92, -122, 184, 244, colour, 22), rect(-84, -114, 168, 228, darker(colour, 0.78), 16),
                   glow(0, -12, 100, colour, 0.5), sparks, placed(face(58, name, colour), 0, -16), plate, centred=True)
