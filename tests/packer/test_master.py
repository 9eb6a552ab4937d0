"""The master table packer, run over the game's own content plus a few faulty rows."""

import json
import shutil
import zipfile
from pathlib import Path

import pytest

from packer import ContentError, catalog, master
from packer.master import source
from packer.master.names import Names
from packer.master.report import Report

REPOSITORY = Path(__file__).resolve().parents[2]
NEW = 987654
ENEMY = {"Id": NEW, "Model": "x", "IngameScale": 1000}
CHAPTER = {"Id": NEW, "UnlockChapterId": "0"}
STAGE = {"Id": NEW, "ChapterId": NEW, "StageNumber": 1, "EnemyGrade": 2, "FloorGroupId": 101}
WEAPON = {"Id": NEW, "AttackCorrectionGround": 1000, "AttackCorrectionAir": 1000}
OFFER = {"GroupId": NEW, "SkillId": NEW, "Weight": 1}
EVENT = {"Id": NEW, "Name": "event_name_cup", "StartAt": "day 1", "EndAt": "last day"}

FAULTS = [
    ({"itmes": []}, 'no table "itmes". Did you mean "items"'),
    ({"items": [{"Id": NEW, "Rarty": 1}]}, 'items/zz.json:2: Item has no column "Rarty". Did you mean "Rarity"'),
    ({"items": [{"Id": NEW, "StackLimit": 1.5}]}, "write a whole number"),
    ({"items": [{"Id": 2**31}]}, "does not fit 32 bits"),
    ({"items": [{"Rarity": 1}]}, 'add "Id"'),
    ({"items": [{"Id": 100003}]}, "already taken at content/master/items/"),
    (
        {"items": [{"Id": NEW, "Name": "no_such_key"}]},
        'there is no text "no_such_key"; add it to content/master/texts/',
    ),
    (
        {"items": [{"Id": NEW, "QuantityGrowth": NEW}]},
        f'there is no {{"GroupId": {NEW}, ...}}; add it to content/master/growths/',
    ),
    ({"items": [{"Id": NEW, "Category": 2, "Value1": 208001}]}, f"set Value1 to {NEW}"),
    ({"shops": [{"Id": NEW, "StartAt": "day 1", "EndAt": "day 30"}]}, "February has no such day"),
    ({"shops": [{"Id": NEW, "StartAt": "8"}]}, 'write a day of the month, "day 8", or a date'),
    ({"shops": [{"Id": NEW, "StartAt": "day 8"}]}, "give both StartAt and EndAt"),
    ({"shops": [{"Id": NEW, "StartAt": "day 22", "EndAt": "last day - 7"}]}, "EndAt would come before StartAt"),
    ({"equipments": [{"Id": NEW}]}, "it has no item"),
    ({"shop_packs": [{"Id": NEW, "ShopId": 51, "TierId": 1}]}, "give this one a tier of its own"),
    ({"tiers": [{"Id": NEW, "AndProductId": "quor.crystals.pouch"}]}, "an AndProductId of its own"),
    ({"tiers": [{"Id": NEW}], "shop_packs": [{"Id": NEW, "ShopId": 71, "TierId": NEW}]}, "give nothing"),
    ({"gachas": [{"Id": NEW, "ItemSetsGroupId": 1, "RarityWeightVeyra": 1}]}, "has no prize of rarity 99"),
    ({"gachas": [{"Id": NEW, "Category": 8, "TierId": 1}]}, "give it an id that no tier has"),
    ({"weapons": [{**WEAPON, "AttackType": 42}]}, "AttackType cannot be 42: there are Shoot 0, Laser 1"),
    ({"weapons": [{**WEAPON, "AttackType": "Malee"}]}, 'AttackType cannot be "Malee"'),
    ({"weapons": [{**WEAPON, "AttackType": ["Melee"]}]}, 'AttackType cannot be ["Melee"]'),
    ({"drop_groups": [{"GroupId": NEW, "Prob": 5000}]}, "Prob is 5000, but can be 1000 at most"),
    ({"exchange_items": [{"Id": NEW, "ToRate": 1}]}, "FromRate is 0, but has to be 1 or more"),
    ({"drop_groups": [{"GroupId": NEW}]}, f"nothing names GroupId {NEW}"),
    ({"disassemblies": [{"BaseItemId": 208001}]}, "BaseItemId 208001 is already taken at content/master/disassemblies"),
    (
        {"api_error_responses": [{"Button1JumpScene": "Hmoe"}]},
        'Button1JumpScene is "Hmoe", but has to be of the form Title|',
    ),
    ({"character_levels": [{"Id": 99, "Level": 24, "Exp": 1}]}, "Exp is less than on the step before"),
    ({"ui_texts": {"Zz": "{0"}}, "a placeholder is written {0}"),
    ({"ui_texts": {"Zz": []}}, "it has no English text"),
    ({"items": [{"Id": NEW, "StackLimit": True}]}, "write a whole number"),
    ({"ui_texts": {"Zz": "<b>Bold"}}, "<b> is opened 1 times and closed 0 times"),
    ({"stages": [{**STAGE, "WeakAttribute": "1;7"}]}, "there are Normal 0, Tree 1"),
    ({"items": [{"Id": NEW, "IsStack": 2}]}, "IsStack is 2, but can be 1 at most"),
    ({"buffs": [{"Id": NEW, "BuffEffectId": "Peirce"}]}, 'Did you mean "Pierce"'),
    ({"buffs": [{"Id": NEW}]}, "give it a BuffEffectId"),
    ({"buffs": [{"Id": NEW, "BuffEffectId": 1015, "ValueB": "often"}]}, 'the Chance of DebuffOnHit: "often" is no int'),
    ({"buffs": [{"Id": NEW, "BuffEffectId": 1015, "ValueA": 1}]}, "ValueA: there is no {"),
    ({"buffs": [{"Id": NEW, "BuffEffectId": 1009, "ValueB": 1}]}, "ValueB means nothing to Pierce"),
    ({"buffs": [{"Id": NEW, "BuffEffectId": 1042, "ValueE": "missing"}]}, "ValueE: there is no asset"),
    ({"buffs": [{"Id": NEW, "BuffEffectId": 1047}]}, "the Template of DeathBomb: it has to be given"),
    ({"trigger_helps": [{"Id": NEW, "BaseImageName": "new", "TopGradientTop": ";#fff"}]}, 'add "newtop_1"'),
    ({"buffs": [{"Id": NEW, "BuffEffectId": "Dodge", "ValueA": 1500}]}, "the Chance of Dodge: 1500 is more than 1000"),
    ({"weapons": [{**WEAPON, "AttackType": "Laser", "AttackTime": 9}]}, "a Laser needs AmmoScale, EffectBeam"),
    ({"weapons": [{**WEAPON, "PhantomLineFix": 900}]}, "nobody could step aside"),
    ({"characters": [ENEMY], "waves": [{"Id": NEW, "CharacterId1": NEW}]}, "set HpGradeGrowth and AttackGradeGrowth"),
    ({"stages": [{**STAGE, "NpcId": 1}]}, "give both NpcId and NpcProb, or neither"),
    ({"weapons": [{"Id": NEW, "AttackCorrectionGround": 1000}]}, 'add "AttackType", "AttackCorrectionAir"'),
    ({"chapters": [{**CHAPTER, "UnlockChapterId": "101;"}]}, 'write numbers separated by ";"'),
    ({"chapters": [CHAPTER], "stages": [{**STAGE, "StageNumber": 2}]}, "StageNumber is 2 and should be 1"),
    ({"chapters": [CHAPTER], "stages": [{**STAGE, "WaveTimes": 1}]}, "set WaveGroupId"),
    ({"stages": [{**STAGE, "HeartDropProb": 9}]}, "its enemies leave no hearts"),
    ({"drop_groups": [{"GroupId": 1, "Prob": 9}]}, "nothing drops"),
    ({"waves": [{"Id": NEW}]}, "nobody comes, and the stage would be won at once"),
    ({"chapters": [CHAPTER], "stages": [{**STAGE, "WaveGroupId": 10112}]}, "a boss waits here"),
    ({"comics": [{"Id": NEW}]}, "no item opens it"),
    (
        {"waves": [{"Id": NEW, "CharacterId8": NEW}], "characters": [{**ENEMY, "Model": "missing"}]},
        f"character {NEW} is no enemy: there is no asset",
    ),
    ({"achievements": [{"Id": NEW, "TargetType": 1, "TargetValueA": NEW}]}, f'TargetValueA: there is no {{"Id": {NEW}'),
    ({"chapters": [{**CHAPTER, "UnlockChapterId": NEW}]}, "it never opens"),
    ({"chapters": [{**CHAPTER, "Number": 2}]}, "no chapter leads to it"),
    ({"chapters": [{**CHAPTER, "Mode": 2}]}, "no event leads to it"),
    ({"shop_packs": [{"Id": NEW, "ShopId": 91, "ShopItemGroupKey": NEW}]}, "it only shows the way"),
    ({"gacha_item_sets": [{"GroupId": 1, "ItemId": 600001}]}, "who has the agent would win nothing"),
    ({"shop_packs": [{"Id": NEW, "ShopId": 51}]}, "it is free, and can be taken without end"),
    ({"shop_packs": [{"Id": NEW, "PurchaseLimit": 1, "PaymentItemId1": 100001}]}, "or neither"),
    ({"shop_packs": [{"Id": NEW, "ShopId": 171, "PurchaseLimit": 1}]}, "type ExchangeShop gives nothing away"),
    ({"chapters": [{**CHAPTER, "RequireAp": 9999}]}, "it costs 9999 Energy, and nobody has more than"),
    ({"characters": [ENEMY]}, "its attacks would come before their motion"),
    ({"characters": [{**ENEMY, "IngameScale": 2}]}, "counts thousandths; write 2000 for 2"),
    ({"chapters": [{**CHAPTER, "Number": 3}]}, "its Number has to be above that of the chapter before"),
    ({"chapters": [{**CHAPTER, "Number": 9}]}, "its first win brings nothing"),
    (
        {"chapters": [CHAPTER], "stages": [STAGE, {**STAGE, "Id": NEW + 1, "StageNumber": 2, "PreScenarioId": 1}]},
        "no scene is played here; move the PreScenarioId to stage 1",
    ),
    (
        {
            "chapters": [{**CHAPTER, "UnlockChapterId": "1075"}],
            "stages": [{**STAGE, "PreScenarioId": NEW}],
            "scenarios": [{"Id": NEW, "Attribute": 1, "GroupId": 1, "OrderId": 99}],
        },
        "unseen; give it a GroupId of its own",
    ),
    ({"scenarios": [{"Id": NEW, "Script": "x"}]}, 'its picture in the story list: there is no {"Keyname": "x"'),
    ({"event_quest_levels": [{"Id": NEW, "ChapterId": 101}]}, 'would be in the story; add "Mode": "Event"'),
    (
        {"event_quest_levels": [{"Id": NEW, "ChapterId": 3001, "EventItemicon1": "icons/coin;98003"}]},
        "it shows item 98003, which no stage drops",
    ),
    ({"event_quest_levels": [{"Id": NEW, "EventItemicon1": "icons/coin"}]}, 'a tap on "icons/coin" would tell nothing'),
    (
        {"skill_selects": [{**OFFER, "SkillId": {"Id": NEW, "BuffId": {"BuffEffectId": "Dodge", "Category": 10120}}}]},
        "it would share the stack of the skill at content/master/skills/level_up.json",
    ),
    ({"login_bonuses": [{"Day": 9}]}, "Day is 9 and should be 1"),
    ({"season_rewards": [{"Id": NEW, "SeasonId": NEW, "Step": 2}]}, "Step is 2 and should be 1"),
    (
        {"equipments": [{"Id": NEW, "LimitLevel": 99, "EquipmentLevel": 1}]},
        '"Level": 99, ...} to content/master/equipm',
    ),
    ({"ability_specs": [{"AbilityId": 101, "Level": 6}]}, "upgrades would be free"),
    ({"item_packs": [{"GroupId": NEW, "ItemId": 100001, "QuantityMin": 2, "QuantityMax": 1}]}, "above QuantityMax"),
    ({"item_packs": [{"GroupId": NEW}]}, f"nothing can be drawn from group {NEW}"),
    ({"shop_packs": [{"Id": NEW, "PaymentItemId2": 120001}]}, "nobody can pay with item 120001"),
    ({"veyras": [{"Id": NEW}]}, "anybody can take this agent for nothing"),
    (
        {
            "event_quests": [
                {"Id": NEW, "TimeLimitMax": 2, "PaymentTimeLimitItemId": 100002, "PaymentTimeLimitItemQuantity1": 20}
            ]
        },
        "further play 2 is free; set PaymentTimeLimitItemId and PaymentTimeLimitItemQuantity4",
    ),
    ({"gachas": [{"Id": NEW, "ItemSetsGroupId": 1, "PickupItem2": 600001}]}, "it shows item 600001, which group 1"),
    ({"gachas": [{"Id": NEW}]}, "nobody would see it behind the box at content/master/gachas/treasure_boxes.json"),
    ({"gachas": [{"Id": NEW, "Category": 5}]}, "nobody would see it; name an event that has a shop of type EventShop"),
    ({"gachas": [{"Id": NEW, "PayItemId1": 98005}]}, "who runs short would see no price"),
    ({"gachas": [{"Id": NEW, "PairGroup": 1}]}, "a panel offers two draws, and PairGroup 1 has 3"),
    ({"gacha_item_sets": [{"GroupId": 1, "ItemId": 110001, "Rarity": 5}]}, "the odds of another rarity"),
    ({"gacha_item_sets": [{"GroupId": 5, "ItemId": 600001, "Rarity": 99}]}, "nobody could buy agent 1 any more"),
    ({"gachas": [{"Id": NEW, "ProvideList": "gold"}]}, "its page of odds would be that of content/master/gachas"),
    ({"event_managements": [{**EVENT, "Type": "VoteEvent"}]}, "a shop of type VoteShop go together"),
    ({"event_managements": [{**EVENT, "Type": 1}]}, "the button of its feature stands on a quest"),
    ({"event_managements": [{**EVENT, "Type": "ExchangeEvent"}]}, "is open on the same days"),
    ({"event_managements": [EVENT]}, "its page of missions would be empty"),
    ({"shops": [{"Id": NEW, "Type": "VoteShop"}]}, "a vote has two sides"),
    ({"achievements": [{"Id": NEW, "MissionType": "Stamp"}]}, "nobody would see it, since its screen has room for 15"),
    ({"roulettes": [{"Id": NEW, "GroupId": 1}]}, "wheel 1 has 7 panels"),
    ({"special_skills": [{"Id": NEW, "ValueA": 1}]}, "its area has no size"),
    ({"characters": [{**ENEMY, "SpawnTime": 600}]}, "SpawnTime is 600.0, but can be 5 at most"),
    (
        {"texts": {"zz": "{a} or {0}"}, "buffs": [{"Id": NEW, "BuffEffectId": "Pierce", "Description": "zz"}]},
        "zz.json:2: Text zz: {0} would show, since nothing fills the Description at",
    ),
    ({"item_packs": [{"GroupId": 201, "ItemId": 110001, "QuantityMin": 1, "QuantityMax": 1}]}, "may pay another"),
    ({"item_packs": [{"Weight": -1}]}, "it is never negative"),
    ({"growths": [{"Id": 1, "GroupId": NEW, "Level": 1}]}, "ids must ascend"),
    ({"characters": [{**ENEMY, "RespawnCharacter": NEW}]}, "leads back to it"),
    (
        {"walls": [{"Id": NEW, "Attribute": 1}], "wall_groups": [{"GroupId": NEW, "WallId": NEW}]},
        'add a wall with "Attribute": "RightWall"',
    ),
    ({"npcs": [{"Id": NEW, "Type": "Merchant"}]}, "it has nothing to offer; set ValueB"),
    ({"game_constants": [{"Id": 1, "TextKey": "ap_limit", "Value": 1.5}]}, "reads this as a whole number"),
    (
        {"game_constants": [{"Id": 1, "TextKey": "critical_inc_min", "Value": 99999}]},
        "it is above critical_inc_max, at",
    ),
    ({"game_constants": [{"Id": 1, "TextKey": "player_level_limit", "Value": 999}]}, '{"Id": 999, "Level": 999'),
    (
        {
            "characters": [{**ENEMY, "MoveSpeed": 999}],
            "veyras": [{"Id": NEW, "CharacterId": NEW, "InitWeapon": 208001}],
        },
        "set MoveSpeed to 1000",
    ),
    (
        {
            "chapters": [CHAPTER],
            "stages": [{**STAGE, "WaveTimes": 1, "WaveGroupId": NEW, "NpcId": NEW}],
            "wave_groups": [{"GroupId": NEW, "WaveId": NEW, "Weight": 1}],
            "waves": [{"Id": NEW, "Mode": 1, "NpcId": NEW}],
            "npcs": [{"Id": NEW, "Type": 2}],
        },
        "leave it one roulette",
    ),
    (
        {
            "buffs": [{"Id": NEW, "BuffEffectId": 1016}],
            "skills": [{"Id": NEW, "BuffId": NEW}],
            "skill_selects": [OFFER],
        },
        "it would never be offered",
    ),
    (
        {
            "chapters": [CHAPTER],
            "stages": [{**STAGE, "WaveTimes": 1, "WaveGroupId": NEW}],
            "wave_groups": [{"GroupId": NEW, "WaveId": NEW, "Weight": 1}],
            "waves": [{"Id": NEW, "CharacterId3": NEW}],
            "weapons": [{**WEAPON, "AttackType": 10, "ValueC": NEW + 1}],
            "characters": [{**ENEMY, "Weapon2ChainTo": NEW}, {**ENEMY, "Id": NEW + 1, "HpGradeGrowth": NEW}],
            "growths": [{"GroupId": NEW, "Level": 1}],
        },
        f"Character {NEW + 1}: stage {NEW} meets it at grade 2",
    ),
]


class AllButMissing(catalog.AssetIndex):
    def exists(self, address):
        return "missing" not in address


def clips_of(tables):
    """A file for each clip that a row names."""
    columns = [
        (table, column.name)
        for table in tables.values()
        for column in table.schema.columns
        if "clip" in column.attributes
    ]
    return [f"sounds/{getattr(row, column)}.wav" for table, column in columns for row in table]


class Content:
    """A copy of the game's master content, without assets."""

    def __init__(self, folder):
        self.source = folder / "content"
        self.output = folder / "packed"
        shutil.copytree(REPOSITORY / "content" / "master", self.source / "master")
        shutil.copy(REPOSITORY / "content" / master.SETTINGS, self.source)

    def add(self, table, rows):
        file = self.source / "master" / table / "zz.json"
        file.parent.mkdir(exist_ok=True)
        file.write_text(json.dumps(rows, indent=1))

    def pack(self):
        tables = master.read(self.source)
        names = Names(self.source, AllButMissing(catalog.Manifest(REPOSITORY / "content"), clips_of(tables)), tables)
        with Report() as report:
            master.check(names, report)
            master.references.check_that_all_are_named(names, report)
        master.write(self.source, tables, self.output)

    def write_times(self):
        return {str(file.relative_to(self.output)): file.stat().st_mtime_ns for file in self.output.glob("*/*")}


@pytest.fixture
def content(tmp_path):
    return Content(tmp_path)


@pytest.mark.parametrize("additions, message", FAULTS, ids=[message for _, message in FAULTS])
def test_a_fault_is_refused_with_its_remedy(content, additions, message):
    for table, rows in additions.items():
        content.add(table, rows)
    with pytest.raises(ContentError) as refusal:
        content.pack()
    assert message in str(refusal.value)
    assert not content.output.exists()


def test_a_column_given_twice_is_refused(content):
    (content.source / "master/items/zz.json").write_text('[\n{"Id": 1, "Rarity": 1, "Rarity": 2}\n]')
    with pytest.raises(ContentError, match='items/zz.json:2: not valid JSON: "Rarity" is given twice'):
        content.pack()


@pytest.mark.parametrize(
    "setting, value, message",
    [
        (
            "LocalMasters",
            ["local_texts"],
            "json:2: LocalMasters lacks a local table, or names none: local_api_error_responses",
        ),
        ("SaveCipher", {"Passphrase": "x", "NameKey": "short", "NameVector": "x"}, "NameKey needs 16 or 24 or 32"),
    ],
)
def test_settings_without_which_nothing_shows_or_saves_are_refused(content, setting, value, message):
    file = content.source / "framework_settings.json"
    settings = json.loads(file.read_text()) | {setting: value}
    file.unlink()
    file.write_text(json.dumps(settings, indent=1))
    with pytest.raises(ContentError, match=message):
        content.pack()


def test_every_constant_is_insisted_on(content):
    shutil.rmtree(content.source / "master" / "game_constants")
    with pytest.raises(ContentError, match='the game reads "critical_inc"'):
        content.pack()


def test_a_changed_row_rewrites_only_its_table_and_the_archive(content):
    content.pack()
    before = content.write_times()
    content.add("initial_items", [{"ItemId": 100001, "ItemCount": 1}])
    content.pack()

    assert {name for name, _ in content.write_times().items() - before.items()} == {
        "tables/initial_items",
        "server/master.zip",
    }
    assert len(zipfile.ZipFile(content.output / "server" / "master.zip").namelist()) == 95


def test_short_forms_are_expanded(content):
    content.add("ui_texts", {"Zz": 'He said: "a, b]"'})
    content.add("shops", [{"id": NEW, "end_at": "1970-01-02T00:00:00Z", "TargetValue": [8, 9]}])
    content.add("stages", [{**STAGE, "TimeZone": "Night", "WeakAttribute": ["Fire", "Water"]}])
    buff = {"BuffEffectId": "Pierce", "ValueA": 330}
    content.add("skill_selects", [{"GroupId": 1, "Weight": 1, "SkillId": {"Id": NEW, "BuffId": buff}}])
    tables = source.read(content.source / "master", Report())

    [text] = tables["ui_texts"].where("TextKey", "Zz")
    assert text.Ja == text.En == 'He said: "a, b]"'
    shop = tables["shops"].find(NEW)
    assert (shop.EndAt, shop.TargetValue) == (86400, "8;9")
    stage = tables["stages"].find(NEW)
    assert tables["skills"].find(NEW).BuffId == tables["buffs"].find(NEW).Id == NEW
    assert (stage.TimeZone, stage.WeakAttribute) == (2, "2;5")
