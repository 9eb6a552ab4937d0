"""The out-game shell and the home tab."""

import re

import pytest

from flows import enter_home, escape, log_in, offset_to, reach_scene, server_account, set_clock, sign_up

FIRST_CHAPTER = 101
NORMAL_CHAPTERS = [101, 102, 1075]
CHAPTER_COST = 5
SECONDS_PER_POINT = 300


@pytest.fixture
def home(game):
    enter_home(game)
    return game


def chosen_tab(game):
    game.frames(40)
    (chosen,) = [item["path"].split("/")[-2] for item in game.tree() if item["path"].endswith("/onButtonObject")]
    return chosen


def points(game):
    return int(next(text for text in game.texts() if re.fullmatch(r"\d+/\d+", text)).split("/")[0])


def half_price_until(end):
    return {
        "id": 1,
        "campaign_type": 1,
        "target_type": 1,
        "transition_type": 1,
        "transition_value": 50,
        "state": 1,
        "start_at": "2020-01-01T00:00:00Z",
        "end_at": end,
    }


def launch_short_of_points(launch):
    """The prompt on arrival is dismissed."""
    game = launch(scenario={"account": {"action_point": CHAPTER_COST - 1}})
    enter_home(game)
    game.tap("recovery_action_point_dialog/popup/dialogRect/closeButton")
    game.gone("recoveryButton")
    return game


def test_home_shows_the_party_the_chapter_and_the_header(home):
    for name in ["characterTexture1", "characterTexture2", "chapterImage", "pLvGauge", "userGoldText"]:
        home.wait(name)
    assert home.text("pLvText") == "1"
    assert home.text("homeChapterTitleText").startswith("1.")
    assert home.find("seasonMerit"), "the events' drop bonuses are boosts"


def test_taps_and_swipes_move_through_the_tabs(home):
    assert chosen_tab(home) == "homeButton"
    home.tap("shopButton")
    assert chosen_tab(home) == "shopButton"
    home.wait("shopPage/contentObject")
    assert home.find("startButton") is None

    home.drag((100, 500), (450, 500))
    assert chosen_tab(home) == "shopButton"
    home.drag((450, 500), (100, 500))
    assert chosen_tab(home) == "equipButton"
    home.drag((450, 920), (100, 920))  # On the footer.
    assert chosen_tab(home) == "homeButton"
    home.wait("startButton")


@pytest.mark.parametrize("path", ["/home/get_home_info", "/event/get_event_list", "/home/get_campaign_list"])
def test_a_failed_start_request_returns_to_the_title(game, path):
    sign_up(game)
    game.stage(failures=[{"path": path, "http_status": 500, "times": 1}])
    game.tap("title/startButton")
    reach_scene(game, "Home")
    game.tap("neutralButton")
    reach_scene(game, "Title")
    assert [error for error in game.errors() if path not in error] == []
    log_in(game)


def test_later_chapters_and_hard_mode_are_locked_at_first(home):
    home.tap("modeSelectButton")
    assert home.text("stageChapter/chapterText").endswith("Aurora Peaks") and "Hard Mode Locked" in home.texts()
    home.tap("closeButton")
    assert home.text("modeSelectButtonText") == "Normal"

    home.tap("changeChapterLabel")
    home.wait("selectButton")
    home.tap("selectRightButton")
    home.gone("selectButton")
    home.back()
    home.gone("selectChapterTitleText")
    assert home.text("homeChapterTitleText").startswith("1.")


def test_a_locked_mode_and_its_locked_chapters_lead_back_to_the_open_one(home):
    home.tap("modeSelectButton")
    for chapter in ("3.Aurora Peaks", "2.Sunken Sands", "1.Clover Meadow"):
        home.tap("goToButton")
        home.gone("goToButton")
        home.until(lambda chapter=chapter: home.text("selectChapterTitleText") == chapter)
        assert bool(home.find("selectButton")) == chapter.startswith("1.")
        if not home.find("selectButton"):
            home.tap("releaseTermsButton")
    home.tap("rankConditionButton")
    escape(home, "rank_requirement_dialog")
    home.tap("selectButton")
    home.gone("selectChapterTitleText")


def test_the_chosen_chapter_is_the_one_that_starts(launch):
    game = launch(scenario={"account": {"cleared_chapters": [FIRST_CHAPTER]}})
    enter_home(game)
    assert game.text("homeChapterTitleText").startswith("2.")
    game.tap("selectChapterButton")
    game.tap("selectLeftButton")
    game.tap("selectButton")
    assert game.text("homeChapterTitleText").startswith("1.")
    game.tap("startButton")
    reach_scene(game, "Battle")
    game.tap("okButton")  # The first battle asks about graphics.
    game.until(lambda: server_account(game)["battle"])
    assert server_account(game)["battle"]["chapter_id"] == FIRST_CHAPTER


def turn_past_the_last_chapter(game):
    while game.find("selectRightButton"):
        game.tap("selectRightButton")
        game.frames(30)
    assert game.text("selectChapterTitleText") == "???"


def test_hard_mode_opens_with_the_last_chapter_and_is_remembered(launch):
    game = launch(scenario={"account": {"cleared_chapters": NORMAL_CHAPTERS}})
    enter_home(game)
    assert game.find("modeSelectLockRoot") is None
    game.tap("changeChapterLabel")
    turn_past_the_last_chapter(game)
    assert "hard mode" in game.text("hardModeHint")
    escape(game, "select_chapter_dialog")
    game.tap("modeSelectButton")
    assert game.text("modeSelectButtonText") == "Hard"
    game.tap("changeChapterLabel")
    game.tap("select_chapter_dialog/popup/tipsButton")
    escape(game, "tips_dialog")
    assert game.find("select_chapter_dialog/popup/Column/elementView")
    turn_past_the_last_chapter(game)
    assert not game.find("select_chapter_dialog/popup/Column/elementView") and not game.find("hardModeHint")
    game.restart()
    log_in(game)
    assert game.text("modeSelectButtonText") == "Hard"


@pytest.mark.parametrize("button, crystals_spent", [("recoveryButton", 50), ("adRecoveryButton", 0)])
def test_one_point_short_the_recovery_dialog_lets_the_quest_start(launch, button, crystals_spent):
    game = launch_short_of_points(launch)
    crystals = int(game.text("allCrystalText"))
    game.tap("startButton")
    game.tap(button)
    game.gone("recoveryButton")
    assert points(game) > CHAPTER_COST
    assert int(game.text("allCrystalText")) == crystals - crystals_spent
    game.tap("startButton")
    reach_scene(game, "Battle")


def test_a_prompt_that_was_declined_for_the_day_comes_back_the_next(launch):
    game = launch(scenario={"account": {"action_point": 0}, "clock_offset_seconds": offset_to("2026-01-05T23:57:00")})
    enter_home(game)
    game.tap("alertBoxChackButton")
    game.tap("recovery_action_point_dialog/popup/dialogRect/closeButton")
    game.gone("recoveryButton")
    game.frames(30)
    for time, is_asked in (("2026-01-05T23:58:00", False), ("2026-01-06T00:02:00", True)):
        set_clock(game, time)
        game.restart()
        log_in(game)
        game.frames(60)
        assert bool(game.find("recoveryButton")) == is_asked


def test_without_crystals_the_refill_offers_the_shop(home):
    while int(home.text("allCrystalText")) > 0:
        home.tap("actionPointButton")
        home.tap("recoveryButton")
        home.gone("recoveryButton")
    home.tap("actionPointButton")
    home.tap("recoveryButton")
    home.tap("negativeButton")
    home.tap("recoveryButton")
    home.tap("positiveButton")
    home.gone("recoveryButton")
    assert chosen_tab(home) == "shopButton"


def test_points_come_back_with_the_servers_clock(launch):
    game = launch_short_of_points(launch)
    minutes, _ = game.text("actionPointRecoveryTimeText").split(":")
    assert minutes == "4"
    game.frames(30 * SECONDS_PER_POINT)
    assert points(game) >= CHAPTER_COST


def test_a_campaign_lowers_the_cost_and_is_listed(launch):
    game = launch(scenario={"campaigns": [half_price_until("2099-01-01T00:00:00Z")]})
    enter_home(game)
    assert "x3" in game.texts()
    game.tap("seasonMerit")
    game.wait("limitTime")
    assert "Chapters cost less Energy." in game.texts()
    game.frames(30)
    game.back()
    game.gone("limitTime")


def test_a_campaign_that_has_ended_is_announced_before_the_full_price_is_asked(launch):
    game = launch(scenario={"campaigns": [half_price_until("2030-01-01T00:00:10Z")], "now": "2030-01-01T00:00:00Z"})
    enter_home(game)
    game.stage(now="2030-01-01T00:01:00Z")
    game.frames(60 * 11)
    game.tap("startButton")
    game.tap("neutralButton")
    game.until(lambda: f"x{CHAPTER_COST}" in game.texts())
    assert game.scene() == "Home"


def test_escape_closes_the_menu_and_then_asks_to_leave(home):
    home.tap("menuButton")
    home.wait("accountButton")
    home.frames(30)
    home.back()
    home.gone("accountButton")
    home.back()
    home.tap("positiveButton")
    reach_scene(home, "Title")
    log_in(home)


def test_the_menu_sends_an_inquiry_to_the_browser(home):
    home.tap("menuButton")
    home.tap("contactButton")
    assert home.text("standInText").endswith("/support.html")


def test_after_a_kill_in_battle_the_resume_prompt_comes_first_and_declining_clears_it(home):
    home.tap("startButton")
    home.tap("okButton")
    home.until(lambda: server_account(home)["battle"])
    home.frames(200)
    home.restart()
    log_in(home)
    assert "Unfinished Battle" in home.texts()
    home.tap("negativeButton")
    home.gone("negativeButton")
    home.frames(10)

    home.restart()
    log_in(home)
    assert "Unfinished Battle" not in home.texts()
