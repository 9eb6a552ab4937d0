"""The real window on a virtual display, with real mouse and key events."""

import json
import os
import signal
import socket
import subprocess
import time

import pytest

from bot import Bot
from driver import BIN
from flows import enter_home

PATIENCE_SECONDS = 120
PROMPTLY_SECONDS = 10


def xdotool(*words):
    command = ["xdotool", *(str(word) for word in words)]
    return subprocess.run(command, check=True, capture_output=True, text=True, timeout=PATIENCE_SECONDS).stdout


def find_window():
    return xdotool("search", "--sync", "--onlyvisible", "--name", "^Quor$").split()[0]


@pytest.fixture
def display(monkeypatch):
    """A screen as large as the window, so that points on both are the same."""
    with subprocess.Popen(
        ["Xvfb", "-displayfd", "1", "-noreset", "-nolisten", "tcp", "-screen", "0", "540x960x24"],
        stdout=subprocess.PIPE,
        stderr=subprocess.DEVNULL,
        text=True,
    ) as server:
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
    game.send("copy", "of\tQuor")
    click(game, "nameInput")
    xdotool("key", "ctrl+v", "Escape")
    game.until(lambda: game.text("valueText") == "IrvenaofQuor")

    assert game.find("row1")
    drag_up(game, 200, range(900, 200, -100))
    game.gone("row1")
    game.send("window", "close")


def test_losing_the_focus_pauses_a_battle(display, game):
    enter_home(game)
    game.tap("startButton")
    Bot(game).play_to_stage(1)
    game.send("window", "open")
    window = find_window()
    xdotool("windowfocus", "--sync", window)
    game.frames(30)
    assert not game.find("retreatButton")
    xdotool("windowfocus", xdotool("search", "--maxdepth", 0, "").split()[0])
    game.wait("retreatButton")
    game.send("window", "close")


def test_the_game_opens_its_window_and_ends_in_order_without_waiting_for_a_silent_server(display, tmp_path):
    with socket.create_server(("127.0.0.1", 0)) as silent:
        silent.settimeout(PATIENCE_SECONDS)
        profile = tmp_path / "profile.json"
        profile.write_text(
            json.dumps(
                {
                    "BaseUri": f"http://127.0.0.1:{silent.getsockname()[1]}/api",
                    "HashSecret": "-",
                    "RequestEncryption": False,
                    "TimeoutSeconds": 3 * PROMPTLY_SECONDS,
                }
            )
        )
        command = [BIN / "quor", "--data-dir", tmp_path / "data", "--profile", profile]
        with subprocess.Popen(command, stderr=subprocess.PIPE, text=True) as game:
            try:
                assert "540x960" in xdotool("getwindowgeometry", find_window())
                with silent.accept()[0]:
                    asked_at = time.monotonic()
                    os.kill(game.pid, signal.SIGTERM)
                    log = game.communicate(timeout=PATIENCE_SECONDS)[1]
            finally:
                game.kill()
    assert game.returncode == 0, log
    assert time.monotonic() - asked_at < PROMPTLY_SECONDS
