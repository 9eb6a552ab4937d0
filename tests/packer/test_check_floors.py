import pytest

import check_floors

UPWARD = '#include "battle/flow/battle_manager.h"'
LISTED = "app/game_manager_startup.cpp"


@pytest.mark.parametrize(
    "name, lines, fault",
    [
        ("programs/a.cpp", [UPWARD, '#include "base/text.h"'], None),
        (LISTED, [UPWARD], None),
        ("widgets/a.cpp", [UPWARD], "reach of widgets"),
        ("engine/a.cpp", ['#include "protocol/growth_curve.h"'], "reach of engine"),
        ("server/a.cpp", ['#include "engine/engine.h"'], "reach of server"),
        ("misc/a.cpp", [], "on no floor"),
        (LISTED, [], "take it off the list"),
        (LISTED, [UPWARD] + [""] * check_floors.MOST_LINES, "little else"),
    ],
)
def test_only_short_listed_files_include_upwards(name, lines, fault):
    found = [text for _, text in check_floors.faults_of(name, lines)]
    assert [fault in text for text in found] == ([True] if fault else [])
