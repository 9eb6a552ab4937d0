#!/usr/bin/env python3
"""Refuses a member that a class declares before its RECORD(...) or FIELDS(...) and leaves out of that list. What is
meant to stay out comes after it. Of FIELDS only handles are checked, since they would stay empty."""

import re
import sys
from pathlib import Path

LIST = re.compile(r"^ *(RECORD|FIELDS)\(([^)]*)\)", re.M)
COMMENT_OR_TEXT = re.compile(r'//[^\n]*|"(?:[^"\\\n]|\\.)*"')
ACCESS = re.compile(r"\b(?:public|protected|private):")
FUNCTION = re.compile(r"\)[^=]*$")
NO_MEMBER = re.compile(r"(?:using|static|friend|template|enum|struct|class|RECORD|FIELDS)\b|.*\boperator\b", re.S)
INNERMOST_ARGUMENTS = re.compile(r"<[^<>]*>")
HANDLE = re.compile(r"(?:std::vector<)?Ref<")


def blank(match):
    return re.sub(r"[^\n]", " ", match[0])


def start_of_class(code, end):
    """The place after the brace that opens the class around `end`."""
    depth = 1
    while depth and end:
        end -= 1
        depth += {"}": 1, "{": -1}.get(code[end], 0)
    return end + 1


def statements(code, start, end):
    """The class's own statements, each with its place, and without the contents of braces."""
    depth = 0
    began = start
    text = ""
    for place in range(start, end):
        letter = code[place]
        if letter == "{":
            depth += 1
        elif letter == "}":
            depth -= 1
            if depth == 0 and FUNCTION.search(text):
                text = ""
        elif depth == 0 and letter == ";":
            yield began, text
            text = ""
        elif depth == 0 and (text or not letter.isspace()):
            began = began if text else place
            text += letter


def members(code, start, end):
    """The place, type and name of each data member."""
    for place, text in statements(code, start, end):
        declaration = text.split("=")[0].strip()
        bare = declaration
        while (shorter := INNERMOST_ARGUMENTS.sub("", bare)) != bare:
            bare = shorter
        if "(" not in bare and not NO_MEMBER.match(text):
            yield place, declaration, bare.split()[-1]


def faults_of(text):
    if not LIST.search(text):
        return
    code = ACCESS.sub(blank, COMMENT_OR_TEXT.sub(blank, text))
    for found in LIST.finditer(code):
        kind, names = found[1], re.findall(r"\w+", found[2])
        sections = [match.end() for match in ACCESS.finditer(text, 0, found.start())]
        start = start_of_class(code, found.start())
        if kind == "FIELDS":
            start = max([start] + sections)
        for place, declaration, name in members(code, start, found.start()):
            if name not in names and (kind == "RECORD" or HANDLE.match(declaration)):
                yield text.count("\n", 0, place) + 1, f"{name} is missing from {kind}(...), or belongs after it"


def faults(root):
    for folder in ("src", "server", "tests"):
        for path in sorted((root / folder).rglob("*")):
            if path.suffix in (".h", ".cpp") and path.name not in ("record.h", "fields.h"):
                for line, fault in faults_of(path.read_text()):
                    yield f"{path.relative_to(root)}:{line}: {fault}"


if __name__ == "__main__":
    sys.exit("\n".join(faults(Path(__file__).resolve().parents[1])) or None)
