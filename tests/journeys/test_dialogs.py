"""The shared dialogs, opened from a test scene."""

import pytest
from flows import shown


@pytest.fixture
def game(launch):
    return launch(scene="tests/app/dialogs")


def titles(game):
    return [item["text"] for item in game.tree() if item["path"].endswith("/titleText")]


def test_stacked_dialogs_close_top_first_on_the_back_key(game):
    game.tap("stack")
    left = ["First", "Second", "Third"]
    while left:
        game.frames(30)
        assert titles(game) == left
        game.back()
        left.pop()
    game.gone("titleText")


def test_only_applied_volumes_last_and_survive_a_restart(game):
    def turn_music_up():
        game.tap("sound")
        game.frames(30)
        x, y, width, height = game.find("bgm")["rect"]
        game.drag((x + width / 2, y + height / 2), (x + width, y + height / 2))
        assert float(game.text("musicVolume")) == 1

    default = game.text("musicVolume")
    turn_music_up()
    game.tap("closeButton")
    game.gone("bgm")
    assert game.text("musicVolume") == default

    turn_music_up()
    game.tap("applyButton")
    game.gone("bgm")
    game.restart()
    assert float(game.text("musicVolume")) == 1


def test_received_equipment_gets_an_icon_for_each_piece(game):
    game.tap("items")
    game.frames(30)
    icons = [item for item in game.tree() if item["path"].split("/")[-2] == "itemListContentArea"]
    assert len(icons) == 6
    assert titles(game) == ["Received!"] and len(shown(game, "closeButton")) == 1
    game.back()
    game.gone("itemListContentArea")


def test_what_has_no_icon_is_received_by_name(game):
    game.tap("names")
    assert game.text("bottomText") == "You received: a crown\nYou received: a cape"
    assert not game.find("itemListContentArea")


def test_what_an_exchange_gave_has_its_own_heading_in_place_of_the_title(game):
    game.tap("pages")
    game.wait("topText")
    assert not any(game.find(part) for part in ("titleArea", "leftGarland", "rightGarland"))


def test_a_balloon_stays_until_the_next_release(game):
    game.tap("tip")
    game.frames(30)
    assert game.find("tipText")
    game.send("press", 5, 900)
    game.frames(5)
    assert game.find("tipText")
    game.send("release")
    game.gone("tipText", 1)


def test_a_held_button_repeats_and_a_long_press_is_no_tap(game):
    game.hold("holdButton", 125)
    game.release()
    game.frames(60)
    assert game.text("holdButton/labelText") == "Held 4"

    game.hold("pressButton", 20)
    assert not game.find("tipText")
    game.frames(20)
    gap = game.find("pressButton")["rect"][1] - game.centre("tail")[1]
    assert 0 < gap < 30
    game.release()
    game.gone("tipText", 1)
    assert game.text("pressButton/labelText") == "Long press"
    game.tap("pressButton")
    assert game.text("pressButton/labelText") == "Tapped"


def test_the_wheel_pinches(game):
    width = game.wait("pinchArea")["rect"][2]
    game.wheel("pinchArea", 2)
    assert game.find("pinchArea")["rect"][2] > width


def test_a_stage_covers_what_was_open_and_lies_under_what_opens_later(game):
    game.tap("scenery")
    game.tap("dialogButton")
    game.tap("fps60")
    assert not game.find("moveButton")["tappable"]
    game.back()

    game.tap("moveButton")
    assert game.text("agentName") == "Lenmi"
    game.back()
    game.frames(60)
    game.draw()
    assert not game.find("moveButton")["tappable"]
    game.gone("agentName")

    game.tap("closeButton")
    game.tap("tip")


def test_the_last_level_is_celebrated_and_then_explained(game):
    game.tap("lastLevel")
    game.wait("rewardText")
    game.frames(130)
    game.tap("screenButton")
    game.tap("positiveButton")
    game.gone("positiveButton")


def test_opened_chapters_are_announced_in_one_dialog_with_hard_ones_last(game):
    game.tap("chapters")
    for number, hint in [("1.", "eventHint"), ("2.", None), ("1.", "hardHint")]:
        game.frames(120)
        assert game.text("chapterText").startswith(number)
        assert [name for name in ("eventHint", "hardHint") if game.find(name)] == ([hint] if hint else [])
        game.tap("closeButton")
    game.gone("chapterText")


@pytest.mark.parametrize("opener, row", [("boosts", "limitTime"), ("exchange", "deleteItemRoot")])
def test_the_lists_of_the_home_tab_close_on_the_back_key(game, opener, row):
    game.tap(opener)
    game.wait(row)
    game.frames(30)
    game.back()
    game.gone(row)
