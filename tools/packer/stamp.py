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


class Stamp:
    """A digest of the names, sizes and times of the files in some folders, kept in a file."""

    def __init__(self, path, folders, options):
        digest = hashlib.sha256(options.encode())
        for folder in folders:
            for entry in walk(folder):
                status = entry.stat()
                digest.update(f"{entry.path} {status.st_size} {status.st_mtime_ns}\n".encode())
        self._path = path
        self._digest = digest.hexdigest()

    def is_current(self):
        return self._path.exists() and self._path.read_text() == self._digest

    def clear(self):
        self._path.unlink(missing_ok=True)

    def save(self):
        self._path.write_text(self._digest)
