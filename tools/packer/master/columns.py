"""Checks what the schema's attributes say of a column by itself. They are explained in attributes.fbs."""

import json
import re
from itertools import pairwise

SMALLEST_THOUSANDTHS = 100


def check(tables, report):
    for table in tables.values():
        for row, fault in _faults(table):
            report.error(row, fault)


def _faults(table):
    yield from _missing(table)
    for column in table.schema.columns:
        if "form" in column.attributes:
            yield from _odd_forms(table, column)
        if "least" in column.attributes or "most" in column.attributes:
            yield from _odd_sizes(table, column)
        if "thousandths" in column.attributes:
            yield from _wrong_units(table, column)
        if "with" in column.attributes:
            yield from _halves(table, column)
        if "unique" in column.attributes:
            yield from _repeats(table, column)
        if "steps" in column.attributes:
            yield from _gaps(table, column)


def _missing(table):
    needed = [column.name for column in table.schema.columns if "needed" in column.attributes]
    for row in table:
        if missing := [name for name in needed if row.values.get(name, "") == ""]:
            schema_file = f"src/protocol/schema/tables/{table.schema.schema_file.name}"
            yield row, f"add {', '.join(map(json.dumps, missing))}, which every row needs (see {schema_file})"


def _odd_forms(table, column):
    form = column.attributes["form"]
    for row in table:
        text = getattr(row, column.name)
        if text and not re.fullmatch(form, text):
            yield row, f'{column.name} is "{text}", but has to be of the form {form}'


def _odd_sizes(table, column):
    for row in table:
        value = getattr(row, column.name)
        if value < int(column.attributes.get("least", value)):
            yield row, f'{column.name} is {value}, but has to be {column.attributes["least"]} or more'
        elif value > int(column.attributes.get("most", value)):
            yield row, f'{column.name} is {value}, but can be {column.attributes["most"]} at most'


def _wrong_units(table, column):
    for row in table:
        if 0 < (value := getattr(row, column.name)) < SMALLEST_THOUSANDTHS:
            yield row, f"{column.name} is {value} and counts thousandths; write {value * 1000} for {value}"


def _halves(table, column):
    other = table.column(column.attributes["with"])
    for row in table:
        if bool(getattr(row, column.name)) != bool(getattr(row, other.name)):
            yield row, f"give both {other.name} and {column.name}, or neither"


def _repeats(table, column):
    for value, (first, *others) in table.by(column.name).items():
        for row in others if value else ():
            yield row, f"{column.name} {value} is already taken at {first.place}"


def _gaps(table, column):
    first, *group = column.attributes["steps"].split()
    is_shared = "shared_steps" in column.attributes
    for rows in table.by(table.column(group[0]).name).values() if group else [table]:
        step = int(first)
        for row in rows:
            value = getattr(row, column.name)
            if value != step and not (is_shared and int(first) <= value == step - 1):
                yield row, f"{column.name} is {value} and should be {step}: in id order it counts up without a gap"
                break
            step = value + 1
        yield from _falls(table, rows)


def _falls(table, rows):
    for column in table.schema.columns:
        if "rising" in column.attributes:
            for before, row in pairwise(rows):
                if getattr(row, column.name) < getattr(before, column.name):
                    yield row, f"{column.name} is less than on the step before, at {before.place}"
