"""Every request that spends or grants, and the way from the home tab to the button that sends it."""

from dataclasses import dataclass, field

from bot import Bot
from flows import offset_to, pay_on_sheet, retreat, tap_nth, watch_advertisement
from merchant import PENNILESS, try_ware
from tour import AGENTS, FAIR, PARADE, PISTOL, ROUTES, WORKSHOP, event, follow, inside, piece

LATER = {"clock_offset_seconds": offset_to("2026-01-10T15:00:00")}
TOMORROW = {"clock_offset_seconds": offset_to("2026-01-11T12:00:00")}
SUPPLY = "quest8"
TITLE_START = "title/startButton"
CONFIRM = "footer/buyButton"
REFUSED, LOST = BOTH = ("refused", "lost")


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


MERCHANT = ("Row/startButton", meet("merchant_dialog"))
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
        (*MERCHANT, "buyConfrimButton", CONFIRM),
        account={"cleared_chapters": [101]},
    ),
    "gold_in_battle": Deal(
        "/shop/purchase_item",
        (
            *MERCHANT,
            lambda game: try_ware(game, "coinImage"),
            lambda game: tap_nth(game, "gold_tile/buyButton", 1),
            "shop_buy_confirm_dialog/popup/dialogRect/" + CONFIRM,
        ),
        is_far=True,
        account=PENNILESS,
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
