"""Servers that are not to be trusted, and honest ones that use all that they may."""

from contextlib import ExitStack, closing
from itertools import repeat

import pytest

from bot import Bot
from flows import (
    dismiss,
    enter_home,
    escape,
    log_in,
    part,
    pay_on_sheet,
    reach_scene,
    retreat,
    scroll_to_part,
    sign_up,
    take_rewards,
    tap_part,
)
from stranger import Authority, Stranger, plain
from wire import Server

MINE = "a session or account of the stranger's"
ENDLESS = repeat(b" " * 65536)


@pytest.fixture
def strangers(server):
    """Makes liars before one honest server."""
    with ExitStack() as running:
        yield lambda *options: running.enter_context(closing(Stranger(server, *options)))


def fail_to_sign_up(game):
    game.tap("startButton")
    game.tap("agreeButton")
    dismiss(game, "Interrupted")


@pytest.mark.parametrize(
    "path, forgery",
    [
        ("/app/make_session", {"session_id": MINE, "temporary_common_key": 16 * "k"}),
        ("/account/sign_up", {"uuid": MINE, "user": {"id": 7}}),
    ],
)
def test_whoever_lacks_the_key_hands_out_neither_session_nor_account(strangers, launch, path, forgery):
    stranger = strangers()
    stranger.answer(path, plain(**forgery))
    game = launch(profile=stranger.profile_file)
    fail_to_sign_up(game)
    assert "should have been enciphered" in game.errors()[0]
    assert MINE not in str(stranger.asked) and "ID: " not in str(game.texts())


def test_a_refusal_may_come_in_plain(strangers, launch):
    stranger = strangers()
    game = launch(profile=stranger.profile_file)
    sign_up(game)
    stranger.answer("/account/login", plain(result_code=310))
    game.tap("title/startButton")
    dismiss(game, "has been banned")


@pytest.mark.parametrize("encryption", [True, False])
def test_an_honest_server_may_move_and_keep_its_files_elsewhere(tmp_path, launch, encryption):
    with ExitStack() as running:
        server = running.enter_context(closing(Server(tmp_path, encryption)))
        hosts = [running.enter_context(closing(Stranger(server, f"127.0.0.{n}"))) for n in range(1, 6)]
        door, old, new, gate, files = hosts
        door.moved_to, gate.moved_to = old.address, files.address
        for address in old, new:
            address.lead_to(new, gate)
        game = launch(profile=door.profile_file)
        enter_home(game)
        game.tap("startButton")
        Bot(game).play_to_stage(2)
        retreat(game)
    assert "/api/account/login" in new.paths() and "/api/account/login" not in old.paths()
    assert any(path.endswith(".bundle") for path in files.paths())


def test_from_a_secure_server_nothing_leads_to_a_plain_line(tmp_path, strangers, launch):
    authority = Authority(tmp_path)
    plain_line = strangers()
    secure, elsewhere = (strangers(host, authority) for host in ("127.0.0.1", "127.0.0.2"))
    secure.lead_to(elsewhere)
    elsewhere.lead_to(plain_line)
    for each in secure, elsewhere:
        each.answer("/webview/news.html", status=302, Location=plain_line.address + "/webview/news.html")
    game = launch(profile=secure.profile_file, program=authority.program)
    game.tap("newsButton")
    game.wait("errorNotice")
    game.tap("closeButton")
    enter_home(game)
    assert "/api/account/login" in elsewhere.paths()
    assert plain_line.asked == []


def test_what_another_service_says_to_a_request_for_files_goes_nowhere(strangers, launch):
    stranger, service = strangers(), strangers("127.0.0.2")
    service.answer("private", b"private")
    service.answer(".hash", b"private")
    stranger.answer(".hash", status=302, Location=service.address + "/private")
    game = launch(profile=stranger.profile_file)
    for button in "startButton", "title/startButton":
        game.tap(button)
        dismiss(game, "list of game data could not be fetched")
        assert service.asked and "private" not in str(stranger.asked)
        stranger.lead_to(stranger, files=service)


def test_a_reply_without_end_is_given_up(strangers, launch):
    stranger = strangers()
    stranger.answer("/webview/news.html", ENDLESS)
    stranger.answer("/app/make_session", ENDLESS)
    game = launch(profile=stranger.profile_file)
    game.tap("newsButton")
    game.wait("errorNotice")
    game.tap("closeButton")
    fail_to_sign_up(game)
    assert "too long" in game.errors()[0]


@pytest.fixture
def terse(tmp_path):
    """Before a server that enciphers nothing, so that every reply can be changed."""
    with closing(Server(tmp_path, encryption=False)) as server, closing(Stranger(server)) as stranger:
        server.stage(account={"deeds": [{"deed": 20, "times": 2}]})
        yield stranger


def test_a_reward_that_says_nothing_of_the_shop_leaves_it_as_it_is(terse, launch):
    terse.change("/receive_achievement_rewards", shop_packs=None, user_shop_packs=None)
    game = launch(profile=terse.profile_file)
    enter_home(game)
    for button in "achievementButton", "dailyQuestToggle", "bulkReceiveButton":
        game.tap(button)
    take_rewards(game)
    escape(game, "achievement_list_dialog")
    game.tap("shopButton")
    game.frames(60)
    assert game.find("packPanel")


def test_a_day_that_is_always_over_is_not_asked_for_in_every_frame(terse, launch):
    terse.change("/get_user_achievements", daily_quest_end_at="2020-01-01T00:00:00Z")
    game = launch(profile=terse.profile_file)
    enter_home(game)
    game.tap("achievementButton")
    game.frames(20 * 60)
    assert terse.paths().count("/api/achievement/get_user_achievements") < 5
    game.tap("dailyQuestToggle")


def test_who_has_no_record_of_a_treasure_box_can_open_it(terse, launch):
    terse.change("/get_shop_list", user_gachas=None)
    game = launch(profile=terse.profile_file)
    enter_home(game)
    game.tap("footer/shopButton")
    scroll_to_part(game, "goldTreasureBox", "playButtonView")
    tap_part(game, "goldTreasureBox", "playButtonView")
    game.wait("buyDetailText")


def test_a_quest_without_an_end_hides_none(terse, launch):
    terse.change("/get_event_list", event_quests=lambda quests: [{**quest, "end_at": None} for quest in quests])
    game = launch(profile=terse.profile_file)
    enter_home(game)
    game.tap("footer/eventButton")
    game.until(lambda: part(game, "quest1", "playButton"))
    assert not game.find("eventTimeText")


@pytest.mark.parametrize("term", [("2020-01-01", "2021-01-01"), ("2090-01-01", "2091-01-01"), ("2020-01-01", None)])
def test_a_discount_on_energy_that_is_not_running_stops_nobody(terse, launch, term):
    campaign = {"campaign_type": 1, "target_type": 1, "transition_type": 2, "transition_value": 1, "state": 1}
    terse.change("/get_campaign_list", campaign_list=[{**campaign, "start_at": term[0], "end_at": term[1]}])
    game = launch(profile=terse.profile_file)
    enter_home(game)
    game.tap("Row/startButton")
    reach_scene(game, "Battle")


def test_a_payment_that_the_server_does_not_confirm_is_told_of_and_comes_again(terse, launch):
    terse.change("/purchase_item", purchase_states=None)
    game = launch(profile=terse.profile_file)
    enter_home(game)
    game.tap("shopButton")
    game.tap("packPanel/buyButton")
    game.tap("footer/buyButton")
    pay_on_sheet(game)
    dismiss(game, "A purchase could not be completed")
    del terse.answers["/purchase_item"]
    game.restart()
    log_in(game)
    dismiss(game, "What you bought earlier is now yours")
