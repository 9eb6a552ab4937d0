"""The main road: a new player wins the first chapter by touch alone."""

from bot import Bot
from flows import enter_home, open_gear, reach_scene, read_story, server_account, shown_pieces

FIRST_CHAPTER = 101
SECOND_CHAPTER = 102
# The announcements take no tap until their animation is over.
PRESENTATION_FRAMES = 240


def test_a_new_player_wins_the_first_chapter_and_comes_home_to_the_second(game):
    enter_home(game)
    before = server_account(game)
    game.tap("startButton")
    bot = Bot(game)
    bot.play_to_dialog("story")
    assert bot.battle["boss"] and bot.battle["health"] > 0
    assert read_story(game)[-1].endswith("there's sand coming out.")

    game.wait("user_rank_up_dialog")
    game.frames(PRESENTATION_FRAMES)
    game.tap("user_rank_up_dialog/popup/screenButton")
    game.wait("tapHint")
    assert game.find("clearRankBlock")
    game.tap("windowButton")
    game.until(lambda: "New Slot!" in game.texts())
    game.tap("neutralButton")
    for _ in server_account(game)["comics"]:  # The first win's, and perhaps a drop.
        game.tap("get_comic_dialog/popup/overlayDialogGroup/tapButton")
    assert 1 in [comic["comic_id"] for comic in server_account(game)["comics"]]
    assert "Sunken Sands" in game.text("chapterText")
    game.frames(PRESENTATION_FRAMES)
    game.tap("open_chapter_dialog/popup/closeButton")
    reach_scene(game, "Home")
    game.until(lambda: "Sunken Sands" in game.text("homeChapterTitleText"))

    after = server_account(game)
    wins = {record["chapter_id"]: record["win_count"] for record in after["chapters"]}
    assert wins == {FIRST_CHAPTER: 1, SECOND_CHAPTER: 0}
    assert after["user"]["level"] == before["user"]["level"] + 1
    assert after["user"]["gold"] > before["user"]["gold"]

    dropped = {piece["id"] for piece in after["equipments"]} - {piece["id"] for piece in before["equipments"]}
    open_gear(game)
    assert dropped and dropped <= set(shown_pieces(game))
