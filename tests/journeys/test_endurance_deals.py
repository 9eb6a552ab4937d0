"""Whatever befalls a request that spends or grants, price and goods move together, and at most once.

The battle's own requests are failed and cut off in test_endurance.py, and those for crystals in test_purchases.py.
"""

import shutil

import pytest

from deals import BOTH, DEALS, LOST, REFUSED, TITLE_START
from driver import IS_LONG
from flows import balances, dismiss, header, log_in, server_account, sign_up
from tour import RICH_ACCOUNT, TODAY, follow

EXPIRED_SESSION = 10
BALANCES = ("gold", "premium_gold", "free_crystal", "crystal", "exp", "action_point")
PATIENCE_FRAMES = 1200


def ledger(game):
    """All that can be a price or goods, without the times at which it moved."""
    account = server_account(game)

    def columns(table, *names):
        return sorted([row.get(name) for name in names] for row in account[table] or [] if row.get(names[-1]))

    return {
        "user": [account["user"][name] for name in BALANCES],
        "items": columns("items", "item_id", "item_count"),
        "gear": columns("equipments", "equipment_id", "attribute", "level"),
        "agents": columns("veyras", "veyra_id", "grade"),
        "abilities": columns("abilities", "ability_id", "level"),
        "packs": columns("shop_packs", "shop_pack_id", "total_purchase_count"),
        "boxes": columns("gachas", "gacha_id", "number", "total_play_count"),
        "tries": columns("event_quests", "event_quest_id", "total_challenge_count_recovery"),
        "season": columns("seasons", "season_id", "level") + columns("seasons", "season_id", "battle_pass_id"),
        "battle": account["battle"] and account["battle"]["ledgers"],
    }


class Dealer:
    """Makes one deal again and again, each time from the same account and with the same dice."""

    def __init__(self, launch, deal):
        self.deal = deal
        self.game = launch(seed=deal.seed, scenario={"account": RICH_ACCOUNT | deal.account, **TODAY})
        sign_up(self.game)
        self.game.kill()
        self._saved = shutil.copytree(self.game.data, self.game.folder / "saved")

    def make_deal(self, **failure):
        """Gives the ledger as it stood before the request."""
        game, (*approach, last_step) = self.game, self.deal.steps
        shutil.rmtree(game.data)
        shutil.copytree(self._saved, game.data)
        game.stage(**self.deal.clock, failures=[{"path": self.deal.path, "times": 1, **failure}] if failure else [])
        game.start()
        if last_step != TITLE_START:
            log_in(game)
        follow(game, approach)
        before = ledger(game)
        follow(game, [last_step], settle=0)
        return before

    def run_until_paid(self, before):
        for _ in range(PATIENCE_FRAMES):
            if ledger(self.game) != before:
                return ledger(self.game)
            self.game.frames(1)
        pytest.fail(f"nothing moved: {self.game.texts()}")

    def take_the_news(self):
        """The error's one button leads to the title."""
        self.game.frames(60)
        dismiss(self.game, "")
        self.game.wait(TITLE_START)
        assert all(self.deal.path in error for error in self.game.errors())

    def restart(self):
        self.game.kill()
        self.game.stage(**self.deal.clock)
        self.game.start()

    def after_login(self):
        log_in(self.game)
        self.game.frames(120)
        assert header(self.game) == balances(self.game)
        result = ledger(self.game)
        self.game.kill()
        return result


def mishaps_of(deal):
    return [mishap for mishap in BOTH if IS_LONG or not (deal.is_far or mishap in deal.known)]


@pytest.mark.parametrize("name", [name for name, deal in DEALS.items() if mishaps_of(deal)])
def test_price_and_goods_move_together(launch, name):
    deal = DEALS[name]
    dealer = Dealer(launch, deal)
    game = dealer.game
    before = dealer.make_deal()
    once = dealer.run_until_paid(before)
    dealer.restart()
    assert dealer.after_login() == once, "killed in the frame of the payment"
    unless_paid = once if deal.is_resumed else before

    if REFUSED in mishaps_of(deal):
        dealer.make_deal(result_code=EXPIRED_SESSION)
        dealer.take_the_news()
        assert ledger(game) == before
        assert dealer.after_login() == unless_paid

    if LOST in mishaps_of(deal):
        dealer.make_deal(cut_short=True)
        dealer.take_the_news()
        assert dealer.after_login() == once

    if IS_LONG:  # Whether the server hears of this one is a race.
        dealer.make_deal()
        dealer.restart()
        assert dealer.after_login() in (unless_paid, once)
