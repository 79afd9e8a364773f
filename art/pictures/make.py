"""Draws all delivered art into the folder given, each file under its key. The same number always gives the same picture."""

import base64
import json
import os
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

import emoji
import honours
import people
import roles
import rooms
import stickers
import tallies
from svg import png

STAFF_AVATARS = [544, *range(2940, 2953), -200, -300, -400, -500, -600]
CLIP_RATE, CLIP_SECONDS = 15, 6

# Made once for each number: a key's beginning, the numbers, and what draws one.
PICTURES = [
    ("avatar", [*range(60), *STAFF_AVATARS], people.avatar),
    ("frame", range(12), people.frame),
    ("tombstone", range(8), people.tombstone),
    ("hand", range(6), people.hand),
    ("mic", range(6), people.microphone),
    ("emoji-preview", range(len(emoji.EMOJI)), lambda number: emoji.drawing(*(art for art, _ in emoji.EMOJI[number]))),
    ("achievement-badge", range(len(honours.BADGES)), honours.badge),
    ("achievement-icon", range(len(honours.LADDERS) * len(honours.METALS)), honours.milestone),
    ("statistic", tallies.TALLIES, tallies.tally),
    ("prize-card", range(len(honours.PRIZES)), honours.prize_card),
    ("clan/avatar", range(len(honours.CRESTS)), honours.crest),
    ("clan/banner", range(len(honours.CRESTS)), honours.clan_banner),
    ("clan-achievement-card", range(1, len(honours.STAGES) + 1), honours.clan_milestone),
    ("achievement-card/0", [13], lambda _: honours.special_user()),
    ("room-background", range(60), rooms.background),
    ("room-chair", range(115), rooms.chair),
    ("scenario", range(len(roles.SCENARIOS)), roles.scenario_picture),
    *((f"role/{scenario}", range(count), lambda role, scenario=scenario: roles.role_card(scenario, role))
      for scenario, (_, _, count, _) in enumerate(roles.SCENARIOS)),
    ("sticker-pack", range(1, len(stickers.PACKS) + 1), stickers.cover),
    *((f"sticker/{pack}", range(len(stickers.MOODS)), lambda number, pack=pack: stickers.sticker(pack, number))
      for pack in range(1, len(stickers.PACKS) + 1)),
]


def animation(number):
    layers = [{"image": base64.b64encode(png(emoji.drawing(art))).decode(), "keys": emoji.keys(poses)}
              for art, poses in emoji.EMOJI[number]]
    return json.dumps({"format": 1, "duration": emoji.SECONDS, "layers": layers}).encode()


def main(folder):
    def place(name):
        path = folder / name
        path.parent.mkdir(parents=True, exist_ok=True)
        return path

    with ThreadPoolExecutor(os.cpu_count()) as pool:
        for key, numbers, draw in PICTURES:
            for number, content in zip(numbers, pool.map(png, map(draw, numbers))):
                place(f"{key}/{number}.png").write_bytes(content)

        for number, content in enumerate(pool.map(animation, range(len(emoji.EMOJI)))):
            place(f"emoji-playback/{number}.json").write_bytes(content)

        count = CLIP_RATE * CLIP_SECONDS
        for clip in range(2):
            frames = pool.map(png, (rooms.evening(clip, frame / count) for frame in range(count)))
            subprocess.run(["ffmpeg", "-v", "error", "-y", "-f", "image2pipe", "-framerate", str(CLIP_RATE), "-i", "-",
                            "-c:v", "libx264", "-preset", "veryfast", "-crf", "22", "-pix_fmt", "yuv420p",
                            "-colorspace", "smpte170m",  # A player would guess another, and tint the clip.
                            "-movflags", "+faststart", place(f"home-video/{clip}.mp4")],
                           input=b"".join(frames), check=True)


if __name__ == "__main__":
    main(Path(sys.argv[1]))
