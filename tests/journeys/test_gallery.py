"""The interface toolkit, steered through the driver."""

import pytest

from driver import DriveError


def test_widgets_answer_to_the_finger_and_the_keyboard(launch, tmp_path):
    game = launch(scene="tests/ui/gallery")
    game.tap("secondTab")
    assert game.find("secondTab/whenOn") and not game.find("firstTab/whenOn")

    game.tap("nameInput")
    game.type("Irvena")
    game.back()
    game.type("unheard")
    assert game.text("valueText") == "Irvena"

    game.tap("dropdown")
    assert not game.find("playButton")["tappable"]
    game.tap("option1")
    assert game.text("captionText") == "日本語"

    game.wheel("list", -3)
    game.gone("row1", 1)
    game.wheel("list", 3)
    game.wait("row1", 1)
    game.drag((200, 900), (200, 300))
    game.gone("row1")
    with pytest.raises(DriveError):
        game.tap("lockedButton", seconds=1)

    game.shot(tmp_path / "gallery.png")
    assert (tmp_path / "gallery.png").read_bytes().startswith(b"\x89PNG")


def test_the_map_viewer_changes_its_light_at_a_key(launch):
    def picture(key):
        game = launch(scene="MapViewer")
        game.frames(2)
        game.type(key)
        game.frames(2)
        game.draw()
        return (game.folder / "latest.png").read_bytes()

    assert picture("no key") == picture("1") != picture("3")
