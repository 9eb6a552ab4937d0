"""Long play, senseless input, failing requests and sudden ends. QUOR_ENDURANCE=long runs the long forms."""

import random
import shutil
from contextlib import suppress
from itertools import pairwise
from statistics import median

import pytest

from driver import IS_LONG, DriveError
from flows import balances, enter_home, header, log_in, reach_scene, server_account, server_accounts
from monkey import Monkey
from tour import ROUTES, TODAY, arrive_rich, escape_home, follow
from traveller import Traveller
from tutorial import start_tutorial

SEEDS = range(1, 9) if IS_LONG else [1]
ROUND_TRIPS = 20 if IS_LONG else 6
ROUNDS_OF_THE_TOUR = 20 if IS_LONG else 4
MONKEY_ROUNDS = 8 if IS_LONG else 2
ACTIONS_PER_ROUND = 125
SHARES_OF_THE_TOUR = 6
VISITS_PER_SCREEN = 4 if IS_LONG else 1
ACTIONS_PER_VISIT = 30
MOST_REQUESTS = 48
LONGEST_RUN_BEFORE_KILL = 0.02

# In bytes. The allocator counts as used what each of the server's threads keeps in reserve, and those fill up slowly.
HEAP_NOISE_PER_TRIP = 128 * 1024
HEAP_NOISE_PER_ROUND = (128 if IS_LONG else 512) * 1024

CHAPTERS = (101, 102, 1075)
PLENTY_OF_POINTS = 200
STARTING_GOLD = 1000
RUNNING = 1
TUTORIAL_OVER = 2
EXPIRED_SESSION = 10
REPORTS_OF_DAMAGE = ("ストレージのマスターデータが破損", "The master data archive is damaged")
FAULTS = {
    "no_answer": {"http_status": 500},
    "lost_reply": {"cut_short": True},
    "refusal": {"result_code": EXPIRED_SESSION},
}


def long_only(test):
    test.__test__ = IS_LONG
    return test


class Outage:
    """Stages failures, and takes what the game logs about them. It may log nothing else."""

    REPORTS = ("Network Error", "マスターデータの読込に失敗した")

    def __init__(self, game, *failures, **scenario):
        self.game = game
        self.reports = ""
        game.stage(failures=[{"path": "", "times": 1, **failure} for failure in failures], **scenario)

    def __call__(self):
        for error in self.game.errors():
            assert error.startswith(self.REPORTS)
            self.reports += error


def killer(game, seed, chance_per_step):
    chance = random.Random(seed)

    def perhaps_kill():
        if chance.random() < chance_per_step:
            game.kill(running_for=chance.uniform(0, LONGEST_RUN_BEFORE_KILL))
            game.start()

    return perhaps_kill


def launch_at_some_chapter(launch, seed):
    """Home offers the latest chapter that is open."""
    cleared = CHAPTERS[: (seed - 1) % len(CHAPTERS)]
    return launch(seed=seed, scenario={"account": {"action_point": PLENTY_OF_POINTS, "cleared_chapters": cleared}})


def is_settled(game):
    return server_account(game)["battle"]["state"] != RUNNING


def possessions(game):
    account = server_account(game)
    balances = [account["user"][name] for name in ("view_id", "level", "exp", "gold", "free_crystal")]
    return balances, account["items"], account["equipments"], [record["win_count"] for record in account["chapters"]]


def travel_the_road(traveller):
    """From a new device through a cleared stage, a revival and a defeat, then into a battle and out by retreat."""
    game = traveller.game
    traveller.go_home()
    accounts = len(server_accounts(game))

    traveller.go_to_stage(2)
    traveller.fall_until(lambda: is_settled(game))
    paid = possessions(game)
    traveller.go_home()
    traveller.go_to_stage(1)
    traveller.go_home()

    assert len(server_accounts(game)) == accounts
    assert possessions(game) == paid
    assert int(game.text("userGoldText")) == server_account(game)["user"]["gold"] > STARTING_GOLD


def play_a_whole_chapter(traveller):
    game = traveller.game
    traveller.go_to_stage(1)
    traveller.fight_until(lambda: is_settled(game))
    paid = possessions(game)
    traveller.fight_home()
    assert possessions(game) == paid


def meddle_along(game, seed, routes, check=None):
    """It soon blunders out of any dialog, so the monkey is led back again and again."""
    traveller, monkey = Traveller(game, seed, after_step=check or (lambda: None)), Monkey(
        game, seed, after_action=check
    )
    for steps in routes * VISITS_PER_SCREEN:
        with suppress(DriveError, IndexError):  # It may have used up what the route passes through.
            follow(game, steps)
        monkey.play(ACTIONS_PER_VISIT)
        traveller.go_home()
        assert header(game) == balances(game)


def assert_one_level(levels, heap_noise):
    print(*levels, sep="\n")

    def growth(kind):
        return [later[kind] - earlier[kind] for earlier, later in pairwise(levels)]

    assert not any(growth("subscriptions") + growth("tasks"))
    assert median(growth("objects")) == 0
    # Any one reading of the heap may be megabytes too high, but only a leak raises every reading above the last.
    assert min(growth("heap")) < heap_noise


def test_round_trips_leave_nothing_behind(launch):
    game = launch(scenario={"account": {"action_point": PLENTY_OF_POINTS}})
    traveller = Traveller(game)
    enter_home(game)
    levels = []
    for _ in range(ROUND_TRIPS):
        traveller.go_to_stage(2)
        if IS_LONG:  # The graphics driver's own memory takes more trips to settle than the short form makes.
            game.draw()
        traveller.go_home()
        game.back()
        game.tap("positiveButton")
        reach_scene(game, "Title")
        log_in(game)
        traveller.go_home()
        levels.append(game.send("counts"))
        # The gear tab has an icon, and listens to it, for each kind of item; a trip may drop a new kind.
        levels[-1]["subscriptions"] -= len(server_account(game)["items"])
    assert_one_level(levels, HEAP_NOISE_PER_TRIP)


def test_rounds_through_every_screen_leave_nothing_behind(launch):
    game = arrive_rich(launch)
    levels = []
    for _ in range(ROUNDS_OF_THE_TOUR):
        for steps in ROUTES.values():
            follow(game, steps)
            if IS_LONG:
                game.draw()
            escape_home(game)
        game.frames(120)
        levels.append(game.send("counts"))
    assert_one_level(levels, HEAP_NOISE_PER_ROUND)


@pytest.mark.parametrize("seed", SEEDS)
def test_senseless_input_on_the_title(launch, seed):
    game = launch(seed=seed)
    monkey = Monkey(game, seed, avoided=("startButton",))
    for _ in range(MONKEY_ROUNDS):
        monkey.play(ACTIONS_PER_ROUND)
        Traveller(game, seed).go_home()
        game.restart()


@pytest.mark.parametrize("seed", SEEDS)
def test_senseless_input_at_home(launch, seed):
    game = launch(seed=seed)
    traveller, monkey = Traveller(game, seed), Monkey(game, seed)
    traveller.go_home()
    for _ in range(MONKEY_ROUNDS):
        monkey.play(ACTIONS_PER_ROUND)
        traveller.go_home()


@pytest.mark.parametrize("seed", SEEDS)
@pytest.mark.parametrize("share", range(SHARES_OF_THE_TOUR))
def test_senseless_input_on_every_screen(launch, share, seed):
    game = arrive_rich(launch, seed)
    meddle_along(game, seed, list(ROUTES.values())[share::SHARES_OF_THE_TOUR])


@long_only
@pytest.mark.parametrize("share", range(SHARES_OF_THE_TOUR))
@pytest.mark.parametrize("fault", FAULTS)
def test_senseless_input_on_every_screen_while_requests_fail(launch, fault, share):
    game = arrive_rich(launch)
    outage = Outage(game, {"each_address": True, "after": share % 2, "times": 2, **FAULTS[fault]}, **TODAY)
    meddle_along(game, share, list(ROUTES.values())[share::SHARES_OF_THE_TOUR], check=outage)


@pytest.mark.parametrize("seed", SEEDS)
def test_senseless_input_throughout_the_tutorial(launch, seed):
    game = launch(seed=seed, new_player=True)
    monkey, meddled_with = Monkey(game, seed), set()

    def meddle_with_each_lesson():
        if traveller.lesson not in meddled_with:
            meddled_with.add(traveller.lesson)
            monkey.play(ACTIONS_PER_VISIT)

    traveller = Traveller(game, seed, after_step=meddle_with_each_lesson)
    start_tutorial(game)
    traveller.fight_until(lambda: server_account(game)["user"]["tutorial_state"] == TUTORIAL_OVER)
    monkey.play(ACTIONS_PER_ROUND)
    traveller.go_home()


@pytest.mark.parametrize("seed", SEEDS)
def test_senseless_input_in_battle(launch, seed):
    game = launch_at_some_chapter(launch, seed)
    traveller, monkey = Traveller(game, seed), Monkey(game, seed, avoided=("retreatButton",))
    for _ in range(MONKEY_ROUNDS):
        traveller.go_to_stage(traveller.battle.get("stage", 0) % 4 + 1)
        monkey.play(ACTIONS_PER_ROUND)
    traveller.go_home()


@long_only
@pytest.mark.parametrize("seed", SEEDS)
def test_senseless_input_throughout_a_chapter(launch, seed):
    game = launch_at_some_chapter(launch, seed)
    Traveller(game, seed).go_to_stage(1)
    monkey = Monkey(game, seed, avoided=("retreatButton",))

    def meddle_unless_fighting():
        if not game.send("fight", 0, 0)["playing"]:
            monkey.play(3)

    traveller = Traveller(game, seed, after_step=meddle_unless_fighting)
    traveller.fight_until(lambda: is_settled(game))
    monkey.play(ACTIONS_PER_ROUND)
    Traveller(game, seed).go_home()


@long_only
@pytest.mark.parametrize("seed", SEEDS)
@pytest.mark.parametrize("fault", FAULTS)
def test_senseless_input_while_requests_fail(launch, fault, seed):
    game = launch(seed=seed)
    enter_home(game)
    outage = Outage(game, {"each_address": True, "after": seed % 2, **FAULTS[fault]})
    traveller, monkey = Traveller(game, seed, after_step=outage), Monkey(game, seed, after_action=outage)
    for _ in range(MONKEY_ROUNDS):
        monkey.play(ACTIONS_PER_ROUND)
        traveller.go_home()


@pytest.mark.parametrize("fault", FAULTS if IS_LONG else ["lost_reply"])
def test_the_first_request_to_every_address_fails(game, fault):
    outage = Outage(game, {"each_address": True, **FAULTS[fault]})
    travel_the_road(Traveller(game, after_step=outage))
    if fault != "refusal":
        for name in ("sign_up", "start_battle", "rebirth_battle", "finish_battle", "cancel_battle"):
            assert name in outage.reports


@long_only
@pytest.mark.parametrize("fault", FAULTS)
@pytest.mark.parametrize("number", range(MOST_REQUESTS))
def test_each_request_fails_in_turn(game, number, fault):
    outage = Outage(game, {"after": number, **FAULTS[fault]})
    travel_the_road(Traveller(game, after_step=outage))
    assert number < MOST_REQUESTS - 1 or not outage.reports, "the road has grown longer"


@long_only
@pytest.mark.parametrize("fault", FAULTS)
def test_a_whole_chapter_with_failing_requests(game, fault):
    play_a_whole_chapter(Traveller(game, after_step=Outage(game, {"each_address": True, **FAULTS[fault]})))


@pytest.mark.parametrize("seed", SEEDS)
def test_the_game_is_killed_along_the_road(launch, seed):
    game = launch(seed=seed)
    travel_the_road(Traveller(game, seed, after_step=killer(game, seed, chance_per_step=0.05 if IS_LONG else 0.02)))


@long_only
@pytest.mark.parametrize("seed", SEEDS)
def test_the_game_is_killed_throughout_a_chapter(launch, seed):
    game = launch(seed=seed)
    play_a_whole_chapter(Traveller(game, seed, after_step=killer(game, seed, chance_per_step=0.01)))


@long_only
@pytest.mark.parametrize("seed", SEEDS)
def test_each_save_in_turn_has_a_wrong_byte(launch, seed):
    game = launch(seed=seed)
    chance = random.Random(seed)
    traveller = Traveller(game, seed)
    traveller.go_to_stage(2)
    game.kill()
    sound = shutil.copytree(game.data, game.folder / "sound")

    for save in sorted(file for file in (game.data / "cache").iterdir() if not file.name.endswith("_bkup")):
        shutil.rmtree(game.data)
        shutil.copytree(sound, game.data)
        content = bytearray(save.read_bytes())
        content[chance.randrange(len(content))] ^= 0xFF
        save.write_bytes(content)

        game.start()
        traveller.go_to_stage(2)
        traveller.go_home()
        assert len(server_accounts(game)) == 1
        assert all(error.startswith(REPORTS_OF_DAMAGE) for error in game.errors())
        game.kill()
