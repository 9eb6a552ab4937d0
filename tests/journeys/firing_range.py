#!/usr/bin/env python3
"""Takes pictures of an enemy's attacks: tests/journeys/firing_range.py 2004 /tmp/mimic"""

import sys
import tempfile
from contextlib import closing
from pathlib import Path

from driver import Game
from flows import enter_home


def show_attacks(game, enemy, folder):
    """From the title. There are two pictures of each: its warning, and its hit."""
    enter_home(game)
    game.tap("Row/startButton")
    game.tap("okButton")
    game.until(lambda: game.send("fight", 1, 1).get("enemies"))
    game.send("range", enemy, folder.resolve())


if __name__ == "__main__":
    pictures = Path(sys.argv[2])
    pictures.mkdir(parents=True, exist_ok=True)
    with tempfile.TemporaryDirectory() as data, closing(Game(data)) as started:
        show_attacks(started, sys.argv[1], pictures)
    print(*sorted(pictures.glob("*.png")), sep="\n")
