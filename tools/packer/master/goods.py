"""The traps of what is sold, drawn and won."""

from itertools import combinations

from . import terms

GACHA_RARITIES = {"R1": 1, "R2": 2, "R3": 3, "R4": 4, "R5": 5, "Veyra": 99}
# Shops whose packs the store may sell for money.
STORE_SHOPS = """
    ResoucePack SeasonPass TreasureBox CrystalShop SpecialPack DailyPack WeeklyPack PaidStoneShop EventShop VeyraShop
    ADSkip
""".split()
# Shops whose packs may be gifts. In all others such a pack would be priced at 0 of nothing.
GIFT_SHOPS = "ResoucePack SpecialPack DailyPack WeeklyPack".split()
# Each of these has a panel of its own. Of the other categories, a screen shows the foremost that is on offer.
PANEL_GACHA = "VeyraGacha"
# These stand on the panel of an event.
EVENT_GACHAS = "PaidStoneGacha PaidStoneTenShotGacha EventGacha EventTenShotGacha RouletteEventGacha".split()
CRYSTALS = (100001, 100002)
BOX_GACHA = "BoxEventGacha"
BOX_PRIZES = "box_gacha_item_sets"


def _goods_cost_something(tables):
    offers = [(pack, "PaymentItemId", "PurchaseLimit") for pack in tables["shop_packs"]]
    offers += [(gacha, "PayItemId", "PlayLimit") for gacha in tables["gachas"]]
    for offer, payment, limit in offers:
        if not (offer.AdsenseTimes or offer.TierId or offer.slots(payment + "{}") or getattr(offer, limit)):
            yield offer, f"it is free, and can be taken without end; set {payment}1, TierId, AdsenseTimes or {limit}"
    for veyra in tables["veyras"]:
        if veyra.RequirePriceValue == 0 and veyra.named("SaleType") != "Gacha":
            yield veyra, 'anybody can take this agent for nothing; set RequirePriceValue, or "SaleType": "Gacha"'
    for quest in tables["event_quests"]:
        for bought in range(quest.TimeLimitMax):
            steps = (step for step in "123" if bought <= getattr(quest, f"PaymentTimeLimitLower{step}"))
            price = f"PaymentTimeLimitItemQuantity{next(steps, 4)}"
            if not (quest.PaymentTimeLimitItemId and getattr(quest, price)):
                yield quest, f"further play {bought + 1} is free; set PaymentTimeLimitItemId and {price}"
                break


def _gifts_lie_in_their_shops(tables):
    for pack in tables["shop_packs"]:
        for shop in tables["shops"].where("Id", pack.ShopId):
            if shop.named("Type") not in GIFT_SHOPS and not (pack.PaymentItemId1 or pack.TierId or pack.AdsenseTimes):
                yield pack, f"a shop of type {shop.named('Type')} gives nothing away; set PaymentItemId1"


def _prices_can_be_paid(tables):
    for table in tables.values():
        for column in (name for name, column in table.columns.items() if "price" in column.attributes):
            for row in table:
                item = tables["items"].find(getattr(row, column))
                if item and not item.StackLimit:
                    yield row, f"nobody can pay with item {item.Id}, which has no StackLimit; change it or {column}"


def _special_packs_lead_somewhere(tables):
    for shop in tables["shops"]:
        if shop.named("Type") == "SpecialPack":
            for pack in tables["shop_packs"].where("ShopId", shop.Id):
                if len(tables["shop_packs"].where("ShopItemGroupKey", pack.ShopItemGroupKey)) == 1:
                    yield pack, "it only shows the way to a pack of the same ShopItemGroupKey; add that to another shop"


def _agents_can_be_won_twice(tables):
    slots = [("gacha_item_sets", ""), ("box_gacha_item_sets", ""), *(("achievements", number) for number in "123")]
    for name, number in slots:
        for row in tables[name]:
            item = tables["items"].find(getattr(row, f"{'Reward' if number else ''}ItemId{number}"))
            if item and item.named("Category") == "VeyraId" and not getattr(row, f"ExchangeItemId{number}"):
                yield row, f"who has the agent would win nothing; set ExchangeItemId{number}"


def _pictured_packs_are_certain(tables):
    """Missions and the time bonus picture a pack as its first item, before it is drawn."""
    pictured = [(mission, mission.ItemPackGroupId, None) for mission in tables["achievements"]]
    pictured += [(bonus, bonus.TargetValue, 1) for bonus in tables["time_bonuses"] if bonus.TargetType != 0]
    for row, group, quantity in pictured:
        packs = tables["item_packs"].where("GroupId", group)
        if len(packs) > 1 or any(pack.QuantityMax != (quantity or pack.QuantityMin) for pack in packs):
            yield row, f"it shows one thing and may pay another; leave item pack {group} one item and one quantity"


def _goods_by_tier(tables):
    """Each thing that the store sells, with its tier. The passes of all seasons are one thing."""
    yield from ((pack, pack.TierId) for pack in tables["shop_packs"])
    yield from ((veyra, veyra.RequirePriceValue) for veyra in tables["veyras"] if veyra.RequirePriceType == 0)
    yield from ((seasons[0], tier) for tier, seasons in tables["seasons"].by("PassPrice").items())
    yield from ((gacha, gacha.TierId) for gacha in tables["gachas"] if gacha.named("Category") != BOX_GACHA)


def _tiers_pick_their_goods(tables):
    firsts = {}
    for goods, tier in _goods_by_tier(tables):
        if tier > 0 and firsts.setdefault(tier, goods) is not goods:
            yield goods, f"tier {tier} already buys the row at {firsts[tier].place}; give this one a tier of its own"
    for veyra in tables["veyras"]:
        if veyra.RequirePriceType != 0 and veyra.RequirePriceValue in firsts:
            yield veyra, f"orders of tier {veyra.RequirePriceValue} would be taken for this agent; change its price"
    for product, (first, *others) in tables["tiers"].by("AndProductId").items():
        for tier in others:
            yield tier, f'receipts for "{product}" are booked on tier {first.Id}; give it an AndProductId of its own'
    for pack in tables["shop_packs"]:
        shop = tables["shops"].find(pack.ShopId)
        if pack.TierId > 0 and shop and shop.named("Type") not in STORE_SHOPS:
            yield pack, f'a {shop.named("Type")} would take the money and give nothing; leave TierId out'


def _gachas_can_be_drawn(tables):
    for gacha in tables["gachas"]:
        if gacha.named("Category") == BOX_GACHA:
            if tables["tiers"].find(gacha.TierId):
                yield gacha, f"the store would take tier {gacha.TierId} for this box; give it an id that no tier has"
            continue
        prizes = tables["gacha_item_sets"].where("GroupId", gacha.ItemSetsGroupId)
        for item in set(gacha.slots("PickupItem{}")) - {prize.ItemId for prize in prizes}:
            yield gacha, f"it shows item {item}, which group {gacha.ItemSetsGroupId} of gacha_item_sets does not hold"
        stocked = {prize.Rarity for prize in prizes}
        for name, rarity in GACHA_RARITIES.items():
            is_weighted = getattr(gacha, f"RarityWeight{name}") or getattr(gacha, f"BonusRarityWeight{name}")
            if is_weighted and rarity not in stocked:
                yield gacha, f"group {gacha.ItemSetsGroupId} of gacha_item_sets has no prize of rarity {rarity}"


def _prizes_keep_their_word(tables):
    on_panels = {gacha.ItemSetsGroupId for gacha in tables["gachas"] if gacha.named("Category") == PANEL_GACHA}
    for prize in tables["gacha_item_sets"]:
        for item in tables["items"].where("Id", prize.ItemId):
            if prize.Rarity not in (item.Rarity, GACHA_RARITIES["Veyra"]):
                yield prize, f"it would have the odds of another rarity; set Rarity to {item.Rarity}"
            # The button that buys an agent leads to the panel that offers it.
            if item.named("Category") == "VeyraId" and prize.GroupId in on_panels:
                for veyra in tables["veyras"].where("Id", item.Value1):
                    if veyra.named("SaleType") != "Gacha":
                        yield prize, f'nobody could buy agent {veyra.Id} any more; offer one of "SaleType": "Gacha"'


def _gachas_are_shown(tables):
    panels = {shop.EventManagementId for shop in tables["shops"] if shop.named("Type") == "EventShop"}
    always_shown = {}
    for gacha in sorted(tables["gachas"], key=lambda row: (-row.SortPriority, row.Id)):
        if gacha.named("Category") in EVENT_GACHAS and gacha.EventManagementId not in panels:
            yield gacha, "nobody would see it; name an event that has a shop of type EventShop"
        place = gacha.Category, gacha.EventManagementId
        if place in always_shown:
            yield gacha, f"nobody would see it behind the box at {always_shown[place].place}; raise its SortPriority"
        if gacha.named("Category") != PANEL_GACHA and not (gacha.PlayLimit or gacha.EndAt or gacha.ConditionChapterId):
            always_shown.setdefault(place, gacha)
    for pair, gachas in tables["gachas"].by("PairGroup").items():
        if pair and len(gachas) != 2:
            yield gachas[-1], f"a panel offers two draws, and PairGroup {pair} has {len(gachas)}"


def _gachas_tell_price_and_odds(tables):
    pages = {}
    for gacha in tables["gachas"]:
        if gacha.PayItemId1 not in (0, *CRYSTALS) and not gacha.PayItemId2:
            yield gacha, "who runs short would see no price; give its pay item as PayItemId2 too"
        if gacha.named("Category") != BOX_GACHA:
            odds = [gacha.ItemSetsGroupId, *(getattr(gacha, f"RarityWeight{name}") for name in GACHA_RARITIES)]
            first_odds, first = pages.setdefault(gacha.ProvideList, (odds, gacha))
            if not gacha.ProvideList:
                yield gacha, "it has no page of odds; set ProvideList"
            elif odds != first_odds:
                yield gacha, f"its page of odds would be that of {first.place}; give it a ProvideList of its own"


def _events_have_their_shops(tables):
    for event in tables["event_managements"]:
        if event.Type and not tables["event_quests"].where("EventManagementId", event.Id):
            yield event, "the button of its feature stands on a quest; add one to content/master/event_quests/"
        if not tables["achievements"].where("EventManagementId", event.Id):
            yield event, "its page of missions would be empty; add some to content/master/achievements/events.json"
        shops = {shop.named("Type") for shop in tables["shops"].where("EventManagementId", event.Id)}
        for kind, shop in (("ExchangeEvent", "ExchangeShop"), ("VoteEvent", "VoteShop")):
            if (event.named("Type") == kind) != (shop in shops):
                yield event, f'"Type": "{kind}" and a shop of type {shop} go together'
    exchanges = [event for event in tables["event_managements"] if event.named("Type") == "ExchangeEvent"]
    for first, event in combinations(exchanges, 2):
        if terms.overlap(first, event):
            yield event, f"the exchange of {first.place} is open on the same days; add the offers to that"
    for shop in tables["shops"]:
        if shop.named("Type") == "VoteShop":
            packs = tables["shop_packs"].where("ShopId", shop.Id)
            sides = [present.PresentShopPackId for present in tables["presents"].where("ShopId", shop.Id)]
            if len(sides) != 2 or sides != [pack.Id for pack in packs]:
                yield shop, "a vote has two sides; give it two packs, and for each a row of presents, in the same order"


RULES = [
    _goods_cost_something,
    _gifts_lie_in_their_shops,
    _prices_can_be_paid,
    _special_packs_lead_somewhere,
    _agents_can_be_won_twice,
    _pictured_packs_are_certain,
    _tiers_pick_their_goods,
    _gachas_can_be_drawn,
    _prizes_keep_their_word,
    _gachas_are_shown,
    _gachas_tell_price_and_odds,
    _events_have_their_shops,
]
