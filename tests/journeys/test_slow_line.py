"""Replies come late, and some are lost or refused. The player hears of it once, on the screen that asked."""

import pytest

from bot import Bot
from deals import CONFIRM, DEALS
from flows import dismiss, enter_home, escape, offset_to, reach_scene, server_account, take_network_errors
from merchant import PENNILESS
from tour import PARADE, ROUTES, WORKSHOP, arrive_rich, event, follow

EXPIRED_SESSION, NEW_TABLES, MAINTENANCE = 10, 107, 9000
REWARD_GONE, TERM_OVER = 900, 1300
QUICK_SECOND_TAP_FRAMES = 10
LOST = {"http_status": 500, "times": 1}


def fail(game, path, **failure):
    game.stage(failures=[{"path": path, **failure}])


def start_again(game):
    """One start leads home, and nothing is said on the way."""
    game.tap("title/startButton")
    while not game.find("homeChapterTitleText"):
        assert not game.find("common_dialog"), game.texts()
        game.frames(10)


@pytest.fixture
def slow(game):
    enter_home(game)
    game.send("late", 2)
    return game


def test_a_lost_reply_costs_one_login(slow):
    fail(slow, "/recover_action_point", **LOST)
    follow(slow, (*ROUTES["energy"], "recoveryButton"))
    dismiss(slow, "could not be reached")
    start_again(slow)
    take_network_errors(slow)


def test_the_player_leaves_while_home_waits_for_a_reply(slow):
    slow.tap("mailButton")
    slow.frames(10)
    slow.back()
    slow.tap("positiveButton")
    start_again(slow)


@pytest.mark.parametrize("code", [EXPIRED_SESSION, NEW_TABLES, MAINTENANCE])
def test_what_leads_to_the_title_is_said_once(slow, code):
    fail(slow, "", result_code=code, times=2)
    slow.tap("mailButton")
    slow.tap("positiveButton")
    start_again(slow)


def test_a_battle_does_not_hear_of_what_home_asked(game):
    enter_home(game)
    game.tap("startButton")
    Bot(game).play_to_stage(2)
    game.restart()
    game.send("late", 3)
    fail(game, "/get_user_achievements", **LOST)
    game.tap("title/startButton")
    game.tap("positiveButton", 60)
    reach_scene(game, "Battle")
    game.send("late", 0)
    Bot(game).play_to_stage(3)
    take_network_errors(game)


def test_home_begins_anew_when_an_error_leads_home(game):
    enter_home(game)
    fail(game, "/get_mail_list", result_code=TERM_OVER, times=1)
    game.tap("mailButton")
    game.tap("positiveButton")
    game.gone("homeChapterTitleText")
    game.tap("mailButton")
    escape(game, "mail_list_dialog")


@pytest.mark.parametrize(
    "request_path, steps, dialog, account",
    [
        ("/get_mail_list", ("mailButton", "mailHistoryToggle"), "mail_list_dialog", {}),
        ("/purchase_daily_pack", ("dailypackButton", "packItemFreeButton"), "daily_pack_dialog", {}),
        ("/play_gacha", (event(PARADE), "singleBoxGacha", CONFIRM), "box_gacha_dialog", {}),
        ("/get_earn_gold_info", DEALS["gold_in_battle"].steps[:-1], "gold_shop_dialog", PENNILESS),
    ],
)
def test_a_refusal_leaves_the_dialog_that_asked(launch, request_path, steps, dialog, account):
    game = arrive_rich(launch, **account)
    *approach, last_step = steps
    follow(game, approach)
    fail(game, request_path, result_code=REWARD_GONE, times=1)
    follow(game, [last_step], settle=0)
    game.tap("common_dialog/popup/dialogRect/footer/positiveButton")
    game.gone("common_dialog")
    assert game.find(dialog)


def test_a_held_button_waits_for_the_reply(launch):
    game = arrive_rich(launch)
    follow(game, ROUTES["grade"])
    game.send("late", 2)
    game.hold("gradeUpButton", 600)
    game.release()
    game.frames(300)
    assert not game.find("common_dialog"), game.texts()


def test_a_second_tap_does_not_answer_the_question_that_the_first_opened(launch):
    game = arrive_rich(launch)
    follow(game, WORKSHOP)
    worn = next(item for item in server_account(game)["equipments"] if item["equip_user_veyra_id"])
    spot = game.centre(f"pieces/piece{worn['id']}")
    for _ in range(2):
        game.send("press", *spot)
        game.release()
        game.frames(QUICK_SECOND_TAP_FRAMES)
    game.frames(60)
    assert game.find("common_dialog"), game.texts()


def test_one_greeting_at_a_time(launch):
    """The chapter that was won and the day's login card have piled up."""
    account = {"login_bonus_days": 2, "level": 20}
    game = launch(scenario={"account": account})
    enter_home(game)
    game.tap("startButton")
    Bot(game).play()
    game.wait("tapHint")
    game.close()
    game.stage(account=account, clock_offset_seconds=offset_to("2026-01-06T15:00:00"))
    game.start()
    game.tap("title/startButton")
    game.wait("open_chapter_dialog", 60)
    game.frames(120)
    assert not game.find("login_bonus_dialog")
    game.until(lambda: game.find("login_bonus_dialog") or game.back())
    assert not game.find("open_chapter_dialog")


def test_an_offer_waits_for_what_the_player_is_about_to_open(launch):
    """Three days after the sign-up there is news to show."""
    game = launch(scenario={"account": {"age_in_days": 0}})
    enter_home(game)
    game.kill()
    game.stage(account={"age_in_days": 3}, clock_offset_seconds=offset_to("2026-01-08T12:30:00"))
    game.start()
    game.tap("title/startButton")
    game.until(lambda: game.find("mailButton"), 60)
    game.send("late", 3)
    game.send("poke", "mailButton")
    game.wait("mail_list_dialog")
    assert not game.find("news_web_view_dialog")
    game.send("late", 0)
    game.until(lambda: game.find("news_web_view_dialog") or game.back())
