"""Draws the client's own pictures of the newer scenarios into the folder given, each kind in a folder of its own."""

import os
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

sys.path.append(str(Path(__file__).parents[1] / "pictures"))

import cards
from svg import png


def main(folder):
    jobs = [(f"ability/{number}", cards.ability, number) for number in range(len(cards.ABILITIES) + len(cards.MARKS))]
    for scenario, (_, _, roles) in enumerate(cards.SCENARIOS, cards.FIRST):
        jobs.append((f"scenario-image/{scenario}", cards.scenario_picture, scenario))
        jobs += [(f"modern-role/{scenario}/{role}", cards.role_card, scenario, role) for role in range(len(roles) + 1)]

    def run(job):
        name, draw, *numbers = job
        path = folder / f"{name}.png"
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_bytes(png(draw(*numbers)))

    with ThreadPoolExecutor(os.cpu_count()) as pool:
        list(pool.map(run, jobs))


if __name__ == "__main__":
    main(Path(sys.argv[1]))
