"""The traps: content that breaks one of these rules would fail silently in play, or hang a battle."""

import re
from itertools import pairwise
from operator import attrgetter

from . import terms, texts
from .source import LANGUAGES, TEXT_TABLES

SLOWEST_AGENT = 1000
GACHA_RARITIES = {"R1": 1, "R2": 2, "R3": 3, "R4": 4, "R5": 5, "Veyra": 99}
# Shops whose packs the store may sell for money.
STORE_SHOPS = """
    ResoucePack SeasonPass TreasureBox CrystalShop SpecialPack DailyPack WeeklyPack PaidStoneShop EventShop VeyraShop
    ADSkip
""".split()
# What the attacks cannot do without.
ATTACKS = {
    "Shoot": "AmmoModel AmmoScale AmmoSpeed AttackRange",
    "Laser": "AmmoScale EffectBeam AttackTime AttackRange",
    "Range": "EffectAoe AttackTime DamageInterval DamageAngle AttackRange",
    "Remote": "AmmoModel AmmoScale AmmoSpeed DamageRange",
    "Melee": "AttackRange CloseCombatAngle",
    "Rush": "AttackRange AmmoSpeed CloseCombatAngle",
    "JumpTread": "AttackRange AmmoSpeed DamageRange",
    "RangeSpecialAttack": "AmmoModel AmmoScale AttackRange",
    "AreaDamage": "EffectAoe AttackTime DamageInterval",
    "SpreadShoot": "AmmoModel AmmoModel2 AmmoScale AmmoSpeed AttackRange",
    "DirectSummon": "AttackRange ValueC",
}
STAT_GROWTHS = ("HpGradeGrowth", "AttackGradeGrowth")
GRADE_GROWTHS = (*STAT_GROWTHS, "CollisionAttackGradeGrowth")
LEVEL_GROWTHS = ("HpLevelGrowth", "AttackLevelGrowth", "CollisionAttackLevelGrowth")
EQUIPMENT_LADDERS = ("EquipmentLevel", "AtkGrowth", "HpGrowth")
BOX_GACHA = "BoxEventGacha"
BOX_PRIZES = "box_gacha_item_sets"


def check(tables, report):
    for rule in RULES:
        for place, message in rule(tables):
            report.error(place, message)


def _number(text):
    """The first number of a list, or 0."""
    first = text.split(";")[0]
    return int(first) if first.isdecimal() else 0


def _constant(tables, key):
    return next((_number(row.Value) for row in tables["game_constants"].where("TextKey", key)), 0)


def _found(table, ids):
    return filter(None, map(table.find, ids))


def _growths_ascend(tables):
    for before, row in pairwise(tables["growths"]):
        if (row.GroupId, row.Level) < (before.GroupId, before.Level):
            yield row, 'ids must ascend with (GroupId, Level); leave "Id" out of all growth rows'


def _missing_levels(tables, row, columns, level, reason):
    """The curves and price lists among the row's columns that end below a level which play can reach."""
    for column in columns:
        group = getattr(row, column)
        ladder = tables[row.table.columns[column].attributes["ref"].split(".")[0]]
        if group > 0 and not any(step.Level == level for step in ladder.where("GroupId", group)):
            missing = f'{{"GroupId": {group}, "Level": {level}, ...}}'
            yield row, f"{reason}, but its {column} has no such level; add {missing} to {ladder.folder}"


def _waves_of(tables, stage):
    members = tables["wave_groups"].where("GroupId", _number(stage.WaveGroupId))
    return list(_found(tables["waves"], (member.WaveId for member in members)))


def _offspring(tables, character):
    """The ids of the characters that this one brings into the field."""
    yield character.RespawnCharacter
    carried = [character.VanishWeapon, *character.slots(r"Weapon{}(ChainTo2?)?")]
    set_off = attrgetter("ChildWeapon", "ChainToWeapon", "SlaveWeapon")
    for weapon in _reachable(tables["weapons"], carried, set_off):
        yield weapon.ChildCharacter
        if weapon.named("AttackType") == "DirectSummon":
            yield weapon.ValueC


def _reachable(table, ids, successors):
    rows = {}
    pending = list(ids)
    while pending:
        row = table.find(pending.pop())
        if row and row.Id not in rows:
            rows[row.Id] = row
            pending.extend(successors(row))
    return rows.values()


def _enemies_have_their_grades(tables):
    for stage in tables["stages"]:
        floors = tables["floor_groups"].where("GroupId", stage.FloorGroupId)
        gimmicks = _found(tables["object_gimmicks"], (floor.ObjectGimmickId for floor in floors))
        ids = [gimmick.ValueA for gimmick in gimmicks]
        for wave in _waves_of(tables, stage):
            ids += wave.slots("CharacterId{}")
        reason = f"stage {stage.Id} meets it at grade {stage.EnemyGrade}"
        for enemy in _reachable(tables["characters"], ids, lambda row: _offspring(tables, row)):
            yield from _missing_levels(tables, enemy, GRADE_GROWTHS, stage.EnemyGrade, reason)


def _agents_can_fight(tables):
    for character in _found(tables["characters"], (veyra.CharacterId for veyra in tables["veyras"])):
        if character.MoveSpeed < SLOWEST_AGENT:
            yield character, f"agents move in whole units per second; set MoveSpeed to {SLOWEST_AGENT} or more"
        for column in STAT_GROWTHS:
            if getattr(character, column) < 1:
                yield character, f"set {column}: without it an agent's stat is 0"
        for columns, limit in ((GRADE_GROWTHS, "veyra_grade_limit"), (LEVEL_GROWTHS, "character_level_limit")):
            top = _constant(tables, limit)
            yield from _missing_levels(tables, character, columns, top, f"{limit} lets an agent reach {top}")


def _chains_end(tables):
    chains = [
        ("characters", "RespawnCharacter"),
        ("equipments", "NextEquipment"),
        ("achievements", "UnlockAchievementId"),
    ]
    for name, column in chains:
        for row in tables[name]:
            follow = attrgetter(column)
            if row in _reachable(tables[name], [follow(row)], lambda next_row: [follow(next_row)]):
                yield row, f"its {column} chain leads back to it; end the chain with 0"


def _attacks_can_hit(tables):
    for weapon in tables["weapons"]:
        attack = weapon.named("AttackType")
        if missing := [column for column in ATTACKS[attack].split() if not getattr(weapon, column)]:
            yield weapon, f"a {attack} needs {', '.join(missing)}"
    for character in tables["characters"]:
        slots = [slot for slot in range(1, 6) if getattr(character, f"Weapon{slot}")]
        if len(slots) > 1 and not all(getattr(character, f"Weapon{slot}Weight") for slot in slots):
            yield character, "it never uses one of its weapons; give each a weight"
        if character.MoveSpeed == 0 and character.named("MoveType") != "Stay":
            yield character, 'it cannot move; set MoveSpeed, or "MoveType": "Stay"'


def _attacks_are_timed(tables):
    agents = {veyra.CharacterId for veyra in tables["veyras"]}
    models = [(row, row.Model) for row in tables["characters"] if row.Id not in agents]
    models += [(row, row.WeaponModel) for row in tables["equipments"] if row.WeaponModel]
    for row, model in models:
        if not tables["prefab_configurations"].where("Prefab", model):
            missing = f'{{"Prefab": "{model}", "AttackToDelayTime1": ...}}'
            yield row, f"its attacks would come before their motion; add {missing} to prefab_configurations/"


def _equipment_is_whole(tables):
    for item in tables["items"]:
        if item.named("Category") == "EquipmentId" and item.Value1 != item.Id:
            yield item, f"an equipment's item has the equipment's id; set Value1 to {item.Id}"
    for equipment in tables["equipments"]:
        item = tables["items"].find(equipment.Id)
        if not item or item.named("Category") != "EquipmentId":
            missing = f'{{"Id": {equipment.Id}, "Category": "EquipmentId", "Value1": {equipment.Id}, ...}}'
            yield equipment, f"it has no item; add {missing} to content/master/items/"
        if not tables["disassemblies"].where("BaseItemId", equipment.Id):
            missing = f'{{"BaseItemId": {equipment.Id}, ...}}'
            yield equipment, f"it cannot be taken apart; add {missing} to content/master/disassemblies.json"
        if equipment.ValueType1 and not tables["buff_priorities"].find(equipment.ValueType1):
            missing = f'{{"Id": {equipment.ValueType1}, "Priority": ...}}'
            yield equipment, f"automatic equipping cannot rank its buff; add {missing} to buff_priorities.json"
        if equipment.named("Type") == "Weapon" and not equipment.slots("(Long|Short)WeaponId"):
            yield equipment, "an agent could not attack with it; set LongWeaponId or ShortWeaponId"


def _effect_of(tables, skill):
    spec = tables["specs"].find(skill.SpecId)
    buffs = _found(tables["buffs"], (skill.BuffId, _number(spec.ValueA) if spec else 0))
    return next((buff.BuffEffectId for buff in buffs if buff.BuffEffectId), 0)


def _skills_can_be_offered(tables):
    for skill in tables["skills"]:
        if not skill.BuffId and not skill.SpecId:
            yield skill, "it does nothing; set BuffId or SpecId"
    pooled = [row.SkillId for row in tables["skill_selects"]]
    pooled += [row.Gift for row in tables["roulettes"] if row.named("GiftType") == "Skill"]
    for skill in _found(tables["skills"], pooled):
        effect_id = _effect_of(tables, skill)
        effect = tables["buff_effects"].find(effect_id)
        if not effect_id:
            yield skill, "it would never be offered; give it a buff that has a BuffEffectId"
        elif not effect or not effect.slots("WeaponCategory{}"):
            missing = f'{{"Id": {effect_id}, "WeaponCategory1": 1, "WeaponCategory2": 2, ...}}'
            yield skill, f"it would never be offered; add {missing} to content/master/buff_effects/"


def _pools_name_a_skill_once(tables):
    for group, rows in tables["skill_selects"].by("GroupId").items():
        firsts = {}
        for row in rows:
            if firsts.setdefault(row.SkillId, row) is not row:
                yield row.place, f"skill {row.SkillId} is already in pool {group}, at {firsts[row.SkillId].place}"


def _numbers(text):
    return {int(number) for number in text.split(";") if number.isdecimal()}


def _chapters_can_be_entered(tables):
    closed = {chapter: _numbers(chapter.UnlockChapterId) for chapter in tables["chapters"]}
    while opened := [chapter for chapter in closed if not closed[chapter] & {other.Id for other in closed}]:
        for chapter in opened:
            del closed[chapter]
    for chapter in closed:
        yield chapter, "it never opens, as the chapters to win first wait for each other; change its UnlockChapterId"

    most_energy = max((level.ActionPoint for level in tables["player_levels"]), default=0)
    for chapter in tables["chapters"]:
        if not tables["stages"].where("ChapterId", chapter.Id):
            yield chapter, f'it has no stage; add {{"ChapterId": {chapter.Id}, ...}} to content/master/stages/'
        if chapter.RequireAp > most_energy:
            yield chapter, f"it costs {chapter.RequireAp} Energy, and nobody has more than {most_energy}"
        if chapter.named("Mode") != "Event":
            if chapter.Number > 1 and chapter.UnlockChapterId == "0":
                yield chapter, "no chapter leads to it; let UnlockChapterId name the one before"
        elif not tables["event_quest_levels"].where("ChapterId", chapter.Id):
            missing = f'{{"ChapterId": {chapter.Id}, ...}}'
            yield chapter, f"no event leads to it; add {missing} to content/master/event_quest_levels/"


def _stages_can_be_cleared(tables):
    for stage in tables["stages"]:
        if stage.WaveTimes > 0 and _number(stage.WaveGroupId) == 0:
            yield stage, "it has waves but nothing to draw them from; set WaveGroupId"
    for wave in tables["waves"]:
        if (wave.named("Mode") == "NPC") != (wave.NpcId > 0):
            yield wave, 'a visitor needs both "Mode": "NPC" and an NpcId'


def _visitors_have_an_offer(tables):
    for npc in tables["npcs"]:
        offer = "ValueB" if npc.named("Type") in ("Angel", "Devil", "Merchant") else "ValueA"
        if not getattr(npc, offer):
            yield npc, f"it has nothing to offer; set {offer}"


def _roulettes_can_be_settled(tables):
    roulettes = {npc.Id for npc in tables["npcs"] if npc.named("Type") in ("Roulette", "EventRoulette")}
    # The client reports only its latest spin counts, so the server could not tell two wheels of one stage apart.
    for stage in tables["stages"]:
        visitors = [stage.NpcId, *(wave.NpcId for wave in _waves_of(tables, stage) if wave.named("Mode") == "NPC")]
        if sum(visitor in roulettes for visitor in visitors) > 1:
            yield stage, "its spins would be paid wrongly; leave it one roulette, in a wave or as its NpcId"


def _wall_groups_are_closed(tables):
    for group, members in tables["wall_groups"].by("GroupId").items():
        sides = {wall.Attribute for wall in _found(tables["walls"], (member.WallId for member in members))}
        for name, side in tables["walls"].columns["Attribute"].enumeration.numbers.items():
            if side not in sides:
                yield members[0].place, f'wall group {group} is open; add a wall with "Attribute": "{name}"'


def _levels_are_complete(tables):
    ladders = [
        ("player_levels", ("Id", "Level"), 1, "player_level_limit"),
        ("character_levels", ("Id",), 1, "character_level_limit"),
        ("veyra_grades", ("Grade",), 2, "veyra_grade_limit"),
    ]
    for name, columns, first, limit in ladders:
        table = tables[name]
        for level in range(first, _constant(tables, limit) + 1):
            if not any(getattr(row, columns[-1]) == level for row in table.where(columns[0], level)):
                missing = ", ".join(f'"{column}": {level}' for column in columns)
                yield table.folder, f"{limit} lets play get this far; add {{{missing}, ...}}"


def _levels_have_their_prices_and_values(tables):
    for equipment in tables["equipments"]:
        top = equipment.LimitLevel
        if top > 1:
            yield from _missing_levels(tables, equipment, EQUIPMENT_LADDERS, top, f"LimitLevel lets it reach {top}")
    top = _constant(tables, "player_level_limit")
    for item in tables["items"]:
        yield from _missing_levels(tables, item, ["QuantityGrowth"], top, f"player_level_limit lets play reach {top}")
    upgrades, prices = len(tables["ability_specs"].rows), len(tables["ability_levels"].rows)
    if prices < upgrades:
        missing = f'{{"Times": {prices}, "RequireGold": ...}}'
        yield tables["ability_levels"].folder, f"the last of {upgrades} ability upgrades would be free; add {missing}"


def _goods_cost_something(tables):
    offers = [(pack, "PaymentItemId", "PurchaseLimit") for pack in tables["shop_packs"]]
    offers += [(gacha, "PayItemId", "PlayLimit") for gacha in tables["gachas"]]
    for offer, payment, limit in offers:
        if not (offer.AdsenseTimes or offer.TierId or offer.slots(payment + "{}") or getattr(offer, limit)):
            yield offer, f"it is free, and can be taken without end; set {payment}1, TierId, AdsenseTimes or {limit}"
    for quest in tables["event_quests"]:
        if quest.TimeLimitMax and not (quest.PaymentTimeLimitItemId and quest.PaymentTimeLimitItemQuantity1):
            yield quest, "further plays are free; set PaymentTimeLimitItemId and PaymentTimeLimitItemQuantity1"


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


def _items_have_their_quantities(tables):
    for table in tables.values():
        for name in (name for name, column in table.columns.items() if column.attributes.get("ref") == "items"):
            stem, number = re.fullmatch(r"(.*?)(?:Id)?(\d*)", name).groups()
            quantities = {f"{stem}{word}{number}" for word in ("Quantity", "QuantityMin", "Num", "Count")}
            for quantity in quantities & table.columns.keys():
                for row in table:
                    if (getattr(row, name) > 0) != (getattr(row, quantity) > 0):
                        yield row, f"give both {name} and {quantity}, or neither"


def _ranges_are_in_order(tables):
    for ranks in tables["clear_rank_infos"]:
        if not ranks.ConditionsS <= ranks.ConditionsA <= ranks.ConditionsB:
            yield ranks, "a better rank has to be quicker; let ConditionsS, ConditionsA and ConditionsB rise"
    for table in tables.values():
        for low in (name for name in table.columns if re.search("Min|Low$", name)):
            high = low.replace("Min", "Max").replace("Low", "High")
            if high in table.columns:
                for row in table:
                    if getattr(row, low) > getattr(row, high):
                        yield row, f"{low} is above {high}"


def _draws_have_a_chance(tables):
    for table in tables.values():
        if {"GroupId", "Weight"} <= table.columns.keys() and table.name != BOX_PRIZES:
            for group, rows in table.by("GroupId").items():
                if not any(row.Weight for row in rows):
                    yield rows[0], f"nothing can be drawn from group {group}; give its rows a Weight"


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
        stocked = {prize.Rarity for prize in tables["gacha_item_sets"].where("GroupId", gacha.ItemSetsGroupId)}
        for name, rarity in GACHA_RARITIES.items():
            is_weighted = getattr(gacha, f"RarityWeight{name}") or getattr(gacha, f"BonusRarityWeight{name}")
            if is_weighted and rarity not in stocked:
                yield gacha, f"group {gacha.ItemSetsGroupId} of gacha_item_sets has no prize of rarity {rarity}"


def _texts_can_be_read(tables):
    for table in map(tables.get, TEXT_TABLES):
        for row in table:
            for text in {row.values.get(language, "") for language in ("En", *LANGUAGES)}:
                if fault := texts.fault_of(text):
                    yield row, fault


def _tips_have_their_texts(tables):
    for tip in tables["trigger_helps"]:
        for side, colours in (("top", tip.TopGradientTop), ("bottom", tip.BottomGradientTop)):
            for page, colour in enumerate(colours.split(";")):
                key = f"{tip.BaseImageName}{side}_{page}"
                if colour and not tables["texts"].where("TextKey", key):
                    yield tip, f'a page has a colour but no text; add "{key}": "..." to content/master/texts/'


RULES = [
    terms.are_whole,
    _growths_ascend,
    _enemies_have_their_grades,
    _agents_can_fight,
    _chains_end,
    _attacks_can_hit,
    _attacks_are_timed,
    _equipment_is_whole,
    _skills_can_be_offered,
    _pools_name_a_skill_once,
    _chapters_can_be_entered,
    _stages_can_be_cleared,
    _visitors_have_an_offer,
    _roulettes_can_be_settled,
    _wall_groups_are_closed,
    _levels_are_complete,
    _levels_have_their_prices_and_values,
    _goods_cost_something,
    _special_packs_lead_somewhere,
    _agents_can_be_won_twice,
    _items_have_their_quantities,
    _ranges_are_in_order,
    _draws_have_a_chance,
    _pictured_packs_are_certain,
    _tiers_pick_their_goods,
    _gachas_can_be_drawn,
    _texts_can_be_read,
    _tips_have_their_texts,
]
