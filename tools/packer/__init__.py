"""The steps of pack_content.py."""

import json


class ContentError(Exception):
    """A fault in the content. The message tells its author where it is."""


def read_text(path):
    data = path.read_bytes()
    try:
        return data.decode()
    except UnicodeDecodeError as error:
        line = line_at(data, error.start)
        raise ContentError(f"{path}:{line}: this is not UTF-8; save the file in that encoding") from error


def line_at(text, position):
    return text.count(b"\n" if isinstance(text, bytes) else "\n", 0, position) + 1


def read_json(path, decoder=json.JSONDecoder):
    try:
        return json.loads(read_text(path), cls=decoder)
    except json.JSONDecodeError as error:
        raise ContentError(f"{path}:{error.lineno}: not valid JSON: {error.msg}") from error
