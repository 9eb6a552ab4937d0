"""An account stays with the server that made it, whatever becomes of that server's name and secret."""

import json
import os
from contextlib import closing

import pytest

from driver import Game
from flows import log_in, sign_up
from stranger import Authority, Stranger
from test_recovery import ACCOUNT_FILE, cut_in_half
from wire import Server


@pytest.fixture
def play(tmp_path):
    """Starts the game on one data folder, each time on the given server."""
    games = []

    def start(server=None, name="127.0.0.1", **options):
        while games:
            games.pop().close()
        if server:
            options["profile"] = tmp_path / "chosen.json"
            options["profile"].write_text(server.profile_file.read_text().replace("127.0.0.1", name))
        games.append(Game(tmp_path / "device", **options))
        return games[0]

    yield start
    for game in games:
        game.close()


def answer_that_it_belongs_elsewhere(game, button):
    game.tap("title/startButton")
    game.until(lambda: any("--data-dir" in text for text in game.texts()))
    is_final = not game.find("positiveButton")
    game.tap(button)
    game.gone("common_dialog")
    return is_final


def test_a_server_may_change_its_name_and_with_the_players_word_its_secret(server, play):
    sign_up(play(server, Authority.name))
    log_in(play(server))

    server.kill()
    server.profile["HashSecret"] = os.urandom(8).hex()
    server.profile_file.write_text(json.dumps(server.profile))
    server.start()
    game = play(server)
    assert not answer_that_it_belongs_elsewhere(game, "negativeButton")
    answer_that_it_belongs_elsewhere(game, "positiveButton")
    game.wait("homeChapterTitleText", 30)
    log_in(play(server))


def test_an_account_is_shown_to_no_other_server(server, play, tmp_path):
    sign_up(play(server))
    assert answer_that_it_belongs_elsewhere(play(), "negativeButton")
    with closing(Server(tmp_path / "other")) as other, closing(Stranger(other)) as watched:
        answer_that_it_belongs_elsewhere(play(watched), "negativeButton")
        assert "/api/account/login" not in watched.paths()
    server.kill()
    server.start(port=0)
    log_in(play(server))


def test_a_damaged_save_waits_for_its_own_server(server, play):
    """Its player may put a backup in its place at any time."""
    game = play(server)
    sign_up(game)
    game.kill()
    for file in (game.data / "cache").glob(f"{ACCOUNT_FILE}*"):
        cut_in_half(file)
    answer_that_it_belongs_elsewhere(play(), "negativeButton")


def test_nobody_on_a_plain_line_gets_the_account_of_a_secure_server(server, play, tmp_path):
    authority = Authority(tmp_path)
    with closing(Stranger(server, "127.0.0.1", authority)) as secure:
        sign_up(play(secure, program=authority.program))
        assert answer_that_it_belongs_elsewhere(play(server), "negativeButton")
        log_in(play(secure, program=authority.program))
