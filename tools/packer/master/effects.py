"""Reads the values of buffs by what `buff_effects.fbs` says of them."""

import re
from dataclasses import replace

from master_schema import EFFECTS_FILE, read_effects

from .source import Row, convert_enumerator

LETTERS = "ABCDEFGH"
FORMS = {"int": r"-?\d+", "float": r"-?\d+", "bool": r"[01]", "string": r".*"}


def columns_of(buff):
    """The buff's value columns, with the attributes that its effect gives them."""
    described = zip(LETTERS, read_effects()[buff.BuffEffectId].columns)
    return [replace(column, schema_name=f"value_{letter.lower()}") for letter, column in described]


def serve_all_weapons(table):
    """Skills of an effect without a row of its own are for every weapon, but the game looks for one."""
    categories = [number for number in table.columns["WeaponCategory1"].enumeration.numbers.values() if number > 0]
    for number in read_effects().keys() - {row.Id for row in table}:
        row = Row(table, EFFECTS_FILE.name)
        row.values = {"Id": number} | {f"WeaponCategory{slot}": each for slot, each in enumerate(categories, 1)}
        table.rows.append(row)
    table.rows.sort(key=lambda row: row.Id)


def check(tables, report):
    """Also turns the names of enumerators into their numbers."""
    for buff in tables["buffs"]:
        effect = read_effects().get(buff.BuffEffectId)
        if not effect:
            report.error(buff, f"give it a BuffEffectId; they are described in {EFFECTS_FILE.name}")
            continue
        for letter in LETTERS[len(effect.columns) :]:
            if f"Value{letter}" in buff.values:
                report.error(buff, f"Value{letter} means nothing to {effect.name}")
        for letter, column in zip(LETTERS, effect.columns):
            try:
                _check_value(buff, f"Value{letter}", column)
            except ValueError as error:
                report.error(buff, f"Value{letter}, the {column.name} of {effect.name}: {error}")


def _check_value(buff, name, column):
    text = getattr(buff, name)
    if not text:
        if "needed" in column.attributes:
            raise ValueError("it has to be given")
    elif column.enumeration:
        buff.values[name] = str(convert_enumerator(text, column))
    elif not re.fullmatch(column.attributes.get("form", FORMS[column.type]), text):
        raise ValueError(f'"{text}" is no {column.type}')
    elif "most" in column.attributes and int(text) > int(column.attributes["most"]):
        raise ValueError(f"{text} is more than {column.attributes['most']}")
