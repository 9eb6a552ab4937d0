"""Purchases with money: the age check, the stand-in store, and orders that are cut off on their way."""

import hashlib
import json

import pytest

from bot import Bot
from flows import enter_home, go_home, log_in, open_store_sheet, pay_on_sheet, reach_scene, resume_battle, retreat, user
from merchant import meet_merchant, try_ware
from wire import Refused

MID_MARCH = "2031-03-15T12:00:00"
DAY = 24 * 60 * 60
PURCHASE = "/shop/purchase_item"
SMALL_PACK = 100
DIGEST_SIZE = 64
BONUS_GOLD = 3000
GRANTED, GRANTED_BEFORE, NOT_YOURS = 1, 2, 3
CANNOT_PURCHASE, BAD_SIGNATURE = 1200, 1241
COLUMNS = YEAR, MONTH, DATE = ("yearScrollPoint", "monthScrollPoint", "dayScrollPoint")


def enter_shop(game):
    enter_home(game)
    game.tap("shopButton")


def order_pack(game):
    """Agrees to buy the pack that the shop's first panel shows."""
    game.tap("packPanel/buyButton")
    game.tap("footer/buyButton")


def close_thanks(game):
    game.tap("buy_finish_dialog/popup/dialogRect/footer/closeButton")
    game.gone("buy_finish_dialog")


def close_bonus(game):
    game.frames(60)
    if game.find("common_bonus_dialog"):
        game.back()
        game.gone("common_bonus_dialog")


def wait_for_text(game, words):
    game.until(lambda: any(words in text for text in game.texts()))


def turn(game, column, items):
    game.wheel(column, -items)
    game.frames(60)


def picked_date(game):
    def picked(column):
        cells = [item for item in game.tree() if f"/{column}/" in item["path"] and item["text"].isdigit()]
        return int(max(cells, key=lambda cell: cell["rect"][3])["text"])

    return tuple(map(picked, COLUMNS))


def check_delivered_once(game):
    """From the title: the next home entry delivers the order, and the one after has nothing to say."""
    log_in(game)
    wait_for_text(game, "Purchase Delivered")
    wait_for_text(game, "Handful of Crystals")
    delivered = user(game)
    assert delivered["crystal"] == SMALL_PACK
    assert int(game.text("allCrystalText")) == delivered["crystal"] + delivered["free_crystal"]

    game.restart()
    log_in(game)
    game.frames(60)
    assert not game.find("common_dialog")
    assert user(game)["crystal"] == SMALL_PACK


def test_only_the_first_purchase_asks_for_the_birth_date_and_pays_the_bonus(game):
    enter_home(game)
    assert game.find("purchaseBonusCampaignButton")
    game.tap("shopButton")
    gold = user(game)["gold"]
    order_pack(game)
    game.wait(YEAR)
    open_store_sheet(game)
    assert game.text("productPriceText") == "¥160"
    game.back()
    game.tap("storeBuyButton")
    close_thanks(game)
    wait_for_text(game, "First Purchase Bonus")
    close_bonus(game)
    assert (user(game)["crystal"], user(game)["gold"]) == (SMALL_PACK, gold + BONUS_GOLD)

    order_pack(game)
    game.tap("storeBuyButton")
    close_thanks(game)
    game.frames(60)
    assert not game.find("common_bonus_dialog")
    assert (user(game)["crystal"], user(game)["gold"]) == (2 * SMALL_PACK, gold + BONUS_GOLD)
    game.tap("footer/homeButton")
    game.wait("homeChapterTitleText")
    game.gone("purchaseBonusCampaignButton")


def order_at_the_merchant(launch, years_after_2000=0):
    """Orders the largest pack of crystals in a battle, where the first attempt ends with the birth date."""
    game = meet_merchant(launch, crystals=0)
    try_ware(game, "stoneImage")
    for asks_for_birth_date in True, False:
        game.tap("crystal_row/buyButton")
        game.tap("footer/buyButton")
        if asks_for_birth_date:
            game.wait(YEAR)
            game.frames(60)
            turn(game, YEAR, years_after_2000)
            game.tap("positiveButton")
            game.gone(YEAR)
    return game


def test_a_child_is_told_the_limit_of_the_month_and_pays_nothing(launch):
    game = order_at_the_merchant(launch, years_after_2000=15)
    wait_for_text(game, "You can spend ¥5,000 more this month.")
    game.draw()
    close_thanks(game)
    assert not game.find("standInStore") and user(game)["crystal"] == 0


def test_a_player_who_is_short_at_the_merchant_buys_crystals_in_the_battle(launch):
    game = order_at_the_merchant(launch)
    pay_on_sheet(game)
    wait_for_text(game, "1,500 more as a bonus")
    close_bonus(game)
    close_thanks(game)
    assert user(game)["crystal"] == 7500


def test_the_picker_offers_only_real_dates_and_no_sheet_opens_without_one(launch):
    game = launch(scenario={"now": MID_MARCH, "failures": [{"path": "/user/set_birth_date", "result_code": 340}]})
    enter_shop(game)
    order_pack(game)
    game.frames(60)
    assert picked_date(game) == (2000, 1, 1)
    for column, items, date in [
        (DATE, 99, (2000, 1, 31)),
        (MONTH, 1, (2000, 2, 29)),
        (YEAR, 1, (2001, 2, 28)),
        (MONTH, 99, (2001, 12, 28)),
        (YEAR, 99, (2031, 3, 15)),
    ]:
        turn(game, column, items)
        assert picked_date(game) == date
    x, y = game.centre(YEAR)
    game.drag((x, y), (x, y + 100))
    game.frames(90)
    year = picked_date(game)[0]
    assert year < 2030
    game.send("press", x, y + 58)
    game.release()
    game.frames(60)
    assert picked_date(game)[0] == year + 1

    game.back()
    order_pack(game)
    game.frames(60)
    assert picked_date(game) == (2000, 1, 1)
    game.tap("positiveButton")
    game.tap("common_dialog/popup/dialogRect/footer/positiveButton")
    game.gone(YEAR)
    game.frames(30)
    assert not game.find("standInStore")


def test_a_child_is_stopped_at_the_limit_until_the_next_month(launch):
    def show_large_pack():
        game.tap("packPanel/pager/rightButton")
        game.tap("packPanel/pager/rightButton")

    def come_back(**scenario):
        game.stage(now=MID_MARCH, **scenario)
        game.restart()
        go_home(game)  # A new month brings the events' login cards.
        game.tap("shopButton")
        show_large_pack()

    def check_stopped():
        order_pack(game)
        wait_for_text(game, "¥200 more this month")
        assert not game.find("standInStore")

    game = launch(scenario={"now": MID_MARCH})
    enter_shop(game)
    for purchase in range(3):
        show_large_pack()
        order_pack(game)
        if purchase == 0:
            turn(game, YEAR, 20)
        pay_on_sheet(game)
        close_thanks(game)
        close_bonus(game)
    show_large_pack()
    check_stopped()

    come_back()
    check_stopped()

    come_back(clock_offset_seconds=17 * DAY)
    order_pack(game)
    game.tap("storeBuyButton")
    close_thanks(game)


def test_a_cancel_frees_the_screen_and_a_decline_bars_the_title_until_a_restart(game):
    enter_shop(game)
    order_pack(game)
    open_store_sheet(game)
    game.tap("storeCancelButton")
    wait_for_text(game, "You have not been charged")
    game.tap("positiveButton")

    game.tap("packPanel/buyButton")
    game.wait("footer/buyButton")
    game.frames(30)
    game.back()
    game.gone("footer/buyButton")

    order_pack(game)
    game.tap("storeDeclineButton")
    game.tap("positiveButton")
    reach_scene(game, "Title")
    game.tap("title/startButton")
    wait_for_text(game, "restart")

    game.restart()
    log_in(game)
    assert user(game)["crystal"] == 0


def test_pay_later_frees_the_screen_and_the_goods_come_at_the_next_home_entry(game):
    enter_shop(game)
    order_pack(game)
    open_store_sheet(game)
    game.tap("storePayLaterButton")

    order_pack(game)
    game.frames(60)
    assert not game.find("standInStore") and user(game)["crystal"] == 0

    game.back()
    game.tap("positiveButton")
    reach_scene(game, "Title")
    check_delivered_once(game)


def test_what_is_delivered_on_the_way_into_a_battle_is_told_after_it(game):
    enter_shop(game)
    order_pack(game)
    open_store_sheet(game)
    game.tap("storePayLaterButton")
    game.tap("footer/homeButton")
    game.tap("Row/startButton")
    Bot(game).play_to_stage(2)
    game.restart()
    resume_battle(game)
    retreat(game)
    wait_for_text(game, "Purchase Delivered")


def test_an_order_that_is_to_be_paid_later_counts_once_towards_a_childs_limit(launch):
    game = launch(scenario={"now": MID_MARCH})
    enter_shop(game)
    game.tap("packPanel/pager/rightButton")
    game.tap("packPanel/pager/rightButton")
    order_pack(game)
    turn(game, YEAR, 20)
    open_store_sheet(game)
    game.tap("storePayLaterButton")
    for _ in range(4):
        game.frames(60)
        order_pack(game)
    game.frames(60)
    assert not game.find("buy_finish_dialog")


def test_after_a_refused_order_the_next_one_counts_as_bought_at_once(game):
    refusal = {"path": PURCHASE, "result_code": 1220}
    meadow_pack = 3
    enter_shop(game)
    game.stage(failures=[refusal])
    for panel in 0, meadow_pack:
        for _ in range(panel):
            game.tap("packPanel/pager/rightButton")
            game.frames(30)
        order_pack(game)
        pay_on_sheet(game)
        game.tap("common_dialog/popup/dialogRect/footer/positiveButton")
        game.gone("common_dialog")
    assert "Meadow Pack" in game.texts()

    game.stage(failures=[{**refusal, "times": 1}])
    game.restart()
    log_in(game)
    game.tap("common_dialog/popup/dialogRect/footer/positiveButton")
    wait_for_text(game, "Purchase Delivered")
    game.tap("neutralButton")
    game.gone("common_dialog")
    close_bonus(game)
    game.tap("shopButton")
    game.frames(60)
    for _ in range(6):
        assert "Meadow Pack" not in game.texts()
        game.tap("packPanel/pager/rightButton")
        game.frames(30)


def test_an_order_that_cannot_be_delivered_stays_in_the_store_without_a_word(game):
    enter_shop(game)
    order_pack(game)
    open_store_sheet(game)
    game.tap("storePayLaterButton")
    game.frames(60)
    game.kill()
    orders = next((game.data / "stand_in_store").glob("*.json"))
    order = json.loads(orders.read_text()[DIGEST_SIZE:])[0]
    passes = [{**order, "product_id": "quor.passes.season", "order_id": name} for name in ("first", "second")]
    orders.write_text(json.dumps(passes))

    game.start()
    log_in(game)
    wait_for_text(game, "Purchase Delivered")
    game.kill()
    game.start()
    log_in(game)
    game.frames(60)
    assert not game.find("common_dialog")
    assert [order["order_id"] for order in json.loads(orders.read_text()[DIGEST_SIZE:])] == ["second"]


@pytest.mark.parametrize("failure", [None, {"result_code": 1220}, {"cut_short": True}], ids=["kill", "refusal", "loss"])
def test_an_order_that_is_cut_off_is_granted_exactly_once(game, failure):
    enter_shop(game)
    game.stage(failures=[{"path": PURCHASE, **failure}] if failure else [])
    order_pack(game)
    pay_on_sheet(game)
    if failure:
        game.wait("common_dialog")
        assert all("Network Error" in error for error in game.errors())
    game.frames(1)  # Until the store has the order on its disk.
    game.kill()
    game.stage()
    game.start()
    check_delivered_once(game)


def test_no_replayed_altered_cheaper_or_foreign_receipt_grants_anything(server):
    def digest(text):
        return hashlib.sha256(text.encode()).hexdigest()

    def signed(buyer, order_id, product):
        account = digest(f"user_id={buyer.credentials['user_id']}")
        receipt = json.dumps({"orderId": order_id, "productId": product, "obfuscatedAccountId": account})
        return {"receipt": receipt, "signature": digest(receipt)}

    def redeem(client, order):
        try:
            return client.call(PURCHASE, shop_pack_id=5102, count=1, **order)["purchase_states"][0]["state"]
        except Refused as refusal:
            return refusal.code

    ann, bob = clients = [server.client().sign_up() for _ in range(2)]
    for client in clients:
        client.call("/user/set_birth_date", birth_year=1990, birth_month=1, birth_day=1)
    order = signed(ann, "first", "quor.crystals.pouch")
    assert redeem(ann, order) == GRANTED

    assert redeem(ann, order) == GRANTED_BEFORE
    assert redeem(ann, {**order, "receipt": order["receipt"].replace("first", "other")}) == BAD_SIGNATURE
    assert redeem(ann, {"receipt": "[", "signature": digest("[")}) == BAD_SIGNATURE
    assert redeem(ann, signed(ann, "second", "quor.crystals.handful")) == CANNOT_PURCHASE
    assert redeem(bob, signed(ann, "third", "quor.crystals.pouch")) == NOT_YOURS
    assert redeem(bob, signed(bob, "first", "quor.crystals.pouch")) == NOT_YOURS
    assert [client.login()["user"]["crystal"] for client in clients] == [330, 0]
