"""The game gets the player home although files on the device are damaged or the server misbehaves."""

import pytest

from flows import enter_home, log_in, reach_scene, sign_up
from traveller import Traveller

ACCOUNT_FILE = "5eIjHrvi5%2FGcgiZNmzOCx1%2FUPprSmprMWwdO2OmJOaY%3D"
BUSY = 4
AUTOMATIC_REPEATS = 3


def cut_in_half(file):
    content = file.read_bytes()
    file.write_bytes(content[: len(content) // 2])


def test_damaged_downloads_and_saves_cost_nothing_but_a_download(game):
    enter_home(game)
    game.kill()
    for folder in ("cache", "catalogs", "bundles"):
        for file in (game.data / folder).rglob("*"):
            if file.is_file() and not file.name.startswith(ACCOUNT_FILE):
                cut_in_half(file)

    game.start()
    game.tap("title/startButton")
    game.tap("positiveButton")
    reach_scene(game, "Title")
    log_in(game)


def test_a_damaged_account_is_set_aside_and_the_player_can_begin_again(game):
    sign_up(game)
    game.kill()
    for file in (game.data / "cache").glob(f"{ACCOUNT_FILE}*"):
        cut_in_half(file)

    game.start()
    game.tap("title/startButton")
    game.tap("agreeButton")
    game.wait("homeChapterTitleText", 30)
    assert (game.data / "damaged" / ACCOUNT_FILE).exists()


def test_a_broken_download_of_the_tables_can_be_tried_again(launch):
    game = launch(scenario={"failures": [{"path": "/get_master_data", "cut_short": True, "times": 1}]})
    game.tap("title/startButton")
    game.tap("positiveButton")
    game.wait("agreeButton")
    assert "get_master_data" in game.errors()[0]


@pytest.mark.parametrize("failures", [AUTOMATIC_REPEATS, AUTOMATIC_REPEATS + 1])
def test_a_busy_server_is_asked_again_before_the_player_is(game, failures):
    sign_up(game)
    game.stage(failures=[{"path": "/get_startup_data", "result_code": BUSY, "times": failures}])
    game.tap("title/startButton")
    if failures > AUTOMATIC_REPEATS:
        game.tap("positiveButton")
    game.wait("homeChapterTitleText", 30)


def test_a_catalogue_that_fails_to_come_back_after_clearing_the_cache_is_fetched_later(game):
    sign_up(game)
    game.stage(failures=[{"path": ".hash", "http_status": 500, "times": 2}])
    game.tap("cacheClearButton")
    game.tap("positiveButton")
    Traveller(game).go_home()
