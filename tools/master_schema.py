"""Reads the master tables' FlatBuffers schema, for the header generator and the content packer."""

import re
from dataclasses import dataclass
from functools import cache, cached_property
from pathlib import Path

from cpp_declarations import Enumeration, shared_enumerations

SCHEMA_FOLDER = Path(__file__).resolve().parent.parent / "src" / "protocol" / "schema" / "tables"
EFFECTS_FILE = SCHEMA_FOLDER.parent / "buff_effects.fbs"

_COMMENT = re.compile(r"^\s*//.*$", re.MULTILINE)
# An attribute's text may hold braces, so quoted texts are matched as a whole.
_TABLE = re.compile(r'table\s+(\w+)\s*(?:\((.*?)\))?\s*\{((?:"[^"]*"|[^}"])*)\}')
_FIELD = re.compile(r"(\w+)\s*:\s*(\[?\w+\]?)\s*(?:\((.*?)\))?\s*;")
_ATTRIBUTE = re.compile(r'(\w+)(?:\s*:\s*"([^"]*)")?')


def accessor_name(schema_name):
    return "".join(word.capitalize() for word in schema_name.split("_"))


@dataclass
class Column:
    schema_name: str
    type: str
    attributes: dict

    @cached_property
    def name(self):
        return accessor_name(self.schema_name)

    @cached_property
    def enumeration(self):
        """The enumeration that the column holds, or None."""
        name = self.attributes.get("enumeration")
        if name == "BuffEffectId":
            return Enumeration("", False, {effect.name: effect.number for effect in read_effects().values()})
        return shared_enumerations()[name] if name else None

    @property
    def is_typed(self):
        """Whether the game reads the column as its enumeration."""
        return self.type == "int" and bool(self.enumeration) and self.enumeration.is_type


@dataclass
class Table:
    root: str
    row: str
    columns: list
    attributes: dict
    schema_file: Path

    @cached_property
    def file_name(self):
        return re.sub(r"(?<!^)(?=[A-Z])", "_", self.root).lower()

    @property
    def has_file(self):
        return "no_file" not in self.attributes


def _attributes(text):
    return dict(_ATTRIBUTE.findall(text))


def _columns(body):
    return [Column(field, kind, _attributes(extras)) for field, kind, extras in _FIELD.findall(body)]


def _read_file(path):
    rows = {}
    for name, attributes, body in _TABLE.findall(_COMMENT.sub("", path.read_text(encoding="utf-8"))):
        columns = _columns(body)
        if columns[0].schema_name == "list":
            row = columns[0].type.strip("[]")
            yield Table(name, row, rows[row], _attributes(attributes), path)
        else:
            rows[name] = columns


@dataclass
class Effect:
    """What a buff can do. Its columns are the buff's values, from A on, and the first may come from another table."""

    name: str
    number: int
    base: "Effect"
    own_columns: list

    @property
    def columns(self):
        return [*(self.base.columns if self.base else ()), *self.own_columns]


@cache
def read_effect_tables():
    """By name, in the order written. One without a number only lends its columns to others."""
    tables = {}
    for name, extras, body in _TABLE.findall(_COMMENT.sub("", EFFECTS_FILE.read_text(encoding="utf-8"))):
        attributes = _attributes(extras)
        base = tables[attributes["after"]] if "after" in attributes else None
        tables[name] = Effect(name, int(attributes.get("effect", 0)), base, _columns(body))
    return tables


@cache
def read_effects():
    """By number."""
    return {effect.number: effect for effect in read_effect_tables().values() if effect.number}


def _sort_name(table):
    return f"SystemVoices {table.root}" if table.root.startswith("Veyra") else table.root


def read_tables():
    """Every table of the schema: those with a file first, by name, but the agents' tables ahead of the texts."""
    tables = [table for path in SCHEMA_FOLDER.glob("*.fbs") for table in _read_file(path)]
    return sorted(tables, key=lambda table: (not table.has_file, _sort_name(table)))
