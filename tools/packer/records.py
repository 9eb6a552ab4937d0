"""Checks the server's own JSON files against the records that read them, which pass a misspelt key over in silence."""

import json
import re

from cpp_declarations import structs

from . import line_at, read_json
from .master.report import Report
from .master.source import suggestion

FILES = {"mail.json": "PostOffice", "campaigns.json": "SharedList<Campaign>"}
HEADERS = ("server/post_office.h", "src/protocol/models/home.h", "src/protocol/models/inventory.h")
VALUES = {"int": int, "std::int64_t": int, "std::string": str, "NullableText": str, "DateTime": str}
# What a member names: a row of a table, or a file of the content.
ITEM = "ItemId"
NEWS = ("OfferedNews", "Id", "web/webview/news/{}.html")

_MEMBER = re.compile(r"^ +([\w:<>]+) (\w+)(?: = [^;]+)?;", re.MULTILINE)
_WRAPPED = re.compile(r"(SharedList|Shared|std::optional)<(.+)>")


class _Object(dict):
    """A JSON object that knows its line."""


class _Decoder(json.JSONDecoder):
    def __init__(self, **options):
        super().__init__(**options)
        self.parse_object = self._parse_object
        self.scan_once = json.scanner.py_make_scanner(self)

    def _parse_object(self, state, *rest):
        members, end = json.decoder.JSONObject(state, *rest)
        located = _Object(members)
        located.line = line_at(*state)
        return located, end


def check(content, tables):
    report = Report()
    for name, kind in FILES.items():
        file = content / "server" / name
        if file.exists():
            for line, fault in _faults(read_json(file, _Decoder), kind, 1, content, tables):
                report.error(f"{file}:{line}", fault)
    report.stop_on_errors()


def _faults(value, kind, line, content, tables):
    """Yields (line, fault) for a value that has to be of a C++ type."""
    wrapper, inner = found.groups() if (found := _WRAPPED.fullmatch(kind)) else (None, kind)
    name = inner.rpartition("::")[2]
    if wrapper == "SharedList" and isinstance(value, list):
        for each in value:
            yield from _faults(each, inner, line, content, tables)
    elif wrapper != "SharedList" and isinstance(value, VALUES.get(inner, VALUES.get(name, dict))):
        if isinstance(value, dict):
            yield from _member_faults(value, name, content, tables)
    else:
        yield line, f"{json.dumps(value)} is no {name}"


def _member_faults(record, name, content, tables):
    members = {_wire_name(member): (member, kind) for kind, member in _MEMBER.findall(_record(name).body)}
    for key, value in record.items():
        if key not in members:
            yield record.line, f'{name} has no "{key}".{suggestion(key, members)}'
            continue
        member, kind = members[key]
        if faults := list(_faults(value, kind, record.line, content, tables)):
            yield from faults
        elif member == ITEM and not tables["items"].find(value):
            yield record.line, f"there is no item {value}"
        elif (name, member) == NEWS[:2] and not (content / NEWS[2].format(value)).exists():
            yield record.line, f"there is no content/{NEWS[2].format(value)}"


def _record(name):
    return next(structs(header)[name] for header in HEADERS if name in structs(header))


def _wire_name(member):
    return re.sub(r"(?<!^)(?=[A-Z])", "_", member).lower()
