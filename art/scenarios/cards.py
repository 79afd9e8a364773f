"""The newer scenarios, their roles, and the faces of their abilities."""

from people import CLOTH_COLOURS, bust
from roles import CITY, DERAZ, INDEPENDENT, card, emblem, medallion, rays
from svg import *

FIRST = 8

# Men and women, by their hair.
SHORT, CURLS, HATTED, BALDING, CAPPED = 0, 2, 4, 6, 8
LONG, SCARF, BUN, FRINGE, BRAIDS = 1, 3, 5, 7, 9

# For each scenario: its colour, its emblem, and its roles. The first role is the plain citizen.
SCENARIOS = [
    ("#FF8F6B", "mask", [
        (DERAZ, "restaurant", BALDING), (DERAZ, "dark_mode", SCARF), (INDEPENDENT, "favorite", BUN),
        (CITY, "medical_services", LONG), (CITY, "search", HATTED), (CITY, "architecture", CURLS), (CITY, "bolt", BRAIDS),
        (CITY, "shield", CAPPED), (DERAZ, "hat", HATTED)]),
    ("#7F9CF5", "ac_unit", [
        (CITY, "medical_services", LONG), (CITY, "local_police", CAPPED), (CITY, "visibility", BRAIDS),
        (CITY, "shield", BALDING), (DERAZ, "hat", HATTED), (DERAZ, "dark_mode", SCARF), (DERAZ, "handshake", SHORT)]),
    (GOLD, "science", [
        (CITY, "spa", SCARF), (CITY, "shield", CURLS), (CITY, "search", HATTED), (CITY, "groups", BALDING),
        (CITY, "history_edu", BRAIDS), (DERAZ, "pistol", SHORT), (DERAZ, "axe", BALDING), (DERAZ, "auto_fix_high", LONG)]),
    (GREEN, "vaccines", [
        (CITY, "healing", SCARF), (CITY, "local_police", CAPPED), (CITY, "shield", BALDING), (CITY, "auto_awesome", BRAIDS),
        (DERAZ, "vaccines", SHORT), (DERAZ, "article", FRINGE), (DERAZ, "local_fire_department", CURLS),
        (INDEPENDENT, "psychology", BALDING), (CITY, "link", LONG)]),
    ("#E6E0D2", "tooth", [
        (CITY, "medical_services", LONG), (CITY, "search", HATTED), (CITY, "shield", BALDING), (CITY, "gps_fixed", BRAIDS),
        (CITY, "pistol", CURLS), (DERAZ, "tooth", BUN), (DERAZ, "block", SHORT), (DERAZ, "forum", HATTED)]),
    ("#E08A4A", "crown", [
        (CITY, "medical_services", SCARF), (CITY, "search", HATTED), (CITY, "nightlight", CAPPED), (CITY, "elderly", CURLS),
        (DERAZ, "crown", BALDING), (DERAZ, "history_edu", SHORT), (DERAZ, "construction", CAPPED)]),
    ("#4FC3CF", "eye", [
        (CITY, "eye", BALDING), (CITY, "medical_services", LONG), (CITY, "search", CURLS), (CITY, "church", SCARF),
        (CITY, "star", HATTED), (CITY, "gps_fixed", BRAIDS), (CITY, "pistol", CAPPED), (DERAZ, "hat", HATTED),
        (DERAZ, "volume_off", LONG), (DERAZ, "bomb", BALDING)]),
    ("#A5D46A", "how_to_vote", [
        (CITY, "medical_services", LONG), (CITY, "explore", SCARF), (CITY, "military_tech", CAPPED), (CITY, "shield", BALDING),
        (CITY, "balance", BUN), (DERAZ, "whatshot", CURLS), (DERAZ, "lock", FRINGE), (DERAZ, "psychology", HATTED)]),
    (VIOLET, "feather", [
        (CITY, "sword", CURLS), (CITY, "bow", SHORT), (CITY, "feather", BRAIDS), (CITY, "local_fire_department", BALDING),
        (DERAZ, "crown", BALDING), (DERAZ, "owl", FRINGE), (DERAZ, "dark_mode", SCARF)]),
    ("#F58FBE", "style", [
        (CITY, "medical_services", BRAIDS), (CITY, "shield", CURLS), (CITY, "search", HATTED), (DERAZ, "hat", HATTED),
        (CITY, "military_tech", CAPPED), (CITY, "local_police", BALDING), (DERAZ, "paid", SHORT), (DERAZ, "block", CURLS),
        (INDEPENDENT, "smoking_rooms", HATTED)]),
    (BLUE, "balance", [
        (CITY, "card_giftcard", LONG), (CITY, "medical_services", SCARF), (CITY, "compare_arrows", CURLS),
        (CITY, "flare", BRAIDS), (DERAZ, "whatshot", BUN), (DERAZ, "hat", HATTED), (DERAZ, "swap_horiz", BALDING),
        (CITY, "fitness_center", BALDING)]),
]

# The tones of an ability's face, as on the table's tokens.
HARM, HELP, INQUIRY, TRICK, FATE = RED, GREEN, BLUE, VIOLET, GOLD

# Numbered from 0, which stands for any that is unknown.
ABILITIES = [
    (FATE, "touch_app"),
    (HARM, "dangerous"), (HARM, "center_focus_strong"), (HARM, "pistol"), (HARM, "sword"), (HARM, "bow"), (HARM, "bomb"),
    (HARM, "science"), (HARM, "psychology"), (HELP, "medical_services"), (HELP, "shield"), (HELP, "healing"),
    (HELP, "card_giftcard"), (HELP, "feather"), (INQUIRY, "search"), (INQUIRY, "visibility"), (INQUIRY, "gavel"),
    (INQUIRY, "compare_arrows"), (TRICK, "dark_mode"), (TRICK, "block"), (TRICK, "volume_off"), (TRICK, "person_add"),
    (TRICK, "swap_horiz"), (TRICK, "mask"), (TRICK, "link"), (FATE, "style"), (FATE, "how_to_vote"), (FATE, "bolt"),
    (FATE, "report"), (FATE, "record_voice_over"), (FATE, "hourglass_bottom"),
]
# These go on, and are laid over a face.
MARKS = [(GOLD, "light_mode"), (BLUE, "nightlight"), (RED, "looks_one"), (GREEN, "looks_two")]


def scenario_picture(scenario):
    colour, name, _ = SCENARIOS[scenario - FIRST]
    return picture(384, 384, rect(-192, -192, 384, 384, darker(colour, 0.62)), rays(colour), glow(0, 0, 230, colour, 0.6),
                   star(166, darker(colour, 0.35), 12, 0.86), placed(medallion(name, colour), 0, 0, 1.5), centred=True)


def role_card(scenario, role):
    _, _, roles = SCENARIOS[scenario - FIRST]
    side, name, hair = roles[role - 1] if role else (CITY, "person", FRINGE)
    return card(side, name, bust(10 * scenario + role, hair, pick(CLOTH_COLOURS, role + scenario), side == DERAZ))


def ability(number):
    if number >= len(ABILITIES):
        tone, name = MARKS[number - len(ABILITIES)]
        face = placed(circle(0, 0, 92, NIGHT) + ring(0, 0, 84, tone, 14) + emblem(name, tone), 58, -58, 0.38)
    else:
        tone, name = ABILITIES[number]
        face = (circle(0, 0, 92, tone) + ring(0, 0, 92, mix(tone, "#000000", 0.41), 8) + ring(0, 0, 80, PAPER, 4, opacity=0.5)
                + emblem(name, NIGHT))
    return picture(192, 192, face, centred=True)
