"""Whatever befalls a request that spends or grants, price and goods move together, and at most once.

The battle's own requests are failed and cut off in test_endurance.py, and those for crystals in test_purchases.py.
"""

import shutil
from dataclasses import dataclass, field

import pytest

from bot import Bot
from driver import IS_LONG
from flows import (
    balances,
    header,
    log_in,
    offset_to,
    pay_on_sheet,
    retreat,
    server_account,
    sign_up,
    watch_advertisement,
)
from tour import AGENTS, FAIR, PARADE, PISTOL, RICH_ACCOUNT, ROUTES, TODAY, WORKSHOP, event, follow, inside, piece
from traveller import TITLE_START, Traveller

EXPIRED_SESSION = 10
LATER = {"clock_offset_seconds": offset_to("2026-01-10T15:00:00")}
TOMORROW = {"clock_offset_seconds": offset_to("2026-01-11T12:00:00")}
SUPPLY = "quest8"
CONFIRM = "footer/buyButton"
REFUSED, LOST = BOTH = ("refused", "lost")
BALANCES = ("gold", "premium_gold", "free_crystal", "crystal", "exp", "action_point")
PATIENCE_FRAMES = 1200


@dataclass
class Deal:
    path: str
    # The last one sends the request.
    steps: tuple
    # The mishaps that the feature's own journey has, which only the long form repeats.
    known: tuple = ()
    # The next login sees it through unasked.
    is_resumed: bool = False
    # Its approach takes too long for the short form.
    is_far: bool = False
    seed: int = 1
    account: dict = field(default_factory=dict)
    clock: dict = field(default_factory=lambda: LATER)


def use_up_the_supply_run(game):
    event(SUPPLY, "playButton")(game)
    Bot(game).play(until=lambda battle: battle["playing"])
    retreat(game)


def draw_the_featured_prizes(game):
    follow(game, [event(PARADE)])
    while not game.find("lineupNotice"):
        follow(game, ["singleBoxGacha", CONFIRM, "skipButton", inside("treasure_box_stage", "negativeButton")])
        if "Box Emptied!" in game.texts():  # A featured prize came last.
            game.tap("neutralButton")


def meet(visitor):
    return lambda game: Bot(game).play_to_dialog(visitor)


def leave_the_stage(game):
    """Spins are reported on the way out."""
    stage = game.send("fight", 0, 0)["stage"]
    Bot(game).play(
        until=lambda battle: battle["stage"] > stage or game.find("common_dialog"), step=0.2, dialogs=("common_dialog",)
    )


ONE_MORE = ("positiveCountButton", "footerPositiveButton")
DEALS = {
    "energy": Deal("/user/recover_action_point", (*ROUTES["energy"], "recoveryButton")),
    "energy_by_video": Deal("/user/recover_action_point", (*ROUTES["energy"], "adRecoveryButton", watch_advertisement)),
    "agent": Deal("/character/purchase_veyra", (*ROUTES["unlock"], "unlockButton"), BOTH),
    "agent_for_money": Deal(
        "/character/purchase_veyra",
        (*AGENTS, "agent4/charaIconButton", "unlockButton", "unlockButton", pay_on_sheet),
        is_resumed=True,
    ),
    "grade": Deal("/character/reinforce_veyra", (*ROUTES["grade"], "gradeUpButton"), BOTH),
    "ability": Deal("/ability/reinforce_ability", (*ROUTES["abilities"], "reinforceButton"), BOTH),
    "gear_level": Deal("/equipment/reinforce_equipment", (*ROUTES["gear"], "levelUpButton"), BOTH),
    "fusion": Deal(
        "/equipment/compose_equipment",
        (*WORKSHOP, *(piece(PISTOL, index) for index in (-1, -2, -3)), "decisionButton"),
        BOTH,
    ),
    "dismantling": Deal("/equipment/decompose_equipment", (*ROUTES["dismantling"], "disassembleButton"), BOTH),
    "element": Deal(
        "/item/compose_attribute",
        (*ROUTES["elements"], "item199996", "changeAttributeButton", "positiveButton"),
        (REFUSED,),
    ),
    "recipe": Deal(
        "/item/compose_item", (event(FAIR), "item110003", "item110004", "item110005", "decisionButton"), BOTH
    ),
    "treasure_box": Deal("/gacha/play_gacha", (*ROUTES["treasure_box"], CONFIRM), BOTH),
    "next_box": Deal("/gacha/unlock_next_box_gacha", (draw_the_featured_prizes, "positiveButton"), is_far=True),
    "gold": Deal("/shop/purchase_item", (*ROUTES["gold"], CONFIRM), BOTH),
    "daily_pack": Deal("/shop/purchase_daily_pack", ("dailypackButton", "packItemFreeButton")),
    "daily_pack_for_money": Deal(
        "/shop/purchase_daily_pack", ("dailypackButton", "packItemCoinButton", CONFIRM, pay_on_sheet), is_resumed=True
    ),
    "vote": Deal("/shop/present_item", (*ROUTES["vote"], *ONE_MORE), (REFUSED,)),
    "event_try": Deal(
        "/event/recover_event_challenge_count",
        (use_up_the_supply_run, event(SUPPLY, "playButton"), "eventCountRecoveryButton"),
        BOTH,
    ),
    "time_bonus": Deal("/home/receive_time_bonus", ("timeBonusButton", "getButton"), BOTH),
    "season_step": Deal("/season/unlock_season_step", (*ROUTES["season"], "footer/iconButton")),
    "season_reward": Deal(
        "/season/receive_season_bonus",
        (
            *ROUTES["season"],
            "footer/iconButton",
            "buy_finish_dialog/popup/dialogRect/footer/closeButton",
            "step1/freePanel/rewardButton",
        ),
        BOTH,
    ),
    "season_pass": Deal("/season/purchase_battle_pass", (*ROUTES["pass"], CONFIRM, pay_on_sheet), is_resumed=True),
    "missions": Deal("/achievement/receive_achievement_rewards", ("achievementButton",), BOTH),
    "mail": Deal("/mail/confirm_mail", ("mailButton", "mailAllReceiveButton"), BOTH),
    "login_bonus": Deal(
        "/account/login", (TITLE_START,), is_resumed=True, account={"login_bonus_days": 2}, clock=TOMORROW
    ),
    "merchant": Deal(
        "/battle/purchase_npc_item",
        ("Row/startButton", meet("merchant_dialog"), "buyConfrimButton", CONFIRM),
        account={"cleared_chapters": [101]},
    ),
    # Only an item is reported, and with this seed the wheel stops on one.
    "roulette": Deal(
        "/battle/receive_npc_item",
        ("Row/startButton", meet("roulette_dialog"), "stopButton", "Row/backButton", leave_the_stage),
        account={"cleared_chapters": [101]},
        is_far=True,
        seed=2,
    ),
}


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
        self.game.wait("scrollMessage")
        Traveller(self.game).go_to_title()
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
