"""Turns a landscape's drawn floors into the cell grids that the game reads. See docs/maps.md."""

import re
from dataclasses import dataclass, field

from . import ContentError, read_text
from .master import rules

SUFFIX = ".floors"
WIDTHS = range(11, 26)
DEPTHS = range(5, 26)
PLAYER_ROW_FROM_BOTTOM = 3
PLAIN = "."
# The marks of each spawner group's points, in the order of their numbers. The last group is the field characters'.
SPAWN_MARKS = ("12345678", "abcdefgh", "", "", "", "N")
# Where the game looks up a landscape, and the keys of its drawing.
LANDSCAPES = ("maps/SO/MapParametersSO.xml", r"Maps/StageData/(\w+)\.csv")
KEYS = {
    name: (f"maps/SO/{table}.xml", r' key="(\w+)"')
    for name, table in {
        "type": "MapTypeSO",
        "floor": "FloorObjectSO",
        "special": "SpecialFloorObjectSO",
        "obstacle": "ObstacleObjectSO",
    }.items()
}
LIGHTING = "maps/SO/LightingDataSO.xml"
LIGHTS = ("noonLightingData", "eveningLightingData", "nightLightingData")
_KEYS = re.compile(r"\b(type|floor|special|obstacle)[ =]([\d,]+)")


@dataclass
class Tile:
    """What one mark stands for. Several floor keys alternate like a chessboard."""

    floor: list = None
    special: str = "0-0"
    obstacle: str = "0-0"
    solid: bool = False
    counts: list = None


@dataclass
class Floor:
    name: str
    place: str
    rows: list = field(default_factory=list)

    def cells(self):
        return {(column, row): mark for row, line in enumerate(self.rows) for column, mark in enumerate(line)}

    def spawn_points(self):
        """How many each group of the enemies has."""
        marks = "".join(self.rows)
        return [sum(mark in marks for mark in group) for group in SPAWN_MARKS[:-1]]


@dataclass
class Landscape:
    map_type: str = ""
    tiles: dict = field(default_factory=dict)
    floors: list = field(default_factory=list)

    def tile(self, mark):
        return self.tiles[PLAIN] if any(mark in marks for marks in SPAWN_MARKS) else self.tiles.get(mark)


def files_of(source, text):
    """Yields the path and text of the map list and of every grid, relative to the source's folder."""
    landscape = parse(source, text)
    if not landscape.map_type:
        raise ContentError(f"{source}:1: begin with the landscape's type")
    listing = []
    for floor in landscape.floors:
        _check(landscape, floor)
        for folder, cell_text in GRIDS.items():
            yield f"{folder}/{floor.name}.csv", _grid(landscape, floor, cell_text)
        listing.append([floor.name] * (1 + len(GRIDS)) + [len(floor.rows[0]), len(floor.rows), landscape.map_type])
    yield f"{source.stem}.csv", _csv(listing)


def check(content, names, report):
    """Refuses what the game would pass over, and waves that find no room."""
    presets = enumerate(read_text(content / LIGHTING).split("<preset>"))
    lit = {str(number) for number, preset in presets if all(light in preset for light in LIGHTS)}
    drawn = {}
    for drawing in sorted((content / "maps").rglob(f"*{SUFFIX}")):
        if fault := names.fault(LANDSCAPES, drawing.stem):
            report.error(f"{drawing}:1", fault)
        text = read_text(drawing)
        for number, line in enumerate(text.splitlines(), 1):
            for name, keys in _KEYS.findall(line.split("//")[0]):
                for key in set(keys.split(",")) - {"0"}:
                    if fault := names.fault(KEYS[name], key):
                        report.error(f"{drawing}:{number}", f"{name}: {fault}")
                    elif name == "type" and key not in lit:
                        fault = (
                            f"type {key} has no light; give content/{LIGHTING} a preset {key} with {', '.join(LIGHTS)}"
                        )
                        report.error(f"{drawing}:{number}", fault)
        landscape = {floor.name: floor for floor in parse(drawing, text).floors}
        drawn |= landscape
        unused = landscape.keys() - names.tables["floors"].by("BinaryIdentifier").keys()
        # The battle benchmark has a landscape that no stage draws.
        for name in unused if unused != landscape.keys() else ():
            report.error(landscape[name].place, f"no stage draws {name}; add a row for it to content/master/floors/")
    for place, fault in _crowded_floors(names.tables, drawn):
        report.error(place, fault)


def _crowded_floors(tables, drawn):
    """An enemy without a point of its own does not come, and a stage without enemies is won."""
    for stage in tables["stages"]:
        members = tables["floor_groups"].where("GroupId", stage.FloorGroupId)
        floors = {row.BinaryIdentifier for member in members for row in tables["floors"].where("Id", member.FloorId)}
        for wave in rules.waves_of(tables, stage):
            places = max((slot for slot in range(1, 9) if getattr(wave, f"CharacterId{slot}")), default=0)
            for floor in (drawn[name] for name in floors & drawn.keys()):
                points = min(filter(None, floor.spawn_points()), default=0)
                if points < places:
                    fault = (
                        f"{floor.name} has {points} spawn points, and wave {wave.Id} of stage {stage.Id} needs {places}"
                    )
                    yield floor.place, fault


def parse(source, text):
    landscape = Landscape()
    for number, line in enumerate(text.splitlines(), 1):
        place = f"{source}:{number}"
        match line.split("//")[0].split():
            case []:
                pass
            case ["type", map_type]:
                landscape.map_type = map_type
            case ["tile", mark, *settings]:
                landscape.tiles[mark] = _parse_tile(place, settings)
            case ["floor", name] if name in (floor.name for floor in landscape.floors):
                raise ContentError(f'{place}: there is already a floor "{name}"; give this one a name of its own')
            case ["floor", name]:
                landscape.floors.append(Floor(name, place))
            case [row] if landscape.floors:
                landscape.floors[-1].rows.append(row)
            case _:
                raise ContentError(f"{place}: expected a type, a tile, a floor or one of its rows")
    return landscape


def _parse_tile(place, settings):
    tile = Tile()
    for setting in settings:
        match setting.split("="):
            case ["solid"]:
                tile.solid = True
            case ["floor" | "counts" as name, values]:
                setattr(tile, name, values.split(","))
            case ["special" | "obstacle" as name, key]:
                setattr(tile, name, key if "-" in key else f"{key}-0")
            case _:
                raise ContentError(f'{place}: unknown setting "{setting}"')
    return tile


def _check(landscape, floor):
    def refuse(cause):
        raise ContentError(f"{floor.place}: {floor.name} {cause}")

    depth = len(floor.rows)
    if depth not in DEPTHS or len(floor.rows[0]) not in WIDTHS or len(set(map(len, floor.rows))) > 1:
        refuse(f"is no rectangle of {WIDTHS[0]} to {WIDTHS[-1]} by {DEPTHS[0]} to {DEPTHS[-1]} cells")
    marks = "".join(floor.rows)
    for mark in sorted(set(marks)):
        tile = landscape.tile(mark)
        if not tile:
            refuse(f'uses "{mark}", which is no tile')
        if tile.counts and str(marks.count(mark)) not in tile.counts:
            refuse(f'needs {" or ".join(tile.counts)} of "{mark}"')

    middle = len(floor.rows[0]) // 2
    reached = _walk(landscape, floor, (middle, depth - PLAYER_ROW_FROM_BOTTOM))
    if (middle, 0) not in reached:
        refuse("has no way from the player's start to the wormhole")
    for mark in "".join(SPAWN_MARKS):
        places = {cell for cell, found in floor.cells().items() if found == mark}
        if len(places) > 1 or not places <= reached:
            refuse(f'has the spawn point "{mark}" twice, or out of reach')


def _walk(landscape, floor, start):
    """The cells that can be walked to."""
    unvisited = {cell for cell, mark in floor.cells().items() if not landscape.tile(mark).solid}
    reached = set()
    frontier = {start} & unvisited
    while frontier:
        reached |= frontier
        unvisited -= frontier
        frontier = {(x + dx, y + dy) for x, y in frontier for dx, dy in ((1, 0), (-1, 0), (0, 1), (0, -1))} & unvisited
    return reached


def _floor_cell(landscape, mark, parity):
    keys = landscape.tile(mark).floor or landscape.tiles[PLAIN].floor
    return keys[parity % len(keys)]


GRIDS = {
    "FloorData": _floor_cell,
    "SpecialFloorData": lambda landscape, mark, _: landscape.tile(mark).special,
    "ObstacleData": lambda landscape, mark, _: landscape.tile(mark).obstacle,
    "SpawnerData": lambda _, mark, __: "".join(str(marks.find(mark) + 1) for marks in SPAWN_MARKS),
}


def _grid(landscape, floor, cell_text):
    return _csv(
        [cell_text(landscape, mark, row + column) for column, mark in enumerate(line)]
        for row, line in enumerate(floor.rows)
    )


def _csv(rows):
    return "".join(",".join(map(str, row)) + "\n" for row in rows)
