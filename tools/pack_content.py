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
    parser.add_argument("--strict", action="store_true", help="treat content warnings as errors")
    return parser.parse_args()


def main():
    options = parse_options()
    source = options.source.resolve()
    output = options.output.resolve()
    test_source = source.parent / "tests" / "content"

    declarations = [REPOSITORY / "src" / folder for folder in ("protocol", "scenario/script")]
    inputs = [source, test_source, REPOSITORY / "tools", REPOSITORY / "server" / "post_office.h", *declarations]
    stamp = Stamp(output, inputs, f"strict={options.strict}")
    if stamp.is_current():
        return 0

    # Imported late: every build runs this script, and most runs end above.
    from packer import assets, floors, master, records, scripts, templates, web

    stamp.clear()
    try:
        asset_index = assets.pack(source, test_source, output)
        asset_index.manifest.check_patterns(asset_index.paths)
        tables = master.pack(source, output, asset_index, options.strict)
        scripts.check(source, tables)
        records.check(source, tables)
        floors.check(source)
        web.check(source, asset_index)
        templates.check(assets.template_files(source, test_source), asset_index, master.text_keys(tables))
    except ContentError as error:
        print(f"error: {error}", file=sys.stderr)
        return 1
    stamp.save()
    return 0


if __name__ == "__main__":
    sys.exit(main())
