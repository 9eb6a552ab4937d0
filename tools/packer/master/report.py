"""Collects the faults of one run, so that an author sees them all at once."""

import sys

from .. import ContentError


class Report:
    def __init__(self, strict=False):
        self._strict = strict
        self.errors = []
        self.warnings = []

    def error(self, place, message):
        self.errors.append(f"{place}: {message}")

    def warning(self, place, message):
        """A fault that does not stop play. A strict run refuses it all the same."""
        (self.errors if self._strict else self.warnings).append(f"{place}: {message}")

    def stop_on_errors(self):
        if self.errors:
            raise ContentError("\nerror: ".join(dict.fromkeys(self.errors)))

    def finish(self, warnings_file):
        self.stop_on_errors()
        warnings_file.parent.mkdir(parents=True, exist_ok=True)
        warnings_file.write_text("".join(f"{warning}\n" for warning in self.warnings), encoding="utf-8")
        if self.warnings:
            print(f"note: {len(self.warnings)} content warnings are listed in {warnings_file}", file=sys.stderr)
