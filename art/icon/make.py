"""Draws the program's icon into the folder given: the emblem of the title, on the night behind it."""

import re
import subprocess
import sys
from pathlib import Path

SIZE = 256
EMBLEM = Path(__file__).parents[2] / "src/app/menu/common/emblem.svg"

drawing = re.sub(r"(<svg .*?>)", r'\1<rect width="400" height="400" rx="88" fill="#1B2138"/>'
                 '<g transform="translate(20 20) scale(.9)">', EMBLEM.read_text()).replace("</svg>", "</g></svg>")
folder = Path(sys.argv[1])
folder.mkdir(parents=True)
(folder / "dravelin.svg").write_text(drawing)
subprocess.run(["rsvg-convert", f"--width={SIZE}", "--output", folder / "dravelin.png"], input=drawing.encode(), check=True)
