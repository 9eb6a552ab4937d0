#!/usr/bin/env python3
"""Takes pictures of an enemy's attacks: tests/journeys/range.py 2004 /tmp/mimic"""

import sys
import tempfile
from contextlib import closing
from pathlib import Path

from driver import Game
from flows import enter_home

if __name__ == "__main__":
    enemy, folder = sys.argv[1:]
    Path(folder).mkdir(parents=True, exist_ok=True)
    with tempfile.TemporaryDirectory() as data, closing(Game(data)) as game:
        enter_home(game)
        game.tap("Row/startButton")
        game.tap("okButton")
        game.until(lambda: game.send("fight", 1, 1).get("enemies"))
        print(game.send("range", enemy, Path(folder).resolve()))
