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

    settings = read_json(content / SETTINGS, SETTINGS_SHAPE)
    local = set(settings["LocalMasters"])
    needed = {name for name in tables if name.startswith(LOCAL_TABLES)}
    if wrong := sorted((local - tables.keys()) | (needed - local)):
        place = f'{content / SETTINGS}:{settings.lines["LocalMasters"]}'
        raise ContentError(f'{place}: LocalMasters lacks a local table, or names none: {", ".join(wrong)}')
    files.write(tables, settings["LocalMasters"], settings["SaveCipher"]["Passphrase"], output)
    return tables


def text_keys(tables):
    return {row.TextKey for name in source.TEXT_TABLES for row in tables[name]}
