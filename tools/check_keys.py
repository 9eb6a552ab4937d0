#!/usr/bin/env python3
"""Refuses a literal key of a text or a constant that has no row, a text with more placeholders than are filled, and the
literal path of a file that the content lacks."""

import re
import sys
from collections import Counter
from pathlib import Path

from packer.catalog import AssetIndex, Manifest
from packer.master import source
from packer.master.report import Report

TEXTS, UI_TEXTS = ("texts", "local_texts"), ("ui_texts", "local_ui_texts")
# The functions that take a key first, and the tables in which they look. Those that pass a key on are found from these.
LOOKUPS = {
    r"TextManager::Get": TEXTS,
    r"TextManager::Format": TEXTS,
    r"GetUiText": UI_TEXTS,
    r"SetKey": TEXTS + UI_TEXTS,
    r"GetConst(?:Int|Rate|Float|String)|(?:[dD]ata\.|[dD]ata->)(?:Int|Float)": ("game_constants",),
    r"GetLocalConstString": ("local_game_constants",),
}
DEFINITION = re.compile(r"^(?:\w[^\n(=]* )(?:\w+::)*(\w+)\(([^;{}]*)\)(?: const)? \{$", re.MULTILINE)
NAMED_TEXT = re.compile(r'constexpr [\w:* ]+? (\w+) = ("\w+");')
PLACEHOLDER = re.compile(r"\{(\d)")
COMMENT = re.compile(r"(?<!:)//.*")
ADDRESS = re.compile(r'"((\w+)/[\w/]*\w(?:\.\w+)?)"')
TOKEN = re.compile(r'"(?:\\.|[^"\\])*"|[(){},]')


def arguments(code, start):
    """Of the call whose bracket ends at `start`."""
    found, depth = [], 0
    for token in TOKEN.finditer(code, start):
        depth += (token[0] in "({") - (token[0] in ")}")
        if depth < 0 or (depth == 0 and token[0] == ","):
            found.append(code[start : token.start()].strip())
            start = token.end()
        if depth < 0:
            break
    return found


def literals(argument, code):
    """The keys that an argument can be: a text, a constant that names one, or a choice between such."""
    named = dict(NAMED_TEXT.findall(code))
    branches = (re.split(r"\s\?\s", branch)[-1].strip() for branch in re.split(r"\s:\s", argument))
    return [key[1] for branch in branches if (key := re.fullmatch(r'"(\w+)"', named.get(branch, branch)))]


def forwarder(argument, code, position):
    """The enclosing function's name and the parameter's place, if the argument is one of its parameters."""
    for function in list(DEFINITION.finditer(code, 0, position))[-1:]:
        parameters = [parameter.split()[-1] for parameter in arguments(code, function.start(2)) if parameter]
        if argument in parameters:
            return function[1], parameters.index(argument)
    return None


def key_uses(files):
    """Yields (place, key, tables, how many placeholders are filled or None)."""
    definitions = Counter(name for code in files.values() for name, _ in DEFINITION.findall(code))
    lookups = [(function, 0, tables, tuple(files)) for function, tables in LOOKUPS.items()]
    for function, index, tables, scope in lookups:
        for file in scope:
            code = files[file]
            if function.isidentifier() and function not in code:
                continue
            for call in re.finditer(rf"\b(?:{function})\(", code):
                given = arguments(code, call.end())
                filled = len(given) - 1 if function == r"TextManager::Format" else None
                for argument in given[index : index + 1]:
                    line = code.count("\n", 0, call.start()) + 1
                    yield from ((f"{file}:{line}", key, tables, filled) for key in literals(argument, code))
                    if passes_on := forwarder(argument, code, call.start()):
                        lookup = (*passes_on, tables, tuple(files) if definitions[passes_on[0]] == 1 else (file,))
                        lookups += [lookup] * (lookup not in lookups)


def missing_files(content, files):
    """Yields the faults of addresses that begin with a folder or a prefix of the content."""
    manifest = Manifest(content)
    assets = AssetIndex(manifest, [path.relative_to(content).as_posix() for path in content.rglob("*.*")])
    heads = {path.partition("/")[0] for path in (*assets.paths, *manifest.prefixes)}
    for file, code in files.items():
        for address, head in ADDRESS.findall(COMMENT.sub("", code)):
            if head in heads and not address.endswith(".h") and not assets.exists(address):
                yield f'{file}: the content has no "{address}"'


def faults(root):
    tables = source.read(root / "content" / "master", Report())
    paths = [path for folder in ("src", "server") for path in sorted((root / folder).rglob("*.[ch]*"))]
    files = {str(path.relative_to(root)): path.read_text() for path in paths}
    yield from missing_files(root / "content", files)
    for place, key, names, filled in key_uses(files):
        rows = [row for name in names for row in tables[name].where("TextKey", key)]
        if not rows:
            yield f'{place}: "{key}" is not in content/master/{names[0]}/'
        for row in rows if filled is not None else ():
            if any(int(number) >= filled for number in PLACEHOLDER.findall(row.En)):
                yield f"{row.place}: {key} has a placeholder that {place} does not fill, as it gives {filled}"


if __name__ == "__main__":
    sys.exit("\n".join(faults(Path(__file__).resolve().parents[1])) or None)
