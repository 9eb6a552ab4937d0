import os
import shutil
import time
from contextlib import ExitStack, closing
from itertools import count

import pytest

from driver import Game
from wire import Server

# Journeys stage times of day, which the game reads as local ones.
os.environ["TZ"] = "UTC"
time.tzset()


@pytest.fixture(autouse=True)
def tidy(request, tmp_path):
    """Only a failed journey leaves its folder behind: with the downloads, those of a whole run come to gigabytes."""
    failures = request.session.testsfailed
    yield
    if request.session.testsfailed == failures:
        shutil.rmtree(tmp_path, ignore_errors=True)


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


@pytest.fixture
def server(tmp_path):
    """A server of its own process, which several devices can share: `launch(profile=server.profile_file)`."""
    with closing(Server(tmp_path)) as running:
        yield running
