"""The stretches of the game that many journeys cross."""

import json
import sqlite3
from contextlib import closing
from datetime import datetime

CLOCK_START = datetime(2026, 1, 5, 12)


def offset_to(time):
    return int((datetime.fromisoformat(time) - CLOCK_START).total_seconds())


def set_clock(game, time, **scenario):
    """Moves the server's clock, which runs on from there."""
    game.stage(clock_offset_seconds=offset_to(time) - int(game.send("counts")["seconds"]), **scenario)


def text_of_part(game, owner, name):
    return game.until(lambda: part(game, owner, name))["text"].strip()


def tap_part(game, owner, name):
    game.tap(game.until(lambda: part(game, owner, name))["path"])


def watch_advertisement(game):
    game.wait("standInAd")
    game.frames(4 * 60)
    if game.find("adCloseButton"):
        game.tap("adCloseButton")


def reach_scene(game, name, seconds=30):
    game.until(lambda: game.scene() == name, seconds)


def sign_up(game):
    """Takes a new device from the title through the terms and the download, back to the title."""
    game.tap("startButton")
    game.tap("agreeButton")
    game.tap("positiveButton")
    reach_scene(game, "Title")


def log_in(game):
    """From the title to the home tab, for a device that has an account and its assets."""
    game.tap("title/startButton")
    game.wait("homeChapterTitleText", 30)
    game.frames(30)


def enter_home(game):
    sign_up(game)
    log_in(game)


def resume_battle(game):
    """From the title back into the battle that was cut off."""
    log_in(game)
    game.tap("positiveButton")
    reach_scene(game, "Battle")


def go_home(game):
    """From any screen, and out of any battle. There the screen, the stores and the server agree."""
    if game.send("home")["barred"]:
        game.restart()
        game.send("home")
    game.send("audit")
    game.check()


def skip_story(game):
    game.tap("skipView")
    game.tap("positiveButton")
    game.gone("story")


def read_story(game):
    """Taps through the scene that is playing, and gives its lines."""
    lines = []
    while game.find("story"):
        if game.find("symbolImage"):
            lines.append(game.text("messageText").strip())
        game.ask("tap", "touchView", 1)
        game.frames(10)
    return lines


def retreat(game):
    """From a running battle to the home tab."""
    game.tap("pauseButton")
    game.tap("retreatButton")
    game.tap("positiveButton")
    game.wait("homeChapterTitleText", 30)


def escape(game, dialog):
    game.wait(dialog)
    game.frames(20)
    game.back()
    game.gone(dialog)


def dismiss(game, text):
    """Answers the stock dialog that says this with its one button."""
    game.until(lambda: any(text in shown for shown in game.texts()))
    game.tap("neutralButton" if game.find("neutralButton") else "positiveButton")
    game.gone("scrollMessage")


def take_rewards(game):
    """Waits for the dialog of received items, closes it, and gives its texts."""
    game.wait("mail_detail_get_dialog")
    game.frames(20)
    texts = [item["text"] for item in game.tree() if "/mail_detail_get_dialog/" in item["path"]]
    escape(game, "mail_detail_get_dialog")
    return texts


def explained(game, name):
    """Taps it, and gives the texts of the balloon that opens. The back key closes that and nothing below it."""
    game.tap(name)
    texts = game.until(lambda: [item["text"] for item in game.tree() if "/textArea/" in item["path"] and item["text"]])
    game.back()
    game.gone("textArea")
    game.frames(30)
    assert game.find(name)
    return texts


def open_store_sheet(game):
    """From a confirmed purchase to the store's sheet. A player who is asked for a birth date gives an adult's."""
    game.until(lambda: game.find("storeBuyButton") or game.find("yearScrollPoint"))
    if not game.find("storeBuyButton"):
        game.tap("age_verification_dialog/popup/dialogRect/footer/positiveButton")
    game.wait("storeBuyButton")


def pay_on_sheet(game):
    """Pays for a confirmed purchase. An account's first one also pays the purchase bonus."""
    open_store_sheet(game)
    game.tap("storeBuyButton")


def server_accounts(game):
    """What the game's own local server holds about its accounts, oldest first."""
    with closing(sqlite3.connect(game.data / "server" / "accounts.sqlite")) as connection:
        return [json.loads(state) for (state,) in connection.execute("SELECT state FROM accounts ORDER BY rowid")]


def server_account(game):
    return server_accounts(game)[-1]


def open_settings(game):
    game.tap("menuButton")
    game.tap("settingButton")
    game.wait("settingNoticeToggle")


def page_text(game):
    """What is in view of the open web page."""
    return " ".join(item["text"] for item in game.tree() if "/page/" in item["path"])


def wait_for_words(game, words):
    game.until(lambda: words in page_text(game))


def open_gear(game):
    game.tap("footer/equipButton")
    game.frames(45)


def at_gear(launch, items=None, level=0, **scenario):
    gifts = [{"item_id": item, "item_count": count} for item, count in (items or {}).items()]
    game = launch(scenario={"account": {"level": level, "items": gifts}, **scenario})
    enter_home(game)
    open_gear(game)
    return game


def owned(game, equipment):
    return [piece for piece in server_account(game)["equipments"] if piece["equipment_id"] == equipment]


def possessions(game):
    account = server_account(game)
    return account["user"]["gold"], account["items"], account["equipments"]


def shown_pieces(game):
    """The ids of the pieces in view on the gear tab's grid, in reading order."""
    game.frames(30)
    cells = [
        (item["rect"][1], item["rect"][0], item["path"].rpartition("equipContentArea/piece")[2]) for item in game.tree()
    ]
    return [int(name) for _, _, name in sorted(cells) if name.isdigit()]


def part(game, owner, name):
    """The visible object of that name somewhere inside `owner`, or None."""
    return next(
        (item for item in game.tree() if f"/{owner}/" in item["path"] and item["path"].endswith(f"/{name}")), None
    )


def scroll_to_event(game, panel):
    """Brings the whole panel into view. False when the list does not show it."""
    game.wheel("eventScroll", 99)
    for _ in range(30):
        game.frames(12)
        if part(game, panel, "eventTimeText") and game.find(panel)["rect"][1] < 520:
            return True
        game.wheel("eventScroll", -1)
    return part(game, panel, "eventTimeText") is not None


def scroll_to_part(game, owner, name):
    """Turns the wheel until that part of a panel is in the middle of the tab."""

    def is_in_view():
        item = part(game, owner, name)
        return item and 200 < item["rect"][1] < 1000

    if not is_in_view():
        game.send("wheel", 375, 700, 99)
        game.frames(20)
        game.until(lambda: is_in_view() or not game.send("wheel", 375, 700, -2))
    game.frames(20)


def held(game, item_id):
    return sum(item["item_count"] for item in server_account(game)["items"] if item["item_id"] == item_id)


def fall_and_give_up(game):
    """From a running battle to its result, or the error in its place. The offer of a revival runs out."""
    game.send("fall")
    game.wait("revive_dialog")
    game.until(lambda: game.find("result_dialog") or game.find("common_dialog"), 30)


def balances(game):
    """Gold and crystals, as the server has them."""
    purse = user(game)
    return purse["gold"] + purse["premium_gold"], purse["free_crystal"] + purse["crystal"]


def header(game):
    return int(game.text("userGoldText")), int(game.text("allCrystalText"))


def user(game):
    return server_account(game)["user"]


def music(game):
    return game.send("sounds")["music"]


def shown(game, name):
    return [item for item in game.tree() if item["path"].endswith(f"/{name}")]


def tap_nth(game, name, index):
    game.until(lambda: len(shown(game, name)) > index and shown(game, name)[index]["tappable"])
    game.frames(30)
    x, y, width, height = shown(game, name)[index]["rect"]
    game.send("press", x + width / 2, y + height / 2)
    game.release()


def take_network_errors(game):
    assert all("Network Error" in error for error in game.errors())
