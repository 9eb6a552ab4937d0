"""Reads plain declarations from the game's own headers, so that the tools need no second copy of them."""

import re
from dataclasses import dataclass
from functools import cache
from pathlib import Path

REPOSITORY = Path(__file__).resolve().parent.parent

_STRUCT = re.compile(r"^struct (\w+)(?: : (\w+))? \{(.*?)\}", re.MULTILINE | re.DOTALL)
_BLOCK = re.compile(r"^namespace Quor(?:::(\w+))? \{\n(.*?)^\} // namespace Quor", re.MULTILINE | re.DOTALL)
_ENUMERATION = re.compile(r"^(enum class|enum|namespace) (\w+)(?: : int)? \{(.*?)\}", re.MULTILINE | re.DOTALL)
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


@dataclass
class Enumeration:
    """Named numbers: an `enum`, or a namespace that holds only constants and so is no type."""

    header: str
    is_type: bool
    numbers: dict


@cache
def enumerations(header):
    """By name, as `WeaponConst::Orbit`."""
    found = {}
    for scope, block in _BLOCK.findall(source_text(header)):
        for kind, name, body in _ENUMERATION.findall(_COMMENT.sub("", block)):
            found[f"{scope}::{name}" if scope else name] = Enumeration(header, kind != "namespace", _enumerators(body))
    return found


@cache
def shared_enumerations():
    """Those that the tables may name."""
    headers = sorted((REPOSITORY / "src" / "protocol").glob("*.h"))
    return {name: found for header in headers for name, found in enumerations(header).items()}


def _enumerators(body):
    numbers = {}
    for found in filter(None, map(_ENUMERATOR.search, re.split("[,;]", body))):
        numbers[found[1]] = int(found[2]) if found[2] else max(numbers.values(), default=-1) + 1
    return numbers
