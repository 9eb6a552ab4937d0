"""Checks that the rows, texts and assets that a row names exist."""

import re

from . import effects, expected, goods
from .names import CLIP, LOCAL_TEXT, PICTURE, TEXT

# The attributes of a column that names something.
NAMING = {"ref", "text", "local_text", "asset", "clip"}
CHARACTER_ICON_CATEGORIES = ("VeyraId", "SystemVoiceId")
SKILL_POOL = "skill_selects.group_id"
WHEELS = dict.fromkeys(("Roulette", "EventRoulette"), "roulettes.group_id")
ITEM_VALUES = {"EquipmentId": "equipments", "ComicId": "comics", "VeyraId": "veyras", "SystemVoiceId": "system_voices"}
PRIZES = "gacha_item_sets.group_id"
# Columns whose target depends on another column: (table, column, deciding column, {its value or name: target}).
# None stands for all other values.
VARIANT_REFERENCES = [
    ("items", "Value1", "Category", ITEM_VALUES),
    ("veyras", "RequirePriceValue", "RequirePriceType", {0: "tiers"}),
    ("weapons", "ValueC", "AttackType", {"Remote": "effects", "DirectSummon": "characters"}),
    ("specs", "ValueA", "SpecEffectId", {101: "buffs"}),
    ("npcs", "ValueA", "Type", {"Hermit": SKILL_POOL, **WHEELS}),
    ("npcs", "ValueB", "Type", {"Angel": SKILL_POOL, "Devil": SKILL_POOL, "Merchant": "shops", **WHEELS}),
    ("roulettes", "Gift", "GiftType", {"Item": "items", "Skill": "skills"}),
    ("shops", "TargetValue", "TargetType", {"Veyra": "veyras"}),
    ("gachas", "ItemSetsGroupId", "Category", {goods.BOX_GACHA: f"{goods.BOX_PRIZES}.group_id", None: PRIZES}),
    ("achievements", "TargetValueA", "TargetType", {"QuestClear": "chapters"}),
    ("achievements", "TargetValueB", "TargetType", dict.fromkeys(("CollectItem", "SpendItem"), "items")),
    ("time_bonuses", "TargetValue", "TargetType", {"Item": "items", "ItemPack": "item_packs.group_id"}),
]
# Where the game looks for an effect depends on what a weapon uses it for.
EFFECT_PLACES = {
    **dict.fromkeys(("EffectBeam", "EffectAoe", "EffectImpactLanding"), "BulletModel/{}"),
    **dict.fromkeys(("EffectMuzzle", "EffectAttackAnim"), "MuzzleEffectModel/{}"),
}


def _names_a_box(table, row, column):
    """A box gacha's TierId is no tier: it is the id of the offer whose pictures the row holds."""
    return table.name == "gachas" and column.name == "TierId" and row.named("Category") == goods.BOX_GACHA


def check(names, report):
    checker = _Checker(names, report)
    tables = names.tables
    for table in tables.values():
        for column in table.schema.columns:
            if column.attributes.keys() & NAMING:
                for row in table:
                    if not _names_a_box(table, row, column):
                        checker.check_column(row, column)
    for buff in tables["buffs"]:
        for column in effects.columns_of(buff):
            checker.check_column(buff, column)
    for name, column, decider, targets in VARIANT_REFERENCES:
        for row in tables[name]:
            is_named = row.table.columns[decider].enumeration
            if target := targets.get(row.named(decider) if is_named else getattr(row, decider), targets.get(None)):
                checker.check_rows(row, column, target)
    for weapon in tables["weapons"]:
        for column, place in EFFECT_PLACES.items():
            for effect in tables["effects"].where("Id", getattr(weapon, column)):
                checker.check(weapon, column, place, effect.PrefabName)
    for item in tables["items"]:
        is_character = item.named("Category") in CHARACTER_ICON_CATEGORIES
        checker.check(item, "Icon", "CharaIcon/icon_chara_pc{}0000.png" if is_character else PICTURE, item.Icon)
    for level in tables["event_quest_levels"]:
        for preview in level.slots("EventItemicon{}"):
            icon, *item_ids = preview.split(";")
            checker.check(level, "a reward preview", PICTURE, icon)
            for item_id in item_ids:
                checker.check(level, "a reward preview", "items", int(item_id) if item_id.isdecimal() else item_id)
    for wave in tables["waves"]:
        for enemy in filter(None, map(tables["characters"].find, wave.slots("CharacterId{}"))):
            checker.check(wave, f"character {enemy.Id} is no enemy", "EnemyModel/{}", enemy.Model)
    for scene in tables["scenarios"]:
        checker.check(scene, "its picture in the story list", "resource_images.keyname", scene.Script)
    for tip in tables["trigger_helps"]:
        for page in range(1, tip.Pages + 1):
            checker.check(tip, "BaseImageName", "server/web/webview/tips/{}", f"{tip.BaseImageName}{page}")
    checker.check_constants("game_constants", expected.CONSTANTS)
    checker.check_constants("local_game_constants", expected.LOCAL_CONSTANTS)
    for name, column, values in expected.ROWS:
        for value in values:
            checker.check(
                tables[name].folder, "the game's code", _kind(tables[name], tables[name].column(column)), value
            )


def check_that_all_are_named(names, report):
    """To be called when everything that is named has been looked up."""
    for table in names.tables.values():
        for column in table.schema.columns:
            if "named" in column.attributes:
                for value in table.by(column.name).keys() - names.used[_kind(table, column)]:
                    first = table.where(column.name, value)[0]
                    report.error(first, f"nothing names {column.name} {value}, so it never comes into play")


def _kind(table, column):
    return table.name if column.schema_name == "id" else f"{table.name}.{column.schema_name}"


class _Checker:
    def __init__(self, names, report):
        self._names = names
        self._report = report

    def check(self, row, column, kind, name):
        if name != "" and (fault := self._names.fault(kind, name)):
            self._report.error(row, f"{column}: {fault}")

    def check_column(self, row, column):
        attributes = column.attributes
        value = getattr(row, column.name)
        if "ref" in attributes:
            self.check_rows(row, column.name, attributes["ref"], "needed" in attributes and column.type == "int")
        if "text" in attributes:
            self.check(row, column.name, TEXT, value)
            self._check_placeholders(row, column, value)
        if "local_text" in attributes:
            self.check(row, column.name, LOCAL_TEXT, value)
        if "asset" in attributes:
            self.check(row, column.name, attributes["asset"], value)
        if "clip" in attributes:
            self.check(row, column.name, CLIP, value)

    def _check_placeholders(self, row, column, key):
        for text in self._names.tables["texts"].where("TextKey", key):
            if odd := re.search(rf"\{{(?!{column.attributes.get('filled', '')}\}}).*?\}}", text.En):
                self._report.error(text, f"{odd[0]} would show, since nothing fills the {column.name} at {row.place}")

    def check_rows(self, row, column, target, is_needed=False):
        """A column of numbers may name several rows, or none with a 0."""
        name, _, key = target.partition(".")
        value = getattr(row, column)
        if self._names.tables[name].column(key or "id").type == "string":
            self.check(row, column, target, value)
        elif re.fullmatch(r"(-?\d+(;-?\d+)*)?", str(value)):
            for number in map(int, filter(None, str(value).split(";"))):
                if number > 0 or is_needed:
                    self.check(row, column, target, number)
        else:
            self._report.error(row, f'{column} is "{value}"; write numbers separated by ";", without blanks')

    def check_constants(self, name, kinds):
        table = self._names.tables[name]
        for kind, keys in kinds.items():
            for key in keys.split():
                if not (row := next(iter(table.where("TextKey", key)), None)):
                    missing = f'{{"TextKey": "{key}", "Value": ...}}'
                    self._report.error(table.folder, f'the game reads "{key}"; add {missing}')
                elif kind not in expected.VALUE_FORMS:
                    self.check_rows(row, "Value", kind)
                elif not re.fullmatch(expected.VALUE_FORMS[kind], row.Value):
                    fault = f'the game reads this as {kind}, and would take "{row.Value}" for nothing'
                    self._report.error(row, fault)
