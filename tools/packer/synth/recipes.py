"""Splits recipe files into one recipe per clip. Needs no numpy, so listing clips stays quick."""

from contextlib import contextmanager
from dataclasses import dataclass, field
from math import isfinite

from .. import ContentError

SUFFIXES = (".sounds", ".song")


@dataclass
class Line:
    """The words of one line of a recipe file."""

    place: str
    words: list
    indented: bool

    def error(self, cause):
        return ContentError(f"{self.place}: {cause}")

    @contextmanager
    def blamed(self):
        """Reports a failure to make sense of this line as a fault of the line."""
        try:
            yield
        except (ValueError, LookupError, ArithmeticError) as error:
            raise self.error(error) from error

    def numbers(self, defaults):
        """The line's `name=number` words over their defaults."""
        given = dict(word.split("=", 1) for word in self.words if "=" in word)
        for name in given.keys() - defaults.keys():
            raise ValueError(f'unknown setting "{name}"; there are {", ".join(defaults)}')
        return defaults | {name: finite(value) for name, value in given.items()}

    def arguments(self):
        return [word for word in self.words if "=" not in word]


def finite(word):
    """Python reads "nan" and "inf" too, which come to no sound."""
    value = float(word)
    if not isfinite(value):
        raise ValueError(f'"{word}" is no number')
    return value


@dataclass
class Recipe:
    """One clip: an `effect`, or the `intro` or `loop` section of a song."""

    name: str
    kind: str
    lines: list = field(default_factory=list)

    def identity(self):
        return "\n".join([self.name, self.kind, *(" ".join(line.words) for line in self.lines)])


def read(source, text):
    lines = []
    for number, raw in enumerate(text.splitlines(), start=1):
        words = raw.split("//")[0].split()
        if words:
            lines.append(Line(f"{source}:{number}", words, raw[0].isspace()))
    return _song_clips(source, lines) if source.suffix == ".song" else _effects(lines)


def _effects(lines):
    effects = []
    for line in lines:
        if not line.indented:
            effects.append(Recipe(line.words[0], "effect"))
        elif not effects:
            raise line.error("a layer needs the name of its sound above it")
        effects[-1].lines.append(line)
    return effects


def _song_clips(source, lines):
    names = {"intro": f"{source.stem}_intro", "loop": source.stem}
    kinds = [line.words[0] for line in lines if not line.indented and line.words[0] in names]
    if "loop" not in kinds:
        raise ContentError(f"{source}:1: a song needs a loop")
    return [Recipe(names[kind], kind, lines) for kind in kinds]
