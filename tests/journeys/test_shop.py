"""The shop tab, the daily packs, and the shops for gold and crystals in a battle."""

from collections import Counter

import pytest

from flows import (
    balances,
    enter_home,
    escape,
    header,
    held,
    log_in,
    pay_on_sheet,
    scroll_to_event,
    scroll_to_part,
    server_account,
    shown,
    tap_nth,
    tap_part,
    text_of_part,
    wait_for_words,
    watch_advertisement,
)
from merchant import meet_merchant, try_ware
from steward import settle

GOLD, CRYSTAL, PAID_CRYSTAL, AD_PASS, TICKET, CREST = 100003, 100002, 100001, 130010, 98020, 130002
LENMI = 2
HOUR = 60 * 60
PURCHASE = "/shop/purchase_item"
BUSY, CANNOT_PURCHASE = 4, 1200
VIDEO_TILE, SMALL_TILE, MEDIUM_TILE, LARGE_TILE = range(4)
CONFIRM = "footer/buyButton"


def holding(launch, item, count):
    game = launch(scenario={"account": {"items": [{"item_id": item, "item_count": count}]}})
    enter_home(game)
    return game


def texts_of(game, name):
    return [item["text"] for item in shown(game, name)]


def tap_gold(game, tile):
    tap_nth(game, "gold_tile/buyButton", tile)


def go_to_gold(game):
    game.tap("header/goldButton")
    game.frames(60)


def close_thanks(game):
    """With the bonus that follows a first purchase."""
    escape(game, "buy_finish_dialog")
    game.frames(60)
    if game.find("common_bonus_dialog"):
        escape(game, "common_bonus_dialog")


def test_gold_for_crystals_is_confirmed_bought_once_and_flies_to_the_header(game):
    enter_home(game)
    gold, crystals = balances(game)
    for _ in range(10):
        game.tap("shopButton")
        game.frames(30)
        game.tap("homeButton")
        game.frames(30)
    go_to_gold(game)
    tap_gold(game, SMALL_TILE)
    game.wait(CONFIRM)
    assert texts_of(game, "pack_item/numText") == ["x0", "x1000"]
    assert game.text("useFreeCrystalContent/beforeNumText") == str(crystals)
    assert game.text("useFreeCrystalContent/afterNumText") == str(crystals - 30)

    game.tap(CONFIRM)
    game.wait("effectObj")
    game.gone("effectObj")
    assert header(game) == balances(game) == (gold + 1000, crystals - 30)
    assert not game.find(CONFIRM)


def test_short_of_crystals_the_player_is_led_to_their_packs_unless_purchases_are_stopped(game):
    enter_home(game)
    go_to_gold(game)
    tap_gold(game, LARGE_TILE)
    game.tap(CONFIRM)
    game.gone(CONFIRM)
    assert balances(game)[1] == 0

    tap_gold(game, SMALL_TILE)
    game.tap("positiveButton")
    game.until(lambda: "Handful of Crystals" in texts_of(game, "itemNameText"))
    game.tap("packPanel/pager/leftButton")
    assert game.text("packPanel/itemNameText") == "Video Skip Pass"
    scroll_to_part(game, "veyraPackShop", "buyButton")
    game.tap("veyraPackShop/curentMultiPack/pager/rightButton")
    game.tap("veyraPackShop/curentMultiPack/buyButton")
    game.tap("positiveButton")
    game.until(lambda: "Handful of Crystals" in texts_of(game, "itemNameText"))
    go_to_gold(game)
    game.tap("header/crystalButton")
    assert game.text("packPanel/itemNameText") == "Handful of Crystals"

    game.stage(purchases_stopped=True)
    game.tap("packPanel/buyButton")
    game.tap(CONFIRM)
    game.until(lambda: "Store Closed" in game.texts())
    game.tap("positiveButton")

    game.stage(failures=[{"path": "get_available_purchase", "result_code": 700}])
    game.tap("packPanel/buyButton")
    game.tap(CONFIRM)
    game.tap("positiveButton")
    game.gone("common_dialog")
    assert "Store Closed" not in game.texts(), "a check that failed stops nothing"
    pay_on_sheet(game)
    close_thanks(game)
    assert server_account(game)["user"]["crystal"] == 100
    assert header(game) == balances(game)


def test_the_welcome_pack_comes_first_until_it_is_taken_and_the_hard_packs_open_with_hard_mode(launch):
    game = launch(new_player=True, scenario={"account": {"tutorial_state": 2, "cleared_chapters": [101, 102, 1075]}})
    enter_home(game)
    settle(game)
    gold, crystals = balances(game)
    game.tap("shopButton")
    settle(game)
    assert (game.text("packPanel/buyButton/priceText"), game.text("packPanel/pager/Box/pageText")) == ("Free", "1/7")
    game.tap("packPanel/buyButton")
    game.tap(CONFIRM)
    close_thanks(game)
    assert header(game) == (gold + 1000, crystals + 100)
    assert game.text("packPanel/pager/Box/pageText") == "1/6"

    # Two rows of four.
    game.tap("resouceHardToggle")
    game.frames(10)
    icons = [item for item in game.tree() if item["path"].rpartition("/")[0].endswith("packPanel/Column/itemIcons")]
    assert sorted(Counter(item["rect"][1] for item in icons).values()) == [4, 4]
    game.tap("packPanel/Column/itemIcons/itemIconOrigin/itemIconButton")
    game.wait("packPanel/balloonTip/textArea")


def test_advertisement_gold_runs_out_counts_down_and_returns(game):
    enter_home(game)
    gold, _ = balances(game)
    go_to_gold(game)
    tap_gold(game, VIDEO_TILE)
    game.tap(CONFIRM)
    game.tap("adCloseButton")
    game.tap("neutralButton")
    game.gone(CONFIRM)
    assert balances(game)[0] == gold and game.text("adCountText") == "3"

    for watched in (1, 2, 3):
        tap_gold(game, VIDEO_TILE)
        game.tap(CONFIRM)
        watch_advertisement(game)
        game.until(lambda: header(game)[0] == gold + 500 * watched)
    game.gone("adCountText")
    assert game.text("adRecoverText").startswith("3h 59m")
    assert not shown(game, "gold_tile/buyButton")[VIDEO_TILE]["tappable"]

    # The client learns the time from a reply, and from there counts down by itself.
    game.stage(clock_offset_seconds=4 * HOUR - 60)
    tap_gold(game, SMALL_TILE)
    escape(game, "shop_buy_confirm_dialog")
    game.until(lambda: game.text("adRecoverText").startswith("0m"))
    assert game.wait("adCountText", 60)["text"] == "1"
    tap_gold(game, VIDEO_TILE)
    game.tap(CONFIRM)
    watch_advertisement(game)
    game.until(lambda: header(game)[0] == gold + 2000)


def test_with_the_pass_no_advertisement_shows(game):
    enter_home(game)
    game.tap("shopButton")
    game.tap("packPanel/pager/leftButton")
    game.tap("packPanel/buyButton")
    game.tap(CONFIRM)
    pay_on_sheet(game)
    close_thanks(game)
    game.tap("footer/homeButton")
    gold, crystals = balances(game)
    game.tap("dailypackButton")
    game.tap("packItemADButton")
    escape(game, "mail_detail_get_dialog")
    escape(game, "daily_pack_dialog")
    go_to_gold(game)
    assert not game.find("adIconObject")
    tap_gold(game, VIDEO_TILE)
    game.until(lambda: header(game) == (gold + 500, crystals + 10), seconds=2)


def test_an_agent_pack_plays_the_special_move_and_is_not_sold_twice(launch):
    game = holding(launch, CRYSTAL, 5000)
    game.tap("shopButton")
    game.frames(45)
    game.wheel("shopPage/contentObject/scroll", -12)
    game.tap("veyraPackShop/curentMultiPack/pager/rightButton")
    tap_part(game, "curentMultiPack", "charaIconButton")
    assert game.text("tipText") == "Lenmi"
    game.tap("veyraPackShop/curentMultiPack/buyButton")
    game.tap(CONFIRM)
    escape(game, "buy_finish_dialog")
    assert game.text("agentName") == "Lenmi"
    escape(game, "chara_unlock_result_dialog")
    assert LENMI in [veyra["veyra_id"] for veyra in server_account(game)["veyras"]]
    after = balances(game)
    assert header(game) == after

    game.wait("veyraPackShop/curentMultiPack/mask")
    game.tap("veyraPackShop/curentMultiPack/pager/leftButton")
    game.tap("veyraPackShop/curentMultiPack/buyButton")
    game.until(lambda: "Already Recruited" in game.texts())
    game.tap("positiveButton")
    game.gone("positiveButton")
    assert balances(game) == after and not game.find(CONFIRM)


def test_an_agent_pack_is_bought_for_money(game):
    enter_home(game)
    game.tap("shopButton")
    game.frames(45)
    scroll_to_part(game, "veyraPackShop", "buyButton")
    game.tap("veyraPackShop/curentMultiPack/buyButton")
    game.tap(CONFIRM)
    pay_on_sheet(game)
    for dialog in "buy_finish_dialog", "chara_unlock_result_dialog", "common_bonus_dialog":
        escape(game, dialog)
    assert LENMI in [veyra["veyra_id"] for veyra in server_account(game)["veyras"]]


def test_a_single_item_sells_out_and_one_that_is_too_dear_leads_to_the_gold(launch):
    def show_tiles():
        scroll_to_part(game, "singleItemArea", "buyButton")

    game = launch(scenario={"account": {"gold": 0}})
    enter_home(game)
    game.tap("shopButton")
    game.frames(45)
    show_tiles()
    tap_nth(game, "origin/buyButton", 2)
    game.tap("positiveButton")
    tap_gold(game, SMALL_TILE)
    game.tap(CONFIRM)
    game.gone(CONFIRM)

    game.tap("header/crystalButton")
    show_tiles()
    tap_nth(game, "origin/buyButton", 2)
    game.tap(CONFIRM)
    close_thanks(game)
    game.wait("origin/mask")
    assert header(game)[0] == 0


def test_the_carnival_stall_leads_to_the_box_for_tickets_and_sells_them_once(launch):
    tile = "shop139/singleItemArea/origin/buyButton"
    prism_stone, tickets = range(2)
    game = holding(launch, PAID_CRYSTAL, 200)
    game.tap("shopButton")
    game.frames(45)
    scroll_to_part(game, "shop139", "limitText")
    game.wheel("shopPage/contentObject/scroll", -3)
    tap_nth(game, tile, prism_stone)
    game.tap("positiveButton")
    game.wait("boxGachaContent")
    game.frames(30)
    game.back()
    game.gone("boxGachaContent")

    tap_nth(game, tile, tickets)
    game.tap(CONFIRM)
    close_thanks(game)
    game.wait("origin/mask")
    tap_nth(game, tile, prism_stone)
    game.tap(CONFIRM)
    close_thanks(game)
    game.tap("footer/eventButton")
    game.frames(45)
    assert scroll_to_event(game, "quest6") and text_of_part(game, "quest6", "tokenText") == "40"


def test_the_tab_leads_to_the_crest_exchange_the_featured_agent_and_the_terms(launch):
    game = holding(launch, CREST, 500)
    game.tap("eventShopButton")
    game.tap("gacha21/centerButton")
    wait_for_words(game, "Dovrane")
    game.back()
    scroll_to_part(game, "veyraGachaExchange", "veyraGachaExchangeButton")
    game.tap("veyraGachaExchangeButton")
    tap_part(game, "exchangeItemParent", "itemIconButton")
    game.tap("positiveCountButton")
    game.tap("footerPositiveButton")
    game.wait("itemListContentArea")
    game.tap("closeButton")
    game.gone("itemListContentArea")
    game.draw()
    escape(game, "turn_in_dialog")
    game.frames(10)
    assert held(game, CREST) < 500 and game.text("veyraGachaTokenText") == f"x{held(game, CREST)}"

    go_to_gold(game)
    game.tap("transactionLawButton")
    wait_for_words(game, "Terms of Sale")
    game.back()
    game.frames(30)
    game.tap("specifiedPaymentServiceButton")
    wait_for_words(game, "Payment Services")
    game.back()
    game.frames(30)
    scroll_to_part(game, "eventShopOrigin", "button")
    tap_part(game, "eventShopOrigin", "button")
    game.until(lambda: "Solvie" in game.texts())


def test_daily_packs_are_taken_renewed_at_midnight_and_reopened_on_the_last_tab(game):
    enter_home(game)
    gold, crystals = balances(game)
    game.wait("dailypackNoticeObject")
    game.tap("dailypackButton")
    tap_part(game, "daily_pack_dialog", "itemIconButton")
    game.wait("tipText")
    game.tap("packItemFreeButton")
    escape(game, "mail_detail_get_dialog")
    game.tap("packItemADButton")
    watch_advertisement(game)
    escape(game, "mail_detail_get_dialog")
    assert balances(game) == (gold + 200, crystals + 10)
    game.tap("packItemCoinButton")
    game.tap(CONFIRM)
    pay_on_sheet(game)
    close_thanks(game)
    assert texts_of(game, "packItemBoughtText") == ["Received", "3h 59m to next", "Received"]
    escape(game, "daily_pack_dialog")
    game.frames(60)
    assert not game.find("dailypackNoticeObject")

    game.stage(now="2026-01-05T23:59:57")
    game.tap("dailypackButton")
    assert game.text("lastestText") == "0m"
    game.send("refuse", BUSY, 99)
    game.stage(now="2026-01-06T00:00:01")
    game.send("late", 2)
    for _ in range(2):
        game.wait("common_dialog", 60)
        game.frames(3 * 60 * 60)
        game.tap("common_dialog/popup/dialogRect/footer/positiveButton")
        game.gone("common_dialog")
    game.send("fair")
    game.wait("packItemFreeButton", 60)
    assert not game.find("common_dialog"), "neither an error left open nor a slow repeat may bring one more"
    assert game.find("packItemCoinButton") and game.text("lastestText").startswith("23h")

    game.tap("specialPackToggle")
    game.tap("packItemMoveShopButton")
    game.gone("daily_pack_dialog")
    game.frames(30)
    assert game.text("packPanel/itemNameText") == "Meadow Pack"
    game.restart()
    log_in(game)
    game.tap("dailypackButton")
    game.wait("specialPackToggle/whenOn")


def test_a_failed_preview_or_a_refusal_changes_nothing_and_leaves_the_tab_usable(game):
    enter_home(game)
    gold, crystals = balances(game)
    go_to_gold(game)
    game.stage(
        failures=[
            {"path": path, "result_code": CANNOT_PURCHASE, "times": 1}
            for path in ("/shop/get_earn_gold_info", PURCHASE)
        ]
    )
    tap_gold(game, SMALL_TILE)
    game.tap("positiveButton")
    game.frames(60)
    assert not game.find(CONFIRM)

    tap_gold(game, SMALL_TILE)
    game.tap(CONFIRM)
    game.tap("positiveButton")
    game.gone(CONFIRM)
    assert header(game) == balances(game) == (gold, crystals)

    tap_gold(game, SMALL_TILE)
    game.tap(CONFIRM)
    game.until(lambda: header(game) == (gold + 1000, crystals - 30))


@pytest.mark.parametrize("failures", [[], [{"path": PURCHASE, "cut_short": True, "times": 1}]], ids=["kill", "lost"])
def test_after_a_kill_or_a_lost_reply_price_and_goods_have_moved_together(game, failures):
    enter_home(game)
    gold, crystals = balances(game)
    go_to_gold(game)
    tap_gold(game, SMALL_TILE)
    game.stage(failures=failures)
    game.tap(CONFIRM)
    if failures:
        game.wait("common_dialog")
        game.errors()
    game.restart()
    log_in(game)
    assert header(game) == balances(game)
    assert balances(game) in [(gold, crystals), (gold + 1000, crystals - 30)]


def test_gold_and_crystals_are_bought_at_the_merchant_and_spent_there(launch):
    game = meet_merchant(launch, crystals=100)

    try_ware(game, "coinImage")
    gold, crystals = int(game.text("goldNum")), int(game.text("crystalNum"))
    tap_gold(game, VIDEO_TILE)
    game.tap("shop_buy_confirm_dialog/popup/dialogRect/" + CONFIRM)
    watch_advertisement(game)
    game.until(lambda: game.text("goldNum") == str(gold + 500))
    tap_gold(game, MEDIUM_TILE)
    game.tap("shop_buy_confirm_dialog/popup/dialogRect/" + CONFIRM)
    game.until(lambda: game.text("crystalNum") == str(crystals - 100))
    bought = int(game.text("goldNum"))
    escape(game, "gold_shop_dialog")
    game.tap(CONFIRM)
    game.gone(CONFIRM)
    assert 0 < balances(game)[0] < bought

    try_ware(game, "stoneImage")
    confirm = "pack_buy_confirm_dialog/popup/dialogRect/" + CONFIRM
    tap_nth(game, "crystal_row/buyButton", 1)
    game.tap(confirm)
    # The first attempt only asks for the birth date.
    game.tap("age_verification_dialog/popup/dialogRect/footer/positiveButton")
    game.gone("age_verification_dialog")
    tap_nth(game, "crystal_row/buyButton", 1)
    game.tap(confirm)
    pay_on_sheet(game)
    game.wait("buy_finish_dialog")
    while game.find("buy_finish_dialog") or game.find("common_bonus_dialog"):
        game.frames(60)
        game.back()
        game.frames(30)
    bought = balances(game)[1]
    assert game.text("crystalNum") == str(bought) and bought >= 360
    escape(game, "crystal_shop_dialog")
    game.tap(CONFIRM)
    game.gone(CONFIRM)
    assert balances(game)[1] < bought
    assert len(shown(game, "buyConfrimIconLock")) == 2
