#!/usr/bin/env python3
"""Refuses an include that runs to a higher floor of the source tree, unless its file is listed here."""

import re
import sys
from pathlib import Path

# Lowest first. A folder includes the floors below it.
FLOORS = [
    "base",
    "protocol engine",
    "platform",
    "framework",
    "masterdata",
    "persistence",
    "network",
    "rules",
    "sound",
    "app",
    "widgets",
    "purchases",
    "settings",
    "scenario",
    "title",
    "outgame",
    "tutorial",
    "battle",
    "programs",
]
# These see less than their floor would allow.
CONFINED = {"engine": {"base"}, "protocol": {"base"}, "server": {"base", "protocol"}}

# The source files that may call upwards. Each is short, and exists for that call.
EXCEPTIONS = {
    "framework/api_link.cpp": "the server's profile and the catalogue's version are the API client's settings",
    "framework/extensions/timeline_extensions.cpp": "a timeline's sounds play at the player's volumes",
    "masterdata/master_version.cpp": "requests name the archive that the tables came from",
    "persistence/records/tutorial_battle.cpp": "the tutorial's battle is not saved",
    "app/dialogs/common_dialog_purchase.cpp": "the offer of crystals first asks whether the store is open",
    "app/game_manager_startup.cpp": "the game manager starts every manager, that of the previews too",
    "widgets/dialogs/quor_dialog_utility_tabs.cpp": "received items refresh the gear tab and play an agent's move",
    "widgets/icons/skill_icon_view_battle.cpp": "a skill's icon shows what the agent on the field holds",
}
MOST_EXCEPTIONS = 8
MOST_LINES = 80

HEIGHT = {folder: height for height, floor in enumerate(FLOORS) for folder in floor.split()}
INCLUDE = re.compile(r'#include "((\w+)/[^"]+)"')


def may_include(folder, target):
    if folder in CONFINED:
        return target == folder or target in CONFINED[folder]
    return HEIGHT.get(target, 0) <= HEIGHT[folder]


def sources(root):
    """Each file with the name by which it is included."""
    for top, base in ((root / "src", root / "src"), (root / "server", root)):
        for path in sorted(top.rglob("*")):
            if path.suffix in (".h", ".cpp"):
                yield path, path.relative_to(base).as_posix()


def faults_of(name, lines):
    folder = name.split("/")[0]
    if folder not in HEIGHT and folder not in CONFINED:
        yield 1, f"{folder} is on no floor"
        return
    includes = [(number, found) for number, line in enumerate(lines, 1) if (found := INCLUDE.match(line))]
    upward = [(number, found[1]) for number, found in includes if not may_include(folder, found[2])]
    if name not in EXCEPTIONS:
        for number, header in upward:
            yield number, (
                f"{header} is beyond the reach of {folder}. Move what is needed down, or put the call in a "
                "short source file that tools/check_floors.py lists"
            )
    elif not upward:
        yield 1, "includes nothing from above: take it off the list in tools/check_floors.py"
    elif len(lines) > MOST_LINES:
        yield 1, f"calls upwards, so it must hold little else: at most {MOST_LINES} lines"


def faults(root):
    for path, name in sources(root):
        for number, fault in faults_of(name, path.read_text().splitlines()):
            yield f"{path.relative_to(root)}:{number}: {fault}"
    for name in EXCEPTIONS:
        if not name.endswith(".cpp") or not (root / "src" / name).exists():
            yield f"tools/check_floors.py: {name} is no source file"
    if len(EXCEPTIONS) > MOST_EXCEPTIONS:
        yield f"tools/check_floors.py: at most {MOST_EXCEPTIONS} files may call upwards"


if __name__ == "__main__":
    sys.exit("\n".join(faults(Path(__file__).resolve().parents[1])) or None)
