"""The content as an economy: all that exists can be had and is good for something, and no trade prints money."""

import json
from collections import Counter, defaultdict
from pathlib import Path
from typing import NamedTuple

import pytest

from packer.master import source
from packer.master.report import Report

CONTENT = Path(__file__).resolve().parents[2] / "content"
TABLES = source.read(CONTENT / "master", Report())

CRYSTAL, GOLD, ENERGY = 100002, 100003, "energy"
GEAR, COMIC, AGENT = 2, 5, 6
ITEM_GIFT = ITEM_BONUS = 0
PIECES_PER_FUSION = 3
RARITIES = {1: "R1", 2: "R2", 3: "R3", 4: "R4", 5: "R5", 99: "Veyra"}
# Used by the code rather than by rows: experience, daily points, hearts, the video pass and the elements' stones.
USED_BY_CODE = {100004, 100005, 120001, 130010, *range(199992, 199999)}
# Named by the code, but never handed out: one lends the time bonus a growth group, the other is gold that was paid for.
NEVER_HELD = {90004, 199999}
ROUNDING = 1e-9
MOST_ROUNDS = 200


class Trade(NamedTuple):
    """What chance decides counts at its mean, and what grows with the player's level at its most."""

    name: str
    pays: Counter
    gets: Counter
    is_limited: bool = False
    is_battle: bool = False


def total(amounts):
    counter = Counter()
    for item, quantity in amounts:
        counter[item] += quantity
    return Counter({item: quantity for item, quantity in counter.items() if item and quantity})


def numbered(row, item, quantity):
    """The amounts in columns such as RewardItemId1 and RewardItemQuantity1."""
    numbers = [name.removeprefix(item) for name in row.values if name.removeprefix(item).isdigit()]
    return [(getattr(row, item + number), getattr(row, quantity + number)) for number in numbers]


def constant(key):
    return int(TABLES["game_constants"].where("TextKey", key)[0].Value)


def grown(item, quantity, does_grow):
    growths = TABLES["growths"].where("GroupId", TABLES["items"].find(item).QuantityGrowth) if does_grow else []
    return item, quantity * max((row.Value / 1000 for row in growths), default=1)


def shares(rows, weight="Weight"):
    whole = sum(getattr(row, weight) for row in rows)
    return [(row, getattr(row, weight) / whole) for row in rows]


def pack_contents(group, times=1):
    return [
        (row.ItemId, times * share * (row.QuantityMin + row.QuantityMax) / 2)
        for row, share in shares(TABLES["item_packs"].where("GroupId", group))
    ]


def shop_contents(group):
    return [
        grown(row.ItemId, row.ItemQuantity, row.IsQuantityGrowth)
        for row in TABLES["shop_items"].where("GroupKey", group)
    ]


def shop_trades():
    for pack in TABLES["shop_packs"]:
        pays = total(numbered(pack, "PaymentItemId", "PaymentItemQuantity"))
        yield Trade(str(pack), pays, total(shop_contents(pack.ShopItemGroupKey)), pack.PurchaseLimit > 0)
    yield Trade(
        "a refill",
        total([(CRYSTAL, constant("staminashop_gem_purchase"))]),
        total([(ENERGY, constant("staminashop_gem_stamina"))]),
    )


def workshop_trades():
    for piece in TABLES["equipments"]:
        if piece.NextEquipment:
            yield Trade(f"fusing {piece}", Counter({piece.Id: PIECES_PER_FUSION}), Counter([piece.NextEquipment]))
    for row in TABLES["disassemblies"]:
        yield Trade(str(row), Counter([row.BaseItemId]), total(numbered(row, "CreateItemId", "CreateItemQuantity")))
    for row in TABLES["recipes"]:
        yield Trade(str(row), total(numbered(row, "MaterialItem", "RequireQuantity")), Counter([row.CreateItem]))


def prizes(gacha, weights, draws):
    """An agent counts together with what a second one is exchanged for."""
    chances = {rarity: getattr(gacha, weights + suffix) for rarity, suffix in RARITIES.items()}
    rows = TABLES["gacha_item_sets"].where("GroupId", gacha.ItemSetsGroupId)
    for rarity, chance in chances.items():
        for row, share in shares([row for row in rows if row.Rarity == rarity and chance]):
            times = draws * share * chance / sum(chances.values())
            yield from [(row.ItemId, times * row.ItemQuantity), (row.ExchangeItemId, times * row.ExchangeItemQuantity)]


def gacha_trades():
    for gacha in TABLES["gachas"]:
        box = TABLES["box_gacha_item_sets"].where("GroupId", gacha.ItemSetsGroupId)
        gets = total(
            [
                *((row.ItemId, share * row.ItemQuantity) for row, share in shares(box, "DrawQuantity")),
                *prizes(gacha, "RarityWeight", gacha.DischargeQuantity - gacha.BonusDischargeQuantity),
                *prizes(gacha, "BonusRarityWeight", gacha.BonusDischargeQuantity),
            ]
        )
        for price in numbered(gacha, "PayItemId", "PayItemNum"):
            yield Trade(str(gacha), total([price]), gets, is_limited=bool(box or gacha.PlayLimit))


def loot(chapter, stage):
    for drop in TABLES["drop_groups"].where("GroupId", stage.DropGroupId):
        chance = drop.Prob / 1000
        yield from pack_contents(drop.ItemPackGroupId, chance)
        if drop.ItemId:
            yield grown(
                drop.ItemId, chance * (drop.ItemQuantityMin + drop.ItemQuantityMax) / 2, chapter.IsQuantityGrowth
            )


def battle_trades():
    """Each is a win of rank S."""
    quests = {
        level.ChapterId: TABLES["event_quests"].find(level.EventQuestId) for level in TABLES["event_quest_levels"]
    }
    for chapter in TABLES["chapters"]:
        gets = [amount for stage in TABLES["stages"].where("ChapterId", chapter.Id) for amount in loot(chapter, stage)]
        if ranks := TABLES["clear_rank_infos"].find(chapter.ClearRankInfoId):
            gets += numbered(ranks, "RewardItemId", "RewardItemQuantity")
        has_tries = chapter.Id in quests and quests[chapter.Id].TimeLimit > 0
        yield Trade(str(chapter), total([(ENERGY, chapter.RequireAp)]), total(gets), has_tries, is_battle=True)


TRADES = [*shop_trades(), *workshop_trades(), *gacha_trades(), *battle_trades()]


def gifts():
    """The ids of what comes at no price in items."""
    for name in ("achievements", "chapter_clear_rewards", "event_login_bonus_rewards", "purchase_bonus_campaigns"):
        for row in TABLES[name]:
            yield from row.slots("RewardItemId{}")
    for row in TABLES["login_bonuses"]:
        yield from total([(row.ItemId, 1), *pack_contents(row.ItemPackGroupId)])
    for row in TABLES["time_bonuses"]:
        yield from [row.TargetValue] if row.TargetType == ITEM_BONUS else total(pack_contents(row.TargetValue))
    for row in TABLES["season_rewards"]:
        yield from total(
            shop_contents(row.RewardShopItemGroupkeyNormal) + shop_contents(row.RewardShopItemGroupkeyPass)
        )
    for mail in json.loads((CONTENT / "server/mail.json").read_text(encoding="utf-8"))["mails"]:
        yield from (item["item_id"] for item in mail.get("items", []))
    yield from (row.ItemId for row in TABLES["initial_items"])
    yield from (row.Gift for row in TABLES["roulettes"].where("GiftType", ITEM_GIFT))
    yield from (stage.HeartItemId for stage in TABLES["stages"])


def agents_on_sale():
    priced = {agent.Id for agent in TABLES["veyras"] if agent.RequirePriceValue}
    return {item.Id for item in TABLES["items"].where("Category", AGENT) if item.Value1 in priced}


def gainful_loop(trades):
    """The trades that keep gaining however their goods are valued.

    Whatever buys more than it is worth is valued higher. If that comes to rest, no trade gains, nor any chain of them.
    """
    worth = defaultdict(lambda: 1.0)
    for _ in range(MOST_ROUNDS):
        gaining = []
        for trade in trades:
            paid, got = (sum(worth[item] * count for item, count in side.items()) for side in (trade.pays, trade.gets))
            if got > paid * (1 + ROUNDING):
                gaining.append(trade.name)
                worth.update({item: worth[item] * got / paid for item in trade.pays})
        if not gaining:
            break
    return gaining


def test_every_item_has_a_source():
    reached = {ENERGY, *gifts(), *agents_on_sale()}
    while more := {item for trade in TRADES if reached >= set(trade.pays) for item in trade.gets} - reached:
        reached |= more
    assert {item.Id for item in TABLES["items"]} - reached == NEVER_HELD


def test_every_item_has_a_use():
    used = {item for trade in TRADES for item in trade.pays} | USED_BY_CODE | NEVER_HELD
    used |= {row.RequireItem for name in ("veyra_grades", "equipment_levels") for row in TABLES[name]}
    assert [
        item.Id for item in TABLES["items"] if item.Id not in used and item.Category not in (GEAR, COMIC, AGENT)
    ] == []


@pytest.mark.parametrize("left_out", ["is_battle", "is_limited"])
def test_no_loop_of_trades_makes_a_profit(left_out):
    """Only a loop that takes both a battle and a limited offer may gain: that is how an event pays for playing it."""
    assert gainful_loop([trade for trade in TRADES if trade.pays and not getattr(trade, left_out)]) == []


def gold_worth():
    """Of one token, exchanged in the shop as often as one likes or at the month's turn."""
    worth = {row.FromItemId: row.ToRate / row.FromRate for row in TABLES["exchange_items"]}
    for trade in shop_trades():
        if set(trade.gets) == {GOLD} and len(trade.pays) == 1 and not trade.is_limited:
            ((item, price),) = trade.pays.items()
            worth[item] = max(worth.get(item, 0), trade.gets[GOLD] / price)
    return worth | {GOLD: 1}


def test_no_quest_brings_a_beginner_more_gold_than_gold_rush():
    worth = gold_worth()

    def gold(level):
        return sum(
            drop.Prob / 1000 * (drop.ItemQuantityMin + drop.ItemQuantityMax) / 2 * worth.get(drop.ItemId, 0)
            for stage in TABLES["stages"].where("ChapterId", level.ChapterId)
            for drop in TABLES["drop_groups"].where("GroupId", stage.DropGroupId)
        )

    best = max(TABLES["event_quest_levels"].where("Level", 1), key=gold)
    assert TABLES["event_quests"].find(best.EventQuestId).Name == "event_quest_name_gold"


def test_a_loop_that_gains_is_found():
    bargain = Trade("a cheap owl", Counter({GOLD: 99}), Counter([330011]))
    assert bargain.name in gainful_loop([*workshop_trades(), bargain])
