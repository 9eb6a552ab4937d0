"""The pictured tips."""

import pytest

from bot import Bot
from flows import enter_home, escape, fall_and_give_up, shown_pieces
from tutorial import pass_greetings


def at_home(launch, **scenario):
    game = launch(new_player=True, scenario={"account": {"tutorial_state": 2}, **scenario})
    enter_home(game)
    assert pass_greetings(game)[0] == "tips_dialog"
    return game


def close_tips(game):
    game.tap("tips_dialog/popup/dialogRect/footer/okButton")
    game.gone("tips_dialog")


def visit(game, tab):
    """Whether the tab greets the player with tips."""
    game.tap(f"footer/{tab}Button")
    game.frames(60)
    return game.find("tips_dialog") is not None


def test_a_tab_shows_its_tips_page_by_page_at_the_first_visit_and_again_from_its_button(launch):
    game = at_home(launch)
    assert visit(game, "equip")
    pages = []
    for number in (1, 2, 3):
        game.wait("tipsImage")
        assert game.text("comicListPagerCountList") == f"{number}/3"
        assert (bool(game.find("pagerArrowLeft")), bool(game.find("pagerArrowRight"))) == (number > 1, number < 3)
        pages.append(game.text("topText"))
        game.ask("tap", "pagerArrowRight", 1)
        game.frames(40)
    assert len(set(pages)) == 3
    game.tap("pagerArrowLeft")
    game.until(lambda: game.text("comicListPagerCountList") == "2/3")
    close_tips(game)

    piece = f"piece{shown_pieces(game)[0]}"
    for has_tips in (True, False):
        game.tap(piece)
        game.frames(90)
        assert bool(game.find("tips_dialog")) == has_tips
        if has_tips:
            close_tips(game)
        escape(game, "equip_detail_dialog")

    game.tap("tipsButton")
    game.frames(60)
    assert (game.text("comicListPagerCountList"), game.text("topText")) == ("1/3", pages[0])
    game.back()
    game.gone("tips_dialog")

    # The shop's second tip hangs on its button.
    for tab, has_tips in [
        ("ability", True),
        ("event", True),
        ("shop", True),
        ("equip", False),
        ("shop", True),
        ("home", False),
        ("shop", False),
    ]:
        assert visit(game, tab) == has_tips, tab
        if has_tips:
            game.wait("tipsImage")
            close_tips(game)
    visit(game, "ability")
    game.tap("tipsButton")
    game.wait("tips_dialog")


def test_a_missing_picture_is_reported_and_its_dialog_still_closes(launch):
    game = at_home(launch)
    game.stage(failures=[{"path": "tips_abilities1.png", "http_status": 404}])
    game.tap("footer/abilityButton")
    game.tap("neutralButton")
    game.frames(60)
    assert game.text("topText") and not game.find("tipsImage")
    close_tips(game)


@pytest.mark.parametrize("tab", ["equip", "shop", "event"])
def test_a_second_loss_in_a_chapter_brings_a_tip_whose_buttons_lead_to_their_tabs(game, tab):
    enter_home(game)
    for has_tip in (False, True):
        game.tap("startButton")
        Bot(game).play_to_stage(1)
        fall_and_give_up(game)
        game.until(lambda: game.ask("tap", "windowButton", 1) and game.scene() == "Home")
        game.frames(120)
        assert bool(game.find("tips_dialog")) == has_tip
    assert not game.find("comicListPager")
    game.tap(f"{tab}GoToButton")
    game.gone("tips_dialog")
    game.wait(f"footer/{tab}Button/onButtonObject")
