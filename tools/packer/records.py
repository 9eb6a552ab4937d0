"""Checks the server's own JSON files against the records that read them, which pass a misspelt key over in silence."""

import json
import re

from cpp_declarations import structs

from .documents import LocatedObject, read_json
from .master.source import suggestion

FILES = {"mail.json": "PostOffice", "campaigns.json": "SharedList<Campaign>"}
HEADERS = ("server/post_office.h", "src/protocol/models/home.h", "src/protocol/models/inventory.h")
# What a record may not leave out.
NEEDED = {"Mail": ("id", "title"), "ItemObject": ("item_id", "item_count"), "OfferedNews": ("id",)}
VALUES = {"int": int, "std::int64_t": int, "std::string": str, "NullableText": str, "DateTime": str}
# What a record's member names.
NAMES = {("ItemObject", "ItemId"): "items", ("OfferedNews", "Id"): "server/web/webview/news/{}"}

_MEMBER = re.compile(r"^ +([\w:<>]+) (\w+)(?: = [^;]+)?;", re.MULTILINE)
_WRAPPED = re.compile(r"(SharedList|Shared|std::optional)<(.+)>")


def check(content, names, report):
    for name, kind in FILES.items():
        file = content / "server" / name
        if file.exists():
            for line, fault in _faults(read_json(file), kind, 1, names):
                report.error(f"{file}:{line}", fault)


def _faults(value, kind, line, names):
    """Yields (line, fault) for a value that has to be of a C++ type."""
    wrapper, inner = found.groups() if (found := _WRAPPED.fullmatch(kind)) else (None, kind)
    name = inner.rpartition("::")[2]
    if wrapper == "SharedList" and isinstance(value, list):
        for each in value:
            yield from _faults(each, inner, line, names)
        yield from _repeated_ids(value)
    elif wrapper == "SharedList" or type(value) is not VALUES.get(inner, VALUES.get(name, LocatedObject)):
        yield line, f"{json.dumps(value)} is no {name}"
    elif isinstance(value, int) and value < 0:
        yield line, f"{value} is less than 0"
    elif isinstance(value, dict):
        faults = list(_member_faults(value, name, names))
        yield from faults or _gaps(value, name, line)


def _member_faults(record, name, names):
    members = {_wire_name(member): (member, kind) for kind, member in _MEMBER.findall(_record(name).body)}
    for key, value in record.items():
        line = record.lines[key]
        if key not in members:
            yield line, f'{name} has no "{key}".{suggestion(key, members)}'
            continue
        member, kind = members[key]
        if faults := list(_faults(value, kind, line, names)):
            yield from faults
        elif (name, member) in NAMES and (fault := names.fault(NAMES[name, member], value)):
            yield line, fault


def _gaps(record, name, line):
    for key in NEEDED.get(name, ()):
        if not record.get(key):
            yield min(record.lines.values(), default=line), f'this {name} needs "{key}"'


def _repeated_ids(records):
    """An account remembers by its id what it was sent."""
    ids = set()
    for record in records:
        if isinstance(record, dict) and "id" in record:
            if json.dumps(record["id"]) in ids:
                yield record.lines["id"], f'the id {record["id"]} is given twice'
            ids.add(json.dumps(record["id"]))


def _record(name):
    return next(structs(header)[name] for header in HEADERS if name in structs(header))


def _wire_name(member):
    return re.sub(r"(?<!^)(?=[A-Z])", "_", member).lower()
