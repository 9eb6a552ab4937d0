"""Reads the JSON rows, checks them against the schema and fills in what authors may leave out."""

import json
import re
from collections import defaultdict
from datetime import datetime, timezone
from difflib import get_close_matches
from functools import cache

from master_schema import read_tables

from .. import ContentError
from ..documents import read_json
from . import terms

LANGUAGES = ("Ja", "Cs", "Ct", "Kr", "Es")
TEXT_TABLES = ("texts", "ui_texts", "local_texts", "local_ui_texts")
INTEGER_BITS = {"int": 32, "long": 64}
# A fault lists the enumerators of an enumeration that has no more of them.
MOST_LISTED = 20


class Row:
    """Columns read as attributes, under their C++ names. One that is left out reads as 0 or the empty text."""

    def __init__(self, table, place):
        self.table = table
        self.place = place
        self.values = {}

    def __getattr__(self, name):
        return self.values.get(name, "" if self.table.columns[name].type == "string" else 0)

    def __str__(self):
        return f"{self.place}: {self.table.schema.row} {self.values.get('TextKey', self.Id)}"

    def named(self, column):
        """The name of the enumerator that a column holds, or the empty text."""
        numbers = self.table.columns[column].enumeration.numbers
        return next((name for name, number in numbers.items() if number == getattr(self, column)), "")

    def slots(self, pattern):
        """The values that are set among the numbered columns: `slots("Weapon{}")` reads Weapon1, Weapon2, ..."""
        names = re.compile(pattern.format(r"\d+"))
        return [value for name, value in self.values.items() if value and names.fullmatch(name)]


class Table:
    """The rows of one table, in id order once reading has ended."""

    def __init__(self, schema):
        self.schema = schema
        self.name = schema.file_name
        self.columns = {column.name: column for column in schema.columns}
        self.rows = []
        self._spellings = {_folded(name): column for name, column in self.columns.items()}
        self._indexes = {}

    def __iter__(self):
        return iter(self.rows)

    @property
    def folder(self):
        return f"content/master/{self.name}/"

    def column(self, spelling):
        return self._spellings.get(_folded(spelling))

    def by(self, column):
        """The rows, grouped by the value of a column."""
        if column not in self._indexes:
            groups = defaultdict(list)
            for row in self.rows:
                groups[getattr(row, column)].append(row)
            self._indexes[column] = dict(groups)
        return self._indexes[column]

    def where(self, column, value):
        return self.by(column).get(value, [])

    def find(self, row_id):
        return next(iter(self.where("Id", row_id)), None)


def read(folder, report):
    """Every table that has a file, by file name. Tables without content are empty."""
    tables = {schema.file_name: Table(schema) for schema in read_tables() if schema.has_file}
    for path in sorted(path for path in folder.rglob("[!.]*[!~]") if path.is_file()):
        name = path.relative_to(folder).parts[0].removesuffix(".json")
        place = f"content/master/{path.relative_to(folder)}"
        if path.suffix != ".json":
            report.error(place, "only .json files are read here")
        elif name in tables:
            _read_file(tables[name], tables, path, place, report)
        else:
            report.error(place, f'there is no table "{name}".{suggestion(name, tables)}')
    for table in tables.values():
        _number_rows(table, report)
    return tables


def suggestion(word, known):
    close = get_close_matches(word, known, n=1)
    return f' Did you mean "{close[0]}"?' if close else ""


@cache
def _folded(name):
    """`AttackRange` and the schema's `attack_range` are the same column."""
    return name.replace("_", "").lower()


def _read_file(table, tables, path, place, report):
    try:
        document = read_json(path)
    except ContentError as error:
        report.errors.append(str(error))
        return

    if isinstance(document, dict) and table.name in TEXT_TABLES:
        for key, english in document.items():
            _add_row(table, {"TextKey": key, "En": english}, tables, f"{place}:{document.lines[key]}", report)
    elif isinstance(document, list):
        for row in document:
            if isinstance(row, dict):
                _add_row(table, row, tables, f"{place}:{row.line}", report)
            else:
                report.error(place, f'{json.dumps(row)} is no row: write {{"Id": 1, ...}}')
    else:
        report.error(place, 'write a list of rows: [{"Id": 1, ...}, ...]')


def _add_row(table, fields, tables, place, report):
    """Where a column names a row, content may hold the row itself, which then takes its holder's id if it has none."""
    fields = dict(fields)
    for spelling, value in fields.items():
        column = table.column(spelling)
        if isinstance(value, dict) and column and column.attributes.get("ref") in tables:
            held = _add_row(tables[column.attributes["ref"]], {"Id": fields.get("Id"), **value}, tables, place, report)
            fields[spelling] = held.Id
    table.rows.append(_read_row(table, fields, place, report))
    return table.rows[-1]


def _read_row(table, fields, place, report):
    row = Row(table, place)
    for spelling, value in fields.items():
        column = table.column(spelling)
        if not column:
            report.error(place, f'{table.schema.row} has no column "{spelling}".{suggestion(spelling, table.columns)}')
            continue
        try:
            row.values[column.name] = _convert(value, column)
        except ValueError as error:
            report.error(place, f"{column.name} cannot be {json.dumps(value)}: {error}")

    _fill_languages(row)
    return row


def _convert(value, column):
    kind = column.type
    if column.enumeration:
        return convert_enumerator(value, column)
    if kind == "string":
        return _to_text(value)
    if kind == "long" and isinstance(value, str):
        if terms.is_day(value):
            return terms.pack_day(value)
        try:
            moment = datetime.fromisoformat(value)
        except ValueError:
            raise ValueError('write a day of the month, "day 8", or a date, "2030-01-01T00:00:00Z"') from None
        return int(moment.replace(tzinfo=moment.tzinfo or timezone.utc).timestamp())
    if kind == "float" and type(value) in (int, float):
        return float(value)
    if kind in INTEGER_BITS and type(value) is int:
        limit = 2 ** (INTEGER_BITS[kind] - 1)
        if not -limit <= value < limit:
            raise ValueError(f"it does not fit {INTEGER_BITS[kind]} bits")
        if value < 0 and "signed" not in column.attributes:
            raise ValueError("it is never negative")
        return value
    raise ValueError("write a number" if kind == "float" else "write a whole number")


def convert_enumerator(value, column):
    """Takes names and numbers. A text column lists numbers."""
    numbers = column.enumeration.numbers
    if column.type == "string":
        value = value if isinstance(value, list) else str(value).split(";")
        return ";".join(str(_number_of(each, numbers)) for each in value if each != "")
    return _number_of(value, numbers)


def _number_of(value, numbers):
    if isinstance(value, str) and value in numbers:
        return numbers[value]
    if str(value) in map(str, numbers.values()):
        return int(value)
    if len(numbers) > MOST_LISTED:
        raise ValueError(f"there is none like it.{suggestion(str(value), numbers)}")
    known = ", ".join(f"{name} {number}" for name, number in numbers.items())
    raise ValueError(f"there are {known}")


def _to_text(value):
    if isinstance(value, list):
        return ";".join(map(_to_text, value))
    if isinstance(value, (int, float)):
        return json.dumps(value)
    if isinstance(value, str):
        return value
    raise ValueError("write a text, a number or a list")


def _fill_languages(row):
    for prefix in ("", "Title"):
        if english := row.values.get(f"{prefix}En"):
            for language in LANGUAGES:
                row.values[prefix + language] = row.values.get(prefix + language) or english


def _number_rows(table, report):
    owners = {}
    unnumbered = []
    for row in table:
        if "Id" not in row.values:
            unnumbered.append(row)
        elif owners.setdefault(row.Id, row) is not row:
            report.error(row, f"the id is already taken at {owners[row.Id].place}; docs/content.md has the id plan")

    if "auto_id" not in table.schema.attributes:
        for row in unnumbered:
            report.error(row.place, f'add "Id": rows of {table.name} are referred to by it')
    if table.name == "growths":
        unnumbered.sort(key=lambda row: (row.GroupId, row.Level))
    for row_id, row in enumerate(unnumbered, max(owners, default=0) + 1):
        row.values["Id"] = row_id
    table.rows.sort(key=lambda row: row.Id)
