"""Makes the client's effects, music and narrator lines as Ogg files in the folder given."""

import os
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

RATE = "24000"

# An effect is what sox does to silence.
EFFECTS = {
    "click": "synth 0.05 sine 900:600 fade l 0 0.05 0.04",
    "select": "synth 0.09 sine 660:990 fade l 0 0.09 0.06",
    "open": "synth 0.16 triangle 330:660 fade q 0.02 0.16 0.1",
    "close": "synth 0.16 triangle 660:330 fade q 0.02 0.16 0.1",
    "success": "synth 0.6 pluck C5 pluck E5 pluck G5 delay 0 0.09 0.18 remix - fade q 0 0.7 0.4",
    "failure": "synth 0.5 pluck E4 pluck A#3 delay 0 0.14 remix - fade q 0 0.6 0.3",
    "page": "synth 0.18 pinknoise highpass 1500 fade h 0.06 0.18 0.12",
    "notice": "synth 0.5 sine A5 sine E6 delay 0 0.08 remix - fade l 0 0.55 0.5",
    "coin": "synth 0.35 square B5 square E6 delay 0 0.07 remix - lowpass 3500 fade l 0 0.4 0.35",
    "card": "synth 0.1 whitenoise bandpass 2500 1200 fade l 0.01 0.1 0.08",
    "hand": "synth 0.2 sine 440:880 fade q 0.01 0.2 0.12",
    "tick": "synth 0.03 sine 1400 fade l 0 0.03 0.025",
    "vote": "synth 0.2 sine 220:90 brownnoise remix - fade l 0 0.2 0.18",
    "turn": "synth 0.9 sine D5 sine A5 sine D6 remix - fade l 0 0.9 0.88",
    "dawn": "synth 1.2 pluck D4 pluck A4 pluck D5 pluck F#5 delay 0 0.15 0.3 0.45 remix - fade q 0 1.6 0.8",
    "dusk": "synth 1.4 pluck D5 pluck A4 pluck F4 pluck D3 delay 0 0.2 0.4 0.6 remix - fade q 0 2 1",
    "shot": "synth 0.45 whitenoise sine 160:40 remix - lowpass 2200 fade l 0 0.45 0.44",
    "death": "synth 1.8 sine D2 sine A2 sine D#3 remix - fade l 0 1.8 1.75",
}

# A piece is plucked strings: the seconds of a beat, and each string's notes, one a beat ("." lets the last ring).
MUSIC = {
    "home": (0.3, [
        "A4 . A#4 A4 G4 . F#4 G4 A4 . . . . . . .  G4 . A4 G4 F#4 . D#4 F#4 G4 . . . . . . . "
        "C5 . D5 C5 A#4 . A4 A#4 C5 . A#4 . A4 . . .  G4 . F#4 G4 A4 . F#4 D#4 D4 . . . . . . .",
        "D3 . A3 . D4 . A3 . " * 2 + "C3 . G3 . D#4 . G3 . " * 2 + "G2 . D3 . A#3 . D3 . " * 2
        + "C3 . G3 . D#4 . G3 . D3 . A3 . D4 . A3 .",
    ]),
    "reveal": (0.22, ["D4 . . D#4 . . D4 . A4 . . G#4 . . . . " * 2, "D2 . D3 . " * 8]),
    "night": (0.6, ["A4 . . . F4 . E4 . D4 . . . . . . . A#4 . . . A4 . F4 . E4 . . . . . . .",
                    "D2 . . A2 . . F3 . " * 2 + "A#2 . . F3 . . D3 . A2 . . E3 . . C#3 ."]),
    "vote": (0.2, ["D4 . . . . . D#4 . D4 . . . . . C4 . " * 2, "D2 D3 A2 D3 " * 8]),
    "finale": (0.25, ["D4 F#4 A4 D5 . A4 D5 . F#5 . . . . . . .", "D3 . . . G2 . A2 . D3 . . . . . . ."]),
}

# The three narrators: a variant of the Persian voice, and its pitch.
VOICES = [("fa+m3", "40"), ("fa+f3", "55"), ("fa+m7", "20")]


def sox(*arguments, given=None):
    return subprocess.run(["sox", "-R", "-V1", *map(str, arguments)], input=given, stdout=subprocess.PIPE,
                          check=True).stdout


def make_effect(path, recipe):
    sox("-n", "-r", RATE, "-c", "1", path, *recipe.split(), "norm", "-9")


def make_music(path, beat, strings):
    raw = ["-t", "f32", "-r", RATE, "-c", "1"]
    tracks = []
    for number, string in enumerate(strings):
        notes = []
        for step in string.split():
            if step == ".":
                notes[-1][1] += beat
            else:
                notes.append([step, beat])
        plucked = {(note, length): b"" for note, length in notes}
        for note, length in plucked:
            plucked[note, length] = sox("-n", *raw, "-", "synth", length, "pluck", note, "fade", "q", 0.004, length, 0.06)
        tracks.append(path.with_suffix(f".{number}.raw"))
        tracks[-1].write_bytes(b"".join(plucked[note, length] for note, length in notes))
    sox("-m", *(word for track in tracks for word in (*raw, track)), path, "lowpass", 2600, "reverb", 55, "channels", 1,
        "norm", -10)
    for track in tracks:
        track.unlink()


def make_line(path, voice, pitch, text):
    speech = subprocess.run(["espeak-ng", "-v", voice, "-p", pitch, "-s", "150", "--stdout", text],
                            stdout=subprocess.PIPE, check=True).stdout
    sox("-t", "wav", "-", path, "norm", "-4", given=speech)


def lines_of(kind):
    rows = Path(__file__).with_name(f"{kind}.txt").read_text(encoding="utf-8").splitlines()
    return dict(row.split(" ", 1) for row in rows if not row.startswith("#"))


def main(folder):
    jobs = [(make_effect, f"effects/{name}", recipe) for name, recipe in EFFECTS.items()]
    jobs += [(make_music, f"music/{name}", *piece) for name, piece in MUSIC.items()]
    jobs += [(make_line, f"{kind}/{index}/{name}", *voice, text) for kind in ("narrator", "scenarios")
             for index, voice in enumerate(VOICES) for name, text in lines_of(kind).items()]

    def run(job):
        make, name, *description = job
        path = folder / f"{name}.ogg"
        path.parent.mkdir(parents=True, exist_ok=True)
        make(path, *description)

    with ThreadPoolExecutor(os.cpu_count()) as pool:
        list(pool.map(run, jobs))
    (folder / "narrator/names.txt").write_text("\n".join(lines_of("narrator")) + "\n", encoding="utf-8")


if __name__ == "__main__":
    main(Path(sys.argv[1]))
