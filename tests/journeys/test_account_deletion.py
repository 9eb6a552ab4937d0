"""Deleting the account: a slider in the settings, and then a code on the title."""

import pytest

from flows import enter_home, log_in, open_settings, reach_scene, server_accounts, take_network_errors

GET_CODE = "/account/get_account_delete_code"
DELETE = "/account/delete_account"
BAD_REQUEST = 3
MAINTENANCE = 9000
CONFIRMATION = "setting_account_delete_confirm_dialog"


def slide_to(game, share):
    x, y, width, height = game.wait("slider")["rect"]
    game.drag((x + height / 2, y + height / 2), (x + width * share, y + height / 2))


def open_first_question(game):
    open_settings(game)
    game.tap("accountDeleteButton")
    game.frames(30)


def ask_for_deletion(game):
    open_first_question(game)
    slide_to(game, 1)
    game.tap("positiveButton")
    reach_scene(game, "Title")


def enter_code(game, change=lambda code: code):
    game.tap("passwordInputField")
    game.type(change(game.text("accountDeleteCodeText")))
    game.tap("deleteExecutionButton")


def shows(game, words):
    game.until(lambda: any(words in text for text in game.texts()))


def dismiss_error(game):
    game.until(lambda: game.find("errorTitleText"))
    game.tap("positiveButton" if game.find("positiveButton") else "neutralButton")
    game.frames(120)
    assert not game.find(CONFIRMATION)
    take_network_errors(game)


def account_ids(game):
    return [account["user"]["id"] for account in server_accounts(game)]


def test_the_slider_a_wrong_code_and_cancel_each_keep_the_account(game):
    enter_home(game)
    open_first_question(game)
    for share, is_unlocked in ((0.85, False), (1, True), (0.5, False), (1, True)):
        slide_to(game, share)
        assert game.find("positiveButton")["tappable"] == is_unlocked
    game.tap("negativeButton")
    game.tap("accountDeleteButton")
    game.frames(30)
    assert not game.find("positiveButton")["tappable"]
    slide_to(game, 1)
    game.tap("positiveButton")

    game.wait("passwordInputField")
    game.frames(30)
    assert not game.find("deleteExecutionButton")["tappable"]
    enter_code(game, lambda code: code[:-1])
    shows(game, "Nothing has been deleted")
    game.tap("neutralButton")
    game.tap("cancelButton")
    log_in(game)
    assert account_ids(game) == [1]


def test_the_right_code_deletes_the_account_everywhere(game):
    enter_home(game)
    assert list(game.data.rglob("*.bundle"))
    ask_for_deletion(game)
    enter_code(game)
    game.tap("positiveButton")
    shows(game, "Please close the game")
    game.frames(30)
    game.back()
    game.frames(30)
    assert not any(item["tappable"] for item in game.tree() if item["path"].endswith("Button"))
    assert account_ids(game) == [] and not list(game.data.rglob("*.bundle"))

    game.restart()
    enter_home(game)
    assert account_ids(game) == [2]


@pytest.mark.parametrize(
    "path, failure",
    [
        (GET_CODE, {"http_status": 503}),
        (GET_CODE, {"result_code": MAINTENANCE}),
        (DELETE, {"result_code": BAD_REQUEST}),
    ],
)
def test_a_failure_leaves_the_account_whole_and_the_title_usable(game, path, failure):
    enter_home(game)
    game.stage(failures=[{"path": path, **failure}])
    ask_for_deletion(game)
    if path == DELETE:
        enter_code(game)
    dismiss_error(game)

    # The deletion is forgotten: a server that does not know the account is no reason to wipe it.
    game.stage(failures=[{"path": "/account/login", "result_code": 300, "times": 1}])
    game.restart()
    game.tap("title/startButton")
    dismiss_error(game)
    log_in(game)
    assert account_ids(game) == [1]


@pytest.mark.parametrize("is_killed", [False, True])
def test_after_a_lost_reply_the_next_login_finishes_the_deletion(game, is_killed):
    enter_home(game)
    game.stage(failures=[{"path": DELETE, "cut_short": True}])
    ask_for_deletion(game)
    enter_code(game)
    game.until(lambda: account_ids(game) == [])
    if is_killed:
        take_network_errors(game)
        game.restart()
    else:
        dismiss_error(game)

    game.tap("title/startButton")
    shows(game, "has been deleted")
    game.tap("positiveButton")
    game.frames(120)
    assert not game.find("deleteUserDataButton")
    enter_home(game)
    assert account_ids(game) == [2]
