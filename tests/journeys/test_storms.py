"""Replies that are late, lost or refused. storms.py says more."""

import pytest

import storms
from flows import dismiss, sign_up

SEEDS = (1, 2)


def test_replies_come_late_and_too_late(game):
    sign_up(game)
    game.send("late", 1, 2)
    game.tap("title/startButton")
    game.frames(60)
    assert game.find("title")
    game.wait("homeChapterTitleText", 60)

    game.send("late", 11)
    dismiss(game, "could not be reached")
    assert "Network Error" in game.errors()[0]


@pytest.mark.parametrize("seed", SEEDS)
def test_bad_weather_breaks_nothing(seed):
    _, fault = storms.weather(seed, {})
    assert not fault, f"{fault.text}\nFor the few commands that lead there: tests/journeys/storms.py --seed {seed}"


def test_one_seed_is_one_run():
    traces = []
    for _ in range(2):
        with storms.begin(SEEDS[0], forgiven=("",)) as run:
            run.weather()
        traces.append(run.trace)
    assert traces[0] == traces[1]
