"""A really new player who comes back every day for an hour, or until the Energy is gone."""

from collections import Counter
from contextlib import closing
from dataclasses import dataclass, field
from functools import partial
from typing import NamedTuple

from bot import ATTENTIVE, Bot
from driver import Game
from flows import log_in, part, reach_scene, scroll_to_event, server_account, tap_part
from steward import Steward, open_tab, settle, tables, tap_through
from tutorial import play_tutorial

NORMAL_CHAPTERS, HARD_CHAPTERS = (101, 102, 1075), (2011, 2012, 2013)
STORY = NORMAL_CHAPTERS + HARD_CHAPTERS
GOLD_RUSH, STARDUST_TRAIL, COMETS_HEART = "quest7", "quest3", "quest4"
TRAIL, TOP_COMET, TOP_GOLD_RUSH = 3003, 3005, 3010
HOUR, DAY = 3600, 24 * 3600
# No battle costs more.
DEAREST_BATTLE = 10
SECONDS_PER_LOOK = 2
WON = 2


class Run(NamedTuple):
    chapter: int
    is_won: bool
    stage: int
    minutes: float
    clear_time: float
    lowest_health: float

    def __str__(self):
        outcome = f"won in {self.clear_time:.0f} s, lowest health {self.lowest_health:.0%}" if self.is_won else "lost"
        return f"{self.chapter}: stage {self.stage}, {self.minutes:.1f} min, {outcome}"


@dataclass
class Day:
    number: int
    runs: list = field(default_factory=list)
    deeds: Counter = field(default_factory=Counter)
    ran_out_of_energy: bool = False
    level: int = 0
    attack: int = 0
    health: int = 0

    def __str__(self):
        summary = (
            f"day {self.number}: level {self.level}, attack {self.attack}, health {self.health}, {dict(self.deeds)}"
        )
        return "\n  ".join(map(str, [summary + ", out of Energy" * self.ran_out_of_energy, *self.runs]))


def fight(game, seed, reaction=ATTENTIVE):
    """Plays the battle that is starting to its end, with no revival, and comes home."""
    reach_scene(game, "Battle")
    bot = Bot(game, seed, reaction)
    start, health = bot.now(), []

    def note_health(battle):
        health.append(battle["health"] / battle["max_health"])

    bot.play(until=note_health, step=SECONDS_PER_LOOK)
    minutes = (bot.now() - start) / 60
    game.wait("result_dialog", 60)
    settle(game)
    battle = server_account(game)["battle"]
    return Run(
        battle["chapter_id"],
        battle["state"] == WON,
        bot.battle["stage"],
        minutes,
        bot.battle["clear_time"],
        min(health),
    )


def choose_chapter(game, chapter_id):
    chapter = tables()["chapters"].find(chapter_id)
    if game.text("modeSelectButtonText") != ("Hard" if chapter_id in HARD_CHAPTERS else "Normal"):
        game.tap("modeSelectButton")
        settle(game)
    steps = chapter.Number - int(game.text("homeChapterTitleText").partition(".")[0])
    if steps:
        arrow = "selectRightButton" if steps > 0 else "selectLeftButton"
        tap_through(game, "selectChapterButton", *[arrow] * abs(steps), "selectButton")
        settle(game)


class Career:
    """Each day is a start of the game on the same data, so a copy of the folder is a saved day."""

    def __init__(self, folder, seed=1):
        self.days = []
        self._folder = folder
        self._seed = seed
        self._game = None

    def first_win(self, chapter):
        """The number of its day, or None."""
        return next(
            (day.number for day in self.days for run in day.runs if run.chapter == chapter and run.is_won), None
        )

    def play_day(self):
        day = Day(len(self.days) + 1)
        self.days.append(day)
        scenario = {"clock_offset_seconds": (day.number - 1) * DAY}
        with closing(
            Game(self._folder, seed=self._seed * 100 + day.number, scenario=scenario, new_player=True)
        ) as game:
            self._game = game
            arrive = play_tutorial if day.number == 1 else log_in
            arrive(game)
            settle(game)
            self._play_an_hour(day)
            self._take_stock(day)
        return day

    def _play_an_hour(self, day):
        steward = Steward(self._game)
        day.deeds = steward.deeds
        battles = self._battles(day)
        steward.run_errands()
        while self._game.send("counts")["seconds"] < HOUR:
            if self._energy() < DEAREST_BATTLE:
                day.ran_out_of_energy = True
                return
            pieces = self._piece_count()
            next(battles)()
            day.runs.append(fight(self._game, seed=self._seed * 100 + len(day.runs)))
            day.deeds.update(["new piece"] * (self._piece_count() - pieces))
            steward.run_errands()
            self._game.check()

    def _battles(self, day):
        """Gives what starts each battle: the newest chapter, after a defeat the one before it, and two event quests."""
        if day.number > 1:
            yield partial(self._start_quest, GOLD_RUSH)
            if not self.first_win(TOP_COMET):
                yield partial(self._start_quest, COMETS_HEART if self.first_win(TRAIL) else STARDUST_TRAIL)
        while True:
            newest = next((place for place, chapter in enumerate(STORY) if not self.first_win(chapter)), len(STORY) - 1)
            yield partial(self._start_chapter, STORY[newest])
            if not day.runs[-1].is_won:
                yield partial(self._start_chapter, STORY[max(newest - 1, 0)])

    def _start_chapter(self, chapter):
        choose_chapter(self._game, chapter)
        self._game.tap("Row/startButton")

    def _start_quest(self, panel):
        """At its highest open level. A try that is used up is bought with the event's tokens."""
        game = self._game
        open_tab(game, "event")
        assert scroll_to_event(game, panel)
        tap_part(game, panel, "playButton")
        if game.ask("tap", "eventCountRecoveryButton", 1)["ok"]:
            settle(game)
            tap_part(game, panel, "playButton")

    def _piece_count(self):
        return len(server_account(self._game)["equipments"])

    def _energy(self):
        return int(part(self._game, "header", "actionPointText")["text"].partition("/")[0])

    def _take_stock(self, day):
        open_tab(self._game, "equip")
        day.level = server_account(self._game)["user"]["level"]
        day.attack, day.health = (int(self._game.text(name)) for name in ("attackCountText", "hpCountText"))
