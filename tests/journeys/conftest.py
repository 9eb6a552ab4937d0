from contextlib import ExitStack
from itertools import count

import pytest

from driver import Game


@pytest.fixture
def launch(tmp_path):
    """Starts a game in a data folder of its own. At the end it must have logged no error and must end cleanly."""
    numbers = count(1)
    with ExitStack() as games:

        def start(**options):
            game = Game(tmp_path / f"device{next(numbers)}", **options)
            games.callback(game.close)
            return game

        yield start


@pytest.fixture
def game(launch):
    return launch()
