"""Takes a really new player (`launch(new_player=True)`) through the tutorial, by touch alone."""

from bot import Bot
from flows import log_in, reach_scene, skip_story

# The steps in order, each with the one thing that can be tapped at it. At the others the battle goes on.
STEPS = {
    "GoToBattle": "startButton",
    "BattleMove": None,
    "BattleAttack": None,
    "BattleDoge": None,
    "BattleCharaChange": "changeCharaButton",
    "BattleUseSpecialAttack": "specialAttackButton",
    "BattleRageMode_1": None,
    "BattleRageMode_2": "changeCharaButton",
    "BattleRageMode_3": None,
    "GoToEquip": "footer/equipButton",
    "SelectEquip": "equipIconButton",
    "SetEquip": "equipButton",
    "GoToAbility": "abilityButton",
    "GetAbility": "reinforceButton",
    "GoToHome": "homeButton",
    "EndTutorialText": None,
}
# What gets past the dialogs between two steps.
ANSWERS = (
    "okButton",
    "windowButton",
    "detailBackgroundButton",
    "screenButton",
    "positiveButton",
    "neutralButton",
    "negativeButton",
)
GREETING_ANSWERS = (
    "okButton",
    "achievementButtonCopy",
    "timeBonusButtonCopy",
    "neutralButton",
    "closeButton",
    "positiveButton",
    "modalTrigger",
)
INTERRUPTIONS = ("result_dialog", "common_dialog")
CALM_LOOKS = 3
PATIENCE_SECONDS = 600


def current_step(game):
    """The step that the overlay shows, if any."""
    return next((name for item in game.tree() if (name := item["path"].rpartition("/tutorial/")[2]) in STEPS), None)


def start_tutorial(game):
    """From a new device's title to the prologue."""
    game.tap("startButton")
    game.tap("agreeButton")
    game.wait("story", 30)


def play_to_step(game, goal, on_step=lambda step: None):
    """Does what the tutorial asks until `goal`, a step or a scene, shows. `on_step` hears of each step as it opens."""
    bot = Bot(game)
    deadline, last = bot.now() + PATIENCE_SECONDS, None
    while bot.now() < deadline:
        step = current_step(game)
        if step and step != last:
            last = step
            on_step(step)
        if goal in (step, game.scene()):
            return
        if STEPS.get(step):
            game.ask("tap", STEPS[step], 1)
            game.frames(15)
        elif game.scene() == "Title" and game.ask("tap", "title/startButton", 1)["ok"]:
            game.frames(60)
        elif game.find("skipView"):
            skip_story(game)
        elif game.scene() == "Battle" and game.find("touchSurface") and not any(map(game.find, INTERRUPTIONS)):
            bot.play(until=lambda battle: current_step(game) != step, step=0.3, dialogs=INTERRUPTIONS)
        else:
            _answer(game)
    raise AssertionError(f"the tutorial did not get from {last} to {goal}: {game.texts()}")


def finish_tutorial(game):
    """From the farewell through the download to the title."""
    game.tap("neutralButton")
    reach_scene(game, "Download")
    game.tap("positiveButton")
    reach_scene(game, "Title")


def play_tutorial(game):
    """From a new device's title to the home tab, where the first greetings are waiting."""
    start_tutorial(game)
    play_to_step(game, "EndTutorialText")
    finish_tutorial(game)
    log_in(game)


def pass_greetings(game):
    """Closes what greets the player at home, and follows its pointers, until Play has stayed tappable for a while.
    Gives the names of the dialogs and pointers met."""
    met, calm = [], 0
    for _ in range(PATIENCE_SECONDS):
        goal = game.find("startButton")
        calm = calm + 1 if goal and goal["tappable"] else 0
        if calm > CALM_LOOKS:
            return met
        if not calm and (path := _answer(game, GREETING_ANSWERS)):
            met.append(path.split("/")[2] if "/dialogs/" in path else path.rpartition("/")[2])
        game.frames(15)
    raise AssertionError(f"the greetings did not end: {met} {game.texts()}")


def _answer(game, answers=ANSWERS):
    """Taps the first of these that can be tapped, and gives its path."""
    tappable = {item["path"].rpartition("/")[2]: item["path"] for item in game.tree() if item["tappable"]}
    path = next((tappable[name] for name in answers if name in tappable), None)
    if path:
        game.ask("tap", path, 1)
    game.frames(15)
    return path
