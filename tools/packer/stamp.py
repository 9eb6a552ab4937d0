"""Tells cheaply whether anything changed since the last run."""

import hashlib
import os


def walk(folder):
    """Yields the directory entry of every file under the folder, in a fixed order, hidden ones left out."""
    if not os.path.isdir(folder):
        return
    for entry in sorted(os.scandir(folder), key=lambda entry: entry.name):
        if entry.name.startswith(".") or entry.name == "__pycache__":
            continue
        if entry.is_dir():
            yield from walk(entry.path)
        else:
            yield entry


def _digest(places):
    """Of the names, sizes and times of some files, and of those in some folders."""
    digest = hashlib.sha256()
    for place in places:
        for entry in [place] if os.path.isfile(place) else walk(place):
            status = entry.stat()
            digest.update(f"{os.fspath(entry)} {status.st_size} {status.st_mtime_ns}\n".encode())
    return digest.hexdigest()


class Stamp:
    """Tells whether the inputs and the output are still as the last run left them."""

    def __init__(self, output, inputs):
        self._path = output / ".stamp"
        self._output = output
        self._inputs = _digest(inputs)

    def is_current(self):
        return self._path.exists() and self._path.read_text() == self._text()

    def clear(self):
        self._path.unlink(missing_ok=True)

    def save(self):
        self._path.write_text(self._text())

    def _text(self):
        return f"{self._inputs} {_digest([self._output])}"
