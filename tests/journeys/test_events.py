"""The event tab: quests and their tries, exchanges, the vote, the login card, and events that start and end."""

import pytest

from bot import Bot
from flows import (
    CLOCK_START,
    enter_home,
    escape,
    go_home,
    held,
    log_in,
    offset_to,
    open_gear,
    part,
    reach_scene,
    resume_battle,
    retreat,
    scroll_to_event,
    server_account,
    set_clock,
    shown_pieces,
    tap_part,
    text_of_part,
)

SUNFLOWER, STARDUST, PENNANT, TICKET, CRYSTALS, BADGE = 98001, 98002, 98003, 98020, 100002, 110001
HARVEST, SCRAP, TRAIL, COMET, GRANDSTAND, PARADE, GOLD, SUPPLY = (f"quest{number}" for number in range(1, 9))
GOLD_QUEST_ID = 7
SOLVIE = 10
AD_PASS = 130010
LOGIN_CARD_SUNFLOWERS = 20
RECOVER = "/event/recover_event_challenge_count"
CANNOT_PURCHASE = 1200


def open_tab(game):
    game.tap("footer/eventButton")
    game.frames(45)


def arrive(launch, items=None, at=CLOCK_START.isoformat(), campaigns=(), **account):
    account["items"] = [{"item_id": item, "item_count": count} for item, count in (items or {}).items()]
    game = launch(scenario={"account": account, "clock_offset_seconds": offset_to(at), "campaigns": campaigns})
    enter_home(game)
    open_tab(game)
    return game


def play(game, panel):
    assert scroll_to_event(game, panel)
    tap_part(game, panel, "playButton")


def enter_battle(game):
    reach_scene(game, "Battle")
    Bot(game).play(until=lambda battle: game.find("pauseButton")["tappable"] and battle["enemies"] > 0)


def waste_a_try(game, panel):
    play(game, panel)
    enter_battle(game)
    retreat(game)
    open_tab(game)


def win(game, until):
    """Fights, and taps through the result up to the dialog of that title."""
    Bot(game).play()
    for _ in range(100):
        if until in game.texts():
            return
        tappable = [item["path"] for item in game.tree() if item["tappable"]]
        if way_on := [path for path in tappable if path.endswith(("screenButton", "windowButton", "neutralButton"))]:
            game.ask("tap", way_on[-1], 1)
        game.frames(20)
    raise AssertionError(game.texts())


def dismiss(game, title):
    game.until(lambda: title in game.texts())
    game.frames(30)
    game.tap("neutralButton" if game.find("neutralButton") else "positiveButton")


def crystals(game):
    return server_account(game)["user"]["free_crystal"]


def gold_record(game):
    return next(record for record in server_account(game)["event_quests"] if record["event_quest_id"] == GOLD_QUEST_ID)


def choose_level(game, panel, level):
    tap_part(game, panel, "selectLevelButton")
    game.frames(10)
    game.draw()
    game.tap(f"level{level}")


def test_a_first_win_opens_the_next_level_and_a_retry_recovers_its_try(launch):
    game = arrive(launch, level=10)
    game.draw()
    play(game, GOLD)
    enter_battle(game)
    win(game, until="New Level!")
    assert "Gold Rush (level 2) is now open." in game.texts()
    dismiss(game, "New Level!")
    game.until(lambda: "Play Again?" in game.texts())
    game.tap("negativeButton")

    assert (text_of_part(game, GOLD, "levelSelectText"), text_of_part(game, GOLD, "playText")) == ("Level 2", "x8")
    game.frames(60)
    assert part(game, GOLD, "new")
    choose_level(game, GOLD, 1)
    assert part(game, GOLD, "clear") or part(game, GOLD, "perfect")
    assert text_of_part(game, GOLD, "clearTimetext").startswith("0") and text_of_part(game, GOLD, "playText") == "x5"
    game.draw()

    tap_part(game, GOLD, "playButton")
    enter_battle(game)
    win(game, until="Play Again?")
    before = crystals(game)
    game.tap("positiveButton")
    game.tap("eventCountRecoveryButton")
    game.until(lambda: gold_record(game)["challenge_count"] == 3)
    assert crystals(game) == before - 20

    enter_battle(game)
    game.restart()
    resume_battle(game)
    enter_battle(game)
    retreat(game)
    assert gold_record(game)["challenge_count"] == 3


def test_tries_are_recovered_at_rising_prices_until_none_is_left_and_return_at_midnight(launch):
    game = arrive(launch, action_point=99, cleared_chapters=[3008])
    for _ in range(2):
        waste_a_try(game, GOLD)
    play(game, GOLD)
    assert text_of_part(game, GOLD, "challengeLimitText") == "5 left"
    game.frames(30)
    game.draw()
    game.tap("adRecoveryButton")

    for price in 20, 30, 50, 80:
        game.until(lambda: text_of_part(game, GOLD, "playText") == "x8")
        waste_a_try(game, GOLD)
        before = crystals(game)
        play(game, GOLD)
        assert game.text("countRecoveryText") == f"x{price}"
        game.tap("eventCountRecoveryButton")
        game.until(lambda: crystals(game) == before - price)

    game.until(lambda: text_of_part(game, GOLD, "playText") == "x8")
    play(game, GOLD)
    enter_battle(game)
    set_clock(game, "2026-01-05T23:59:20")
    retreat(game)
    open_tab(game)
    assert scroll_to_event(game, GOLD) and part(game, GOLD, "openAtTimeText") and not part(game, GOLD, "playButton")
    game.draw()
    game.until(lambda: part(game, GOLD, "playButton"), 60)
    assert text_of_part(game, GOLD, "challengeLimitText") == "2"


def test_a_secret_quest_is_refilled_with_its_own_token_while_the_stock_lasts(launch):
    game = arrive(launch, {STARDUST: 10}, level=10, cleared_chapters=[3003])
    for stock in 10, 0:
        waste_a_try(game, COMET)
        play(game, COMET)
        assert game.text("crystalCounttext") == f"Stardust: {stock}"
        game.tap("closeButton")
        tap_part(game, COMET, "playButton")
        game.tap("eventCountRecoveryButton")
        if stock:
            game.until(lambda: held(game, STARDUST) == 0)
    game.until(lambda: any("You do not have enough" in text for text in game.texts()))


def test_a_free_quest_starts_as_soon_as_it_is_recovered_and_a_lost_reply_charges_once(launch):
    game = arrive(launch, cleared_chapters=[101, 102])
    waste_a_try(game, SUPPLY)
    before = crystals(game)
    game.stage(failures=[{"path": RECOVER, "result_code": 1301, "times": 1}])
    play(game, SUPPLY)
    game.tap("eventCountRecoveryButton")
    game.tap("positiveButton")
    assert crystals(game) == before

    tap_part(game, SUPPLY, "playButton")
    game.tap("eventCountRecoveryButton")
    enter_battle(game)
    retreat(game)
    open_tab(game)

    game.stage(failures=[{"path": RECOVER, "cut_short": True, "times": 1}])
    play(game, SUPPLY)
    game.tap("eventCountRecoveryButton")
    game.until(lambda: crystals(game) == before - 30 - 60)
    assert all("Network Error" in error for error in game.until(game.errors))
    game.restart()
    log_in(game)
    open_tab(game)
    play(game, SUPPLY)
    enter_battle(game)
    assert crystals(game) == before - 30 - 60


def test_the_pass_recovers_at_once_a_shortage_leads_to_the_shop_and_a_campaign_shows(launch):
    half_price = {
        "id": 1,
        "campaign_type": 1,
        "target_type": 3,
        "transition_type": 1,
        "transition_value": 50,
        "state": 1,
        "start_at": "2020-01-01T00:00:00Z",
        "end_at": "2099-01-01T00:00:00Z",
    }
    game = arrive(launch, {AD_PASS: 1}, action_point=99, campaigns=[half_price])
    for _ in range(2):
        waste_a_try(game, GOLD)
    play(game, GOLD)
    game.tap("adRecoveryButton")
    game.until(lambda: part(game, GOLD, "campaignIcon"), seconds=2)
    assert text_of_part(game, GOLD, "playText") == "x3"
    game.draw()
    waste_a_try(game, GOLD)
    assert server_account(game)["user"]["action_point"] == 99 - 3 * 3

    game.tap("header/goldButton")
    game.frames(60)
    game.tap("gold_tile/buyButton")
    game.tap("footer/buyButton")
    game.until(lambda: crystals(game) == 0)
    game.gone("footer/buyButton")
    open_tab(game)
    play(game, GOLD)
    game.tap("eventCountRecoveryButton")
    game.tap("positiveButton")
    game.frames(60)
    assert game.find("packPanel/buyButton")["tappable"] and "Handful of Crystals" in game.texts()


@pytest.mark.parametrize(
    "panel, token, start, end, afterwards",
    [
        (HARVEST, SUNFLOWER, "2026-01-31T23:00:00", "2026-02-01T00:10:00", "New Data Available"),
        (GRANDSTAND, PENNANT, "2026-01-31T23:00:00", "2026-02-01T00:10:00", "New Data Available"),
        (PARADE, TICKET, "2026-01-24T23:00:00", "2026-01-25T00:10:00", "Tokens Left Over"),
    ],
    ids=["comes_round", "pauses", "ends"],
)
def test_a_battle_that_outlasts_its_event_or_the_month_is_paid(launch, panel, token, start, end, afterwards):
    game = arrive(launch, at=start, level=10)
    play(game, panel)
    enter_battle(game)
    set_clock(game, end)
    win(game, until=afterwards)
    assert held(game, token) > LOGIN_CARD_SUNFLOWERS * (token == SUNFLOWER)


def test_a_locked_quest_leads_to_its_chapters_and_a_hidden_one_appears_once_earned(launch):
    game = arrive(launch, level=10)
    assert not scroll_to_event(game, COMET)
    assert scroll_to_event(game, SUPPLY)
    game.draw()
    tap_part(game, SUPPLY, "lockButton")
    assert (game.text("chapterText"), game.text("releaseMaxCountText")) == ("1.Clover Meadow", "2")
    game.tap("switchingArrowLeft")
    assert game.text("chapterText") == "2.Sunken Sands"
    game.draw()
    game.tap("switchingArrowRight")
    game.tap("goToButton")
    game.gone("event_release_dialog")
    game.wait("select_chapter_dialog")
    game.frames(30)
    game.back()
    game.gone("select_chapter_dialog")

    play(game, TRAIL)
    enter_battle(game)
    win(game, until="New Level!")
    dismiss(game, "New Level!")
    game.until(lambda: "Play Again?" in game.texts())
    game.tap("negativeButton")
    game.wait("eventScroll")
    game.frames(60)
    assert scroll_to_event(game, COMET) and text_of_part(game, COMET, "challengeLimitCountTitleText") == "Special tries"
    assert not part(game, COMET, "eventTypeButton")
    assert held(game, STARDUST) >= 6
    game.draw()


def close_balloon(game, beside="tokenCount"):
    game.hold(beside, 1)
    game.release()
    game.gone("tipText")


def choose_count(game, count):
    game.wait("slider")
    for _ in range(count):
        game.tap("positiveCountButton")


def test_offers_are_exchanged_within_their_limits_which_return_with_the_month(launch):
    game = arrive(launch, {SUNFLOWER: 700})
    badges = held(game, BADGE)
    tap_part(game, HARVEST, "eventTypeButton")
    game.frames(30)
    game.hold("offer17105", 60)
    assert game.text("tipText") == "An Agent Badge raises the grade of an agent. Patrols and Supply Run bring more."
    game.release()
    close_balloon(game)

    game.stage(failures=[{"path": "/shop/purchase_item", "result_code": 402, "times": 1}])
    tap_part(game, "offer17105", "itemIconButton")
    choose_count(game, 1)
    game.tap("footerPositiveButton")
    game.tap("positiveButton")
    game.gone("turn_in_confirm_dialog")
    assert game.text("tokenCount") == "x700"

    tap_part(game, "offer17105", "itemIconButton")
    game.frames(30)
    x, y = game.centre("slider")
    game.drag((x, y), (x + 200, y))
    assert game.text("requestItemCount") == "30"
    game.draw()
    game.tap("footerPositiveButton")
    assert text_of_part(game, "itemListContentArea", "countText") == "x3"
    game.frames(30)
    game.draw()
    game.tap("closeButton")
    assert (game.text("tokenCount"), held(game, SUNFLOWER), held(game, BADGE)) == ("x670", 670, badges + 3)
    assert part(game, "offer17105", "mask")

    exchange_one(game, "offer17101")
    close_received(game)
    game.draw()
    assert SOLVIE in [agent["veyra_id"] for agent in server_account(game)["veyras"]]
    assert [text_of_part(game, offer, "maskText") for offer in ("offer17101", "offer17105")] == ["Yours", "Sold out"]

    game.stage(now="2026-02-02T12:00:00")
    game.restart()
    log_in(game)
    pass_login_card(game)
    game.tap("positiveButton")  # The exchanges completed missions, whose rewards the new month pays.
    open_tab(game)
    tap_part(game, HARVEST, "eventTypeButton")
    game.wait("offer17105")
    assert part(game, "offer17101", "mask") and not part(game, "offer17105", "mask")


def test_the_tab_explains_its_rewards_ranks_and_exchanges(launch):
    game = arrive(launch, {SUNFLOWER: 50}, cleared_chapters=[3008])
    game.tap("Row/tipsButton")
    escape(game, "tips_dialog")
    assert scroll_to_event(game, HARVEST)
    tap_part(game, HARVEST, "itemIconButton")
    assert game.text("tipText").startswith("A Forge Scroll raises the level of a piece of gear.")
    close_balloon(game, beside="titleDescription")
    assert scroll_to_event(game, SCRAP)
    x, y, width, height = part(game, SCRAP, "itemIconButton")["rect"]
    game.send("press", x + width / 2, y + height / 2)
    game.release()
    game.until(lambda: len([item for item in game.tree() if item["path"].endswith("iconGrid/balloon_item_icon")]) == 2)
    close_balloon(game, beside="titleDescription")
    assert scroll_to_event(game, HARVEST)
    tap_part(game, HARVEST, "rankConditionButton")
    assert game.text("clearRankSTimeCountText") == "Clear within 00:40"
    tap_part(game, "rank_requirement_dialog", "itemIconButton")
    game.wait("tipText")
    game.back()
    game.gone("tipText")
    escape(game, "rank_requirement_dialog")

    tap_part(game, HARVEST, "eventTypeButton")
    game.tap("Row/tipsButton")
    game.until(lambda: "Trade sunflowers and stardust for prizes." in game.texts())
    escape(game, "tips_dialog")
    tap_part(game, "offer17107", "itemIconButton")
    choose_count(game, 3)
    game.tap("negativeCountButton")
    assert game.text("requestItemCount") == "16"
    escape(game, "turn_in_confirm_dialog")
    escape(game, "turn_in_dialog")

    assert scroll_to_event(game, GOLD)
    tap_part(game, GOLD, "selectLevelButton")
    game.wait("level2")
    game.frames(10)
    game.back()
    game.gone("level2")
    tap_part(game, GOLD, "selectLevelButton")
    game.wait("level2")
    game.frames(10)
    game.send("press", 20, 200)
    game.release()
    game.gone("level2")


def exchange_one(game, offer, button="itemIconButton"):
    tap_part(game, offer, button)
    choose_count(game, 1)
    game.tap("footerPositiveButton")


def close_received(game):
    game.wait("itemListContentArea")
    game.tap("closeButton")
    game.gone("itemListContentArea")


def test_exchanged_gear_and_agents_show_on_the_gear_tab(launch):
    game = arrive(launch, {SUNFLOWER: 800})
    open_gear(game)
    before = shown_pieces(game)
    open_tab(game)
    tap_part(game, HARVEST, "eventTypeButton")
    for offer, button in ("offer17102", "equipIconButton"), ("offer17101", "itemIconButton"):
        exchange_one(game, offer, button)
        close_received(game)
    escape(game, "turn_in_dialog")
    open_gear(game)
    assert len(shown_pieces(game)) == len(before) + 2  # The agent brings a weapon.
    game.tap("changeCharaButton")
    game.wait(f"agent{SOLVIE}")
    assert not part(game, f"agent{SOLVIE}", "lockObject")


@pytest.mark.parametrize(
    "panel, offer, path, token, price",
    [
        (HARVEST, "offer17107", "/shop/purchase_item", SUNFLOWER, 8),
        (GRANDSTAND, "leftSide", "/shop/present_item", PENNANT, 5),
    ],
    ids=["exchange", "vote"],
)
def test_an_exchange_or_a_vote_whose_reply_is_lost_is_paid_once(launch, panel, offer, path, token, price):
    game = arrive(launch, {token: 100}, at="2026-01-10T12:00:00")
    assert scroll_to_event(game, panel)
    tap_part(game, panel, "eventTypeButton")
    game.frames(60)
    if game.find("tipText"):
        close_balloon(game)
    set_clock(game, "2026-01-10T12:10:00", failures=[{"path": path, "cut_short": True, "times": 1}])
    exchange_one(game, offer)
    assert all("Network Error" in error for error in game.until(game.errors))
    go_home(game)
    assert held(game, token) == 100 - price


def test_a_vote_is_thanked_at_once_and_moves_the_bar_after_the_next_count(launch):
    game = arrive(launch, {PENNANT: 60_000}, at="2026-01-10T12:00:00")
    assert scroll_to_event(game, GRANDSTAND)
    set_clock(game, "2026-01-10T23:59:40")
    tap_part(game, GRANDSTAND, "eventTypeButton")
    tap_part(game, "leftSide", "charaIconButton")
    assert game.text("tipText") == "First past the post, first with the post!"
    close_balloon(game)

    set_clock(game, "2026-01-10T23:59:00", failures=[{"path": "/shop/present_item", "result_code": 402, "times": 1}])
    tap_part(game, "rightSide", "itemIconButton")
    choose_count(game, 1)
    game.tap("footerPositiveButton")
    game.tap("positiveButton")
    game.gone("turn_in_confirm_dialog")
    assert held(game, PENNANT) == 60_000

    tap_part(game, "rightSide", "itemIconButton")
    game.frames(30)
    x, y = game.centre("slider")
    game.drag((x, y), (x + 200, y))
    game.draw()
    game.tap("footerPositiveButton")
    game.wait("itemListContentArea")
    game.tap("closeButton")
    assert "Thank you!" in game.text("tipText")
    assert (text_of_part(game, "rightSide", "userCountText"), game.text("voteRateRightText")) == ("9999", "50%")
    game.draw()

    set_clock(game, "2026-01-11T00:00:00")
    close_balloon(game)
    game.until(lambda: game.text("voteUpdateTimeText") == "Counting the votes...", 30)
    game.frames(60 * 65)
    assert (game.text("voteRateLeftText"), game.text("voteRateRightText")) == ("2%", "98%")
    tap_part(game, "leftSide", "charaIconButton")
    assert game.text("tipText") == "A courier always makes up for lost time."
    game.draw()


def pass_login_card(game):
    game.wait("itemListContentArea")
    game.tap("closeButton")
    game.gone("event_login_bonus_dialog")


def test_the_login_card_stamps_the_third_day_once(game):
    enter_home(game)
    for day in 1, 2, 3:
        game.stage(now=f"2026-02-0{day}T12:00:00")
        game.restart()
        log_in(game)
        if day < 3:
            pass_login_card(game)

    game.until(lambda: part(game, "eventDay3", "getStanpObject"))
    assert not game.find("eventDay2")
    game.wait("itemListContentArea")
    assert {"x30", "x10"} <= {item["text"] for item in game.tree() if "itemListContentArea" in item["path"]}
    game.tap("closeButton")
    game.until(lambda: part(game, "eventDay4", "nextObject"))
    game.frames(20)
    game.draw()
    game.gone("event_login_bonus_dialog")

    game.restart()
    log_in(game)
    game.draw()
    assert not game.find("event_login_bonus_dialog") and (held(game, SUNFLOWER), held(game, TICKET)) == (50, 10)


def test_a_coming_event_counts_down_to_its_start(launch):
    game = arrive(launch, at="2026-01-07T23:59:20")
    latest = game.text("eventBannerTitleText")
    game.tap("selectRightButton")
    assert game.text("eventBannerTitleText") == "Tinkers' Fair" and not game.find("chapterBuffText")
    game.tap("selectLeftButton")
    assert game.text("eventBannerTitleText") == latest
    game.until(lambda: game.text("eventBannerTitleText") == "Lucky Box Carnival" or game.tap("selectLeftButton"))
    assert "Pellis" in game.text("chapterBuffText")
    game.tap("eventBannerButton")
    game.until(lambda: "Five tickets draw one prize from the box." in game.texts())
    escape(game, "tips_dialog")

    assert scroll_to_event(game, GRANDSTAND)
    assert text_of_part(game, GRANDSTAND, "eventTimeText") == "Starts in 1m" and part(game, GRANDSTAND, "grayout")
    assert not part(game, GRANDSTAND, "playButton")["tappable"]
    game.draw()
    game.send("refuse", CANNOT_PURCHASE)
    game.tap("common_dialog/popup/dialogRect/footer/positiveButton", 60)
    game.until(lambda: part(game, GRANDSTAND, "eventTypeButton"), 90)
    assert not part(game, GRANDSTAND, "grayout")


def test_left_over_tickets_that_buy_no_draw_are_not_announced(launch):
    game = arrive(launch, {TICKET: 4}, at="2026-01-26T12:00:00")
    assert "Tokens Left Over" not in game.texts()


def test_the_box_outlasts_its_event_by_a_week(launch):
    game = arrive(launch, {TICKET: 25}, at="2026-01-24T23:00:00")
    assert scroll_to_event(game, PARADE) and text_of_part(game, PARADE, "tokenText") == "25"
    game.draw()
    set_clock(game, "2026-01-25T00:05:00")
    tap_part(game, PARADE, "playButton")
    game.until(lambda: "Event Over" in game.texts())
    game.tap("positiveButton")
    reach_scene(game, "Title")

    log_in(game)
    game.until(lambda: "Tokens Left Over" in game.texts())
    game.draw()
    game.tap("positiveButton")
    game.frames(60)
    assert not scroll_to_event(game, PARADE) and scroll_to_event(game, "boxGachaPanel")
    assert text_of_part(game, "boxGachaPanel", "eventTypeText") == "Lucky Box" and not part(
        game, "boxGachaPanel", "playButton"
    )
    game.draw()

    game.stage(now="2026-02-02T12:00:00")
    game.restart()
    log_in(game)
    pass_login_card(game)
    game.until(lambda: {"Items Exchanged", "x25", "x250"} <= set(game.texts()))
    game.tap("positiveButton")
    game.gone("exchange_items_dialog")
    assert held(game, TICKET) == 0
    open_tab(game)
    assert scroll_to_event(game, PARADE) and not scroll_to_event(game, "boxGachaPanel")
