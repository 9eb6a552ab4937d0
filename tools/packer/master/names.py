"""Whatever the content names has to exist. This is the one rule for it, wherever the name is written."""

import json
import posixpath
import re
from collections import defaultdict
from functools import cache
from typing import NamedTuple

from .. import read_text
from .source import TEXT_TABLES, suggestion

TEXT, LOCAL_TEXT, UI_TEXT = "text", "local text", "interface text"
CLIP, TEMPLATE = "clip", "template"
# Without a prefix, an address leads to a picture.
PICTURE = "{}"
# The tables in which the game looks for a text. Authors add one to the first.
TEXT_HOMES = {TEXT: ("texts", "local_texts"), LOCAL_TEXT: ("local_texts",), UI_TEXT: ("ui_texts", *TEXT_TABLES)}
# Where web pages are packed.
SERVED = "server/"


class Kind(NamedTuple):
    """All that can be named in one way."""

    label: str
    known: set
    home: str


class Names:
    """A kind of name is one of the constants above, a table or one of its columns ("growths.group_id"), an address with
    {} for the name ("EnemyModel/{}"), or a file with the pattern that defines a name in it."""

    def __init__(self, content, assets, tables):
        self.assets = assets
        self.tables = tables
        # The values by which rows of a table's column are named somewhere.
        self.used = defaultdict(set)
        self._content = content
        self.kind = cache(self._kind)

    def fault(self, kind, name):
        """What is wrong with the name, or None."""
        if isinstance(kind, str) and "{}" in kind:
            return self._asset_fault(kind, name)
        label, known, home = self.kind(kind)
        self.used[kind].add(name)
        if name in known:
            return None
        return f"there is no {label.format(json.dumps(name))}; add it to {home}.{_suggestion(name, known)}"

    def _asset_fault(self, patterns, name):
        """Of addresses separated by ";" all must lead to a file, and of those separated by "|" one."""
        for choices in patterns.split(";"):
            addresses = [choice.format(name) for choice in choices.split("|")]
            if not any(map(self.assets.exists, addresses)):
                stems = list(map(self._place_for, addresses))
                files = " or ".join(f"content/{stem.removeprefix(SERVED)}.*" for stem in stems)
                near = {known for stem in stems for known in self.assets.beside(stem)}
                return f'there is no asset "{name}"; add {files}.{suggestion(posixpath.basename(stems[0]), near)}'
        return None

    def _place_for(self, address):
        stems = self.assets.manifest.stems_of(address)
        return next(filter(self.assets.beside, stems), stems[0])

    def _kind(self, kind):
        if isinstance(kind, tuple):
            file, pattern = kind
            return Kind("{}", set(re.findall(pattern, read_text(self._content / file))), f"content/{file}")
        if kind in TEXT_HOMES:
            tables = [self.tables[name] for name in TEXT_HOMES[kind]]
            return Kind("text {}", {key for table in tables for key in table.by("TextKey")}, tables[0].folder)
        if kind == CLIP:
            return Kind("clip {}", set(map(posixpath.basename, self._stems(".wav"))), "content/sounds/")
        if kind == TEMPLATE:
            return Kind("template {}", self._stems(".xml"), "content/")
        name, _, column = kind.partition(".")
        table = self.tables[name]
        key = table.column(column or "id").name
        return Kind(f'{{{{"{key}": {{}}, ...}}}}', set(table.by(key)), table.folder)

    def _stems(self, ending):
        return {path.removesuffix(ending) for path in self.assets.paths if path.endswith(ending)}


def _suggestion(name, known):
    return suggestion(name, known) if isinstance(name, str) else ""
