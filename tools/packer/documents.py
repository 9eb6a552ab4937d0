"""Reads the JSON files that authors write by hand, and says where one has another form than it should."""

import json
import re

from . import ContentError, read_text

OPTIONAL = "?"
_NAMES = {str: "a text", int: "a whole number", list: "a list", dict: "an object"}
# Texts, and whether they name a member; braces; line ends; and what Python reads although JSON has none of it.
_TOKENS = re.compile(r'("[^"\\]*(?:\\.[^"\\]*)*"|[{}\n]|NaN|-?Infinity)(?=\s*(:)?)')


class LocatedObject(dict):
    """A JSON object that knows its `line`, and in `lines` that of each member."""


def read_json(path, shape=None):
    """The document, with its objects as `LocatedObject`s.

    A shape is a type, [shape of each], {str: shape of each} or {"Key": shape, "Key?": shape of one that may lack}.
    """
    text = read_text(path)
    objects = []

    def keep(pairs):
        objects.append((LocatedObject(pairs), [name for name, _ in pairs]))
        return objects[-1][0]

    try:
        document = json.loads(text, object_pairs_hook=keep)
    except json.JSONDecodeError as error:
        raise ContentError(f"{path}:{error.lineno}: not valid JSON: {error.msg}") from error
    except ValueError as error:
        raise ContentError(f"{path}: {error}") from error
    faults = [(line, f"not valid JSON: {fault}") for line, fault in _locate(text, iter(objects))]
    if shape and not faults:
        faults = list(_faults(document, shape, 1, "the file"))
    if faults:
        raise ContentError("\nerror: ".join(f"{path}:{line}: {fault}" for line, fault in faults))
    return document


def _locate(text, objects):
    """Gives the objects their lines. They come with the names of their members, in the order in which they end.

    Yields (line, fault).
    """
    line = 1
    begun = []
    for token, names_member in _TOKENS.findall(text):
        if token == "\n":
            line += 1
        elif token == "{":
            begun.append([line])
        elif token == "}":
            members, names = next(objects)
            members.line, *lines = begun.pop()
            members.lines = {}
            for name, place in zip(names, lines):
                if name in members.lines:
                    yield place, f'"{name}" is given twice'
                members.lines[name] = place
        elif names_member:
            begun[-1].append(line)
        elif token[0] != '"':
            yield line, f"{token} is no JSON"


def _faults(value, shape, line, name):
    """Yields (line, fault)."""
    kind = shape if isinstance(shape, type) else type(shape)
    if not isinstance(value, kind):
        yield line, f"{name} is {json.dumps(value)}, but has to be {_NAMES[kind]}"
    elif isinstance(shape, list):
        for each in value:
            yield from _faults(each, shape[0], line, f"a value of {name}")
    elif isinstance(shape, dict):
        members = {key if key is str else key.removesuffix(OPTIONAL): member for key, member in shape.items()}
        for key, member in value.items():
            if member is None and key + OPTIONAL in shape:
                continue
            if expected := members.get(str, members.get(key)):
                yield from _faults(member, expected, value.lines[key], f'"{key}"')
            else:
                yield value.lines[key], f'{name} has no "{key}"; there are {", ".join(members)}'
        for key in shape.keys() - {str} - value.keys():
            if not key.endswith(OPTIONAL):
                yield line, f'{name} lacks "{key}"'
