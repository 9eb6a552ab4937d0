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


def pack(content, output, assets, strict):
    """Returns the tables. Raises `ContentError`, having written nothing, if the rows are unfit to play."""
    report = Report(strict)
    tables = source.read(content / "master", report)
    effects.check(tables, report)
    effects.serve_all_weapons(tables["buff_effects"])
    # Checks of relations would only repeat a fault in the rows themselves.
    report.stop_on_errors()

    columns.check(tables, report)
    references.check(tables, assets, report)
    rules.check(tables, report)
    report.finish(output / "warnings.txt")

    settings = _read_settings(content / SETTINGS, tables)
    files.write(tables, settings["LocalMasters"], settings["SaveCipher"]["Passphrase"], output)
    return tables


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


def text_keys(tables):
    return {row.TextKey for name in source.TEXT_TABLES for row in tables[name]}
