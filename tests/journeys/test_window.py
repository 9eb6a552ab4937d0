"""The real window on a virtual display, with real mouse and key events."""

import os
import signal
import subprocess

import pytest

from driver import BIN

PATIENCE_SECONDS = 120


def xdotool(*words):
    command = ["xdotool", *(str(word) for word in words)]
    return subprocess.run(command, check=True, capture_output=True, text=True, timeout=PATIENCE_SECONDS).stdout


def find_window():
    return xdotool("search", "--sync", "--onlyvisible", "--name", "^Quor$").split()[0]


@pytest.fixture
def display(monkeypatch):
    """A screen as large as the window, so that points on both are the same."""
    with subprocess.Popen(["Xvfb", "-displayfd", "1", "-noreset", "-nolisten", "tcp", "-screen", "0", "540x960x24"],
                          stdout=subprocess.PIPE, stderr=subprocess.DEVNULL, text=True) as server:
        monkeypatch.setenv("DISPLAY", f":{server.stdout.readline().strip()}")
        monkeypatch.setenv("SDL_VIDEODRIVER", "x11")
        monkeypatch.setenv("SDL_AUDIODRIVER", "dummy")
        # The graphics driver is unloaded with the window, and what it leaves behind cannot be told from our own leaks.
        monkeypatch.setenv("ASAN_OPTIONS", "detect_leaks=0")
        yield
        server.terminate()


def click(game, name):
    left, top, width, height = game.wait(name)["rect"]
    xdotool("mousemove", int(left + width / 2), int(top + height / 2), "click", 1)
    game.frames(4)


def drag_up(game, x, heights):
    xdotool("mousemove", x, heights[0], "mousedown", 1)
    for y in heights:
        xdotool("mousemove", x, y)
        game.frames(2)
    xdotool("mouseup", 1)


def test_the_mouse_clicks_and_drags_and_the_keyboard_types(display, launch):
    game = launch(scene="tests/ui/gallery")
    game.send("window", "open")
    xdotool("windowfocus", "--sync", find_window())
    game.frames(10)

    click(game, "secondTab")
    game.wait("secondTab/whenOn")

    click(game, "nameInput")
    xdotool("type", "Irvenna")
    xdotool("key", "Left", "BackSpace", "Escape")
    game.until(lambda: game.text("valueText") == "Irvena")

    assert game.find("row1")
    drag_up(game, 200, range(900, 200, -100))
    game.gone("row1")
    game.send("window", "close")


def test_the_game_opens_its_window_and_ends_in_order(display, tmp_path):
    with subprocess.Popen([BIN / "quor", "--data-dir", tmp_path], stderr=subprocess.PIPE, text=True) as game:
        try:
            assert "540x960" in xdotool("getwindowgeometry", find_window())
            os.kill(game.pid, signal.SIGTERM)
            log = game.communicate(timeout=PATIENCE_SECONDS)[1]
        finally:
            game.kill()
    assert game.returncode == 0, log
