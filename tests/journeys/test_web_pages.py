"""The pages that open inside the game."""

from flows import enter_home, page_text, reach_scene, wait_for_words


def scroll_to(game, words):
    assert words not in page_text(game)
    x, y, width, height = game.find("webView")["rect"]
    game.drag((x + width / 2, y + height * 0.9), (x + width / 2, y))
    wait_for_words(game, words)
    game.frames(90)


def test_the_terms_scroll_and_their_history_leads_back_and_forth(game):
    game.tap("startButton")
    game.tap("termsOfServiceButton")
    wait_for_words(game, "1. Your account")
    assert not game.find("goBackButton")["tappable"]
    game.tap("privacy")
    wait_for_words(game, "What is kept")
    game.tap("goBackButton")
    wait_for_words(game, "1. Your account")
    scroll_to(game, "When these terms change")

    game.tap("goNextButton")
    wait_for_words(game, "What is kept")
    assert not game.find("goNextButton")["tappable"]
    game.tap("goBackButton")
    wait_for_words(game, "When these terms change")

    game.back()
    game.gone("webView")
    game.tap("personalInformationProtectionLawButton")
    wait_for_words(game, "What is kept")
    assert not game.find("goBackButton")["tappable"]


def test_news_wear_a_badge_until_they_are_opened(game):
    game.wait("newsNoticeObject")
    game.tap("newsButton")
    game.tap("welcome")
    wait_for_words(game, "Your first day")
    game.tap("goBackButton")
    game.wait("welcome")
    game.tap("closeButton")
    game.restart()
    game.frames(120)
    assert game.find("newsButton") and not game.find("newsNoticeObject")


def test_a_page_that_fails_says_so_and_can_be_left(game):
    game.stage(failures=[{"path": "news/1.html", "http_status": 500}])
    game.tap("newsButton")
    game.tap("welcome")
    game.wait("errorNotice")
    game.tap("goBackButton")
    game.wait("welcome")


def test_the_news_at_home_close_on_escape_and_can_change_the_scene(game):
    enter_home(game)
    game.tap("newsButton")
    game.wait("welcome")
    game.back()
    game.gone("webView")

    game.tap("newsButton")
    game.wait("welcome")
    scroll_to(game, "Fifteen stamps")
    game.tap("transfer")
    game.tap("toTitle")
    reach_scene(game, "Title")
    game.tap("title/startButton")


def test_a_page_can_reload_the_title_that_opened_it(game):
    game.tap("newsButton")
    game.tap("transfer")
    game.tap("toTitle")
    game.gone("webView")
    game.tap("title/startButton")
    game.wait("agreeButton")
