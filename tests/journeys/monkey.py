"""Input that makes no sense."""

import random
from collections import Counter

from bot import ATTENTIVE

SCREEN = (540, 960)
# Mostly too short for anything to finish, so that input lands in the middle of animations and requests.
PAUSE_FRAMES = (0, 0, 1, 2, 3, 5, 10, 20, 20, 45)


class Monkey:
    """It aims at any button but those that are `avoided`. `after_action` is called between any two actions."""

    def __init__(self, game, seed, avoided=(), after_action=None):
        self.game = game
        self._avoided = avoided
        self._after_action = after_action or self._expect_no_error
        self._chance = random.Random(seed)
        self._presses = Counter()
        self._weights = {
            self._tap_a_button: 100,
            self._tap_anywhere: 30,
            self._drag: 30,
            self.game.back: 30,
            self._fight: 30,
            self._tap_two_buttons: 20,
            self._escape_while_pressing: 10,
            self.game.draw: 5,
            self._type: 3,
            self._fall: 1,
        }

    def play(self, actions):
        for _ in range(actions):
            (action,) = self._chance.choices(list(self._weights), self._weights.values())
            action()
            self.game.frames(self._chance.choice(PAUSE_FRAMES))
            self._after_action()

    def _expect_no_error(self):
        assert self.game.errors() == []

    def _point(self):
        return [self._chance.uniform(0, side) for side in SCREEN]

    def _points_on_buttons(self, count):
        buttons = [item for item in self.game.tree() if item["tappable"] and not item["path"].endswith(self._avoided)]
        if not buttons:
            return [self._point() for _ in range(count)]
        chosen = self._chance.choices(buttons, self._appeal(buttons), k=count)
        self._presses.update(button["path"] for button in chosen)
        return [
            (x + width * self._chance.random(), y + height * self._chance.random())
            for x, y, width, height in (button["rect"] for button in chosen)
        ]

    def _appeal(self, buttons):
        """What it has seldom pressed draws it most, and a grid of icons no more than the one button beside it."""
        names = [button["path"].rpartition("/")[2] for button in buttons]
        alike = Counter(names)
        return [1 / (alike[name] * (1 + self._presses[button["path"]])) for button, name in zip(buttons, names)]

    def _tap(self, *points):
        for point in points:
            self.game.send("press", *point)
            self.game.send("release")

    def _tap_a_button(self):
        self._tap(*self._points_on_buttons(1))

    def _tap_two_buttons(self):
        self._tap(*self._points_on_buttons(2))

    def _tap_anywhere(self):
        self._tap(self._point())

    def _drag(self):
        self.game.drag(self._point(), self._point(), steps=self._chance.randint(1, 20))

    def _escape_while_pressing(self):
        self.game.send("press", *self._points_on_buttons(1)[0])
        self.game.back()
        self.game.frames(self._chance.choice(PAUSE_FRAMES))
        self.game.send("release")

    def _type(self):
        self.game.type(self._chance.choice(["abcDEF123", "<b>", "日本語"]))

    def _fight(self):
        """Now and then it plays well, or it would never see more of a battle than its start."""
        self.game.send("fight", self._chance.uniform(0, 6), ATTENTIVE)

    def _fall(self):
        self.game.send("fall")
