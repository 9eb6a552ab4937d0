#!/usr/bin/env python3
"""Refuses a private name that two sources of a folder share: `release` compiles each folder as one file.

It relies on the layout that tools/lint.sh enforces, where only what belongs to a namespace begins a line."""

import re
import sys
from collections import defaultdict
from itertools import combinations
from pathlib import Path

# As in cmake/modules.cmake.
JOINED = re.compile(
    r"(?:src/engine|src/battle|src/outgame|server)/[^/.]+/|src/[^/]+/|server/|bench/|tests/(?:scenes|simulator)/"
)
OPENED = re.compile(r"namespace ?([\w:]*) \{")
CLOSED = re.compile(r"\} // namespace")
TYPE = re.compile(r"(?:struct|class|enum class|enum|union) (\w+)\b(?!.*;$)")
VALUE = re.compile(r"(?:static |inline )*(?:constexpr|const|using) [^({=]*?(\w+)(?: = .*|\{.*|\[.*)$")
FUNCTION = re.compile(r"(?:[\w:]+(?:<.*?>)?[&*]* )+[&*]*(\w+)\((.*?)\)(?: const)?(?: \{|;)")
PARAMETER_NAME = re.compile(r"\s*\b\w+(?: = [^,]*)?(?=,|$)")


def private_names(lines):
    """The line, namespace, name and meaning of each private name. Functions mean their parameters' types."""
    spaces = []
    for number, line in enumerate(lines, 1):
        if opened := OPENED.match(line):
            spaces.append(opened[1])
        elif CLOSED.match(line):
            spaces.pop()
        elif line[:1].isalpha():
            space = "::".join(filter(None, spaces))
            if found := TYPE.match(line) or VALUE.match(line):
                if "" in spaces or line.startswith(("const", "static")):
                    yield number, space, found[1], line
            elif "" in spaces or line.startswith("static "):
                head = " ".join(part.strip() for part in lines[number - 1 : number + 5])
                if found := FUNCTION.match(head):
                    yield number, space, found[1], f"({PARAMETER_NAME.sub('', found[2])})"


def may_coexist(meaning, other):
    """Whether these are overloads of a function, or the same alias."""
    if meaning.startswith("(") and other.startswith("("):
        return meaning != other
    return meaning.startswith("using ") and meaning == other


def faults(root):
    owners = defaultdict(list)
    for top in ("src", "server", "bench", "tests/scenes", "tests/simulator"):
        for path in sorted((root / top).rglob("*.cpp")):
            name = path.relative_to(root).as_posix()
            for number, space, private, meaning in private_names(path.read_text().splitlines()):
                owners[JOINED.match(name)[0], space, private].append((name, number, meaning))
    for (_, _, private), places in owners.items():
        for (name, number, meaning), (other, line, others) in combinations(places, 2):
            if name != other and not may_coexist(meaning, others):
                yield f"{other}:{line}: {private} is also a private name of {name}:{number}"


if __name__ == "__main__":
    sys.exit("\n".join(faults(Path(__file__).resolve().parents[1])) or None)
