"""Moving an account to another device, by code and through a provider."""

import pytest

from bot import Bot, leave
from flows import (
    dismiss,
    escape,
    fall_and_give_up,
    log_in,
    reach_scene,
    server_accounts,
    sign_up,
    take_network_errors,
    take_rewards,
)
from test_account_deletion import ask_for_deletion
from test_account_deletion import enter_code as enter_deletion_code
from test_recovery import ACCOUNT_FILE, cut_in_half

PASSWORD = "Secret12"


@pytest.fixture
def device(server, launch):
    return lambda: launch(profile=server.profile_file)


def fill(game, field, text):
    game.tap(field)
    game.type(text)


def acknowledge(game, words):
    game.until(lambda: any(words in text for text in game.texts()))
    game.tap("positiveButton")
    game.gone("scrollMessage")


def open_account_dialog(game):
    game.tap("menuButton")
    game.tap("accountButton")
    game.wait("normalRoute")
    game.frames(30)


def ready_routes(game):
    return [item["path"].split("/")[-2] for item in game.tree() if item["path"].endswith("/takeoverLinkageImage")]


def enter_code(game, code, password):
    game.tap("takeoverButton")
    game.tap("normalRoute")
    fill(game, "codeInputField", code)
    fill(game, "passInputField", password)
    game.back()  # Leaves the field, and not the dialog.
    submit_code(game)


def submit_code(game):
    game.tap("positiveButton")
    game.tap("neutralButton")


def code_of_new_account(server):
    client = server.client().sign_up()
    client.call("/account/set_take_over_password", take_over_pass=PASSWORD)
    return client.call("/account/get_take_over_code")["take_over_id"]


def finish_arrival(game):
    """A take-over starts the boot by itself, which on a new device leads to terms and download. Gives the id shown."""
    game.tap("agreeButton")
    reach_scene(game, "Download")
    game.tap("positiveButton")
    reach_scene(game, "Title")
    shown_id = game.text("viewUserIdText")
    log_in(game)
    return shown_id


def lose_the_end_of_a_battle(game):
    game.tap("startButton")
    leave(game)
    Bot(game).play_to_stage(2)
    game.send("lose", "request", 99, "deed")
    fall_and_give_up(game)
    dismiss(game, "could not be reached")
    game.send("fair")
    take_network_errors(game)


def test_a_password_set_in_the_menu_moves_the_account(device):
    old = device()
    sign_up(old)
    shown_id = old.text("viewUserIdText")
    log_in(old)
    open_account_dialog(old)
    assert ready_routes(old) == []
    old.tap("normalRoute")
    code = old.text("codeText")

    fill(old, "passInputField", "Se-cret 1")
    assert old.text("showPasswordText") == "******1"
    old.until(lambda: old.text("showPasswordText") == "*******", 2)
    old.tap("positiveButton")
    acknowledge(old, "Too Short")
    fill(old, "passInputField", "2")
    old.tap("positiveButton")
    acknowledge(old, "Password Set")
    old.until(lambda: ready_routes(old) == ["normalRoute"])

    old.tap("normalRoute")
    fill(old, "passInputField", "more")
    assert old.text("showPasswordText") == "*" * len(PASSWORD)
    assert not old.find("positiveButton")["tappable"]
    for closed in ("codeText", "normalRoute"):
        old.frames(30)
        old.back()
        old.gone(closed)

    new = device()
    enter_code(new, code, PASSWORD[:-1])
    acknowledge(new, "the code and the password")
    fill(new, "passInputField", PASSWORD[-1])
    submit_code(new)
    assert finish_arrival(new) == shown_id

    old.restart()
    old.tap("title/startButton")
    acknowledge(old, "moved to another device")
    old.tap("deleteUserDataButton")
    old.tap("positiveButton")
    old.gone("deleteUserDataButton")
    sign_up(old)
    assert old.text("viewUserIdText") != shown_id


def test_an_account_can_be_taken_over_through_a_provider_only_while_linked(device):
    old = device()
    sign_up(old)
    shown_id = old.text("viewUserIdText")
    log_in(old)
    open_account_dialog(old)
    for route in ("lineRoute", "googlePlayRoute"):
        old.tap(route)
        acknowledge(old, "You can now transfer")
    old.until(lambda: ready_routes(old) == ["lineRoute", "googlePlayRoute"])
    old.tap("lineRoute")
    old.tap("positiveButton")
    acknowledge(old, "no longer linked to LINE")
    old.until(lambda: ready_routes(old) == ["googlePlayRoute"])

    new = device()
    new.tap("takeoverButton")
    new.tap("lineRoute")
    new.tap("neutralButton")
    acknowledge(new, "linked to LINE")
    new.tap("googlePlayRoute")
    new.tap("neutralButton")
    assert finish_arrival(new) == shown_id


def test_taking_over_the_devices_own_account_asks_first(server, device):
    code = code_of_new_account(server)
    game = device()
    enter_code(game, code, PASSWORD)
    finish_arrival(game)

    game.restart()
    enter_code(game, code, PASSWORD)
    game.until(lambda: "Same Account" in game.texts())
    game.tap("negativeButton")
    game.gone("scrollMessage")
    for closed in ("codeInputField", "normalRoute"):
        game.frames(30)
        game.back()
        game.gone(closed)
    log_in(game)


def test_a_battle_that_the_server_has_not_settled_waits_for_its_account(server, device):
    code, other_code = code_of_new_account(server), code_of_new_account(server)
    game = device()
    enter_code(game, code, PASSWORD)
    finish_arrival(game)
    escape(game, "tips_dialog")
    lose_the_end_of_a_battle(game)

    enter_code(game, other_code, PASSWORD)
    game.tap("agreeButton")
    escape(game, "tips_dialog")
    assert not game.find("mail_detail_get_dialog")
    ask_for_deletion(game)
    enter_deletion_code(game)
    game.tap("positiveButton")
    game.restart()
    enter_code(game, code, PASSWORD)
    finish_arrival(game)
    escape(game, "tips_dialog")
    assert "Your last battle is over." in take_rewards(game)


def set_password(game):
    """Gives the code that goes with it."""
    open_account_dialog(game)
    game.tap("normalRoute")
    code = game.text("codeText")
    fill(game, "passInputField", PASSWORD)
    game.tap("positiveButton")
    acknowledge(game, "Password Set")
    return code


def test_the_code_brings_an_account_back_whose_save_is_damaged(game):
    sign_up(game)
    shown_id = game.text("viewUserIdText")
    log_in(game)
    code = set_password(game)
    game.kill()

    for file in (game.data / "cache").iterdir():
        file.write_bytes(file.read_bytes()[:20])
    game.start()
    game.tap("title/startButton")
    game.until(lambda: "Account Save Damaged" in game.texts())
    game.tap("negativeButton")
    game.gone("scrollMessage")
    enter_code(game, code, PASSWORD)
    game.tap("agreeButton")
    game.wait("homeChapterTitleText", 30)
    assert [f"ID: {account['user']['view_id']}" for account in server_accounts(game)] == [shown_id]


def test_a_new_account_in_place_of_a_damaged_one_leaves_it_what_it_is_owed(game):
    sign_up(game)
    log_in(game)
    code = set_password(game)
    game.restart()
    log_in(game)
    lose_the_end_of_a_battle(game)
    game.kill()

    for file in (game.data / "cache").glob(f"{ACCOUNT_FILE}*"):
        cut_in_half(file)
    game.start()
    game.tap("title/startButton")
    game.until(lambda: "Account Save Damaged" in game.texts())
    game.tap("positiveButton")
    game.tap("agreeButton")
    game.wait("homeChapterTitleText", 30)
    game.frames(60)
    assert not game.find("common_dialog"), game.texts()
    game.restart()
    enter_code(game, code, PASSWORD)
    game.tap("agreeButton")
    escape(game, "tips_dialog")
    assert "Your last battle is over." in take_rewards(game)
