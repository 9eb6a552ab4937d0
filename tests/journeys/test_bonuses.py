"""The login card, the time bonus, the season and the purchase bonus."""

import pytest

from bot import Bot
from flows import enter_home, escape, explained, log_in, open_gear, pay_on_sheet, reach_scene, retreat, user

HOUR, DAY = 3600, 24 * 3600
GOLD, CRYSTAL, AD_PASS = 100003, 100002, 130010
RECEIVED = "mail_detail_get_dialog"
BUY_PASS = "buy_pass_confirm_dialog/popup/dialogRect/footer/buyButton"


def at_home(launch, **account):
    game = launch(scenario={"account": account})
    enter_home(game)
    return game


def come_back(game, **scenario):
    game.stage(**scenario)
    game.restart()
    log_in(game)


def texts_under(game, name):
    return [item["text"] for item in game.tree() if f"/{name}/" in item["path"] and item["text"]]


def dismiss(game, dialog):
    """Closes it with the back key, and gives its texts."""
    game.wait(dialog)
    game.frames(60)
    texts = texts_under(game, dialog)
    game.back()
    game.gone(dialog)
    return texts


def counts(texts):
    return [text for text in texts if text[0] == "x" and text != "x0"]


def unlock_step(game):
    game.tap("stepButton")
    game.tap("footer/iconButton")
    dismiss(game, "buy_finish_dialog")


def buy_pass(game):
    game.tap(BUY_PASS)
    pay_on_sheet(game)
    dismiss(game, "buy_finish_dialog")
    dismiss(game, "common_bonus_dialog")


@pytest.mark.parametrize(
    "days_taken, days_shown, reward", [(2, 5, ["x30", "x2"]), (6, 1, ["x100", "x2000", "x5", "x1"])]
)
def test_the_next_days_card_stamps_itself_once(launch, days_taken, days_shown, reward):
    game = at_home(launch, login_bonus_days=days_taken)
    assert not game.find("login_bonus_dialog")

    come_back(game, clock_offset_seconds=DAY)
    game.back()
    game.wait(f"day{days_taken + 1}/getStampObject")
    assert sum("Day" in text for text in texts_under(game, "loginBonusContentArea")) == days_shown
    assert counts(dismiss(game, RECEIVED)) == reward
    if days_shown > 1:
        game.wait(f"day{days_taken + 2}/nextObject")
    game.gone("login_bonus_dialog")
    game.tap("startButton")
    game.tap("okButton")  # The first battle asks about graphics.
    retreat(game)
    game.frames(60)
    assert not game.find("login_bonus_dialog")

    crystals = user(game)["free_crystal"]
    come_back(game, clock_offset_seconds=DAY + HOUR)
    assert not game.find("login_bonus_dialog") and user(game)["free_crystal"] == crystals
    game.tap("menuButton")
    game.tap("loginBonusButton")
    game.wait(f"day{(days_taken + 1) % 7 + 1}/nextObject")
    game.tap("eventToggle")
    assert game.text("eventTitleText") == "Sunflower Festival" and not game.find("day1")
    dismiss(game, "login_bonus_dialog")


def test_the_time_bonus_pays_what_it_previewed_and_starts_again(launch):
    game = at_home(launch, level=7, cleared_chapters=[101, 102])
    come_back(game, clock_offset_seconds=3 * HOUR)
    game.tap("timeBonusButton")
    assert game.text("timeCountText").strip().startswith("3:00:")
    game.tap("seasonIcon/iconButton")
    buy_pass(game)
    game.frames(60)
    preview = texts_under(game, "getItemContentArea")
    assert len(preview) == 5, "the last row waits for a hard chapter"

    game.tap("bonusButton")
    assert "Chapters Cleared: 2" in dismiss(game, "time_bonus_breakdown_dialog")
    game.tap("getButton")
    assert sorted(counts(dismiss(game, RECEIVED))) == sorted(preview)
    assert game.text("timeCountText").strip().startswith("0:00:")
    assert game.text("timeButtonText").startswith("9:") and not game.find("getButton")


def test_the_bonus_is_counted_until_the_title_has_taken_over(launch):
    game = at_home(launch, cleared_chapters=[101])
    for frames_into_the_count in range(0, 30, 8):  # It goes on twice a second; the fade to the title is shorter.
        game.tap("timeBonusButton")
        dismiss(game, "time_bonus_dialog")
        game.frames(frames_into_the_count)
        game.back()
        game.tap("positiveButton")
        reach_scene(game, "Title")
        log_in(game)


def test_the_advertisement_pays_only_if_watched_and_returns_on_time_though_clocks_are_set_back(launch):
    account = {"cleared_chapters": [101]}
    game = launch(scenario={"account": account, "now": "2026-10-24T18:40:00Z"}, zone="Europe/Berlin")
    enter_home(game)
    gold = user(game)["gold"]
    game.tap("timeBonusButton")
    game.tap("adGetButton")
    game.tap("positiveButton")
    game.tap("adCloseButton")
    game.tap("neutralButton")
    assert user(game)["gold"] == gold

    game.tap("adGetButton")
    game.tap("positiveButton")
    game.wait("standInAd")
    game.frames(240)
    if game.find("adCloseButton"):
        game.tap("adCloseButton")
    dismiss(game, RECEIVED)
    assert user(game)["gold"] > gold and game.text("timeAdButtonText").strip().startswith("5:59:")

    come_back(game, now="2026-10-25T01:10:00Z")
    game.tap("timeBonusButton")
    game.wait("adGetButton")


def test_a_full_bonus_opens_on_arrival_and_leads_to_the_pass_and_the_agents(launch):
    game = at_home(launch, level=7, cleared_chapters=[101], items=[{"item_id": AD_PASS, "item_count": 1}])
    come_back(game, clock_offset_seconds=DAY)
    assert game.text("timeCountText").startswith("8:30:00") and game.find("gaugeMaxText")
    game.tap("adGetButton")
    dismiss(game, RECEIVED)

    experience = texts_under(game, "getItemContentArea")[1]
    game.tap("seasonIcon/iconButton")
    buy_pass(game)
    game.until(lambda: texts_under(game, "getItemContentArea")[1] != experience)
    game.tap("seasonIcon/iconButton")
    assert "+20%" in game.text("tipText")

    locked = next(
        item for item in game.tree() if item["path"].endswith("lockObject") and "charaContentArea" in item["path"]
    )
    game.send("press", locked["rect"][0], locked["rect"][1] + 60)
    game.frames(30)
    game.release()
    game.tap("positiveButton")
    game.wait("chara_detail_dialog")
    game.gone("time_bonus_dialog")


def test_the_greetings_wait_for_a_dialog_that_the_player_opened_before_them(launch):
    game = at_home(launch, level=7, cleared_chapters=[101])
    game.stage(clock_offset_seconds=DAY)
    game.restart()
    game.tap("title/startButton")
    game.tap("timeBonusButton")
    game.frames(60)
    game.tap("getButton")
    dismiss(game, RECEIVED)
    dismiss(game, "time_bonus_dialog")
    game.frames(60)
    assert not game.find("time_bonus_dialog")


def test_a_battle_reaches_a_step_whose_paid_lane_waits_for_the_pass(launch):
    game = at_home(launch)
    game.tap("startButton")
    Bot(game).play_to_stage(4)
    retreat(game)
    game.wait("seasonNoticeObject")
    assert game.text("seasonLevelText") == "1"

    game.tap("seasonButton")
    before = user(game)
    game.tap("step1/freePanel/rewardButton")
    assert counts(dismiss(game, RECEIVED)) == [f"x{user(game)['gold'] - before['gold']}"]
    assert game.find("step1/freePanel/checkMarkObject") and game.find("step1/paidPanel/lockMarkObject")

    game.tap("purchaseBattlePassButton")
    buy_pass(game)
    crystals = user(game)["free_crystal"]
    game.tap("step1/paidPanel/rewardButton")
    dismiss(game, RECEIVED)
    assert user(game)["free_crystal"] == crystals + 100
    dismiss(game, "season_reward_dialog")
    assert not game.find("seasonNoticeObject") and not game.find("seasonPassItemView")

    come_back(game, clock_offset_seconds=31 * DAY)
    assert game.text("seasonLevelText") == "0" and game.find("seasonPassItemView"), "a new round starts from nothing"


def test_a_bonus_that_raises_the_level_celebrates_it_and_opens_a_slot(launch):
    game = at_home(launch, cleared_chapters=[101, 102])
    come_back(game, clock_offset_seconds=DAY)
    game.tap("getButton")
    dismiss(game, RECEIVED)
    assert game.text("userRankText") == "2"
    game.frames(130)
    game.tap("screenButton")
    game.gone("user_rank_up_dialog")
    game.tap("neutralButton")
    escape(game, "time_bonus_dialog")
    open_gear(game)
    assert game.find("familiar1Slot/emptyButton") and not game.find("braceletSlot/emptyButton")


def test_crystals_move_the_border_until_they_run_out(launch):
    game = at_home(launch)
    game.tap("seasonButton")
    for step in range(1, 8):
        unlock_step(game)
        game.back()
        game.tap("seasonButton")
        assert game.centre(f"step{step}")[1] < game.centre("borderArea")[1] < game.centre(f"step{step + 1}")[1]
    assert user(game)["free_crystal"] == 0

    game.tap("stepButton")
    game.tap("positiveButton")
    game.gone("season_reward_dialog")
    game.wait("shopPage")


def test_a_refusal_changes_nothing_and_a_lost_reply_pays_once(launch):
    receipts = ["/season/receive_season_bonus", "/home/receive_time_bonus"]
    game = at_home(launch, level=7, cleared_chapters=[101])
    come_back(game, clock_offset_seconds=3 * HOUR)
    game.tap("seasonButton")
    unlock_step(game)
    dismiss(game, "season_reward_dialog")
    before = user(game)

    def try_both():
        for opener, button, dialog in [
            ("seasonButton", "step1/freePanel/rewardButton", "season_reward_dialog"),
            ("timeBonusButton", "getButton", "time_bonus_dialog"),
        ]:
            game.tap(opener)
            game.tap(button)
            yield dialog

    game.stage(clock_offset_seconds=3 * HOUR, failures=[{"path": path, "result_code": 700} for path in receipts])
    for dialog in try_both():
        game.tap("positiveButton")
        game.gone("common_dialog")
        dismiss(game, dialog)
    assert user(game) == before

    game.stage(clock_offset_seconds=3 * HOUR, failures=[{"path": path, "cut_short": True} for path in receipts])
    for _ in try_both():
        game.wait("common_dialog")
        assert all("Network Error" in error for error in game.errors())
        game.restart()
        log_in(game)
    assert user(game)["gold"] - before["gold"] == 680 + 438
    game.tap("seasonButton")
    game.wait("step1/freePanel/checkMarkObject")


def test_a_refused_step_costs_nothing_and_one_whose_reply_is_lost_is_bought_once(launch):
    game = at_home(launch)
    crystals = user(game)["free_crystal"]
    game.tap("seasonButton")
    game.stage(failures=[{"path": "unlock_season_step", "result_code": 700}])
    game.tap("stepButton")
    game.tap("footer/iconButton")
    game.tap("positiveButton")
    game.gone("season_step_open_dialog")
    assert user(game)["free_crystal"] == crystals

    game.stage(failures=[{"path": "unlock_season_step", "cut_short": True}])
    game.tap("stepButton")
    game.tap("footer/iconButton")
    game.wait("common_dialog")
    assert all("Network Error" in error for error in game.errors())
    come_back(game)
    assert (user(game)["free_crystal"], game.text("seasonLevelText")) == (crystals - 30, "1")


def test_no_pass_is_sold_while_the_store_is_closed(launch):
    game = at_home(launch)
    game.stage(purchases_stopped=True)
    game.tap("seasonButton")
    game.tap("purchaseBattlePassButton")
    assert game.text("common_dialog/popup/dialogRect/titleArea/Row/titleText") == "Store Closed"
    game.tap("positiveButton")
    game.gone("common_dialog")
    assert game.find("season_reward_dialog")


def test_a_pass_whose_receipt_was_refused_comes_with_the_next_login(launch):
    game = at_home(launch)
    game.stage(failures=[{"path": "purchase_battle_pass", "result_code": 700}])
    game.tap("seasonPassItemView")
    game.tap(BUY_PASS)
    pay_on_sheet(game)
    game.wait("common_dialog")
    come_back(game)
    dismiss(game, "common_dialog")
    game.gone("seasonPassItemView")


def test_the_purchase_bonus_is_announced_and_leads_to_the_shop(launch):
    game = at_home(launch)
    game.tap("purchaseBonusCampaignButton")
    assert counts(texts_under(game, "layoutGroup")) == ["x200", "x3000", "x20", "x10"] and game.find("bannerImage")
    game.tap("footerButton")
    game.gone("common_bonus_dialog")
    game.wait("shopPage")


def test_rewards_and_what_raises_them_explain_themselves(launch):
    game = at_home(launch, level=7, cleared_chapters=[101, 102])
    game.tap("timeBonusButton")
    assert explained(game, "playerIcon/iconButton")[0].startswith("Level 7\nExperience +13.00%")
    assert explained(game, "abilityIcon/iconButton") == ["Patience, level 0\nRewards +0%"]
    assert explained(game, "questIcon/iconButton")[0].startswith("Chapters cleared: 2\n2.Sunken Sands\n")
    assert explained(game, "getItemContentArea/itemIconOrigin/itemIconButton") == [
        "An Agent Badge raises the grade of an agent. Patrols and Supply Run bring more."
    ]
    game.tap("time_bonus_dialog/popup/dialogRect/tipsButton")
    dismiss(game, "tips_dialog")
    dismiss(game, "time_bonus_dialog")

    game.tap("menuButton")
    game.tap("loginBonusButton")
    assert explained(game, "day1/iconContentArea/origin/itemIconButton") == ["Gold pays for upgrades of every kind."]
    game.tap("eventToggle")
    assert explained(game, "eventDay1/itemIconParent/itemIconOrigin/itemIconButton")[0].startswith(
        "A sunflower from Harvest Hustle."
    )
    dismiss(game, "login_bonus_dialog")

    game.tap("seasonButton")
    assert explained(game, "step1/freePanel/iconArea/itemIcon/itemIconButton") == [
        "Gold pays for upgrades of every kind."
    ]
    contents = explained(game, "step4/freePanel/iconArea/boxButton")
    assert contents == ["x1088", "Gold", "x5", "Forge Scroll", "x3", "Slime Jelly"]
    assert explained(game, "step1/Node/pointCheckButton")[0].startswith("Season points: 0/10\n")
