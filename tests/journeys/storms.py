#!/usr/bin/env python3
"""An impatient player in bad weather, hour after hour. One seed is one run: see "The simulator" in docs/testing.md."""

import argparse
import os
import random
import re
import sys
import tempfile
import time
from concurrent.futures import ProcessPoolExecutor
from contextlib import contextmanager, suppress
from itertools import count
from pathlib import Path

from bot import fall, go_to_the_last_exit, leave
from deals import DEALS
from driver import DriveError, Game
from flows import enter_home
from merchant import PENNILESS
from tutorial import start_tutorial
from tour import RICH_ACCOUNT, ROUTES, TODAY, event, follow

LIVES = 6
LIFE_SECONDS = 150
# Each is an account, and so what may greet the player.
ACCOUNTS = (
    RICH_ACCOUNT,
    RICH_ACCOUNT | {"login_bonus_days": 2},
    RICH_ACCOUNT | {"action_point": 15, "cleared_chapters": [], "age_in_days": 0},
    RICH_ACCOUNT | PENNILESS,
    {"action_point": 60, "login_bonus_days": 1, "age_in_days": 0},
    None,  # A really new player, who begins in the prologue.
)
SIZES = (None, "540 1170", "768 1024")
# In all but one the clocks change an hour or two after the start: forwards, or back.
ZONES = ("UTC", "EAST-2SUMMER,J10/16,J300", "WEST8SUMMER,J300,J10/6")
ENDS = ("", "restart", "restart", "restart BYTE")
ENDS_OF_THE_STORY = ("accountDelete", "deleteUserData", "takeover", "Route")
# After a kill, the next storm often begins on the title, and the one after that at home again.
GETS_HOME = 0.6
# The game is killed right after the last step on the way.
DIES_AT_ONCE = 0.2
# Most others begin where the impatient player would seldom get by himself, and with a mishap on the last step.
STAYS_HOME = 0.2
WAYS = (
    *ROUTES.values(),
    *(deal.steps for deal in DEALS.values()),
    *[("Row/startButton", fall)] * 3,
    *[(event("quest7", "playButton"), go_to_the_last_exit, leave)] * 6,
    *[DEALS["gold_in_battle"].steps] * 3,
)
EARLY_WEATHER = (
    "late 0.3 2",
    "late 2 6",
    "lose request 1",
    "lose request 1 deed",
    "lose reply 1 deed",
    "lose request 15 deed",
    "lose reply 15 deed",
    "refuse 10 1 deed",
    "refuse 404 3 deed",
    "refuse 900 1",
    "refuse 900 1 deed",
    "refuse 1300 1 deed",
    "disk full",
)
UNRECORDED = ("tree", "errors", "scene", "counts", "watch", "faults", "forgive")


class Fault(AssertionError):
    """Something that a player should never see. `commands` lead to it from the home tab."""

    def __init__(self, text, commands):
        super().__init__(text, commands)  # All of them, or no worker process could hand it back.
        self.text = text
        self.commands = commands

    def __str__(self):
        return self.text


class RecordedGame(Game):
    """Notes the commands that change anything."""

    def __init__(self, *arguments, **options):
        self.trace = []
        super().__init__(*arguments, **options)

    def ask(self, *words):
        command = " ".join(str(word) for word in words)
        if command.partition(" ")[0] not in UNRECORDED:
            self.trace.append(command)
        return super().ask(*words)


class Run:
    """One account, from its first look at the home tab through several storms."""

    def __init__(self, folder, seed, forgiven=()):
        self.seconds = 0
        self._forgiven = forgiven
        self._chance = random.Random(seed)
        self._seed = seed
        account = self._chance.choice(ACCOUNTS)
        self._is_new = account is None
        scenario = {"account": account or {}, **TODAY}
        size = self._chance.choice(SIZES)
        zone = ZONES[seed % len(ZONES)]
        self.game = RecordedGame(folder, seed=seed, size=size, zone=zone, scenario=scenario, new_player=self._is_new)
        (start_tutorial if self._is_new else enter_home)(self.game)
        self._watch()
        self._account = None if self._is_new else self.game.send("audit")["account"]
        self.trace = self.game.trace
        self.trace.clear()

    def weather(self):
        is_home = not self._is_new
        for life in range(LIVES):
            if is_home:
                self._walk()
            storm = self.game.send("storm", self._seed * LIVES + life, LIFE_SECONDS, *ENDS_OF_THE_STORY)
            self.trace[-1:] = storm["commands"]
            self.seconds += storm["seconds"]
            self._judge(storm["faults"])
            end = "restart" if storm["quit"] else self._chance.choice(ENDS)
            self.play([end.replace("BYTE", str(self._chance.getrandbits(40)))] if end else [])
            is_home = not end or not is_home or life == LIVES - 1 or self._chance.random() < GETS_HOME
            self.play(["fair", "home", "audit"] if is_home else [])

    def _walk(self):
        """Goes some of a way, which may be closed to this account, or at this time."""
        if self._chance.random() < STAYS_HOME:
            return
        way = self._chance.choice(WAYS)
        *approach, last_step = way[: max(self._chance.randint(1, len(way)) for _ in range(2))]
        with suppress(DriveError, LookupError):
            follow(self.game, approach)
            self.game.send(self._chance.choice(EARLY_WEATHER))
            follow(self.game, [last_step], settle=0)
        self.play(["restart"] if self._chance.random() < DIES_AT_ONCE else [])

    def play(self, commands):
        """Fails on the first fault."""
        for command in commands:
            if command.startswith("restart"):
                self._judge(self.game.send("faults")["faults"])
            reply = self.game.ask(command)
            if command.startswith("restart"):
                self._watch()
            if reply.get("barred"):
                self.play(["restart", "home"])
            if reply.get("undelivered"):  # The store pays late, and delivers again at the next login.
                self.play(["restart", "home"])
                if self.game.send("audit")["undelivered"]:
                    raise Fault("something has been paid for and not delivered", self.trace)
            if account := reply.get("account"):
                self._account = self._account or account
                if account != self._account:
                    raise Fault("another account", self.trace)
        self._judge(self.game.send("faults")["faults"])

    def _watch(self):
        self.game.send("watch")
        for text in self._forgiven:
            self.game.send("forgive", text)

    def _judge(self, faults):
        if faults:
            raise Fault(faults[0], self.trace)


@contextmanager
def begin(seed, **options):
    with tempfile.TemporaryDirectory(prefix="storm") as folder:
        run = Run(folder, seed, **options)
        try:
            yield run
        except Fault:
            raise
        except (AssertionError, BrokenPipeError) as end:
            raise Fault(str(end), run.trace) from end
        finally:
            run.game.end()


def kind_of(fault):
    return re.sub(r"[\d.]+", "#", fault.splitlines()[0])


def happens_again(seed, commands, fault, options):
    try:
        with begin(seed, **options) as run:
            run.play(commands)
    except Fault as found:
        return kind_of(found.text) == kind_of(fault.text)
    return False


def shorten(seed, fault, options):
    """Leaves out whatever the fault does not need, in ever smaller pieces."""
    commands = fault.commands
    lives = [place for place, command in enumerate(commands) if command == "audit"]
    if lives and happens_again(seed, commands[lives[-1] + 1 :], fault, options):
        commands = commands[lives[-1] + 1 :]
    size = len(commands) // 2
    while size:
        place = 0
        while place < len(commands):
            fewer = commands[:place] + commands[place + size :]
            if happens_again(seed, fewer, fault, options):
                commands = fewer
            else:
                place += size
        size //= 2
    return commands


def weather(seed, options):
    """Gives the seconds played, and the fault if there was one."""
    try:
        with begin(seed, **options) as run:
            run.weather()
            return run.seconds, None
    except Fault as fault:
        return run.seconds, fault


def main():
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument("--hours", type=float, default=1, help="how long to play, by the clock on the wall")
    parser.add_argument("--jobs", type=int, default=os.cpu_count())
    parser.add_argument("--first-seed", type=int, default=int(time.time()))
    parser.add_argument("--forgive", action="append", default=[], help="a text of faults to look past")
    parser.add_argument("--seed", type=int, help="play only this one, and shorten its way to the fault")
    parser.add_argument("--commands", type=Path, help="with --seed: play these instead of the storm")
    arguments = parser.parse_args()
    options = {"forgiven": arguments.forgive}
    if arguments.commands:
        with begin(arguments.seed, **options) as run:
            run.play(arguments.commands.read_text().splitlines())
        return
    if arguments.seed is not None:
        seconds, fault = weather(arguments.seed, options)
        print(f"{seconds:.0f} s played")
        if fault:
            print(fault.text, *shorten(arguments.seed, fault, options), sep="\n")
        sys.exit(fault is not None)
    deadline, played, found = time.time() + 3600 * arguments.hours, 0, 0
    with ProcessPoolExecutor(arguments.jobs) as pool:
        seeds = count(arguments.first_seed)
        running = {}
        while running or time.time() < deadline:
            while len(running) < arguments.jobs and time.time() < deadline:
                seed = next(seeds)
                running[pool.submit(weather, seed, options)] = seed
            for done in [future for future in running if future.done()]:
                seed, (seconds, fault) = running.pop(done), done.result()
                played += seconds
                if fault:
                    found += 1
                    print(f"--seed {seed}: {fault.text.splitlines()[0]}", flush=True)
            time.sleep(0.1)
    print(f"{played / 3600:.1f} hours played, {found} faults")
    sys.exit(found > 0)


if __name__ == "__main__":
    main()
