"""Long play, senseless input, failing requests and sudden ends. QUOR_ENDURANCE=long runs the long forms."""

import random
import shutil
from contextlib import suppress
from itertools import pairwise
from statistics import median

import pytest

from bot import Bot
from driver import HOME, IS_LONG, DriveError
from flows import enter_home, go_home, log_in, reach_scene, server_account, server_accounts
from tour import ROUTES, arrive_rich, escape_home, follow
from tutorial import current_step, start_tutorial

SEEDS = range(1, 9) if IS_LONG else [1]
ROUND_TRIPS = 20 if IS_LONG else 6
ROUNDS_OF_THE_TOUR = 20 if IS_LONG else 4
STORMS = 8 if IS_LONG else 2
STORM_SECONDS = 60
SHARES_OF_THE_TOUR = 6
VISITS_PER_SCREEN = 4 if IS_LONG else 1
VISIT_SECONDS = 12
MOST_STEPS = 2000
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
WEATHER = ("lose request 2", "lose reply 2", f"refuse {EXPIRED_SESSION} 2")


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


class Road:
    """Leads home, or through a battle, a second at a time. `after_step` comes between, and may restart the game."""

    def __init__(self, game, after_step=lambda: None):
        self.game = game
        self._after_step = after_step

    def go_home(self):
        self._go("home", lambda reply: reply["home"])

    def go_to_stage(self, number):
        self._go("battle", lambda _: self._fight().get("stage", 0) >= number)

    def fight_until(self, condition):
        self._go("battle", lambda _: condition())

    def fall_until(self, condition):
        """Falls as soon as it can, but takes a revival."""
        self._go("battle", lambda _: condition() or not self.game.send("fall"))

    def _fight(self):
        return self.game.send("fight", 0, 0)

    def _go(self, command, has_arrived):
        for _ in range(MOST_STEPS):
            reply = self.game.send(command, 1)
            if reply["barred"]:
                self.game.restart()
            elif has_arrived(reply):
                return
            self._after_step()
        raise DriveError(f"stuck in {self.game.scene()}\ntexts: {self.game.texts()}")


def travel_the_road(road):
    """From a new device through a cleared stage, a revival and a defeat, then into a battle and out by retreat."""
    game = road.game
    road.go_home()
    accounts = len(server_accounts(game))

    road.go_to_stage(2)
    road.fall_until(lambda: is_settled(game))
    paid = possessions(game)
    road.go_home()
    road.go_to_stage(1)
    road.go_home()

    assert len(server_accounts(game)) == accounts
    assert possessions(game) == paid
    assert int(game.text("userGoldText")) == server_account(game)["user"]["gold"] > STARTING_GOLD


def play_a_whole_chapter(road):
    game = road.game
    road.go_to_stage(1)
    road.fight_until(lambda: is_settled(game))
    paid = possessions(game)
    road.go_home()
    assert possessions(game) == paid


def meddle(game, seed, seconds=STORM_SECONDS, avoided=""):
    """Senseless input. Whoever taps so wildly also leaves the game now and then."""
    storm = game.send("storm", seed, seconds, "calm", *avoided.split())
    assert not storm["faults"], f"{storm['faults']} after {storm['commands']}"
    game.draw()
    if storm["quit"]:
        game.restart()


def meddle_along(game, seed, routes, weather=None):
    """It soon blunders out of any dialog, so it is led back again and again."""
    for number, steps in enumerate(routes * VISITS_PER_SCREEN):
        with suppress(DriveError, IndexError):  # It may have used up what the route passes through.
            follow(game, steps)
        if weather:
            game.send(weather)
        meddle(game, seed * len(routes) + number, VISIT_SECONDS)
        game.send("fair")
        go_home(game)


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
    enter_home(game)
    levels = []
    for _ in range(ROUND_TRIPS):
        game.tap(HOME)
        Bot(game).play_to_stage(2)
        if IS_LONG:  # The graphics driver's own memory takes more trips to settle than the short form makes.
            game.draw()
        go_home(game)
        game.back()
        game.tap("positiveButton")
        reach_scene(game, "Title")
        log_in(game)
        go_home(game)
        game.frames(120)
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
    for storm in range(STORMS):
        meddle(game, seed * STORMS + storm, avoided="startButton")
        go_home(game)
        game.restart()


@pytest.mark.parametrize("seed", SEEDS)
def test_senseless_input_at_home(launch, seed):
    game = launch(seed=seed)
    for storm in range(STORMS):
        go_home(game)
        meddle(game, seed * STORMS + storm)
    go_home(game)


@pytest.mark.parametrize("seed", SEEDS)
@pytest.mark.parametrize("share", range(SHARES_OF_THE_TOUR))
def test_senseless_input_on_every_screen(launch, share, seed):
    game = arrive_rich(launch, seed)
    meddle_along(game, seed, list(ROUTES.values())[share::SHARES_OF_THE_TOUR])


@long_only
@pytest.mark.parametrize("share", range(SHARES_OF_THE_TOUR))
@pytest.mark.parametrize("weather", WEATHER)
def test_senseless_input_on_every_screen_while_requests_fail(launch, weather, share):
    meddle_along(arrive_rich(launch), share, list(ROUTES.values())[share::SHARES_OF_THE_TOUR], weather)


@pytest.mark.parametrize("seed", SEEDS)
def test_senseless_input_throughout_the_tutorial(launch, seed):
    game = launch(seed=seed, new_player=True)
    meddled_with = set()

    def meddle_with_each_lesson():
        if (lesson := current_step(game)) not in meddled_with:
            meddled_with.add(lesson)
            meddle(game, seed * len(meddled_with), VISIT_SECONDS)

    start_tutorial(game)
    Road(game, after_step=meddle_with_each_lesson).go_home()
    assert server_account(game)["user"]["tutorial_state"] == TUTORIAL_OVER


@pytest.mark.parametrize("seed", SEEDS)
def test_senseless_input_in_battle(launch, seed):
    game = launch_at_some_chapter(launch, seed)
    for stage in range(1, STORMS + 1):
        Road(game).go_to_stage(stage)
        meddle(game, seed * STORMS + stage, avoided="retreatButton")
    go_home(game)


@long_only
@pytest.mark.parametrize("seed", SEEDS)
def test_senseless_input_throughout_a_chapter(launch, seed):
    game = launch_at_some_chapter(launch, seed)
    seeds = iter(range(seed * MOST_STEPS, (seed + 1) * MOST_STEPS))

    def meddle_unless_fighting():
        if not game.send("fight", 0, 0)["playing"]:
            meddle(game, next(seeds), 1, avoided="retreatButton")

    Road(game).go_to_stage(1)
    Road(game, after_step=meddle_unless_fighting).fight_until(lambda: is_settled(game))
    meddle(game, seed)
    go_home(game)


@pytest.mark.parametrize("fault", FAULTS if IS_LONG else ["lost_reply"])
def test_the_first_request_to_every_address_fails(game, fault):
    outage = Outage(game, {"each_address": True, **FAULTS[fault]})
    travel_the_road(Road(game, after_step=outage))
    if fault != "refusal":
        for name in ("sign_up", "start_battle", "rebirth_battle", "finish_battle", "cancel_battle"):
            assert name in outage.reports


@long_only
@pytest.mark.parametrize("fault", FAULTS)
@pytest.mark.parametrize("number", range(MOST_REQUESTS))
def test_each_request_fails_in_turn(game, number, fault):
    outage = Outage(game, {"after": number, **FAULTS[fault]})
    travel_the_road(Road(game, after_step=outage))
    assert number < MOST_REQUESTS - 1 or not outage.reports, "the road has grown longer"


@long_only
@pytest.mark.parametrize("fault", FAULTS)
def test_a_whole_chapter_with_failing_requests(game, fault):
    play_a_whole_chapter(Road(game, after_step=Outage(game, {"each_address": True, **FAULTS[fault]})))


@pytest.mark.parametrize("seed", SEEDS)
def test_the_game_is_killed_along_the_road(launch, seed):
    game = launch(seed=seed)
    travel_the_road(Road(game, after_step=killer(game, seed, chance_per_step=0.05 if IS_LONG else 0.02)))


@long_only
@pytest.mark.parametrize("seed", SEEDS)
def test_the_game_is_killed_throughout_a_chapter(launch, seed):
    game = launch(seed=seed)
    play_a_whole_chapter(Road(game, after_step=killer(game, seed, chance_per_step=0.01)))


@long_only
@pytest.mark.parametrize("seed", SEEDS)
def test_each_save_in_turn_has_a_wrong_byte(launch, seed):
    game = launch(seed=seed)
    chance = random.Random(seed)
    road = Road(game)
    road.go_to_stage(2)
    game.kill()
    sound = shutil.copytree(game.data, game.folder / "sound")

    for save in sorted(file for file in (game.data / "cache").iterdir() if not file.name.endswith("_bkup")):
        shutil.rmtree(game.data)
        shutil.copytree(sound, game.data)
        content = bytearray(save.read_bytes())
        content[chance.randrange(len(content))] ^= 0xFF
        save.write_bytes(content)

        game.start()
        road.go_to_stage(2)
        road.go_home()
        assert len(server_accounts(game)) == 1
        assert all(error.startswith(REPORTS_OF_DAMAGE) for error in game.errors())
        game.kill()
