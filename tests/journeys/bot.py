"""A player who uses nothing but touch. The steering is the driver's command `fight`; the dialogs are answered here."""

import random

from driver import DriveError
from flows import skip_story

SKILL_CARDS = ("skill1", "skill2", "skill3")
# What ends the dialogs that interrupt a battle, in order of preference.
ANSWERS = ("okButton", "detailBackgroundButton", "reviveFreeButton")
# Takes the angel's skill, stops a wheel, and declines whatever has a price.
VISITOR_ANSWERS = ("skillIconView", "medicalIconView", "stopButton", "backButton", "cancelButton", "closeButton")
# A battle is over when one of these shows.
ENDINGS = ("result_dialog", "revive_dialog")
WAITING_FRAMES = 15
# The seconds between two looks at the field.
ATTENTIVE = 0.3


class Bot:
    """Dodges, stands to shoot, takes any skill, meets visitors, and saves its special moves for a boss."""

    def __init__(self, game, seed=1, reaction=ATTENTIVE):
        self.game = game
        self.battle = {}  # As last seen: stage, wave, boss, cleared, enemies, level, health, hits and so on.
        self._reaction = reaction
        self._chance = random.Random(seed)

    def play(self, until=lambda battle: False, seconds=900, step=1, dialogs=ENDINGS):
        """Plays until one of the `dialogs` shows, or `until(self.battle)`, asked every `step` seconds."""
        deadline = self.now() + seconds
        while self.now() < deadline:
            reply = self.game.send("fight", step, self._reaction)
            if "stage" in reply:
                self.battle = reply
                if until(self.battle):
                    return
            if reply["playing"]:
                self._strike_the_boss()
            elif not self._attend(dialogs):
                return
        raise DriveError(f"the battle went on for {seconds} s\nbattle: {self.battle}\ntexts: {self.game.texts()}")

    def play_to_stage(self, number):
        """Stops where that stage waits for the first touch."""
        self.play(until=lambda battle: battle["stage"] >= number, step=0.2)

    def play_to_dialog(self, name):
        """Stops where that dialog shows, and leaves it unanswered. Takes a free revival on the way."""
        self.play(dialogs=(name, "result_dialog"))
        self.game.wait(name, 1)

    def now(self):
        return self.game.send("counts")["seconds"]

    def _strike_the_boss(self):
        if self.battle["boss"] and self.battle["enemies"] and self.battle["special_moves"]:
            button = self.game.find("specialAttackButton")
            if button and button["tappable"]:
                self.game.tap("specialAttackButton")

    def _attend(self, dialogs):
        """Answers the dialog that shows, if any. False when it is one of the `dialogs`."""
        objects = self.game.tree()
        if any(dialog in item["path"].split("/") for item in objects for dialog in dialogs):
            return False
        tappable = {item["path"].split("/")[-1] for item in objects if item["tappable"]}
        if "skipView" in tappable:
            skip_story(self.game)
            return True
        cards = [card for card in SKILL_CARDS if card in tappable]
        answers = (
            [self._chance.choice(cards)] if cards else [name for name in ANSWERS + VISITOR_ANSWERS if name in tappable]
        )
        if answers:
            self.game.tap(answers[0])
        self.game.frames(WAITING_FRAMES)
        return True


def fall(game):
    Bot(game).play(until=lambda battle: battle["playing"] and battle["enemies"])
    game.send("fall")


def leave(game):
    """Ends the stage as if it had been cleared. The last one ends the battle with a win."""
    Bot(game).play(until=lambda _: game.send("leave")["left"], step=0.5)


def go_to_the_last_exit(game, stages=3):
    for stage in range(2, stages + 1):
        leave(game)
        Bot(game).play_to_stage(stage)
