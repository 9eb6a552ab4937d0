"""Checks what the game reads in a text: an odd placeholder would break off the screen, and an odd tag would show."""

import re
from collections import Counter

from .source import LANGUAGES, TEXT_TABLES

TAGS = "b i color alpha link size rotate voffset line-height".split()
_TAG = re.compile(r"<(/?)([a-z-]+)[^<>]*>")
# A doubled brace stands for itself. The letters are those of a buff's values.
_PLACEHOLDER = re.compile(r"\{\{|\}\}|\{(\d(,-?\d+)?(:[^{}]+)?|[a-g])\}")


def fault_of(text):
    """What is wrong with a text, or None."""
    if re.search("[{}]", _PLACEHOLDER.sub("", text)):
        return "a placeholder is written {0}, and a brace that is to show {{ or }}"
    opened, closed = Counter(), Counter()
    for slash, tag in _TAG.findall(text):
        if tag not in (*TAGS, "br"):
            return f"there is no tag <{tag}>"
        (closed if slash else opened)[tag] += tag != "br"
    if unpaired := [tag for tag in TAGS if opened[tag] != closed[tag]]:
        return f"<{unpaired[0]}> is opened {opened[unpaired[0]]} times and closed {closed[unpaired[0]]} times"
    return None


def are_readable(tables):
    for name in TEXT_TABLES:
        for row in tables[name]:
            if not row.En.strip():
                yield row, "it has no English text"
            for text in {row.values.get(language, "") for language in ("En", *LANGUAGES)}:
                if fault := fault_of(text):
                    yield row, fault
