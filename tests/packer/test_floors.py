from pathlib import Path

import pytest

from packer import ContentError, floors
from packer.master import source
from packer.master.report import Report

CONTENT = Path(__file__).resolve().parents[2] / "content"

LEGEND = "type 2\ntile . floor=1,2\ntile # obstacle=7 solid\ntile O obstacle=4-90 counts=2\nfloor yard\n"
OPEN = "..........."


def pack(*rows):
    return dict(floors.files_of(Path("land.floors"), LEGEND + "\n".join(rows)))


def test_a_drawing_becomes_grids():
    files = pack("3bN#.....OO", *[OPEN] * 4)
    assert files["land.csv"] == "yard,yard,yard,yard,yard,11,5,2\n"
    assert files["SpawnerData/yard.csv"].startswith("300000,020000,000001,000000,")
    assert files["ObstacleData/yard.csv"].splitlines()[0].endswith("7-0,0-0,0-0,0-0,0-0,0-0,4-90,4-90")
    assert files["FloorData/yard.csv"].splitlines()[1].startswith("2,1,2")


@pytest.mark.parametrize(
    "first, second, cause",
    [
        (OPEN, "###########", "no way"),
        ("1#.........", "#..........", "out of reach"),
        ("O..........", OPEN, "needs 2"),
        ("?..........", OPEN, "no tile"),
        (OPEN, ".....", "no rectangle"),
        (OPEN, "\nfloor yard", 'land.floors:8: there is already a floor "yard"'),
    ],
)
def test_a_floor_that_would_hang_a_battle_is_refused(first, second, cause):
    with pytest.raises(ContentError, match=cause):
        pack(first, second, *[OPEN] * 3)


@pytest.mark.parametrize(
    "landscape, cause",
    [
        ("nowhere", 'nowhere.floors:1: there is no "nowhere"; add it to content/maps/SO/MapParametersSO.xml'),
        ("frost", "frost.floors:1: type 2 has no light"),
        ("meadow", "meadow.floors:8: no stage draws pond"),
        ("meadow", "meadow.floors:5: meadow_01 has 3 spawn points, and wave [0-9]+ of stage [0-9]+ needs"),
    ],
)
def test_a_floor_that_the_game_would_pass_over_is_refused(tmp_path, names, landscape, cause):
    (tmp_path / "maps/SO").mkdir(parents=True)
    (tmp_path / floors.LIGHTING).write_text(f"<preset>{' '.join(floors.LIGHTS)}</preset><preset/>")
    (tmp_path / f"maps/{landscape}.floors").write_text(
        "type 2\ntile . floor=101\n\n\nfloor meadow_01\n1...2...3\n\nfloor pond\n"
    )
    with pytest.raises(ContentError, match=cause), Report() as report:
        floors.check(tmp_path, names, report)


def test_the_way_up_to_the_middle_is_free_where_waves_begin_there():
    tables = source.read(CONTENT / "master", Report())
    groups = {stage.FloorGroupId for stage in tables["stages"] if stage.WaveTimes > 1}
    ids = {row.FloorId for row in tables["floor_groups"] if row.GroupId in groups}
    names = {row.BinaryIdentifier for row in tables["floors"] if row.Id in ids}
    blocked = []
    for drawing in (CONTENT / "maps/StageData").glob("*.floors"):
        landscape = floors.parse(drawing, drawing.read_text())
        for floor in landscape.floors:
            way = [row[len(row) // 2] for row in floor.rows[len(floor.rows) // 2 : -floors.PLAYER_ROW_FROM_BOTTOM]]
            if floor.name in names and any(landscape.tile(mark).solid for mark in way):
                blocked.append(floor.name)
    assert not blocked
