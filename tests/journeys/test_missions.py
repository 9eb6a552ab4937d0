"""Daily, lasting and event missions, and the stamp card."""

import pytest

from flows import (
    dismiss,
    enter_home,
    escape,
    explained,
    log_in,
    server_account,
    set_clock,
    shown,
    take_rewards,
    text_of_part,
)

DIALOG = "achievement_list_dialog"
RECEIVE = "/achievement/receive_achievement_rewards"
REFUSED = 900
DAY = 24 * 60 * 60
VEST, SUNFLOWER, BRUMO = 310011, 98001, 6
SUNFLOWER_FESTIVAL = 2
# See server/rules/rewards/deeds.h.
LOG_IN, TIME_BONUS, FINISH, WIN, DEFEAT, EVENT_QUEST, SPEND, PACK, BOX = 10, 12, 20, 21, 22, 23, 31, 32, 33
WEAR, GEAR_LEVEL, SYNTHESIZE, GRADE, ABILITY = range(40, 45)
DAILY_PACKS = 10


def deed(kind, times=1, subject=0):
    return {"deed": kind, "times": times, "subject": subject}


def having_done(launch, *deeds, **account):
    game = launch(scenario={"account": {"deeds": deeds, **account}})
    enter_home(game)
    return game


def open_missions(game, tab=None):
    game.tap("achievementButton")
    game.wait(DIALOG)
    game.frames(15)
    if tab:
        game.tap(tab)


def choose_event(game, event):
    """From the list of the foremost one, which shows first."""
    game.tap("eventToggle")
    game.tap("eventTitleButton")
    assert game.text("eventTitleText") == text_of_part(game, "eventBallon", "Text")
    game.tap(f"event{event}")


def part(game, mission, name):
    """What shows of that name in a mission's row."""
    return next(
        (item for item in game.tree() if f"/mission{mission}/" in item["path"] and item["path"].endswith(name)), None
    )


def follow(game, mission):
    """Scrolls down to it, and taps its button."""
    for _ in range(40):
        button = part(game, mission, "/challengeDailyQuestButton")
        if button and button["tappable"]:
            game.tap(button["path"])
            return game.gone(DIALOG)
        game.wheel(f"{DIALOG}/popup/dialogRect", -2)
        game.frames(6)
    raise AssertionError(f"mission {mission} is not listed")


def stamps(game):
    return sum(item["path"].endswith("/stampObject") for item in game.tree())


def gold(game):
    return server_account(game)["user"]["gold"]


def test_a_daily_mission_is_followed_done_and_received_and_is_new_the_next_day(launch):
    game = having_done(launch)
    open_missions(game)
    follow(game, 1004)
    vest = next(piece for piece in server_account(game)["equipments"] if piece["equipment_id"] == VEST)
    game.tap(f"piece{vest['id']}")
    game.tap("levelUpButton")
    game.frames(120)
    game.back()
    game.tap("homeButton")
    game.wait("achieveNoticeObject")

    # The same deed is on the stamp card, which stamps itself and opens its first box.
    open_missions(game)
    assert "Done: Level up some gear" in take_rewards(game)
    assert "Done: Collect your first stamp" in take_rewards(game)
    assert stamps(game) == 1 and game.text("nowProgressText") == "1"

    game.tap("dailyQuestToggle")
    game.tap("getRewardButton")
    assert "x20" in take_rewards(game)
    assert game.text("nowProgressText") == "20" and server_account(game)["seasons"][0]["defeat_enemy_count"] == 20
    before = gold(game)
    game.tap("bulkReceiveButton")
    assert "x300" in take_rewards(game) and gold(game) == before + 300
    assert not game.find("dailyQuestNotice")
    escape(game, DIALOG)
    assert not game.find("achieveNoticeObject")

    game.stage(clock_offset_seconds=DAY)
    open_missions(game)
    assert game.text("nowProgressText") == "0" and part(game, 1004, "/questItemProgressbarText")["text"] == "0/1"


def test_daily_points_move_the_season_gauge(launch):
    game = having_done(launch, deed(DEFEAT, 60), deed(FINISH, 2))
    level = game.text("seasonLevelText")
    open_missions(game)
    game.tap("bulkReceiveButton")
    assert "x40" in take_rewards(game)
    game.frames(20)
    x, y, width, height = shown(game, "pointContentList/boxButton")[0]["rect"]
    game.send("press", x + width / 2, y + height / 2)
    game.release()
    assert {"x300", "x3"} < set(take_rewards(game)), "both boxes open at once"
    escape(game, DIALOG)
    game.until(lambda: game.text("seasonLevelText") != level)

    # The ladder has to fetch the points that only the gauge knew of.
    game.tap("seasonButton")
    game.wait("step1/freePanel/rewardButton")


def test_missions_left_open_over_midnight_become_the_new_days(launch):
    game = having_done(launch, deed(FINISH, 2))
    set_clock(game, "2026-01-05T23:59:55")
    open_missions(game)
    assert part(game, 1002, "/getRewardButton")
    game.frames(8 * 60)
    game.until(lambda: part(game, 1002, "/challengeDailyQuestButton"))
    assert game.text("dailyQuestRemainingTimeText").startswith("23h")


JUMPS = {
    "dailyQuestToggle": {
        1001: "login_bonus_dialog",
        1005: "daily_pack_dialog",
        1006: "goldShopPresenter",
        1007: "packPanel",
        1008: "eventButton/onButtonObject",
    },
    "achievementToggle": {
        2031: "chara_grade_up_dialog",
        2041: "chara_detail_dialog",
        2051: "abilityButton/onButtonObject",
        2071: "equip_synthesis_dialog",
        2091: "recovery_action_point_dialog",
        2101: "season_reward_dialog",
    },
}


@pytest.mark.parametrize("tab", JUMPS)
def test_missions_lead_to_their_screens(launch, tab):
    game = having_done(launch)
    for mission, screen in JUMPS[tab].items():
        open_missions(game, tab)
        follow(game, mission)
        game.wait(screen)
        game.frames(30)
        if any("/dialogs/" in item["path"] for item in game.tree()):
            game.back()
        game.tap("homeButton")


def test_a_chained_mission_follows_its_forerunner_and_each_event_has_its_list(launch):
    game = having_done(launch, deed(SPEND, 200, SUNFLOWER), deed(WIN, 1, SUNFLOWER_FESTIVAL), level=5)
    open_missions(game)
    take_rewards(game)
    take_rewards(game)
    game.tap("achievementToggle")
    assert part(game, 2021, "/getRewardButton") and not part(game, 2002, "")
    game.tap("bulkReceiveButton")
    take_rewards(game)
    assert not part(game, 2021, "") and not game.find("achievementNotice")

    choose_event(game, SUNFLOWER_FESTIVAL)
    game.tap("mission6021/Node/getRewardButton")
    assert "x20" in take_rewards(game)
    game.until(lambda: not part(game, 6021, ""))
    assert part(game, 6024, "/getRewardButton")
    game.tap("eventTitleButton")
    game.wait("event3")
    game.tap("eventTitleButton")
    game.gone("event3")
    game.tap("eventTitleButton")
    game.tap("event3")
    assert game.text("eventTitleText") == "Stardust Trail" and part(game, 6031, "") and not part(game, 6024, "")
    escape(game, DIALOG)
    open_missions(game)
    assert game.text("eventTitleText") == "Stardust Trail"

    # What is left unclaimed at the month's end comes with the next login.
    crystals = server_account(game)["user"]["free_crystal"]
    game.stage(now="2026-02-03T12:00:00")
    game.restart()
    log_in(game)
    # The month's new login cards come first, and take the key only between their stamps.
    game.until(lambda: game.find("scrollMessage") or game.back(), 60)
    dismiss(game, "rewards unclaimed")
    assert server_account(game)["user"]["free_crystal"] >= crystals + 50


def test_a_beginner_is_shown_the_card_once_a_day_and_its_last_box_brings_an_agent(launch):
    everything = [
        deed(kind, 100)
        for kind in (LOG_IN, TIME_BONUS, WIN, DEFEAT, EVENT_QUEST, BOX, WEAR, GEAR_LEVEL, SYNTHESIZE, GRADE, ABILITY)
    ]
    game = launch(
        scenario={
            "account": {
                "deeds": [*everything, deed(PACK, 1, DAILY_PACKS)],
                "level": 5,
                "cleared_chapters": [101, 102],
                "age_in_days": 0,
            }
        }
    )
    enter_home(game)
    take_rewards(game)
    take_rewards(game)
    game.wait("chara_unlock_result_dialog", 40)
    game.frames(120)
    escape(game, "chara_unlock_result_dialog")
    assert stamps(game) == 15 and BRUMO in [agent["veyra_id"] for agent in server_account(game)["veyras"]]
    escape(game, DIALOG)
    assert not game.find("beginnerAchievementButton")

    game.restart()
    log_in(game)
    game.frames(60)
    assert not game.find(DIALOG)


def test_rewards_explain_themselves(launch):
    game = having_done(launch)
    open_missions(game, "dailyQuestToggle")
    box = explained(game, "dailyGauge/Node/pointContentList/boxButton")
    assert box == ["x30", "Crystals", "x1000", "Gold", "x2", "Agent Badge"]
    assert explained(game, "mission1001/dailyQuestRewardIcon/itemIconButton")[0].startswith("Daily Points open today's")
    choose_event(game, SUNFLOWER_FESTIVAL)
    assert explained(game, "mission6022/boxButton") == ["x100", "Sunflower", "x30", "Crystals"]
    game.tap("stampToggle")
    assert explained(game, "stampView/Grid/stamp1") == ["x300", "Gold"]
    assert explained(game, "charaIcon/charaIconButton") == ["Brumo"]


def test_a_refused_receipt_changes_nothing_and_a_lost_reply_is_paid_once(launch):
    game = having_done(launch, deed(DEFEAT, 500))
    before, season_level = gold(game), game.text("seasonLevelText")
    game.stage(failures=[{"path": RECEIVE, "result_code": REFUSED}])
    open_missions(game)
    dismiss(game, "reward")
    assert stamps(game) == 0
    for tab in ("dailyQuestToggle", "achievementToggle"):
        game.tap(tab)
        game.tap("getRewardButton")
        dismiss(game, "reward")
        game.wait("getRewardButton")
    escape(game, DIALOG)
    assert (gold(game), game.text("seasonLevelText")) == (before, season_level)

    game.stage(failures=[{"path": RECEIVE, "cut_short": True, "times": 1}])
    open_missions(game)
    game.wait("scrollMessage")
    assert RECEIVE in game.errors()[0]
    game.stage()
    game.restart()
    log_in(game)
    open_missions(game)
    assert "Done: Collect your first stamp" in take_rewards(game)
    assert stamps(game) == 1 and gold(game) == before + 800
