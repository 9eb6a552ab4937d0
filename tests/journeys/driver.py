"""Plays the game through quor-drive, as a player would."""

import json
import os
import select
import subprocess
import time
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
BIN = ROOT / os.environ.get("QUOR_BUILD", "build/dev") / "bin"
IS_LONG = os.environ.get("QUOR_ENDURANCE") == "long"
MISSING_TEXT_MARKER = "NotCorrectKey("
HOME = "Row/startButton"
# What a fair server and a sound device never bring about, but a journey does on purpose.
STAGED_FAULTS = ("the server itself refused", "opens on the title")
LONGEST_COMMAND_SECONDS = 600
FRAMES_UNTIL_KILLED = 120
# The superuser would read and write whatever a journey has forbidden.
WITHOUT_PRIVILEGE = ["setpriv", "--bounding-set=-dac_override,-dac_read_search"] if os.getuid() == 0 else []
# Keeping freed memory saves a journey nearly half of its processor time, which goes into faulting in fresh pages.
ALLOCATOR = {"mmap_threshold": 32 << 20, "trim_threshold": 1 << 30, "top_pad": 16 << 20, "hugetlb": 1}
TUNABLES = {"GLIBC_TUNABLES": ":".join(f"glibc.malloc.{name}={value}" for name, value in ALLOCATOR.items())}


class DriveError(AssertionError):
    """The game refused a command, or is no longer there."""


class Game:
    """One data folder, and the game process that currently runs on it."""

    def __init__(
        self,
        folder,
        scene=None,
        seed=1,
        size=None,
        profile=None,
        scenario=None,
        new_player=False,
        unprivileged=False,
        zone="UTC",
        program=BIN / "quor-drive",
    ):
        self.folder = Path(folder)
        self.folder.mkdir(parents=True, exist_ok=True)
        self.data = self.folder / "data"
        self.log = self.folder / "game.log"
        self._scenario = self.folder / "scenario.json"
        options = {
            "data-dir": self.data,
            "seed": seed,
            "scenario": self._scenario,
            "scene": scene,
            "size": size,
            "profile": profile,
        }
        self._options = [f"--{name}={value}" for name, value in options.items() if value is not None]
        self._options += ["--new-player"] * new_player
        self._environment = os.environ | TUNABLES | {"TZ": zone}
        self._launcher = [*(WITHOUT_PRIVILEGE if unprivileged else []), program]
        self._process = None
        self._has_server = profile is None
        self.stage(**(scenario or {}))
        self.start()

    def stage(self, **scenario):
        """Sets what the local server stages from now on (see server/test_scenario.h)."""
        self._scenario.write_text(json.dumps(scenario))

    def start(self):
        with self.log.open("a") as log:
            self._process = subprocess.Popen(
                [*self._launcher, *self._options],
                text=True,
                stderr=log,
                stdin=subprocess.PIPE,
                stdout=subprocess.PIPE,
                env=self._environment,
            )
        self.ask("watch")

    def kill(self, running_for=0):
        """Ends the game with no warning, as a phone does: at once, or in mid-frame after so many real seconds."""
        try:
            self.check()
            if running_for:
                print("frames", FRAMES_UNTIL_KILLED, file=self._process.stdin, flush=True)
                time.sleep(running_for)
        finally:
            self.end()

    def end(self):
        """As `kill`, whatever state the game is in."""
        self._process.kill()
        self._process.communicate()
        self._process = None

    def restart(self):
        self.kill()
        self.start()

    def close(self):
        """Ends the game in order, so that the sanitizers can look for leaks."""
        if self._process is None:
            return
        try:
            if self._has_server and self.find(HOME):
                self.send("audit")
            self.check()
        finally:
            process, self._process = self._process, None
            try:
                process.communicate(timeout=LONGEST_COMMAND_SECONDS)
            finally:
                process.kill()
        assert process.returncode == 0, self._log_tail()

    def ask(self, *words):
        """Sends a command that may be refused."""
        line = " ".join(str(word) for word in words)
        print(line, file=self._process.stdin, flush=True)
        if not select.select([self._process.stdout], [], [], LONGEST_COMMAND_SECONDS)[0]:
            self._process.kill()
        answer = self._process.stdout.readline()
        if not answer:
            raise DriveError(f"the game hung or ended during '{line}':\n{self._log_tail()}")
        return json.loads(answer)

    def send(self, *words):
        reply = self.ask(*words)
        if not reply["ok"]:
            tappable = [item["path"] for item in self.tree() if item["tappable"]]
            raise DriveError(f"{reply['error']}\ntexts: {self.texts()}\ntappable: {tappable}\n{self._log_tail()}")
        return reply

    def check(self):
        """Fails on a logged error that the journey did not take, on a missing text, and on what tests/simulator saw."""
        errors = self.errors()
        assert not errors, f"logged: {errors}"
        self.tree()
        faults = [fault for fault in self.send("faults")["faults"] if not any(text in fault for text in STAGED_FAULTS)]
        assert not faults, "\n".join(faults)

    def errors(self):
        """Takes the errors logged since the last call."""
        return self.send("errors")["errors"]

    def tree(self):
        objects = self.send("tree")["objects"]
        assert [item for item in objects if MISSING_TEXT_MARKER in item["text"]] == []
        return objects

    def texts(self):
        return [item["text"] for item in self.tree() if item["text"]]

    def find(self, name):
        """The frontmost visible object of that name or path ending, or None."""
        return next((item for item in reversed(self.tree()) if f"/{item['path']}".endswith(f"/{name}")), None)

    def text(self, name):
        return self.wait(name)["text"]

    def wait(self, name, seconds=20):
        return self.send("wait", name, seconds)

    def gone(self, name, seconds=20):
        self.send("gone", name, seconds)

    def until(self, condition, seconds=20):
        """Runs until the condition gives something true, and returns that."""
        for _ in range(int(seconds * 10)):
            if result := condition():
                return result
            self.frames(6)
        raise DriveError(f"the condition did not hold within {seconds} s\ntexts: {self.texts()}\n{self._log_tail()}")

    def tap(self, name, seconds=20):
        self.send("tap", name, seconds)
        self.tree()

    def drag(self, start, end, steps=8):
        self.send("press", *start)
        for step in range(1, steps + 1):
            self.send("move", *(a + (b - a) * step / steps for a, b in zip(start, end)))
        self.send("release")

    def centre(self, name):
        x, y, width, height = self.wait(name)["rect"]
        return x + width / 2, y + height / 2

    def hold(self, name, frames):
        """Rests a finger on it for so many frames. `release` lifts it."""
        self.send("press", *self.centre(name))
        self.frames(frames)

    def release(self):
        self.send("release")

    def wheel(self, name, notches):
        """Turns the mouse wheel over it: away from the player, or towards with negative notches."""
        self.send("wheel", *self.centre(name), notches)

    def back(self):
        self.send("key", "back")

    def type(self, text):
        self.send("type", text)

    def frames(self, count):
        self.send("frames", count)

    def scene(self):
        return self.send("scene")["scene"]

    def shot(self, file):
        return self.send("shot", file)

    def draw(self):
        """Puts the renderer to work, which otherwise rests."""
        self.shot(self.folder / "latest.png")

    def _log_tail(self):
        return self.log.read_text(errors="replace")[-6000:]
