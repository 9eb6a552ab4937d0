"""Checks that the rows, texts and assets that a row names exist."""

import json
import re
from collections import defaultdict
from pathlib import PurePosixPath

from . import effects, expected, goods
from .source import TEXT_TABLES, suggestion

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
    ("achievements", "TargetValueB", "TargetType", dict.fromkeys(("CollectItem", "SpendItem"), "items")),
    ("time_bonuses", "TargetValue", "TargetType", {"Item": "items", "ItemPack": "item_packs.group_id"}),
]


def _names_a_box(table, row, column):
    """A box gacha's TierId is no tier: it is the id of the offer whose pictures the row holds."""
    return table.name == "gachas" and column.name == "TierId" and row.named("Category") == goods.BOX_GACHA


def check(tables, assets, report):
    checker = _Checker(tables, assets, report)
    for table in tables.values():
        for column in table.schema.columns:
            if column.attributes:
                for row in table:
                    if not _names_a_box(table, row, column):
                        checker.check_column(row, column)
    for buff in tables["buffs"]:
        for column in effects.columns_of(buff):
            # A buff without its bullet would break off a battle.
            checker.check_column(buff, column, report.error)
    for name, column, decider, targets in VARIANT_REFERENCES:
        for row in tables[name]:
            is_named = row.table.columns[decider].enumeration
            if target := targets.get(row.named(decider) if is_named else getattr(row, decider), targets.get(None)):
                checker.check_rows(row, column, target)
    for item in tables["items"]:
        is_character = item.named("Category") in CHARACTER_ICON_CATEGORIES
        checker.check_asset(item, "Icon", "CharaIcon/icon_chara_pc{}0000.png" if is_character else "{}.png")
    for level in tables["event_quest_levels"]:
        checker.check_previews(level)
    for tip in tables["trigger_helps"]:
        for page in range(1, tip.Pages + 1):
            checker.check_asset(tip, "BaseImageName", f"server/web/webview/tips/{{}}{page}")
    checker.check_constants("game_constants", expected.CONSTANTS)
    checker.check_constants("local_game_constants", expected.LOCAL_CONSTANTS)
    checker.check_fixed_rows()
    checker.check_that_all_are_named()
    checker.check_unique_keys()


class _Checker:
    def __init__(self, tables, assets, report):
        self._tables = tables
        self._assets = assets
        self._report = report
        self._named = defaultdict(set)
        self._clips = {PurePosixPath(path).stem for path in assets.paths if path.endswith(".wav")}

    def check_column(self, row, column, on_missing_asset=None):
        attributes = column.attributes
        if "ref" in attributes:
            self.check_rows(row, column.name, attributes["ref"], "needed" in attributes and column.type == "int")
        if "text" in attributes:
            self._check_text(row, column.name, ("texts", "local_texts"))
        if "local_text" in attributes:
            self._check_text(row, column.name, ("local_texts",))
        if "asset" in attributes:
            self.check_asset(row, column.name, attributes["asset"], on_missing_asset)
        if "clip" in attributes:
            self._check_clip(row, column.name)

    def check_rows(self, row, column, target, is_needed=False):
        name, _, key_name = target.partition(".")
        table = self._tables[name]
        key = table.column(key_name or "id")
        value = getattr(row, column)

        if key.type == "string":
            wanted = [value] if value else []
        elif re.fullmatch(r"(-?\d+(;-?\d+)*)?", str(value)):
            wanted = [number for number in map(int, filter(None, str(value).split(";"))) if number > 0 or is_needed]
        else:
            self._report.error(row, f'{column} is "{value}"; write numbers separated by ";", without blanks')
            return
        self._named[name, key.name].update(wanted)
        for each in wanted:
            if not table.where(key.name, each):
                missing = f'{{"{key.name}": {json.dumps(each)}, ...}}'
                self._report.error(row, f"{column} names a row that does not exist; add {missing} to {table.folder}")

    def check_previews(self, level):
        for preview in level.slots("EventItemicon{}"):
            icon, *item_ids = preview.split(";")
            if not self._assets.exists(f"{icon}.png"):
                self._report.warning(level, f'a reward preview has the icon "{icon}", which does not exist')
            for item_id in item_ids:
                if not item_id.isdecimal() or not self._tables["items"].find(int(item_id)):
                    self._report.error(level, f'a reward preview names item "{item_id}", which does not exist')

    def check_asset(self, row, column, patterns, on_missing=None):
        if not (value := getattr(row, column)):
            return
        for choices in patterns.split(";"):
            addresses = [choice.format(value) for choice in choices.split("|")]
            if not any(map(self._assets.exists, addresses)):
                files = " or ".join(f"content/{self._assets.manifest.stems_of(each)[0]}.*" for each in addresses)
                (on_missing or self._report.warning)(row, f"{column} names an asset that does not exist; add {files}")

    def check_constants(self, name, kinds):
        table = self._tables[name]
        for kind, keys in kinds.items():
            for key in keys.split():
                if rows := table.where("TextKey", key):
                    self._check_constant(rows[0], kind)
                else:
                    missing = f'{{"TextKey": "{key}", "Value": ...}}'
                    self._report.error(table.folder, f'the game reads "{key}"; add {missing}')

    def check_fixed_rows(self):
        for name, column, values in expected.ROWS:
            table = self._tables[name]
            self._named[name, column].update(values)
            for value in values:
                if not table.where(column, value):
                    self._report.error(table.folder, f'the game\'s code names {{"{column}": {value}, ...}}; add it')

    def check_that_all_are_named(self):
        for table in self._tables.values():
            for column in table.schema.columns:
                if "named" in column.attributes:
                    for value in table.by(column.name).keys() - self._named[table.name, column.name]:
                        first = table.where(column.name, value)[0]
                        self._report.error(first, f"nothing names {column.name} {value}, so it never comes into play")

    def check_unique_keys(self):
        for name in (*TEXT_TABLES, "game_constants", "local_game_constants"):
            for first, *repeats in self._tables[name].by("TextKey").values():
                for row in repeats:
                    self._report.warning(row, f"the key is already defined at {first.place}; delete one of the two")

    def _check_constant(self, row, kind):
        if kind in expected.VALUE_FORMS:
            if not re.fullmatch(expected.VALUE_FORMS[kind], row.Value):
                self._report.error(row, f'the game reads this as {kind}, and would take "{row.Value}" for nothing')
        else:
            self.check_rows(row, "Value", kind)

    def _check_text(self, row, column, table_names):
        key = getattr(row, column)
        if key and not any(self._tables[name].where("TextKey", key) for name in table_names):
            folder = self._tables[table_names[0]].folder
            self._report.error(row, f'{column} is a text key without a text; add "{key}": "..." to {folder}')

    def _check_clip(self, row, column):
        clip = getattr(row, column)
        if clip and clip not in self._clips:
            self._report.warning(row, f'content/sounds/ has no clip "{clip}".{suggestion(clip, self._clips)}')
