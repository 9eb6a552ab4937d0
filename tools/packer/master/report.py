"""Collects the faults of one run, so that an author sees them all at once."""

from .. import ContentError


class Report:
    """`with Report() as report` ends in a `ContentError` if any were found."""

    def __init__(self):
        self.errors = []

    def __enter__(self):
        return self

    def __exit__(self, other_error, *_):
        if self.errors and not other_error:
            raise ContentError("\nerror: ".join(dict.fromkeys(self.errors)))

    def error(self, place, message):
        self.errors.append(f"{place}: {message}")
