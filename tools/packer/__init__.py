"""The steps of pack_content.py."""


class ContentError(Exception):
    """A fault in the content. The message tells its author where it is."""


def read_text(path):
    try:
        data = path.read_bytes()
    except OSError as error:
        raise ContentError(f"{path}: {error.strerror}") from error
    try:
        return data.decode()
    except UnicodeDecodeError as error:
        line = line_at(data, error.start)
        raise ContentError(f"{path}:{line}: this is not UTF-8; save the file in that encoding") from error


def line_at(text, position):
    return text.count(b"\n" if isinstance(text, bytes) else "\n", 0, position) + 1
