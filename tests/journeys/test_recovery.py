"""The game gets the player home although files on the device are damaged or the server misbehaves."""

import shutil
from contextlib import contextmanager

import pytest

from bot import Bot
from flows import enter_home, go_home, log_in, reach_scene, retreat, server_account, server_accounts, sign_up

ACCOUNT_FILE = "5eIjHrvi5%2FGcgiZNmzOCx1%2FUPprSmprMWwdO2OmJOaY%3D"
ZERO_WIDTH_SPACE = "\u200b"
BUSY = 4
AUTOMATIC_REPEATS = 3
READ_ONLY = 0o500


def cut_in_half(file):
    content = file.read_bytes()
    file.write_bytes(content[: len(content) // 2])


@contextmanager
def forbidden(paths, mode):
    modes = {path: path.stat().st_mode for path in paths}
    try:
        for path in modes:
            path.chmod(mode)
        yield
    finally:
        for path, former in modes.items():
            path.chmod(former)


def shows(game, text):
    game.until(lambda: text in game.texts())


def take_refusals(game):
    errors = game.errors()
    assert errors and all("Permission denied" in error for error in errors), errors


def test_while_nothing_can_be_saved_the_player_fights_falls_and_comes_home(launch):
    game = launch(unprivileged=True)
    sign_up(game)
    game.kill()
    with forbidden([game.data / "cache"], READ_ONLY):
        game.start()
        log_in(game)
        game.tap("startButton")
        Bot(game).play_to_stage(2)
        game.send("fall")
        game.tap("reviveFreeButton")
        retreat(game)
    take_refusals(game)
    assert server_account(game)["user"]["exp"] > 0 and len(server_accounts(game)) == 1


def test_a_new_account_that_cannot_be_saved_is_held_until_it_can(launch):
    game = launch(unprivileged=True)
    game.tap("title/startButton")
    game.wait("agreeButton")
    with forbidden([game.data / "cache"], READ_ONLY):
        game.tap("agreeButton")
        shows(game, "Could Not Save")
    game.tap("positiveButton")
    shows(game, "Download")
    take_refusals(game)
    game.restart()
    game.tap("title/startButton")
    shows(game, "Download")
    assert len(server_accounts(game)) == 1


def test_downloads_that_cannot_be_deleted_are_told_and_the_title_returns(launch):
    game = launch(unprivileged=True)
    sign_up(game)
    with forbidden([game.data / "catalogs"], READ_ONLY):
        game.tap("cacheClearButton")
        game.tap("positiveButton")
        shows(game, "Could Not Save")
        game.tap("positiveButton")
        game.gone("scrollMessage")
    take_refusals(game)
    game.tap("title/startButton")
    reach_scene(game, "Download")


@pytest.mark.parametrize("pattern", ["cache", "cache/*"])
def test_unreadable_saves_are_left_alone_and_lead_to_no_sign_up(launch, pattern):
    game = launch(unprivileged=True)
    sign_up(game)
    game.kill()
    with forbidden(game.data.glob(pattern), 0):
        game.start()
        game.tap("title/startButton")
        shows(game, "Save Not Readable")
        game.tap("positiveButton")
    log_in(game)
    take_refusals(game)
    assert len(server_accounts(game)) == 1 and not (game.data / "damaged").exists()


@pytest.mark.parametrize("mishap", [cut_in_half, lambda file: file.unlink()], ids=["damaged", "missing"])
def test_the_backup_holds_the_account_from_its_first_save(game, mishap):
    sign_up(game)
    game.kill()
    mishap(game.data / "cache" / ACCOUNT_FILE)
    game.start()
    log_in(game)
    assert len(server_accounts(game)) == 1


def test_a_device_that_the_server_does_not_know_can_start_a_new_account(game):
    sign_up(game)
    assert not game.find("deleteUserDataButton")
    game.kill()
    shutil.rmtree(game.data / "server")

    game.start()
    game.tap("title/startButton")
    shows(game, "Account Not Found")
    game.tap("positiveButton")
    top = game.wait("deleteUserDataButton")["rect"][1]
    game.tap("deleteUserDataButton")
    game.frames(60)
    _, y, _, height = game.wait("positiveButton")["rect"]
    assert y + height < top  # Or the second tap of two would say Yes.
    game.tap("positiveButton")
    game.gone("deleteUserDataButton")
    enter_home(game)
    assert (game.data / "damaged" / ACCOUNT_FILE).exists()


def test_damaged_downloads_and_saves_cost_nothing_but_a_download(game):
    enter_home(game)
    game.kill()
    for folder in ("cache", "catalogs", "bundles"):
        for file in (game.data / folder).rglob("*"):
            if file.is_file() and not file.name.startswith(ACCOUNT_FILE):
                cut_in_half(file)

    game.start()
    sign_up(game)  # Which terms the player agreed to is lost too, but not the account.
    log_in(game)
    assert len(server_accounts(game)) == 1


def test_a_damaged_download_that_cannot_be_replaced_at_once_is_asked_for(game):
    enter_home(game)
    game.kill()
    bundle = next(game.data.rglob("boss_music*.bundle"))
    bundle.write_bytes(bytes(bundle.stat().st_size))
    game.start()
    game.send("disk full")
    game.tap("title/startButton")
    reach_scene(game, "Download")
    game.send("disk free")
    game.tap("positiveButton")
    reach_scene(game, "Title")
    assert bundle.read_bytes()[:1000] != bytes(1000)
    game.errors()


def test_a_damaged_account_is_reported_until_a_backup_or_a_new_account_takes_its_place(game):
    sign_up(game)
    game.kill()
    files = {file: file.read_bytes() for file in (game.data / "cache").glob(f"{ACCOUNT_FILE}*")}
    for file in files:
        cut_in_half(file)

    for _ in range(2):
        game.start()
        game.tap("title/startButton")
        shows(game, "Account Save Damaged")
        assert str(game.data / "cache" / ACCOUNT_FILE) in game.text("scrollMessage").replace(ZERO_WIDTH_SPACE, "")
        game.tap("negativeButton")
        game.gone("scrollMessage")
        game.kill()

    game.start()
    for file, content in files.items():
        file.write_bytes(content)
    log_in(game)
    assert len(server_accounts(game)) == 1
    game.kill()
    for file in files:
        cut_in_half(file)

    game.start()
    game.tap("title/startButton")
    shows(game, "Account Save Damaged")
    for file, content in files.items():
        file.write_bytes(content)
    game.tap("positiveButton")
    game.wait("homeChapterTitleText", 30)
    assert len(server_accounts(game)) == 1
    game.kill()
    for file in files:
        cut_in_half(file)

    game.start()
    game.tap("title/startButton")
    game.tap("positiveButton")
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
    go_home(game)
