"""What is counted of a player in a game, each with its own picture."""

from honours import face
from svg import *

TALLIES = {
    "likesGiven": (GREEN, "thumb_up"),
    "dislikesGiven": (RED, "thumb_down"),
    "microphoneOpenCount": (BLUE, "mic"),
    "supportsGiven": (GOLD, "volunteer_activism"),
    "hatesGiven": (RED, "report"),
    "microphoneOpenSeconds": (BLUE, "record_voice_over"),
    "presenceSeconds": (VIOLET, "hourglass_bottom"),
    "challengesReceived": (GOLD, "pan_tool"),
    "challengesGiven": (GREEN, "forum"),
    "votesCast": (VIOLET, "how_to_vote"),
}


def tally(key):
    colour, name = TALLIES[key]
    rim = around(circle(0, -112, 7, darker(colour, 0.2)), 24)
    return picture(256, 256, rim, ring(0, 0, 100, darker(colour, 0.45), 10), face(92, name, colour), centred=True)
