"""Reads plain declarations from the game's own headers, so that the tools need no second copy of them."""

import re
from dataclasses import dataclass
from functools import cache
from pathlib import Path

REPOSITORY = Path(__file__).resolve().parent.parent

_STRUCT = re.compile(r"^struct (\w+)(?: : (\w+))? \{(.*?)\}", re.MULTILINE | re.DOTALL)
_ENUMERATION = re.compile(r"^(?:enum class|namespace) (\w+) \{(.*?)\}", re.MULTILINE | re.DOTALL)
_ENUMERATOR = re.compile(r"(\w+)(?: = (-?\d+))?\s*$")
_COMMENT = re.compile(r"//.*")


@dataclass
class Struct:
    name: str
    base: str
    body: str


@cache
def source_text(header):
    return (REPOSITORY / header).read_text()


@cache
def structs(header):
    """The header's structs by name. Their bodies reach to the first closing brace."""
    return {found[1]: Struct(*found.groups()) for found in _STRUCT.finditer(source_text(header))}


@cache
def enumerations(header):
    """The numbers by name of each `enum class`, and of each namespace that holds only constants."""
    text = _COMMENT.sub("", source_text(header))
    return {name: _enumerators(body) for name, body in _ENUMERATION.findall(text)}


def _enumerators(body):
    numbers = {}
    for found in filter(None, map(_ENUMERATOR.search, re.split("[,;]", body))):
        numbers[found[1]] = int(found[2]) if found[2] else max(numbers.values(), default=-1) + 1
    return numbers
