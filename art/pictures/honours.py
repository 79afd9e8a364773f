"""What players and clans are honoured with: badges, the pictures of milestones, prize cards, and the crests,
banners and cards of clans."""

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


def clan_banner(number):
    """Pennants over the roofs of a town at night."""
    colour, name = CRESTS[number]
    sky, wall = darker(colour, 0.66), darker(colour, 0.86)
    roofs = "M0 384V" + "".join(
        f"{330 - (at * 37 + number * 53) % 90}h{28 + at % 3 * 8}l24 -{20 + (at * 5 + number) % 3 * 14}l24 {20 + (at * 5 + number) % 3 * 14}V"
        for at in range(12)) + "384Z"
    lights = "".join(rect(30 + at * 61, 344 + (at * 7 + number) % 3 * 10, 9, 13, GOLD, 2, opacity=0.8) for at in range(16))
    pennants = "".join(placed(shape("M-26 0H26L0 62Z", [colour, lighter(colour, 0.55), darker(colour, 0.35)][at % 3]),
                              40 + at * 80, 60 - 46 * (at / 5.5 - 1) ** 2 + 4, turn=(5.5 - at) * 1.6) for at in range(12))
    return picture(960, 384, rect(0, 0, 960, 384, sky), glow(480, 186, 420, colour, 0.55),
                   placed(emblem(name, lighter(colour, 0.3)), 480, 186, 1.7, opacity=0.6),
                   line("M-10 12Q480 112 970 12", lighter(colour, 0.3), 4), pennants, shape(roofs, wall), lights)


def tall_card(colour, stage, *parts):
    """The picture of a card that is higher than wide. A finer stage has more stars along its foot."""
    stars = "".join(placed(star(13, lighter(colour, 0.45)), (at - (stage - 1) / 2) * 34, 146) for at in range(stage))
    return picture(300, 360, rect(-146, -176, 292, 352, colour, 30), rect(-136, -166, 272, 332, darker(colour, 0.8), 22),
                   glow(0, -20, 150, colour, 0.5), *parts, stars, centred=True)


# What a clan becomes by the hours that its members play together.
STAGES = ["wb_incandescent", "groups", "nights_stay", "local_cafe", "home", "link", "visibility", "architecture", "forum",
          "security", "location_city", "auto_awesome"]


def clan_milestone(number):
    colour = METALS[(number - 1) // 2]
    rays = around(shape("M-9 -70L0 -124L9 -70Z", lighter(colour, 0.15), opacity=0.5), 6 + number)
    return tall_card(colour, 1 + (number - 1) // 2, placed(rays, 0, -24), placed(face(82, STAGES[number - 1], colour), 0, -24))


def special_user():
    leaves = "".join(placed(ellipse(0, 106, 26, 10, darker(GOLD, 0.15 + step % 2 * 0.15)), 0, 0, turn=-16 - 22 * step)
                     for step in range(6))
    return tall_card(GOLD, 3, placed(mirrored(leaves), 0, -24), placed(face(78, "crown", GOLD), 0, -24))
