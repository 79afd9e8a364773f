"""Makes the lines of the local servers' simulated players as Ogg files in the folder given, one folder a voice."""

import os
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

RATE = "48000"
SPEED = "185"

# Variants of the Persian voice, and their pitches.
VOICES = {
    "woman": [("f2", 50), ("f3", 70), ("f4", 35), ("linda", 45), ("f1", 85)],
    "man": [("m3", 45), ("m1", 25), ("m7", 60), ("m5", 10), ("m2", 70)],
}


def make_line(path, variant, pitch, text):
    speech = subprocess.run(["espeak-ng", "-v", f"fa+{variant}", "-p", str(pitch), "-s", SPEED, "--stdout", text],
                            stdout=subprocess.PIPE, check=True).stdout
    # The silence around it would be sent, too.
    trimmed = ["silence", "1", "0.01", "1%", "reverse"] * 2
    subprocess.run(["sox", "-R", "-V1", "-t", "wav", "-", "-r", RATE, "-c", "1", str(path), *trimmed, "norm", "-4"],
                   input=speech, check=True)


def main(folder):
    rows = Path(__file__).with_name("lines.txt").read_text(encoding="utf-8").splitlines()
    lines = [row for row in rows if not row.startswith("#")]
    jobs = [(folder / f"{kind}{number}" / f"{line}.ogg", *voice, text)
            for kind, voices in VOICES.items() for number, voice in enumerate(voices)
            for line, text in enumerate(lines)]
    for path in {job[0].parent for job in jobs}:
        path.mkdir(parents=True, exist_ok=True)
    with ThreadPoolExecutor(os.cpu_count()) as pool:
        list(pool.map(lambda job: make_line(*job), jobs))
    (folder / "lines.txt").write_text("\n".join(lines) + "\n", encoding="utf-8")


if __name__ == "__main__":
    main(Path(sys.argv[1]))
