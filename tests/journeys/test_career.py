"""The game's balance, as a new player meets it. QUOR_CAREER=long goes beyond the first day."""

import os

import pytest

from bot import ATTENTIVE
from career import HARD_CHAPTERS, NORMAL_CHAPTERS, STORY, TOP_COMET, TOP_GOLD_RUSH, Career, choose_chapter, fight
from flows import enter_home

IS_LONG = os.environ.get("QUOR_CAREER") == "long"
FIRST, SECOND, THIRD = NORMAL_CHAPTERS
# The last day on which each may be won for the first time.
DEADLINES = dict.fromkeys(NORMAL_CHAPTERS, 3) | dict.fromkeys((*HARD_CHAPTERS, TOP_COMET, TOP_GOLD_RUSH), 10)
BARE_RUNS = 6
# How many of those runs the starting party may win.
BARE_WINS = {FIRST: [BARE_RUNS], SECOND: range(2, BARE_RUNS + 1), THIRD: range(3)} | dict.fromkeys(HARD_CHAPTERS, [0])

# Who looks up so seldom stands still most of the time.
DREAMY = 4


@pytest.mark.parametrize("seed", [1, 2, 3] if IS_LONG else [1])
def test_a_career(tmp_path, seed):
    career = Career(tmp_path, seed)
    first_day = career.play_day()
    print(first_day)
    assert (first_day.runs[0].chapter, first_day.runs[0].is_won) == (FIRST, True)
    assert not first_day.ran_out_of_energy
    assert set(first_day.deeds) == {"new piece", "draw", "grade", "ability", "synthesis", "gear level"}

    while IS_LONG and (left := [chapter for chapter in DEADLINES if not career.first_win(chapter)]):
        assert [chapter for chapter in left if DEADLINES[chapter] <= len(career.days)] == []
        print(career.play_day())


@pytest.mark.parametrize(
    ("chapter", "reaction", "expected_wins"),
    [(FIRST, DREAMY, range(BARE_RUNS // 2)), *((chapter, ATTENTIVE, BARE_WINS[chapter]) for chapter in STORY)],
)
def test_without_upgrades(launch, chapter, reaction, expected_wins):
    wins = 0
    for seed in range(1, BARE_RUNS + 1):
        game = launch(seed=seed, scenario={"account": {"cleared_chapters": STORY[: STORY.index(chapter)]}})
        enter_home(game)
        choose_chapter(game, chapter)
        game.tap("Row/startButton")
        print(run := fight(game, seed, reaction))
        wins += run.is_won
        game.close()
    assert wins in expected_wins


test_without_upgrades.__test__ = IS_LONG
