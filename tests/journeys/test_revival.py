"""Falls, the ways back up, and defeat."""

from bot import Bot, fall
from flows import enter_home, reach_scene, resume_battle, retreat, server_account

FREE, ADVERTISEMENT, CRYSTALS = WAYS = ("reviveFreeButton", "reviveViewADButton", "reviveStoneUseButton")
CRYSTAL_PRICE = 30
LOST = 3


def start_and_fall(game):
    game.tap("startButton")
    fall(game)
    game.wait("revive_dialog")


def revive(game, way):
    game.tap(way)
    game.gone("revive_dialog")
    bot = Bot(game)
    bot.play(until=lambda battle: battle["playing"], seconds=5, step=0.2)
    assert bot.battle["health"] == bot.battle["max_health"]


def hears_music(game):
    return "BGM" in game.send("sounds")["playing"]


def accept_defeat(game):
    game.wait("tapHint")
    game.tap("windowButton")
    reach_scene(game, "Home")
    assert server_account(game)["battle"]["state"] == LOST


def test_only_a_whole_advertisement_revives_and_a_kill_does_not_bring_the_revival_back(game):
    enter_home(game)
    start_and_fall(game)
    game.tap(ADVERTISEMENT)
    game.until(lambda: not hears_music(game), seconds=1)
    game.tap("adCloseButton")
    game.tap("neutralButton")
    assert hears_music(game)
    assert server_account(game)["user"]["ad_resurrection_recovered_at"] is None

    revive(game, ADVERTISEMENT)
    assert server_account(game)["user"]["ad_resurrection_recovered_at"]

    game.restart()
    resume_battle(game)
    fall(game)
    game.until(lambda: game.find("revive_dialog") or game.find("result_dialog"))
    assert game.find("revive_dialog") is None
    accept_defeat(game)


def test_crystals_are_asked_for_only_when_the_other_revivals_are_used_up(game):
    enter_home(game)
    crystals = int(game.text("allCrystalText"))
    for offered in [[FREE, ADVERTISEMENT], [ADVERTISEMENT], [ADVERTISEMENT], [CRYSTALS]]:
        start_and_fall(game)
        assert [way for way in WAYS if game.find(way)] == offered
        revive(game, offered[0])
        retreat(game)
    assert int(game.text("allCrystalText")) == crystals - CRYSTAL_PRICE


def test_a_kill_is_no_escape_from_a_fall_and_the_count_down_ends_in_defeat(game):
    enter_home(game)
    start_and_fall(game)
    game.restart()
    resume_battle(game)
    game.wait(FREE)
    accept_defeat(game)
    assert server_account(game)["user"]["free_resurrection_recovered_at"] is None


def test_a_resumed_fall_is_answered_before_the_stage_tells_its_enemies_weaknesses(launch):
    game = launch(scenario={"account": {"cleared_chapters": [101]}})
    enter_home(game)
    start_and_fall(game)
    game.restart()
    resume_battle(game)
    game.wait(FREE)
    game.frames(60)
    assert not game.find("element_dialog")
    game.tap(FREE)
    game.gone("revive_dialog")
    game.tap("detailBackgroundButton")
    game.gone("element_dialog")
