"""A server that means harm: half of what it says is false."""

import random

import pytest

from driver import IS_LONG
from tour import ROUTES, arrive_rich

SCREENS = 40 if IS_LONG else 4
SEEDS = range(1, 40 if IS_LONG else 2)
SECONDS = 25


def visit(game, seed, steps):
    """As far as the lies let one come, and then about at random."""
    for step in steps:
        if callable(step):
            break
        game.ask("tap", step, 3)
    game.send("storm", seed, SECONDS)


@pytest.mark.parametrize("seed", SEEDS)
def test_lies_end_no_game_and_are_forgotten_after_a_restart(launch, seed):
    game = arrive_rich(launch, seed)
    for route in random.Random(seed).sample([*ROUTES, None], SCREENS):
        game.send("forgive")  # Any fault is the liar's, as long as the game goes on.
        game.send("lie", 0.5)
        visit(game, seed, ROUTES.get(route, ["Row/startButton"]))
        game.send("restart")
        for command in "home", "audit":
            game.send(command)
        assert game.send("faults")["faults"] == []
