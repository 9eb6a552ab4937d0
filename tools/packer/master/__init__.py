"""Turns content/master into the master tables. See docs/content.md."""

from .. import ContentError
from ..documents import read_json
from . import columns, effects, files, references, rules, source
from .report import Report

SETTINGS = "framework_settings.json"
# What shows before the download.
LOCAL_TABLES = "local_"
SETTINGS_SHAPE = {
    "LocalMasters": [str],
    "SaveCipher": {"Passphrase": str, "NameKey": str, "NameVector": str},
    "CurrentProfile?": dict,
}
CIPHER_SIZES = {"NameKey": (16, 24, 32), "NameVector": (16,)}


def read(content):
    """The tables. Raises `ContentError` for faulty rows, since checks of relations would only repeat their faults."""
    with Report() as report:
        tables = source.read(content / "master", report)
        effects.check(tables, report)
        effects.serve_all_weapons(tables["buff_effects"])
    return tables


def check(names, report):
    columns.check(names.tables, report)
    references.check(names, report)
    rules.check(names.tables, report)


def write(content, tables, output):
    settings = _read_settings(content / SETTINGS, tables)
    files.write(tables, settings["LocalMasters"], settings["SaveCipher"]["Passphrase"], output)


def _read_settings(file, tables):
    settings = read_json(file, SETTINGS_SHAPE)
    local = set(settings["LocalMasters"])
    needed = {name for name in tables if name.startswith(LOCAL_TABLES)}
    if wrong := sorted((local - tables.keys()) | (needed - local)):
        line = settings.lines["LocalMasters"]
        raise ContentError(f"{file}:{line}: LocalMasters lacks a local table, or names none: {', '.join(wrong)}")
    cipher = settings["SaveCipher"]
    for name, sizes in CIPHER_SIZES.items():
        if len(cipher[name].encode()) not in sizes:
            raise ContentError(f'{file}:{cipher.lines[name]}: {name} needs {" or ".join(map(str, sizes))} characters')
    return settings
