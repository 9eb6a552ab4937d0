"""Replies that are late, lost or refused. storms.py says more."""

import storms
from flows import dismiss, sign_up

SEED = 1
EVERYTHING = ("",)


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


def test_one_seed_is_one_run():
    traces = []
    for _ in range(2):
        with storms.begin(SEED, forgiven=EVERYTHING) as run:
            run.weather()
        traces.append(run.trace)
    assert traces[0] == traces[1]
