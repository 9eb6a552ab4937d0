"""A patient player who finds the way on from any screen, whatever has happened before."""

import random

from bot import ANSWERS, ATTENTIVE, SKILL_CARDS, VISITOR_ANSWERS
from driver import DriveError
from tutorial import STEPS, step_among

# What leads on from a dialog, in order of preference.
WAYS_ON = (
    "agreeButton",
    "positiveButton",
    "neutralButton",
    "resumeButton",
    "reviveFreeButton",
    "reviveStoneUseButton",
    "screenButton",
    "windowButton",
    "skipView",
    "tapButton",
    "achievementButtonCopy",
    "timeBonusButtonCopy",
    "adCloseButton",
    "storeCancelButton",
    *SKILL_CARDS,
    *ANSWERS,
    *VISITOR_ANSWERS,
    "time_bonus_dialog/popup/dialogRect/closeButton",
)
TITLE_START = "title/startButton"
HOME_START = "Row/startButton"
FIRST_AGENT = "agent8/charaIconButton"
BATTLEFIELD = "touchSurface"
# The title says so after a payment was declined.
ASKS_FOR_RESTART = "close the game and restart it"
FRAMES_PER_STEP = 10
# The way counts as lost when the same buttons have shown for so many steps, and any of them is tried.
STEPS_BEFORE_GUESSING = 12
# Home is reached when no dialog has opened over it for so many steps.
STEPS_UNTIL_SETTLED = 3


class Traveller:
    """Each trip is a goal and what to do at home and on the battlefield; everything else is answered alike.

    `after_step` is called between any two steps, and may restart the game.
    """

    def __init__(self, game, seed=1, after_step=lambda: None):
        self.game = game
        self.battle = {}  # As last seen.
        self.lesson = None  # The step of the tutorial that shows.
        self._after_step = after_step
        self._chance = random.Random(seed)
        self._buttons = []
        self._idle_steps = 0

    def go_home(self):
        """Retreats from any battle."""
        self._travel(self._is_home, on_field=self.game.back, preferred=("retreatButton",), steps=600)

    def go_to_title(self):
        """For when an error leads there."""
        self._travel(lambda: self._shows(TITLE_START), on_field=self._fight, steps=100)

    def fight_home(self):
        """Resumes any battle, and plays it to its end."""
        self._travel(self._is_home, on_field=self._fight)

    def go_to_stage(self, number):
        self.battle = {}
        self._travel(
            lambda: self._shows(BATTLEFIELD) and self.battle.get("stage", 0) >= number,
            on_field=self._fight,
            preferred=(HOME_START,),
        )

    def fight_until(self, condition):
        self._travel(condition, on_field=self._fight, preferred=(HOME_START,))

    def fall_until(self, condition):
        """Falls as soon as it can, but takes a revival."""
        self._travel(condition, on_field=self._fall, preferred=(HOME_START,))

    def _travel(self, has_arrived, on_field, preferred=(), steps=4000):
        self._idle_steps = 0
        for _ in range(steps):
            self._look()
            if has_arrived():
                return
            self._step(on_field, preferred)
            self._after_step()
        raise DriveError(f"stuck in {self.game.scene()}\nbuttons: {self._buttons}\ntexts: {self.game.texts()}")

    def _look(self):
        objects = self.game.tree()
        self.lesson = step_among(objects)
        buttons = [item["path"] for item in objects if item["tappable"]]
        self._idle_steps = self._idle_steps + 1 if buttons == self._buttons else 0
        self._buttons = buttons

    def _shows(self, name):
        return any(path.endswith(f"/{name}") for path in self._buttons)

    def _is_home(self):
        return self._shows(HOME_START) and self._idle_steps >= STEPS_UNTIL_SETTLED

    def _step(self, on_field, preferred):
        known = [name for name in (STEPS.get(self.lesson), *preferred, *WAYS_ON, TITLE_START) if self._shows(name)]
        if self._shows("positiveButton") and any(ASKS_FOR_RESTART in text for text in self.game.texts()):
            self.game.restart()
        elif self._idle_steps > STEPS_BEFORE_GUESSING and self._buttons and not self._shows(BATTLEFIELD):
            self._tap(self._chance.choice(self._buttons))
        elif self._shows("decideButton") and not self._shows("charaInfo1/Box/takeOffButton"):
            self._tap(FIRST_AGENT)  # A party without a leader cannot be left.
        elif known:
            self._tap(known[0])
        elif self._shows(BATTLEFIELD):
            on_field()
            return
        elif self._shows("modalTrigger"):
            if self._idle_steps > 0:  # A dialog that is closing would leave the key to the one below.
                self.game.back()
        elif self._shows("footer/homeButton") and not self._shows(HOME_START):
            self._tap("footer/homeButton")
        self.game.frames(FRAMES_PER_STEP)

    def _tap(self, name):
        self.game.ask("tap", name, 1)  # It may be gone before it comes to rest.

    def _fight(self):
        reply = self.game.send("fight", 1, ATTENTIVE)
        if "stage" in reply:
            self.battle = reply
        if not reply["playing"]:
            self.game.frames(FRAMES_PER_STEP)

    def _fall(self):
        self._fight()
        self.game.send("fall")
