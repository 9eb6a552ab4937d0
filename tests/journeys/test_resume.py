"""A battle whose process is killed goes on by way of the title and the home tab."""

from bot import Bot, go_to_the_last_exit, leave
from flows import dismiss, enter_home, log_in, resume_battle, retreat, server_account, take_network_errors, take_rewards
from tour import RICH_ACCOUNT, arrive_rich, event, follow

FIRST_CHAPTER = 101
GOLD = 100003
CRYSTAL = 100002
PLENTY = 5000
EXPERIENCE = 100004
NO_ROOM, NOT_OPEN, ALREADY_FINISHED = 404, 1300, 4001
QUESTION = "the server did not say how it ended"
# What a stage begins with, whether it is entered or resumed. Health that was lost in it stays lost.
KEPT = ("stage", "floor", "level", "attack", "skills", "max_health", "special_moves")
REEL_FRAMES = 180


def texts_of(game, name):
    return [item["text"] for item in game.tree() if item["path"].endswith(f"/{name}")]


def second_stage(game):
    """How the party enters it, and the skills that are offered next."""
    bot = Bot(game)
    bot.play_to_stage(2)
    start = {key: bot.battle[key] for key in KEPT} | {"gold": int(game.text("acquiredGoldText"))}
    bot.play_to_dialog("skill1")
    game.frames(REEL_FRAMES)
    return start, set(texts_of(game, "skillNameText"))


def wares(game):
    """The merchant's packs, each with whether it can be bought."""
    Bot(game).play_to_dialog("merchant_dialog")
    game.frames(60)
    buttons = [item["tappable"] for item in game.tree() if item["path"].endswith("/buyConfrimButton")]
    return list(zip(texts_of(game, "itemNameText"), buttons))


def belongings(game):
    account = server_account(game)
    return account["user"]["gold"], account["user"]["free_crystal"], account["items"], account["equipments"]


def test_killed_in_the_second_stage_the_battle_goes_on_as_it_was_and_is_charged_and_paid_once(game):
    enter_home(game)
    game.tap("startButton")
    start, offer = second_stage(game)
    assert start["level"] > 1 and start["skills"] and start["gold"] > 0 and len(offer) == 3
    before = server_account(game)

    game.restart()
    resume_battle(game)
    assert second_stage(game) == (start, offer)
    assert server_account(game)["battle"] == before["battle"]

    game.tap("skill1")
    Bot(game).play_to_stage(3)
    gold = int(game.text("acquiredGoldText"))
    retreat(game)
    after = server_account(game)["user"]
    assert after["action_point_recovered_at"] == before["user"]["action_point_recovered_at"]
    assert int(game.text("userGoldText")) == after["gold"] == before["user"]["gold"] + gold


def test_after_a_kill_the_merchant_has_the_same_wares_and_the_bought_pack_stays_sold(launch):
    """In the second chapter the merchant is a wave. One who comes after a clear stays away from a resumed stage."""
    purse = [{"item_id": currency, "item_count": PLENTY} for currency in (GOLD, CRYSTAL)]
    game = launch(scenario={"account": {"items": purse, "cleared_chapters": [FIRST_CHAPTER]}})
    enter_home(game)
    game.tap("startButton")
    first, second, third = wares(game)
    before = belongings(game)
    game.tap("buyConfrimButton")  # The frontmost, which is the last.
    game.tap("buyButton")
    game.wait("buyConfrimIconLock")
    bought = belongings(game)
    assert bought != before

    game.restart()
    resume_battle(game)
    assert wares(game) == [first, second, (third[0], False)]
    assert belongings(game) == bought


def test_a_win_that_the_server_or_the_player_has_not_heard_of_is_told_and_paid_once(launch):
    """The second one brings a level, which the server has given before the player logs in again."""
    gifts = [*RICH_ACCOUNT["items"], {"item_id": EXPERIENCE, "item_count": 50}]
    game = arrive_rich(launch, level=1, items=gifts)

    def wins():
        return sum(chapter["win_count"] for chapter in server_account(game)["event_chapters"])

    def hear_of_the_win(brings_level=False):
        assert "Your last battle was won!" in take_rewards(game)
        if brings_level:
            game.until(lambda: {"Level 2!", "Tap to continue"} <= set(game.texts()))
            game.tap("screenButton")
            dismiss(game, "New Slot!")
        game.gone("homeChapterTitleText")
        game.restart()
        log_in(game)
        assert not game.find("common_dialog") and not game.find("mail_detail_get_dialog"), game.texts()

    def put_off_the_win():
        dismiss(game, "You cannot carry any more")
        game.until(lambda: any(QUESTION in text for text in game.texts()))
        game.tap("negativeButton")
        game.gone("scrollMessage")

    follow(game, [event("quest7", "playButton")])
    go_to_the_last_exit(game)
    game.send("lose", "request", 99, "deed")
    leave(game)
    game.frames(20 * 30)
    assert not game.find("common_dialog"), game.texts()
    dismiss(game, "could not be reached")
    game.send("fair")
    take_network_errors(game)
    game.send("refuse", NO_ROOM, 3, "deed")
    log_in(game)
    put_off_the_win()
    game.tap("startButton")
    dismiss(game, "You cannot carry any more")
    dismiss(game, "would be lost")
    dismiss(game, "You cannot carry any more")  # The next battle is refused too, so nothing is lost.
    game.send("refuse", NO_ROOM, 2, "deed")
    log_in(game)
    put_off_the_win()
    game.send("refuse", NOT_OPEN, 1, "deed")
    game.send("refuse", NO_ROOM, 1, "deed")
    game.tap("startButton")
    dismiss(game, "You cannot carry any more")
    dismiss(game, "would be lost")
    dismiss(game, "not open right now")  # Nor is it by a refusal that leads home.
    put_off_the_win()
    game.send("fair")
    assert wins() == 0
    game.tap("startButton")
    hear_of_the_win()
    assert wins() == 1

    follow(game, [event("quest7", "playButton")])
    go_to_the_last_exit(game)
    game.send("refuse", NO_ROOM, 1, "deed")
    leave(game)
    dismiss(game, "You cannot carry any more")
    game.send("lose", "reply", 1, "deed")
    game.tap("title/startButton")
    game.until(lambda: wins() == 2)
    paid = belongings(game)
    take_network_errors(game)
    game.restart()
    log_in(game)
    hear_of_the_win(brings_level=True)
    assert wins() == 2 and belongings(game) == paid


def test_a_result_that_was_cut_off_before_the_new_level_is_told_whole(launch):
    gifts = [*RICH_ACCOUNT["items"], {"item_id": EXPERIENCE, "item_count": 90}]
    game = arrive_rich(launch, level=1, items=gifts)
    follow(game, [event("quest7", "playButton")])
    go_to_the_last_exit(game)
    leave(game)
    game.wait("result_dialog")
    game.restart()
    log_in(game)
    assert "Your last battle was won!" in take_rewards(game)
    game.until(lambda: "Level 2!" in game.texts())


def test_only_a_button_gives_up_a_win_and_the_servers_last_word_ends_the_question(launch):
    """The server has settled it, but does not repeat the outcome."""
    game = arrive_rich(launch)

    def log_in_and_hear(words):
        game.tap("title/startButton")
        game.until(lambda: any(words in text for text in game.texts()), 90)

    follow(game, [event("quest7", "playButton")])
    go_to_the_last_exit(game)
    game.send("lose", "request", 99, "deed")
    leave(game)
    game.frames(30 * 60)
    dismiss(game, "could not be reached")
    log_in_and_hear(QUESTION)
    game.frames(60)
    game.send("press", 375, 40)
    game.release()
    game.back()
    game.frames(60)
    assert any(QUESTION in text for text in game.texts())

    game.send("fair")
    game.send("refuse", ALREADY_FINISHED, 99, "deed")
    game.tap("positiveButton")
    log_in_and_hear("already settled")
    game.tap("positiveButton")
    game.send("fair")
    log_in(game)
    assert not game.find("common_dialog"), game.texts()
    take_network_errors(game)
