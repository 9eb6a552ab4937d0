"""What a thrifty player does between two battles, by touch alone and never in the store.

It decides by the account and the tables, which hold nothing here that the screens do not show.
"""

from collections import Counter
from functools import cache, partial
from typing import Callable, NamedTuple

from driver import ROOT, DriveError
from flows import held, part, server_account, skip_story, tap_part
from packer.master import source
from packer.master.report import Report

KEY = 130001
FIRST_DRAW, SPECIAL_BOX = 9, 2
PIECES_PER_FUSION = 3
WEAPON = 0
# What is worth this many times an ordinary upgrade is bought as if it were that much cheaper.
WEAPON_WORTH = LEADER_GRADE_WORTH = 3

# What leads on from greetings, results and tips. Anything else is closed with the back key, which buys nothing.
WAYS_ON = ("getItemButton", "getButton", "neutralButton", "screenButton", "windowButton", "tapButton", "okButton")
TIPS = "tips_dialog"
FRAMES_PER_LOOK = 20
LOOKS_UNTIL_CALM = 3
MOST_LOOKS = 300
OVER_THE_LIST = (270, 700)


@cache
def tables():
    return source.read(ROOT / "content/master", Report())


class Upgrade(NamedTuple):
    buy: Callable
    gold: int
    item: int = 0
    quantity: int = 0
    worth: int = 1


def party(account):
    agents = {agent["id"]: agent for agent in account["veyras"]}
    return [agents[account["party"][f"user_veyra_id_{place}"]] for place in (1, 2)]


def shows(game, name):
    """Costs a fraction of `game.find`, which counts over an hour of play."""
    return game.ask("wait", name, 0)["ok"]


def settle(game, calm_looks=LOOKS_UNTIL_CALM):
    """Gets past whatever shows, until a tab has stayed uncovered for so many looks."""
    calm = 0
    for _ in range(MOST_LOOKS):
        game.frames(FRAMES_PER_LOOK)
        tappable = {item["path"].rpartition("/")[2]: item["path"] for item in game.tree() if item["tappable"]}
        calm = calm + 1 if "homeButton" in tappable else 0
        if calm == calm_looks:
            return
        if calm:
            continue
        if "skipView" in tappable:
            skip_story(game)
        elif way_on := next((tappable[name] for name in WAYS_ON if name in tappable), None):
            game.ask("tap", way_on, 1)
        elif any("_dialog/" in path for path in tappable.values()):
            game.back()
        elif len(tappable) == 1:  # A tip points at it.
            game.ask("tap", *tappable.values(), 1)
    raise DriveError(f"stuck in {game.scene()}\nbuttons: {list(tappable.values())}\ntexts: {game.texts()}")


def close_tips(game):
    """Any screen may greet its first visitor with one, a moment after it has opened."""
    game.frames(FRAMES_PER_LOOK * 2)
    while shows(game, TIPS):
        game.ask("tap", f"{TIPS}/popup/dialogRect/closeButton", 1)
        game.frames(FRAMES_PER_LOOK)


def tap_through(game, *names):
    for name in names:
        game.tap(name)
        close_tips(game)


def open_tab(game, name):
    if not shows(game, f"{name}Button/onButtonObject"):
        game.tap(f"footer/{name}Button")
        settle(game)


class Steward:
    def __init__(self, game):
        self.game = game
        self.deeds = Counter()
        self._dressed_from = None

    def run_errands(self):
        """Begins and ends on the home tab."""
        self._collect()
        self._open_boxes()
        self._fuse()
        self._dress()
        while upgrade := self._best_upgrade():
            upgrade.buy()
        open_tab(self.game, "home")

    def _account(self):
        return server_account(self.game)

    def _scroll_and_tap(self, owner, name):
        """Turns the wheel from the top until that part of a list can be tapped."""

        def in_reach():
            item = part(self.game, owner, name)
            return item and item["tappable"] and item["path"]

        if not in_reach():
            self.game.send("wheel", *OVER_THE_LIST, 99)
            self.game.frames(FRAMES_PER_LOOK)
            self.game.until(lambda: in_reach() or not self.game.send("wheel", *OVER_THE_LIST, -1), 60)
            self.game.frames(FRAMES_PER_LOOK)
        self.game.tap(in_reach())

    # Gifts

    def _collect(self):
        for notice, steps in [
            ("mailNoticeObject", ("mailButton", "mailAllReceiveButton")),
            ("dailypackNoticeObject", ("dailypackButton", "packItemFreeButton")),
            ("achieveNoticeObject", ("achievementButton",)),
            ("achieveNoticeObject", ("achievementButton", "dailyQuestToggle", "bulkReceiveButton")),
            ("achieveNoticeObject", ("achievementButton", "achievementToggle", "bulkReceiveButton")),
            ("seasonNoticeObject", ("seasonButton", "freePanel/rewardButton")),
        ]:
            if shows(self.game, notice):
                self._tap_as_far_as_offered(steps)

    def _tap_as_far_as_offered(self, steps):
        for name in steps:
            if not self.game.ask("tap", name, 1)["ok"]:
                break
            close_tips(self.game)
        settle(self.game)

    # Boxes

    def _open_boxes(self):
        while box := self._affordable_box():
            open_tab(self.game, "shop")
            self._scroll_and_tap(box, "playButtonView")
            self.game.tap("footer/buyButton")
            self.game.wait("skipButton")
            self.game.tap("allSkipButton" if self.game.find("allSkipButton") else "skipButton")
            self.game.wait("resultArea")
            tap_part(self.game, "treasure_box_stage", "negativeButton")
            settle(self.game)
            self.deeds["draw"] += 1

    def _affordable_box(self):
        account, gachas = self._account(), tables()["gachas"]
        crystals = account["user"]["free_crystal"]
        if not any(
            record["gacha_id"] == FIRST_DRAW and record["total_play_count"] for record in account["gachas"] or []
        ):
            return crystals >= gachas.find(FIRST_DRAW).PayItemNum1 and "specialTenShotTreasureBox"
        return (held(self.game, KEY) or crystals >= gachas.find(SPECIAL_BOX).PayItemNum2) and "specialTreasureBox"

    # Gear

    def _fuse(self):
        while pieces := self._like_pieces():
            open_tab(self.game, "equip")
            tap_through(self.game, "synthesizeButton")
            for piece in pieces:
                self._scroll_and_tap(f"pieces/piece{piece['id']}", "equipIconButton")
                if piece["equip_user_veyra_id"]:
                    tap_through(self.game, "positiveButton")
            tap_through(self.game, "decisionButton", "backgroundButton", "okButton")
            settle(self.game)
            self.deeds["synthesis"] += 1

    def _like_pieces(self):
        pieces = sorted(self._account()["equipments"], key=lambda piece: -piece["level"])
        for equipment, count in Counter(piece["equipment_id"] for piece in pieces).items():
            if count >= PIECES_PER_FUSION and tables()["equipments"].find(equipment).NextEquipment:
                return [piece for piece in pieces if piece["equipment_id"] == equipment][:PIECES_PER_FUSION]
        return None

    def _dress(self):
        """The leader chooses first. A new level may have opened a slot."""
        account = self._account()
        wardrobe = account["user"]["level"], [piece["id"] for piece in account["equipments"]]
        if wardrobe == self._dressed_from:
            return
        self._dressed_from = wardrobe
        open_tab(self.game, "equip")
        for _ in party(account):
            self._tap_as_far_as_offered(("autoEquipButton", "positiveButton"))
            self._show_other_agent()

    def _show_other_agent(self):
        tap_through(self.game, "leaderSubSwapButton")

    # Gold

    def _best_upgrade(self):
        """Saves up for the best bargain, rather than spend on a worse one."""
        account = self._account()
        upgrades = [*self._grades(account), *self._abilities(account), *self._gear_levels(account)]
        possible = [upgrade for upgrade in upgrades if held(self.game, upgrade.item) >= upgrade.quantity]
        best = min(possible, key=lambda upgrade: upgrade.gold / upgrade.worth, default=None)
        return best if best and best.gold <= account["user"]["gold"] else None

    def _grades(self, account):
        for agent, is_leader in zip(party(account), (True, False)):
            if agent["grade"] < account["user"]["level"]:
                for row in tables()["veyra_grades"].where("Grade", agent["grade"] + 1):
                    yield Upgrade(
                        partial(self._raise_grade, is_leader),
                        row.Gold,
                        row.RequireItem,
                        row.RequireItemQuantity,
                        LEADER_GRADE_WORTH if is_leader else 1,
                    )

    def _abilities(self, account):
        levels = sum(ability["level"] for ability in account["abilities"] or [])
        for row in tables()["ability_levels"].where("Times", levels):
            yield Upgrade(self._raise_ability, row.RequireGold)

    def _gear_levels(self, account):
        leader = party(account)[0]
        for piece in account["equipments"]:
            equipment = tables()["equipments"].find(piece["equipment_id"])
            if piece["equip_user_veyra_id"] == leader["id"] and piece["level"] < equipment.LimitLevel:
                (row,) = tables()["equipment_levels"].where("Level", piece["level"] + 1)
                yield Upgrade(
                    partial(self._raise_piece, equipment.Type, piece["slot_number"]),
                    row.RequireGold,
                    row.RequireItem,
                    row.RequireItemQuantity,
                    WEAPON_WORTH if equipment.Type == WEAPON else 1,
                )

    def _raise_grade(self, is_leader):
        open_tab(self.game, "equip")
        if not is_leader:
            self._show_other_agent()
        self._pay("grade", "charaGradeupButton", "gradeUpButton")
        if not is_leader:
            self._show_other_agent()

    def _raise_ability(self):
        open_tab(self.game, "ability")
        self._pay("ability", "reinforceButton")

    def _raise_piece(self, kind, number):
        open_tab(self.game, "equip")
        slot = ("weapon", "protector", f"ring{number}", f"familiar{number}", "bracelet", "necklace")[kind]
        self._pay("gear level", f"{slot}Slot/icon", "levelUpButton")

    def _pay(self, deed, *steps):
        gold = self._account()["user"]["gold"]
        tap_through(self.game, *steps)
        self.game.until(lambda: self._account()["user"]["gold"] < gold)
        settle(self.game, calm_looks=1)
        self.deeds[deed] += 1
