"""Changes one byte of a file that the game or its server keeps, and starts the game. The player gets home on the same
account, with his battle to carry on, or reads which file is damaged.

QUOR_BYTES says how many bytes of each file to try, one at a time; `all` takes a night. Programs that read every byte
in minutes are in `docs/testing.md`."""

import os
import random
import shutil
from contextlib import suppress

import pytest

from bot import Bot
from driver import DriveError, Game
from flows import enter_home, log_in, server_accounts

AMOUNT = os.environ.get("QUOR_BYTES", "1")
# Spreads a long run over the processors.
SHARES = range(8) if AMOUNT != "1" else range(1)
BUNDLE = ".bundle"  # Large, and checked as a whole.
BYTES_OF_A_BUNDLE = 3

HOME = "homeChapterTitleText"
OFFER = "Unfinished Battle"
TERMS = "agreeButton"
ANSWERS = ("positiveButton", "neutralButton", "title/startButton")
MOST_ANSWERS = 12


@pytest.fixture(scope="module")
def played(tmp_path_factory):
    """The data folders of a player in his first battle: as a kill leaves them, and as an orderly end does."""
    folder = tmp_path_factory.mktemp("played")
    game = Game(folder / "device")
    enter_home(game)
    game.tap("startButton")
    Bot(game).play_to_stage(2)
    game.kill()
    shutil.copytree(game.data, folder / "killed")
    game.start()
    log_in(game)
    game.close()
    shutil.copytree(game.data, folder / "closed")
    return folder


def places(file):
    size = file.stat().st_size
    if AMOUNT == "all" and file.suffix != BUNDLE:
        return range(size)
    amount = BYTES_OF_A_BUNDLE if AMOUNT == "all" else int(AMOUNT)
    return sorted(random.Random(file.name).sample(range(size), min(size, amount)))


def restore(source, target):
    """Links the downloads, which the game replaces but never changes."""
    shutil.rmtree(target, ignore_errors=True)
    shutil.copytree(source, target, copy_function=lambda a, b: (os.link if a.endswith(BUNDLE) else shutil.copy)(a, b))


def spoil(file, place):
    content = bytearray(file.read_bytes())
    content[place] ^= 1 + place * 38 % 255  # Neighbours change in different bits.
    file.unlink()
    file.write_bytes(content)


def complaint_after_start(game):
    """What the player has to complain of, or None."""
    game.start()
    read = set()
    for _ in range(MOST_ANSWERS):
        game.until(lambda: any(game.find(name) for name in (HOME, TERMS, *ANSWERS)))
        game.frames(30)
        read |= set(game.texts())
        if game.find(TERMS):
            return "is asked to sign up"
        if game.find(HOME):
            ids = [account["user"]["id"] for account in server_accounts(game)]
            return None if ids == [1] and OFFER in read else f"has lost his battle or his account: {ids}"
        if answer := next((name for name in ANSWERS if game.find(name)), None):
            game.tap(answer)
    return f"is stuck: {sorted(read)}"


def try_start(game, damaged):
    try:
        return complaint_after_start(game)
    except (DriveError, BrokenPipeError) as error:
        last_words = game.log.read_text(errors="replace").rstrip().rpartition("\n")[2]
        return None if last_words.startswith("quor-drive:") and str(damaged) in last_words else str(error)
    finally:
        with suppress(DriveError, BrokenPipeError, AssertionError):
            game.errors()
            game.kill()


@pytest.mark.parametrize("share", SHARES)
@pytest.mark.parametrize(
    "state, group",
    [("killed", "cache"), ("killed", "catalogs"), ("killed", "bundles"), ("killed", "server"), ("closed", "server")],
)
def test_a_wrong_byte_costs_no_account(played, tmp_path, state, group, share):
    game = Game(tmp_path / "device")
    game.kill()
    source = played / state
    files = [file for file in sorted((source / group).rglob("*")) if file.is_file()]
    tries = [(file, place) for file in files for place in places(file)]
    complaints = []
    for file, place in tries[share :: len(SHARES)]:
        restore(source, game.data)
        damaged = game.data / file.relative_to(source)
        spoil(damaged, place)
        game.log.write_text("")
        if complaint := try_start(game, damaged):
            complaints.append(f"{file.name} at {place}: the player {complaint}")
    assert not complaints, "\n".join(complaints)
