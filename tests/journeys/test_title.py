"""The title screen: the first start, and everything that can stop a boot."""

import os
import shutil
import sqlite3
from contextlib import closing

import pytest

from driver import BIN
from flows import enter_home, log_in, reach_scene, sign_up


def account_count(game):
    with closing(sqlite3.connect(game.data / "server" / "accounts.sqlite")) as connection:
        return connection.execute("SELECT COUNT(*) FROM accounts").fetchone()[0]


def dismiss(game, words):
    """Waits for the stock dialog that says these words, and presses its one button."""
    game.until(lambda: any(words in text for text in game.texts()))
    game.frames(30)
    (button,) = [item["path"] for item in game.tree() if item["tappable"] and item["path"].endswith("Button")]
    game.tap(button)


def download_size(game):
    game.tap("title/startButton")
    reach_scene(game, "Download")
    return float(game.text("scrollMessage").split(" MB")[0].split()[-1])


def test_the_title_appears_with_its_words(game):
    game.until(lambda: game.find("startButton"))
    assert game.find("startButton/labelText")["text"] == "Start"


@pytest.mark.parametrize("decline", [lambda game: game.tap("disagreeButton"), lambda game: game.back()])
def test_declining_the_terms_makes_no_account(game, decline):
    game.tap("startButton")
    game.wait("agreeButton")
    game.frames(30)
    decline(game)
    game.gone("agreeButton")
    assert account_count(game) == 0
    game.tap("startButton")
    game.wait("agreeButton")


def test_a_first_start_signs_up_and_downloads_and_a_restart_needs_neither(game):
    game.tap("startButton")
    game.tap("agreeButton")
    game.tap("positiveButton")
    game.until(lambda: "100.0%" in game.texts())
    _, finished, _, total = game.text("assetDownloadCountText").split()
    assert finished == total != "0"
    reach_scene(game, "Title")
    shown_id = game.text("viewUserIdText")
    assert shown_id.startswith("ID: ")
    log_in(game)

    game.restart()
    game.until(lambda: shown_id in game.texts())
    log_in(game)
    assert account_count(game) == 1


@pytest.mark.parametrize(
    "scenario, message",
    [
        ({"maintenance": True}, "aintenance"),
        ({"banned": True}, "has been banned"),
        ({"failures": [{"path": "/login", "result_code": 309}]}, "locked for its protection"),
        ({"failures": [{"path": "/login", "result_code": 305}]}, "could not be logged in"),
    ],
    ids=["maintenance", "ban", "protection", "other"],
)
def test_a_stopped_boot_says_why_and_can_be_tried_again(game, scenario, message):
    sign_up(game)
    game.stage(**scenario)
    game.tap("title/startButton")
    dismiss(game, message)
    game.frames(120)
    game.stage()
    log_in(game)


def test_a_forced_update_stops_every_start_before_the_terms(launch):
    game = launch(scenario={"forced_update": True})
    for _ in range(2):
        game.tap("title/startButton")
        dismiss(game, "A new version")
        dismiss(game, "The store could not be opened")
    assert account_count(game) == 0
    game.gone("scrollMessage")
    game.back()
    game.until(lambda: "Do you want to quit Quor?" in game.texts())


def test_a_forced_update_leads_to_the_store(launch):
    game = launch(scenario={"forced_update": True, "store_location": "https://store.example/quor"})
    game.tap("title/startButton")
    dismiss(game, "A new version")
    assert game.text("standInText").endswith("https://store.example/quor")


def test_newer_terms_are_agreed_to_once(game):
    sign_up(game)
    game.stage(terms_updated_at="2025-06-01T00:00:00+00:00")
    game.restart()
    game.tap("title/startButton")
    game.tap("disagreeButton")
    game.tap("title/startButton")
    game.tap("agreeButton")
    game.wait("homeChapterTitleText", 30)
    game.restart()
    log_in(game)


@pytest.mark.parametrize("time", ["soon", ""])
def test_a_server_that_names_no_time_of_its_terms_locks_nobody_out(game, time):
    sign_up(game)
    game.stage(terms_updated_at=time)
    log_in(game)


def test_an_unreadable_sound_is_told_and_tried_again_on_a_tap(launch, tmp_path):
    installed = tmp_path / "installed"
    (installed / "bin").mkdir(parents=True)
    shutil.copy(BIN / "quor-drive", installed / "bin")
    shutil.copytree(BIN.parent / "content", installed / "content", copy_function=os.symlink)
    sound = installed / "content/sounds/system/quor_se_sys_cancel.wav"
    content = sound.read_bytes()
    sound.unlink()
    sound.write_bytes(content)
    sound.chmod(0)

    game = launch(program=installed / "bin/quor-drive", unprivileged=True)
    dismiss(game, "own sounds cannot be read")
    game.frames(60)
    assert game.errors()
    sound.chmod(0o600)
    dismiss(game, "own sounds cannot be read")
    sign_up(game)


def test_the_game_starts_once_an_unreachable_server_is_back(server, launch):
    server.kill()
    game = launch(profile=server.profile_file)
    dismiss(game, "Interrupted")
    game.frames(120)
    game.tap("title/startButton")
    dismiss(game, "Interrupted")
    assert all("Network Error" in error for error in game.errors())
    server.start()
    game.frames(120)
    enter_home(game)


def test_a_download_cut_half_way_is_finished_by_the_next_start(game):
    game.stage(failures=[{"path": ".bundle", "cut_short": True, "times": 1}])
    game.tap("startButton")
    game.tap("agreeButton")
    game.tap("negativeButton")
    reach_scene(game, "Title")
    everything = download_size(game)
    game.tap("positiveButton")
    dismiss(game, "could not be fetched")
    reach_scene(game, "Title")

    assert 0 < download_size(game) < everything
    game.tap("positiveButton")
    reach_scene(game, "Title")
    log_in(game)


def test_a_catalogue_that_cannot_be_fetched_is_asked_for_again(launch):
    game = launch(scenario={"failures": [{"path": ".hash", "http_status": 500, "times": 1}]})
    game.tap("startButton")
    dismiss(game, "list of game data could not be fetched")
    enter_home(game)


def test_clearing_the_cache_keeps_the_account_and_downloads_again(game):
    sign_up(game)
    game.tap("cacheClearButton")
    game.tap("positiveButton")
    game.frames(120)
    assert download_size(game) > 0
    assert account_count(game) == 1


@pytest.mark.parametrize("answer, quits", [("negativeButton", False), ("positiveButton", True)])
def test_escape_asks_to_quit(game, answer, quits):
    game.wait("startButton")
    game.frames(90)
    game.back()
    game.wait(answer)
    game.frames(30)
    game.back()  # It means No.
    game.gone(answer)

    game.back()
    game.tap(answer)
    game.frames(30)
    assert game.send("scene")["quit"] == quits


def test_outside_pages_go_to_the_browser(game):
    game.tap("supportInquiryButton")
    assert game.text("standInText").endswith("/support.html")
    game.tap("comicSiteButton")
    game.tap("positiveButton")
    game.until(lambda: game.text("standInText").endswith("/comics.html"))


def test_music_plays_and_buttons_click(game):
    def playing():
        return set(game.send("sounds")["playing"])

    game.until(lambda: playing() == {"BGM"})
    game.tap("cacheClearButton")
    assert playing() == {"BGM", "SE"}
