"""The traps: content that breaks one of these rules would fail silently in play, or hang a battle."""

import re
from itertools import chain, pairwise
from operator import attrgetter

from . import goods, terms, texts
from .columns import SMALLEST_THOUSANDTHS
from .source import suggestion

SLOWEST_AGENT = 1000
# The missions that a screen has places for.
MISSION_PLACES = {"CumulativeDailyPoints": 5, "Stamp": 15, "StampBox": 4}
WHEEL_PANELS = 6
BOSSES = set(range(2001, 3000))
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


def waves_of(tables, stage):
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
        for wave in waves_of(tables, stage):
            ids += wave.slots("CharacterId{}")
        reason = f"stage {stage.Id} meets it at grade {stage.EnemyGrade}"
        for enemy in _reachable(tables["characters"], ids, lambda row: _offspring(tables, row)):
            yield from _missing_levels(tables, enemy, GRADE_GROWTHS, stage.EnemyGrade, reason)


def _enemies_grow(tables):
    for enemy in _found(
        tables["characters"], {enemy for wave in tables["waves"] for enemy in wave.slots("CharacterId{}")}
    ):
        if missing := [column for column in STAT_GROWTHS if not getattr(enemy, column)]:
            yield enemy, f"it would be no stronger in later stages; set {' and '.join(missing)}"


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
        if weapon.PhantomLineFix > weapon.PhantomLineInterval:
            yield weapon, "nobody could step aside; let PhantomLineFix end before PhantomLineInterval"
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
            near = suggestion(model, tables["prefab_configurations"].by("Prefab"))
            yield row, f"its attacks would come before their motion; add {missing} to prefab_configurations/.{near}"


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


def _offered_skills_keep_apart(tables):
    """Of one category, only the highest priority counts, and up to its StackCount."""
    firsts = {}
    offered = {row.SkillId for row in tables["skill_selects"]}
    for skill in _found(tables["skills"], sorted(offered)):
        for buff in _found(tables["buffs"], [skill.BuffId]):
            first = firsts.setdefault((buff.Category, buff.Priority), skill)
            if first is not skill:
                yield buff, f"it would share the stack of the skill at {first.place}; give it a Category of its own"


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


def _quests_have_event_chapters(tables):
    for level in tables["event_quest_levels"]:
        for chapter in tables["chapters"].where("Id", level.ChapterId):
            if chapter.named("Mode") != "Event":
                yield chapter, 'it belongs to a quest, but would be in the story; add "Mode": "Event"'


def _story_chapters(tables):
    """By mode."""
    quests = tables["event_quest_levels"].by("ChapterId")
    for chapters in tables["chapters"].by("Mode").values():
        yield [chapter for chapter in chapters if chapter.named("Mode") != "Event" and chapter.Id not in quests]


def _story_chapters_are_in_order(tables):
    for chapters in _story_chapters(tables):
        for before, chapter in pairwise(chapters):
            if chapter.Number <= before.Number:
                yield chapter, f"its Number has to be above that of the chapter before it, at {before.place}"


def _story_chapters_are_rewarded(tables):
    for chapter in chain.from_iterable(_story_chapters(tables)):
        key = f"android_achievement_chapter{chapter.Id}"
        if chapter.Number and not tables["game_constants"].where("TextKey", key):
            missing = f'{{"TextKey": "{key}", "Value": ...}}'
            yield chapter, f"no achievement goes with it; add {missing} to content/master/game_constants/services.json"
        if chapter.Number and not tables["chapter_clear_rewards"].where("ChapterId", chapter.Id):
            missing = f'{{"ChapterId": {chapter.Id}, ...}}'
            yield chapter, f"its first win brings nothing; add {missing} to content/master/chapter_clear_rewards.json"


def _scenes_are_played(tables):
    for chapter in tables["chapters"]:
        stages = tables["stages"].where("ChapterId", chapter.Id)
        for column, played in (("PreScenarioId", stages[:1]), ("PostScenarioId", stages[-1:])):
            for stage in stages:
                if getattr(stage, column) and stage not in played:
                    yield stage, f"no scene is played here; move the {column} to stage {played[0].StageNumber}"


def _scenes_open_in_order(tables):
    """The latest scene that a player saw of a group opens all before it in the story list."""
    chapters = {}
    for stage in tables["stages"]:
        chapters |= dict.fromkeys((stage.PreScenarioId, stage.PostScenarioId), stage.ChapterId)
    played = [scene for scene in tables["scenarios"] if scene.Id in chapters]
    for before, scene in pairwise(sorted(played, key=attrgetter("Attribute", "GroupId", "OrderId"))):
        needed = _reachable(tables["chapters"], [chapters[scene.Id]], lambda row: _numbers(row.UnlockChapterId))
        is_one_group = (before.Attribute, before.GroupId) == (scene.Attribute, scene.GroupId)
        if is_one_group and chapters[before.Id] not in (chapter.Id for chapter in needed):
            yield scene, f"it would open the scene at {before.place} unseen; give it a GroupId of its own"


def _previews_are_true(tables):
    for level in tables["event_quest_levels"]:
        groups = {stage.DropGroupId for stage in tables["stages"].where("ChapterId", level.ChapterId)}
        drops = [drop for group in groups for drop in tables["drop_groups"].where("GroupId", group)]
        packs = [pack for drop in drops for pack in tables["item_packs"].where("GroupId", drop.ItemPackGroupId)]
        won = {row.ItemId for row in drops + packs}
        for preview in level.slots("EventItemicon{}"):
            if ";" not in preview:
                yield level, f'a tap on "{preview}" would tell nothing; add the id of its item: "{preview};98001"'
            for item in _numbers(preview.partition(";")[2]) - won:
                yield level, f"it shows item {item}, which no stage drops; add it to a drop group of the chapter"


def _stages_are_whole(tables):
    for stage in tables["stages"]:
        if stage.WaveTimes > 0 and _number(stage.WaveGroupId) == 0:
            yield stage, "it has waves but nothing to draw them from; set WaveGroupId"
        if (stage.HeartDropProb or stage.HeartEnemy) and not stage.HeartItemId:
            yield stage, "its enemies leave no hearts; set HeartItemId"
        if not stage.IsBoss and any(BOSSES & set(wave.slots("CharacterId{}")) for wave in waves_of(tables, stage)):
            yield stage, "a boss waits here, and would have no health bar; set IsBoss"
    for drop in tables["drop_groups"]:
        if not (drop.ItemId or drop.ItemPackGroupId):
            yield drop, "nothing drops; set ItemId or ItemPackGroupId"
    for wave in tables["waves"]:
        if not (wave.NpcId or wave.slots("CharacterId{}")):
            yield wave, "nobody comes, and the stage would be won at once; set CharacterId1"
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
        visitors = [stage.NpcId, *(wave.NpcId for wave in waves_of(tables, stage) if wave.named("Mode") == "NPC")]
        if sum(visitor in roulettes for visitor in visitors) > 1:
            yield stage, "its spins would be paid wrongly; leave it one roulette, in a wave or as its NpcId"
    for group, panels in tables["roulettes"].by("GroupId").items():
        if len(panels) != WHEEL_PANELS:
            yield panels[0], f"wheel {group} has {len(panels)} panels, and would not turn; give it {WHEEL_PANELS}"


def _screens_have_room(tables):
    for kind, places in MISSION_PLACES.items():
        missions = [mission for mission in tables["achievements"] if mission.named("MissionType") == kind]
        for mission in missions[places:]:
            yield mission, f"nobody would see it, since its screen has room for {places}; take another out"


def _moves_have_their_area(tables):
    for move in tables["special_skills"]:
        if 0 < move.ValueA < SMALLEST_THOUSANDTHS and not move.ValueB:
            yield move, "its area has no size; set ValueB"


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
    for low in tables["game_constants"]:
        for high in tables["game_constants"].where("TextKey", low.TextKey.replace("_min", "_max")):
            if "_min" in low.TextKey and _constant(tables, low.TextKey) > _constant(tables, high.TextKey):
                yield low, f"it is above {high.TextKey}, at {high.place}"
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


def _comics_can_be_owned(tables):
    brought = {item.Value1 for item in tables["items"] if item.named("Category") == "ComicId"}
    for comic in tables["comics"]:
        if comic.Id not in brought:
            missing = f'{{"Category": "ComicId", "Value1": {comic.Id}, ...}}'
            yield comic, f"no item opens it; add {missing} to content/master/items/comics.json"


def _draws_have_a_chance(tables):
    for table in tables.values():
        if {"GroupId", "Weight"} <= table.columns.keys() and table.name != goods.BOX_PRIZES:
            for group, rows in table.by("GroupId").items():
                if not any(row.Weight for row in rows):
                    yield rows[0], f"nothing can be drawn from group {group}; give its rows a Weight"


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
    _enemies_grow,
    _agents_can_fight,
    _chains_end,
    _attacks_can_hit,
    _attacks_are_timed,
    _equipment_is_whole,
    _skills_can_be_offered,
    _offered_skills_keep_apart,
    _pools_name_a_skill_once,
    _chapters_can_be_entered,
    _quests_have_event_chapters,
    _story_chapters_are_in_order,
    _story_chapters_are_rewarded,
    _scenes_are_played,
    _scenes_open_in_order,
    _previews_are_true,
    _stages_are_whole,
    _visitors_have_an_offer,
    _roulettes_can_be_settled,
    _screens_have_room,
    _moves_have_their_area,
    _wall_groups_are_closed,
    _levels_are_complete,
    _levels_have_their_prices_and_values,
    *goods.RULES,
    _items_have_their_quantities,
    _ranges_are_in_order,
    _comics_can_be_owned,
    _draws_have_a_chance,
    texts.are_readable,
    _tips_have_their_texts,
]
