"""A new player's first minutes: the tutorial, and the two pointers that follow it."""

import shutil

import pytest

from bot import Bot
from flows import dismiss, enter_home, fall_and_give_up, log_in, owned, reach_scene, server_account, take_network_errors
from test_recovery import ACCOUNT_FILE, cut_in_half
from tutorial import STEPS, current_step, finish_tutorial, pass_greetings, play_to_step, start_tutorial

PISTOL = 208001
TUTORIAL_OVER = 2
# The first leads nowhere, and the second to the title.
REFUSED, SENT_TO_TITLE = 401, 3


@pytest.fixture
def game(launch):
    game = launch(new_player=True)
    start_tutorial(game)
    return game


def lose_at(game, step):
    play_to_step(game, step)
    fall_and_give_up(game)


def tappable(game):
    return [item["path"].rpartition("/")[2] for item in game.tree() if item["tappable"]]


def wears_one_pistol(game):
    return [piece["slot_number"] for piece in owned(game, PISTOL)].count(1) == 1


def test_a_new_player_is_led_through_every_step_and_then_greeted_at_home(game):
    seen = []

    def look_around(step):
        seen.append(step)
        if target := STEPS[step]:
            game.back()
            game.frames(45)
            x, y = game.centre(f"tutorial/{step}/highlight")
            game.drag((x, y), (x + 300, y - 300))
            game.wheel(f"tutorial/{step}/highlight", -3)
            game.frames(30)
            assert (current_step(game), tappable(game)) == (step, [target.rpartition("/")[2]])
            assert game.centre(f"tutorial/{step}/highlight") == pytest.approx((x, y), abs=1)

    play_to_step(game, "EndTutorialText", look_around)
    assert seen == list(STEPS)
    assert not list(game.data.glob("bundles/*")) and wears_one_pistol(game)
    assert server_account(game)["user"]["tutorial_state"] == TUTORIAL_OVER

    finish_tutorial(game)
    log_in(game)
    met = pass_greetings(game)
    assert "mail_detail_get_dialog" in met and not {"news_web_view_dialog", "mail_detail_dialog"} & set(met)
    assert met.count("achievementButtonCopy") == 1 and "timeBonusButtonCopy" not in met
    assert "Clover Meadow" in game.text("homeChapterTitleText")


def test_the_highlight_follows_its_target_through_a_resize(game):
    play_to_step(game, "GoToBattle")
    for size in ((768, 1024), (540, 1170)):
        game.send("resize", *size)
        game.frames(10)
        assert game.centre("GoToBattle/highlight") == pytest.approx(game.centre("startButton"), abs=2)
        assert tappable(game) == ["startButton"]


@pytest.mark.parametrize("step", ["BattleRageMode_1", "BattleRageMode_3"])
def test_a_lost_battle_leads_on_to_the_gear(game, step):
    lose_at(game, step)
    assert current_step(game) is None
    play_to_step(game, "SelectEquip")


def test_a_kill_repeats_the_battle_but_nothing_after_it(game):
    play_to_step(game, "BattleAttack")
    game.restart()
    game.tap("startButton")
    game.wait("story", 30)
    assert not game.find("common_dialog")

    lose_at(game, "BattleMove")
    for step in ("GoToEquip", "GoToAbility"):
        play_to_step(game, step)
        game.restart()
        log_in(game)
        assert current_step(game) == step


@pytest.mark.parametrize(
    "failure", [{"result_code": REFUSED}, {"result_code": SENT_TO_TITLE}, {"cut_short": True}], ids=str
)
def test_no_failed_request_leaves_the_player_stuck(game, failure):
    paths = ["start_battle", "finish_battle", "set_equipment", "reinforce_ability", "set_user_tutorial"]
    game.stage(failures=[{"path": path, "times": 1, **failure} for path in paths])

    def fall_at_once(step):
        if step == "BattleMove":
            fall_and_give_up(game)

    play_to_step(game, "Download", fall_at_once)
    take_network_errors(game)
    assert wears_one_pistol(game)
    account = server_account(game)
    assert account["user"]["tutorial_state"] == TUTORIAL_OVER
    assert sum(ability["level"] for ability in account["abilities"]) == 1


def test_who_takes_a_damaged_accounts_place_has_a_tutorial_of_his_own(game):
    lose_at(game, "BattleMove")
    play_to_step(game, "GoToAbility")
    game.kill()
    for file in (game.data / "cache").glob(f"{ACCOUNT_FILE}*"):
        cut_in_half(file)
    game.start()
    game.tap("startButton")
    game.tap("positiveButton")
    game.tap("agreeButton")
    game.wait("story", 30)


def test_a_weapon_that_is_on_already_is_not_asked_for_again(game):
    lose_at(game, "BattleMove")
    play_to_step(game, "SetEquip")
    game.stage(failures=[{"path": "set_equipment", "cut_short": True}])
    game.tap("equipButton")
    game.wait("common_dialog")
    take_network_errors(game)
    game.stage()
    game.restart()
    seen = []
    play_to_step(game, "GoToAbility", seen.append)
    assert seen == ["GoToEquip", "GoToAbility"] and wears_one_pistol(game)


def test_a_catalogue_that_is_spoilt_within_the_tutorial_is_fetched_again(game):
    lose_at(game, "BattleMove")
    play_to_step(game, "GoToEquip")
    game.kill()
    next(game.data.glob("catalogs/**/*.hash")).write_text("0" * 32)
    game.start()
    play_to_step(game, "EndTutorialText")
    finish_tutorial(game)
    log_in(game)
    assert current_step(game) is None and server_account(game)["user"]["tutorial_state"] == TUTORIAL_OVER


def test_a_new_account_on_a_device_with_all_downloads_goes_straight_to_the_title(launch):
    game = launch(new_player=True, scenario={"account": {"tutorial_state": TUTORIAL_OVER}})
    enter_home(game)
    game.kill()
    shutil.rmtree(game.data / "cache")
    game.stage()
    game.start()
    start_tutorial(game)
    lose_at(game, "BattleMove")
    play_to_step(game, "EndTutorialText")
    dismiss(game, "Your route is ready")
    reach_scene(game, "Title")


def test_home_points_at_the_missions_and_the_patrol_until_the_server_has_heard_of_it(launch):
    refusal = {"path": "set_trigger_tutorial", "result_code": REFUSED, "times": 1}
    game = launch(
        new_player=True,
        scenario={"account": {"tutorial_state": TUTORIAL_OVER, "cleared_chapters": [101]}, "failures": [refusal]},
    )
    enter_home(game)

    def pointers():
        return [name for name in pass_greetings(game) if name.endswith("Copy")]

    assert pointers() == ["achievementButtonCopy"]
    game.stage()
    for expected in (["achievementButtonCopy", "timeBonusButtonCopy"], []):
        game.restart()
        log_in(game)
        assert pointers() == expected


def test_a_won_battle_whose_reply_was_lost_is_told_and_not_repeated(game):
    play_to_step(game, "BattleRageMode_3")
    game.send("lose", "reply", 99, "deed")
    Bot(game).play(dialogs=["common_dialog"])
    take_network_errors(game)
    paid = server_account(game)["user"]["gold"]
    game.restart()
    log_in(game)
    assert "Your last battle was won!" in game.texts()
    game.tap("closeButton")
    game.wait("GoToEquip")
    assert server_account(game)["user"]["gold"] == paid
