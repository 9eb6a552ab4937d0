"""The month turns under a running game, which takes it as an update of the tables."""

from bot import Bot
from flows import enter_home, log_in, server_account

LAST_EVENING = "2026-01-31T23:00:00"
NEXT_MONTH = "2026-02-01T00:10:00"
LOGIN_CARD_GIFT = 98001
POSSESSIONS = ("veyras", "equipments", "items", "abilities", "chapters")


def belongings(game):
    account = server_account(game)
    account["items"] = [item for item in account["items"] if item["item_id"] != LOGIN_CARD_GIFT]
    return [account["user"][key] for key in ("id", "gold", "free_crystal", "exp")], [
        account[key] for key in POSSESSIONS
    ]


def accept_the_update(game):
    game.until(lambda: "New Data Available" in game.texts())
    game.tap("positiveButton")
    game.wait("title/startButton")


def test_at_home_the_player_passes_through_the_title_and_keeps_everything(launch):
    game = launch(scenario={"now": LAST_EVENING, "account": {"level": 3, "cleared_chapters": [101]}})
    enter_home(game)
    before, last_round = belongings(game), server_account(game)["round"]

    game.stage(now=NEXT_MONTH)
    game.tap("actionPointButton")
    game.tap("recoveryButton")
    accept_the_update(game)
    log_in(game)
    assert belongings(game) == before
    assert server_account(game)["round"] > last_round


def test_a_battle_that_outlasts_the_month_is_paid_before_the_new_one_starts(launch):
    game = launch(scenario={"now": LAST_EVENING})
    enter_home(game)
    before = server_account(game)["user"]["gold"]
    game.tap("startButton")
    Bot(game).play_to_stage(2)
    gold = int(game.text("acquiredGoldText"))

    game.stage(now=NEXT_MONTH)
    for button in "pauseButton", "retreatButton", "positiveButton":
        game.tap(button)
    accept_the_update(game)
    assert gold > 0 and server_account(game)["user"]["gold"] == before + gold
    log_in(game)


def test_a_download_that_failed_before_the_month_turned_can_be_tried_again_after_it(launch):
    failure = {"path": "/get_master_data", "cut_short": True, "times": 1}
    game = launch(scenario={"now": LAST_EVENING, "failures": [failure]})
    game.tap("title/startButton")
    game.wait("positiveButton")
    game.stage(now=NEXT_MONTH)
    game.tap("positiveButton")
    game.wait("agreeButton")
    assert "get_master_data" in game.errors()[0]
