"""Checks that the links and pictures of the web pages lead somewhere."""

import posixpath
import re

from . import line_at, read_text
from .master.source import suggestion

FOLDER = "server/web/"
_LINK = re.compile(r'\b(?:href|src)="([^"#]+)')


def check(content, names, report):
    pages = {path.removeprefix(FOLDER) for path in names.assets.paths if path.startswith(FOLDER)}
    for file in sorted((content / "web").rglob("*.html")):
        text = read_text(file)
        folder = file.parent.relative_to(content / "web").as_posix()
        for link in _LINK.finditer(text):
            target = posixpath.normpath(posixpath.join(folder, link[1]))
            if ":" not in link[1] and target not in pages:
                report.error(
                    f"{file}:{line_at(text, link.start())}", f"there is no {target}.{suggestion(target, pages)}"
                )
