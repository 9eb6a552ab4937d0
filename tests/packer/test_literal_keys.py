"""Every text and constant that the code asks for by a literal key has a row."""

import re
import sys
from collections import Counter
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
sys.path.insert(0, str(ROOT / "tools"))

from packer.master import source  # noqa: E402
from packer.master.report import Report  # noqa: E402

TEXTS, UI_TEXTS = ("texts", "local_texts"), ("ui_texts", "local_ui_texts")
# The functions that take a key first, and the tables in which they look. Those that pass a key on are found from these.
LOOKUPS = {
    r"TextManager::(?:Get|Format)": TEXTS,
    r"GetUiText": UI_TEXTS,
    r"SetKey": TEXTS + UI_TEXTS,
    r"GetConst(?:Int|Rate|Float|String)|(?:[dD]ata\.|[dD]ata->)(?:Int|Float)": ("game_constants",),
    r"GetLocalConstString": ("local_game_constants",),
}
DEFINITION = re.compile(r"^(?:\w[^\n(=]* )(?:\w+::)*(\w+)\(([^;{}]*)\)(?: const)? \{$", re.MULTILINE)
NAMED_TEXT = re.compile(r'constexpr [\w:* ]+? (\w+) = ("\w+");')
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
    """Yields (place, key, tables)."""
    definitions = Counter(name for code in files.values() for name, _ in DEFINITION.findall(code))
    lookups = [(function, 0, tables, tuple(files)) for function, tables in LOOKUPS.items()]
    for function, index, tables, scope in lookups:
        for file in scope:
            code = files[file]
            for call in re.finditer(rf"\b(?:{function})\(", code):
                for argument in arguments(code, call.end())[index : index + 1]:
                    line = code.count("\n", 0, call.start()) + 1
                    yield from ((f"{file}:{line}", key, tables) for key in literals(argument, code))
                    if passes_on := forwarder(argument, code, call.start()):
                        lookup = (*passes_on, tables, tuple(files) if definitions[passes_on[0]] == 1 else (file,))
                        lookups += [lookup] * (lookup not in lookups)


def test_every_literal_key_has_a_row():
    rows = source.read(ROOT / "content" / "master", Report())
    paths = [path for folder in ("src", "server") for path in sorted((ROOT / folder).rglob("*.[ch]*"))]
    uses = list(key_uses({str(path.relative_to(ROOT)): path.read_text() for path in paths}))
    missing = [
        f'{place}: "{key}" is not in content/master/{tables[0]}/'
        for place, key, tables in uses
        if not any(rows[table].where("TextKey", key) for table in tables)
    ]
    assert uses and not missing, "\n".join(missing)
