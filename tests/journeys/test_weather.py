"""Replies that are late, lost or refused."""

from flows import dismiss, sign_up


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
