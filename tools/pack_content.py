#!/usr/bin/python3
"""Packs the content folder into the files that the game and the local server read. See docs/assets.md."""

import argparse
import sys
from pathlib import Path

from packer import ContentError
from packer.stamp import Stamp

REPOSITORY = Path(__file__).resolve().parent.parent


def parse_options():
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument("--source", type=Path, required=True, help="the content folder")
    parser.add_argument("--output", type=Path, required=True, help="where the packed content goes")
    return parser.parse_args()


def main():
    options = parse_options()
    source = options.source.resolve()
    output = options.output.resolve()
    test_source = source.parent / "tests" / "content"

    declarations = [REPOSITORY / "src" / folder for folder in ("protocol", "scenario/script")]
    inputs = [source, test_source, REPOSITORY / "tools", REPOSITORY / "server" / "post_office.h", *declarations]
    stamp = Stamp(output, inputs)
    if stamp.is_current():
        return 0

    # Imported late: every build runs this script, and most runs end above.
    from packer import assets, floors, master, records, scripts, templates, web
    from packer.master.names import Names
    from packer.master.report import Report

    stamp.clear()
    try:
        asset_index = assets.pack(source, test_source, output)
        asset_index.manifest.check_patterns(asset_index.paths)
        tables = master.read(source)
        names = Names(source, asset_index, tables)
        with Report() as report:
            master.check(names, report)
            templates.check(assets.template_files(source, test_source), names, report)
            for each in (scripts, records, floors, web):
                each.check(source, names, report)
            master.references.check_that_all_are_named(names, report)
        master.write(source, tables, output)
    except ContentError as error:
        print(f"error: {error}".replace(f"{source.parent}/", ""), file=sys.stderr)
        return 1
    stamp.save()
    return 0


if __name__ == "__main__":
    sys.exit(main())
