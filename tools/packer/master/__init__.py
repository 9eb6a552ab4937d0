"""Turns content/master into the master tables. See docs/content.md."""

from .. import ContentError, read_json
from . import columns, effects, files, references, rules, source
from .report import Report

SETTINGS = "framework_settings.json"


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

    settings = read_json(content / SETTINGS)
    if unknown := set(settings["LocalMasters"]) - tables.keys():
        raise ContentError(f"{content / SETTINGS}: LocalMasters names no table: {', '.join(unknown)}")
    files.write(tables, settings["LocalMasters"], settings["SaveCipher"]["Passphrase"], output)
    return tables


def text_keys(tables):
    return {row.TextKey for name in source.TEXT_TABLES for row in tables[name]}
