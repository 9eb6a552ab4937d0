"""Servers that speak the protocol in another way are as good as the game's own."""

import re
from contextlib import closing

import pytest

from bot import Bot
from dialect import Dialect
from flows import enter_home, retreat, shown
from stranger import Authority
from tour import RICH_ACCOUNT, ROUTES, escape_home, follow
from wire import Server

MOST_REQUESTS_OF_A_SCREEN = 20
NEGATIVE = re.compile(r"(^|[ :x])-\d")


@pytest.mark.parametrize(
    "zone, seed, encryption, answers_in_plain",
    [("Asia/Tokyo", 1, True, False), ("Asia/Tokyo", 2, True, True), ("America/Los_Angeles", 7, False, False)],
    ids=["enciphered", "only requests", "plain"],
)
def test_a_battle_and_the_tour_lead_through_any_dialect(tmp_path, launch, zone, seed, encryption, answers_in_plain):
    authority = Authority(tmp_path) if answers_in_plain else None
    with closing(Server(tmp_path / "server", encryption)) as server:
        server.stage(account={**RICH_ACCOUNT, "action_point": 20}, now="2026-01-10T18:00:00Z")
        with closing(Dialect(server, seed, "127.0.0.1", authority, answers_in_plain=answers_in_plain)) as dialect:
            options = {"program": authority.program} if authority else {}
            game = launch(profile=dialect.profile_file, zone=zone, **options)
            enter_home(game)
            game.tap("Row/startButton")
            Bot(game).play_to_stage(2)
            retreat(game)
            (game.data / "server").symlink_to(server.folder / "data")  # Where the tour looks for what is owned.
            for steps in ROUTES.values():
                former = len(dialect.asked)
                follow(game, steps)
                assert len(dialect.asked) - former < MOST_REQUESTS_OF_A_SCREEN, dialect.paths()[former:]
                assert [text for text in game.texts() if NEGATIVE.search(text)] == []
                assert "0" not in [item["text"] for item in shown(game, "drawCountText")]
                escape_home(game)
