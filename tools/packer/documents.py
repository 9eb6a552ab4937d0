"""Reads the JSON files that authors write by hand, and says where one has another form than it should."""

import json
from json.decoder import JSONObject
from json.scanner import py_make_scanner

from . import ContentError, line_at, read_text

OPTIONAL = "?"
_NAMES = {str: "a text", int: "a whole number", list: "a list", dict: "an object"}


class LocatedObject(dict):
    """A JSON object that knows the line of each member."""


def distinct(pairs):
    """An `object_pairs_hook`, as the last of several equal keys would silently win."""
    members = {}
    for name, value in pairs:
        if name in members:
            raise ValueError(f'"{name}" is given twice')
        members[name] = value
    return members


def refuse_constant(name):
    """A `parse_constant`. Python reads these, but JSON has none of them."""
    raise ValueError(f"{name} is no JSON")


class _LocatingDecoder(json.JSONDecoder):
    def __init__(self, **options):
        super().__init__(parse_constant=refuse_constant, **options)
        self.parse_object = self._parse_object
        self.scan_once = py_make_scanner(self)

    def _parse_object(self, state, strict, scan_once, *_):
        text = state[0]
        places = []

        def scan(_, place):
            places.append(place)
            try:
                return scan_once(text, place)
            except json.JSONDecodeError:
                raise
            except ValueError as error:
                raise json.JSONDecodeError(str(error), text, place) from error

        pairs, end = JSONObject(state, strict, scan, None, list)
        members = LocatedObject()
        members.lines = {}
        for (name, value), place in zip(pairs, places):
            if name in members:
                raise json.JSONDecodeError(f'"{name}" is given twice', text, place)
            members[name] = value
            members.lines[name] = line_at(text, place)
        return members, end


def read_json(path, shape=None):
    """The document as `LocatedObject`s.

    A shape is a type, [shape of each], {str: shape of each} or {"Key": shape, "Key?": shape of one that may lack}.
    """
    text = read_text(path)
    try:
        document = json.loads(text, cls=_LocatingDecoder)
    except json.JSONDecodeError as error:
        raise ContentError(f"{path}:{error.lineno}: not valid JSON: {error.msg}") from error
    except ValueError as error:
        raise ContentError(f"{path}: {error}") from error
    if shape and (faults := list(_faults(document, shape, 1, "the file"))):
        raise ContentError("\nerror: ".join(f"{path}:{line}: {fault}" for line, fault in faults))
    return document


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
