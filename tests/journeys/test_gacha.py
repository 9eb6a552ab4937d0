"""Treasure boxes: the shop tab's offers, the event panels, the agent gacha and the event box."""

import pytest

from flows import (
    enter_home,
    escape,
    held,
    log_in,
    music,
    part,
    reach_scene,
    scroll_to_event,
    scroll_to_part,
    server_account,
    set_clock,
    tap_part,
    text_of_part,
    wait_for_words,
    watch_advertisement,
)

PAID_CRYSTAL, CRYSTAL, KEY, CREST, AD_PASS, TOKEN, TICKET = 100001, 100002, 130001, 130002, 130010, 98005, 98020
GOLD_BOX, SPECIAL_BOX, FIRST_DRAW, LUCKY_BOX = 1, 2, 9, 801
DOVRANE = 3
START_CRYSTALS = 300
PLAY = "/gacha/play_gacha"
CANNOT_PURCHASE = 1200
TEN = "specialTenShotTreasureBox"
STAGE = "treasure_box_stage"


def holding(launch, items=None, tab="shopButton"):
    items = [{"item_id": item, "item_count": count} for item, count in (items or {}).items()]
    game = launch(scenario={"account": {"items": items}})
    enter_home(game)
    game.tap(f"footer/{tab}")
    game.frames(30)
    return game


def crystals(game):
    user = server_account(game)["user"]
    return user["free_crystal"] + user["crystal"]


def plays(game, gacha):
    return next(record["total_play_count"] for record in server_account(game)["gachas"] if record["gacha_id"] == gacha)


def press(game, owner, name):
    scroll_to_part(game, owner, name)
    tap_part(game, owner, name)


def confirm(game):
    """Gives what the confirmation said."""
    question = game.text("buyDetailText")
    game.tap("footer/buyButton")
    return question


def skip_to_results(game):
    game.wait("skipButton")
    game.tap("allSkipButton" if game.find("allSkipButton") else "skipButton")
    game.wait("resultArea")
    game.frames(40)
    game.draw()


def close_results(game):
    tap_part(game, STAGE, "negativeButton")
    game.gone("resultArea")
    game.frames(10)


def draw(game, owner, name):
    press(game, owner, name)
    question = confirm(game)
    skip_to_results(game)
    close_results(game)
    return question


def prizes_shown(game):
    return len([item for item in game.tree() if item["path"].endswith("/cell/tile")])


def has_badge_on_leaving(game):
    for tab in "equipButton", "shopButton":
        game.tap(f"footer/{tab}")
        game.frames(45)
    return part(game, "shopButton", "badgeObject") is not None


def test_the_first_draw_gives_way_to_the_ten_draw_which_can_be_played_again(launch):
    game = holding(launch, {CRYSTAL: 3600})
    home_music = music(game)
    press(game, TEN, "playButtonView")
    assert confirm(game).endswith("300 Crystals")
    game.wait("rarityText")
    game.frames(20)
    game.draw()
    assert music(game) != home_music
    skip_to_results(game)
    assert prizes_shown(game) == 10 and not part(game, STAGE, "playButtonView")
    close_results(game)
    assert text_of_part(game, TEN, "titleText") == "Special Box x10" and not game.find("firstTimeBannerImage")

    pieces = len(server_account(game)["equipments"])
    stacks = 0
    press(game, TEN, "playButtonView")
    for is_last in False, True:
        assert confirm(game).endswith("1,800 Crystals")
        skip_to_results(game)
        stacks += len([item for item in game.tree() if item["path"].endswith("/itemIconView")])
        assert prizes_shown(game) == 10
        if not is_last:
            tap_part(game, STAGE, "playButtonView")
    close_results(game)
    assert len(server_account(game)["equipments"]) - pieces + stacks == 20
    assert crystals(game) == 0 and game.text("allCrystalText") == "0"
    game.until(lambda: music(game) == home_music)


def test_free_plays_cost_nothing_and_come_back_with_the_servers_clock(launch):
    game = holding(launch)
    for box in "goldTreasureBox", "specialTreasureBox":
        press(game, box, "playAdButtonView")
        game.tap("positiveButton")
        watch_advertisement(game)
        close_results(game)
        assert not part(game, box, "playAdButtonView")
    assert text_of_part(game, "goldTreasureBox", "adRecoverText").startswith("23h")
    assert crystals(game) == START_CRYSTALS and plays(game, GOLD_BOX) == plays(game, SPECIAL_BOX) == 1
    game.draw()

    # Free gold holds the badge up too.
    game.tap("header/goldButton")
    for _ in range(3):
        game.frames(60)
        x, y, width, height = part(game, "goldShopListRect", "buyButton")["rect"]
        game.send("press", x + width / 2, y + height / 2)
        game.release()
        game.tap("footer/buyButton")
        watch_advertisement(game)
    assert not has_badge_on_leaving(game)

    # The client learns the time from a reply, and from there counts down by itself.
    set_clock(game, "2026-01-06T11:59:30")
    draw(game, "goldTreasureBox", "playButtonView")
    assert not part(game, "goldTreasureBox", "playAdButtonView")
    game.send("refuse", CANNOT_PURCHASE)
    game.tap("common_dialog/popup/dialogRect/footer/positiveButton", 90)
    game.until(lambda: part(game, "goldTreasureBox", "playAdButtonView"), 90)
    assert all(str(CANNOT_PURCHASE) in error for error in game.errors())
    assert not part(game, "specialTreasureBox", "playAdButtonView")
    game.draw()
    assert has_badge_on_leaving(game)


def test_a_free_play_that_comes_back_during_the_results_is_offered_there(launch):
    def watch():
        game.tap("positiveButton")
        watch_advertisement(game)
        game.wait("resultArea")

    game = holding(launch)
    press(game, "goldTreasureBox", "playAdButtonView")
    game.tap("positiveButton")
    game.tap("adCloseButton")  # Too early.
    game.tap("neutralButton")
    press(game, "goldTreasureBox", "playAdButtonView")
    watch()
    set_clock(game, "2026-01-06T13:00:00")
    tap_part(game, STAGE, "playButtonView")
    confirm(game)
    skip_to_results(game)
    assert part(game, STAGE, "freeOpenRoot")
    game.draw()
    tap_part(game, STAGE, "playButtonView")
    watch()
    assert text_of_part(game, STAGE, "consumeItemText") == "x60"
    assert crystals(game) == START_CRYSTALS - 60 and plays(game, GOLD_BOX) == 3


def test_with_the_pass_a_free_play_asks_nothing_and_a_paid_one_still_does(launch):
    game = holding(launch, {AD_PASS: 1})
    press(game, "goldTreasureBox", "playAdButtonView")
    skip_to_results(game)
    assert crystals(game) == START_CRYSTALS and game.find("discription")
    tap_part(game, STAGE, "playButtonView")
    assert confirm(game).endswith("60 Crystals")
    skip_to_results(game)
    assert crystals(game) == START_CRYSTALS - 60
    game.frames(30)
    game.send("press", 20, 20)  # Beside the results.
    game.release()
    game.gone("resultArea")


def test_keys_pay_first_and_a_shortage_of_crystals_leads_to_the_shop(launch):
    game = holding(launch, {KEY: 4})
    press(game, "specialTreasureBox", "playButtonView")
    assert confirm(game).endswith("Key x1")
    skip_to_results(game)
    tap_part(game, STAGE, "multiplePlayButtonView")
    assert game.text("afterNumText") == "0"
    assert confirm(game).endswith("Key x3")
    skip_to_results(game)
    assert prizes_shown(game) == 3 and (held(game, KEY), crystals(game)) == (0, START_CRYSTALS)
    assert not part(game, STAGE, "multiplePlayButtonView")

    tap_part(game, STAGE, "playButtonView")
    assert confirm(game).endswith("200 Crystals")
    skip_to_results(game)
    tap_part(game, STAGE, "playButtonView")
    for is_replay in True, False:
        game.until(lambda: "You need more Crystals.\nGo to the shop?" in game.texts())
        game.tap("positiveButton")
        game.gone("resultArea")
        game.until(lambda: {"Packs", "Handful of Crystals"} <= set(game.texts()))
        if is_replay:
            press(game, "specialTreasureBox", "playButtonView")
    assert plays(game, SPECIAL_BOX) == 5 and crystals(game) == START_CRYSTALS - 200


def test_an_agent_shows_its_move_and_joins_and_then_becomes_crests(launch):
    game = holding(launch, {CRYSTAL: 90000})

    def has_agent():
        return any(agent["veyra_id"] == DOVRANE for agent in server_account(game)["veyras"])

    def draw_until(is_won):
        """Leaves the draw that has won on the stage."""
        confirm(game)
        game.wait("skipButton")
        while not is_won():
            skip_to_results(game)
            tap_part(game, STAGE, "playButtonView")
            confirm(game)
            game.wait("skipButton")

    scroll_to_part(game, "gacha21", "rightPlayButtonView")
    tap_part(game, "gacha21", "rightPlayButtonView")
    draw_until(has_agent)
    assert game.wait("agentName", 40)["text"] == "Dovrane"
    game.frames(25)
    game.draw()
    game.until(lambda: game.find("rarityText") and game.text("rarityText") == "Agent")
    game.frames(10)
    game.draw()
    skip_to_results(game)
    assert bool(game.find("veyraConfirmTextObject")) == (held(game, CREST) > 0)

    tap_part(game, STAGE, "playButtonView")
    crests = held(game, CREST)
    draw_until(lambda: held(game, CREST) > crests)
    skip_to_results(game)
    assert game.find("veyraConfirmTextObject")
    close_results(game)

    scroll_to_part(game, "veyraGachaExchange", "veyraGachaExchangeButton")
    assert game.text("veyraGachaTokenText") == f"x{held(game, CREST)}"
    game.tap("veyraGachaExchangeButton")
    game.frames(30)
    game.draw()
    game.back()
    game.tap("footer/equipButton")
    game.tap("changeCharaButton")
    game.wait(f"agent{DOVRANE}")
    assert not part(game, f"agent{DOVRANE}", "lockObject")


def test_an_event_panel_plays_each_offer_and_shows_the_odds(launch):
    game = holding(launch, {CRYSTAL: 1920, PAID_CRYSTAL: 2000, TOKEN: 145})
    for box, button, price in [
        ("eventTreasureBox", "playButtonView", "220 Crystals"),
        ("eventTreasureBox", "playTenShotButtonView", "2,000 Crystals"),
        ("limitedTreasureBox", "playButtonView", "200 Premium Crystals"),
        ("limitedTreasureBox", "playTenShotButtonView", "1,800 Premium Crystals"),
        ("rouletteEventTreasureBox", "playTenShotButtonView", "100 Lucky Tokens"),
    ]:
        assert draw(game, box, button).endswith(price)
    assert (crystals(game), held(game, TOKEN)) == (0, 45)

    press(game, "rouletteEventTreasureBox", "playButtonView")
    confirm(game)
    skip_to_results(game)
    tap_part(game, STAGE, "multiplePlayButtonView")
    assert confirm(game).endswith("30 Lucky Tokens")
    skip_to_results(game)
    assert prizes_shown(game) == 3 and held(game, TOKEN) == 5
    tap_part(game, STAGE, "playButtonView")
    game.wait("confirmMessageText")
    game.draw()
    game.tap("dismissButton")
    game.gone("resultArea")

    press(game, "rouletteEventTreasureBox", "equipIconButton")
    game.wait("tipText")
    game.draw()
    for box, button, rate in [
        ("rouletteEventTreasureBox", "infoButton", "62.00%"),
        ("gacha21", "centerButton", "31.00%"),
        ("goldTreasureBox", "infoButton", "70.00%"),
    ]:
        press(game, box, button)
        wait_for_words(game, rate)
        game.back()
        game.frames(30)


def open_lucky_box(game):
    assert scroll_to_event(game, "quest6")
    tap_part(game, "quest6", "eventTypeButton")
    game.wait("boxGachaContent")


def box_shown(game):
    return game.text("boxGachaStepCountText"), game.text("boxGachaItemCountText")


def stock_in_line_up(game):
    game.tap("lineupShowButton")
    game.wait("consumption")
    game.frames(10)
    game.draw()
    return sum(int(item["text"].split("/")[0]) for item in game.tree() if item["path"].endswith("/consumption"))


def test_the_event_box_empties_moves_on_and_ends(launch):
    game = holding(launch, {TICKET: 500}, tab="eventButton")
    open_lucky_box(game)
    assert box_shown(game) == ("Box 1", "30 / 30") and stock_in_line_up(game) == 30
    tap_part(game, "loopScroll", "itemIconButton")
    game.wait("tipText")
    game.tap("lineUpRightButton")
    game.until(lambda: game.text("currentBoxCountText") == "Box 2" and not game.find("currentText"))
    game.tap("lineUpLeftButton")
    game.until(lambda: game.text("currentBoxCountText") == "Box 1" and game.find("currentText"))
    game.back()
    tap_part(game, "box_gacha_dialog", "tipsButton")
    escape(game, "tips_dialog")
    game.tap("lineupButton")
    game.wait("tipText")

    game.tap("singleBoxGacha")
    confirm(game)
    skip_to_results(game)
    assert game.text("boxgachaItemCountText") == "029 / 030"
    close_results(game)
    assert stock_in_line_up(game) == 29
    game.back()

    game.tap("multipleBoxGacha")
    assert confirm(game).endswith("x145")
    skip_to_results(game)
    assert game.find("loopScroll/scrollbar") and game.text("boxgachaItemCountText") == "000 / 030"
    assert not part(game, STAGE, "playButtonView")["tappable"]
    close_results(game)
    game.until(lambda: "Box Emptied!" in game.texts())
    game.tap("neutralButton")
    game.until(lambda: box_shown(game) == ("Box 2", "40 / 40"))
    game.frames(20)
    game.draw()

    set_clock(game, "2026-01-31T23:59:40")
    game.tap("tenShotBoxGacha")
    confirm(game)
    skip_to_results(game)
    close_results(game)
    played = plays(game, LUCKY_BOX)
    game.frames(20 * 60)
    game.tap("singleBoxGacha")
    game.until(lambda: "The event has ended.\nYou got as far as box 2." in game.texts())
    game.gone("boxGachaContent")
    assert plays(game, LUCKY_BOX) == played


def test_with_the_featured_prizes_gone_the_next_box_opens_full(launch):
    game = holding(launch, {TICKET: 500}, tab="eventButton")
    open_lucky_box(game)
    boxes = [("Box 2", "40 / 40"), ("Box 3", "50 / 50")]
    while not game.find("lineupNotice"):
        game.tap("singleBoxGacha")
        confirm(game)
        game.tap("skipButton")
        close_results(game)
        if "Box Emptied!" in game.texts():  # A featured prize came last.
            game.tap("neutralButton")
            boxes.pop(0)
    game.until(lambda: "Next Box" in game.texts())
    game.tap("common_dialog/popup/dialogRect/footer/negativeButton")
    game.tap("lineupButton")
    game.tap("positiveButton")
    game.until(lambda: box_shown(game) == boxes[0])
    assert not game.find("lineupNotice")
    game.back()
    game.gone("boxGachaContent")
    assert text_of_part(game, "quest6", "tokenText") == str(held(game, TICKET))


def test_a_refused_draw_or_replay_costs_nothing_and_gives_the_screen_back(launch):
    game = holding(launch)
    for succeeding in 0, 1:
        game.stage(failures=[{"path": PLAY, "result_code": CANNOT_PURCHASE, "after": succeeding}])
        press(game, "goldTreasureBox", "playButtonView")
        confirm(game)
        if succeeding:
            skip_to_results(game)
            tap_part(game, STAGE, "playButtonView")
            confirm(game)
        game.tap("positiveButton")
        game.gone("resultArea")
        game.errors()
        assert crystals(game) == START_CRYSTALS - 60 * succeeding

        press(game, "goldTreasureBox", "playButtonView")
        game.wait("buyDetailText")
        game.frames(15)
        game.back()
        game.gone("buyDetailText")


@pytest.mark.parametrize("mishap", ["cut short", "killed"])
def test_a_draw_that_is_never_seen_is_owned_and_paid_for_once(launch, mishap):
    game = holding(launch, {CRYSTAL: 2000})
    pieces = len(server_account(game)["equipments"])
    if mishap == "cut short":
        game.stage(failures=[{"path": PLAY, "cut_short": True, "times": 1}])
    press(game, TEN, "playButtonView")
    confirm(game)
    if mishap == "cut short":
        game.tap("neutralButton")
        reach_scene(game, "Title")
        game.errors()
    else:
        game.wait("rarityText")
        game.restart()
    log_in(game)
    assert game.text("allCrystalText") == "2000" and plays(game, FIRST_DRAW) == 1
    assert len(server_account(game)["equipments"]) > pieces


def test_the_odds_are_served_in_every_language(server):
    client = server.client()
    for language in "ja", "en", "cs", "ct", "kr", "es":
        page = client.request("GET", f"/webview/gacha/{language}/agent?rand=1").data.decode()
        assert '</span>Dovrane</td><td class="rate">3.00%' in page and "the last prize" in page
    for path in "xx/agent", "en/nothing", "en/":
        assert client.request("GET", f"/webview/gacha/{path}").status == 404
