"""Story scenes around the chapters and in the menu's list, and the comics."""

import pytest

from bot import Bot
from flows import (
    enter_home,
    go_home,
    log_in,
    music,
    read_story,
    retreat,
    scroll_to_event,
    server_account,
    shown,
    skip_story,
    tap_part,
)

MEADOW, DESERT, HARVEST = 101, 102, 3001
LEGENDARY_PISTOL = 208005
REFUSED = 401


def start(launch, **account):
    game = launch(scenario={"account": account})
    enter_home(game)
    return game


def with_comics(launch, *numbers):
    return start(launch, items=[{"item_id": 500000 + number, "item_count": 1} for number in numbers])


def open_from_menu(game, button):
    game.tap("menuButton")
    game.tap(button)


def texts_of(game, name):
    game.wait(name)
    game.frames(30)
    return [item["text"] for item in shown(game, name)]


def tap_row(game, name, index):
    game.frames(30)
    x, y, width, height = shown(game, name)[index]["rect"]
    game.send("press", x + width / 2, y + height / 2)
    game.send("release")


def test_the_first_try_plays_the_opening_and_the_second_nothing(launch):
    game = start(launch, cleared_chapters=[MEADOW])
    game.tap("startButton")
    game.tap("okButton")  # The first battle asks about graphics.
    game.wait("nameText", 30)
    game.tap("touchView")
    assert game.text("messageText").strip().endswith("I packed lunch.")
    game.wait("symbolImage")
    game.tap("touchView")
    game.until(lambda: game.text("nameText") == "Kaelis")

    game.tap("skipView")
    game.tap("negativeButton")
    game.gone("negativeButton")
    game.back()
    assert read_story(game)[-1] == "I'll knock."
    game.tap("detailBackgroundButton")  # The enemies' weakness.
    retreat(game)

    game.tap("startButton")
    game.tap("detailBackgroundButton", 30)


def test_the_list_replays_what_was_reached_and_locks_the_rest(launch):
    game = start(launch, cleared_chapters=[MEADOW])
    home_music = music(game)
    open_from_menu(game, "storyButton")
    assert texts_of(game, "scenarioText")[2:4] == ["The Second-Best Pillow", "? ? ?"]
    assert [row["tappable"] for row in shown(game, "origin")] == [True] * 3 + [False] * 3
    assert not game.find("tabArea")

    tap_row(game, "origin", 1)
    game.tap("autoView")
    game.wait("autoOnButton")
    assert music(game) != home_music
    game.gone("story", 180)
    assert music(game) == home_music

    tap_row(game, "origin", 0)
    game.wait("symbolImage")
    assert not game.find("autoOnButton")
    skip_story(game)
    game.tap("pager/rightButton")
    assert texts_of(game, "scenarioText") == ["? ? ?"] * 6
    game.tap("pager/leftButton")
    assert texts_of(game, "scenarioText")[2] == "The Second-Best Pillow"


def test_an_events_scenes_have_a_tab_of_their_own(launch):
    game = start(launch, cleared_chapters=[HARVEST])
    open_from_menu(game, "storyButton")
    game.tap("eventScenarioButton")
    assert texts_of(game, "scenarioText") == ["Four Thousand and Twelve", "The Obvious Conclusion"]
    tap_row(game, "origin", 1)
    assert game.text("nameText") == "Solvie"


def test_an_event_quest_has_an_opening_and_an_ending_too(launch):
    game = start(launch)
    game.tap("footer/eventButton")
    game.frames(45)
    assert scroll_to_event(game, "quest1")
    tap_part(game, "quest1", "playButton")
    game.tap("okButton")
    game.wait("symbolImage", 30)
    opening = read_story(game)
    Bot(game).play_to_dialog("story")
    ending = read_story(game)
    assert len(opening) >= 10 and len(ending) >= 10 and opening != ending
    Bot(game).play_to_dialog("result_dialog")


def test_a_kill_during_an_opening_or_an_ending_loses_nothing(launch):
    game = start(launch, cleared_chapters=[MEADOW], items=[{"item_id": LEGENDARY_PISTOL, "item_count": 1}])
    for name in (
        "footer/equipButton",
        "autoEquipButton",
        "positiveButton",
        "neutralButton",
        "homeButton",
        "startButton",
    ):
        game.tap(name)
    game.tap("okButton")
    game.wait("symbolImage", 30)
    game.restart()
    log_in(game)
    game.tap("positiveButton" if game.find("positiveButton") else "startButton")
    bot = Bot(game)
    bot.play_to_stage(2)
    bot.play_to_dialog("story")
    game.wait("symbolImage")
    game.restart()

    log_in(game)
    account = server_account(game)
    assert [record["win_count"] for record in account["chapters"] if record["chapter_id"] == DESERT] == [1]
    assert 2 in [comic["comic_id"] for comic in account["comics"]]
    go_home(game)
    game.tap("menuButton")
    game.wait("comicNoticeObject")


def test_a_new_comic_is_marked_until_it_is_read_zoomed_dragged_and_turned(launch):
    game = with_comics(launch, 1, 2)
    game.tap("menuButton")
    game.wait("comicNoticeObject")
    game.tap("comicButton")
    assert texts_of(game, "storyTitle")[:3] == ["Good Manners", "A Holiday", "? ? ?"]
    assert len(shown(game, "newBadgeObject")) == 2
    tap_row(game, "listItem", 0)
    game.wait("operationIcon")
    game.frames(30)

    def page():
        return game.find("0/contentRoot")["rect"]

    at_rest = page()
    game.wheel("pages", 5)
    assert page()[2] > at_rest[2] and not game.find("reader_dialog/Node/rightButton")
    balloons = shown(game, "line")
    game.drag((100, 500), (500, 500))
    assert shown(game, "line") != balloons and page()[0] == pytest.approx(0, abs=1)  # It stops at its edge.
    game.tap("pages")
    assert page() == at_rest
    game.drag((500, 500), (100, 500))
    game.wait("reader_dialog/Node/leftButton")
    game.wait("readingAid")

    game.back()
    game.gone("reader_dialog")
    assert not game.find("newBadgeObject")
    game.back()
    game.until(lambda: all(comic["is_viewed"] for comic in server_account(game)["comics"]))
    for _ in ("now", "after a restart"):
        game.tap("menuButton")
        game.wait("comicButton")
        assert not game.find("comicNoticeObject")
        game.restart()
        log_in(game)


def test_a_refused_list_opens_nothing(launch):
    game = with_comics(launch, 1)
    game.stage(failures=[{"path": path, "result_code": REFUSED} for path in ("/get_scenario_list", "/get_comic_list")])
    for button in ("storyButton", "comicButton"):
        open_from_menu(game, button)
        game.tap("positiveButton")
        game.frames(30)
        assert not game.find("pager/currentPageText")
    game.tap("menuButton")


@pytest.mark.parametrize("failure", [{"result_code": REFUSED}, {"http_status": 500}])
def test_a_comic_stays_new_when_the_server_does_not_hear_that_it_was_read(launch, failure):
    game = with_comics(launch, 1)
    game.stage(failures=[{"path": "/view_comic", **failure}])
    open_from_menu(game, "comicButton")
    game.wait("listItem")
    tap_row(game, "listItem", 0)
    game.tap("reader_dialog/Node/closeButton")
    game.tap("dialogRect/closeButton")
    if "http_status" in failure:
        game.tap("neutralButton")
        assert game.errors()
        log_in(game)
    else:
        game.tap("positiveButton")
    game.tap("menuButton")
    game.wait("comicNoticeObject")
