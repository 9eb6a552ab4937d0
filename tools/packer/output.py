"""Writes packed files, and knows which of them are still current."""

import hashlib
import json
import os
import tempfile


def digest(data):
    return hashlib.sha256(data).hexdigest()


def write_atomically(path, data):
    """Another checkout's packer, or a running game, may be reading the file."""
    path.parent.mkdir(parents=True, exist_ok=True)
    with tempfile.NamedTemporaryFile(dir=path.parent, prefix=".", delete=False) as file:
        file.write(data)
    os.chmod(file.name, 0o644)
    os.replace(file.name, path)


class Ledger:
    """What the files below a folder were made from. One that was changed or deleted since is no longer current."""

    def __init__(self, path):
        self._path = path
        self._folder = path.parent
        try:
            self._entries = json.loads(path.read_text())
        except (OSError, ValueError):
            self._entries = {}

    def is_current(self, name, key):
        return name in self._entries and self._entries[name] == [key, *self._state(name)]

    def write(self, name, key, data):
        write_atomically(self._folder / name, data)
        self._entries[name] = [key, *self._state(name)]

    def keep_only(self, names):
        """Deletes the files that an earlier run made and this one does not."""
        for name in self._entries.keys() - names:
            (self._folder / name).unlink(missing_ok=True)
            del self._entries[name]

    def save(self):
        write_atomically(self._path, json.dumps(self._entries).encode())

    def _state(self, name):
        try:
            status = os.stat(self._folder / name)
        except FileNotFoundError:
            return []
        return [status.st_size, status.st_mtime_ns]
