"""Turns a landscape's drawn floors into the cell grids that the game reads. See docs/maps.md."""

import re
from dataclasses import dataclass, field

from . import ContentError, read_text

SUFFIX = ".floors"
WIDTHS = range(11, 26)
DEPTHS = range(5, 26)
PLAYER_ROW_FROM_BOTTOM = 3
PLAIN = "."
# The marks of each spawner group's points, in the order of their numbers. The last group is the field characters'.
SPAWN_MARKS = ("12345678", "abcdefgh", "", "", "", "N")
# Where the keys of a drawing are explained.
KEY_TABLES = {
    "type": "MapTypeSO",
    "floor": "FloorObjectSO",
    "special": "SpecialFloorObjectSO",
    "obstacle": "ObstacleObjectSO",
}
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
    listing = []
    for floor in landscape.floors:
        _check(landscape, floor)
        for folder, cell_text in GRIDS.items():
            yield f"{folder}/{floor.name}.csv", _grid(landscape, floor, cell_text)
        listing.append([floor.name] * (1 + len(GRIDS)) + [len(floor.rows[0]), len(floor.rows), landscape.map_type])
    yield f"{source.stem}.csv", _csv(listing)


def check(content):
    """Refuses keys that the game would pass over."""
    tables = {
        name: set(re.findall(r' key="(\w+)"', read_text(content / "maps" / "SO" / f"{table}.xml")))
        for name, table in KEY_TABLES.items()
    }
    for drawing in sorted((content / "maps").rglob(f"*{SUFFIX}")):
        for number, line in enumerate(read_text(drawing).splitlines(), 1):
            for name, keys in _KEYS.findall(line.split("//")[0]):
                for key in set(keys.split(",")) - tables[name] - {"0"}:
                    raise ContentError(f"{drawing}:{number}: {KEY_TABLES[name]}.xml has no {name} {key}")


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
