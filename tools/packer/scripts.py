"""Story scripts: what the game would pass over in silence stops the build. See docs/story.md."""

import re
from dataclasses import dataclass, field
from functools import cache

from cpp_declarations import enumerations, source_text, structs

from . import read_text
from .master import texts
from .master.source import suggestion

COMMANDS = "src/scenario/script/commands.h"
CONSTANTS = "src/scenario/script/command_const.h"
# The game knows this command, but never plays it.
UNPLAYED = "goto"
ENGLISH = 'lang="en"'
OTHER_LANGUAGES = ("ja", "cs", "ct", "kr", "es")

# Where the value of a tag, or of one command's tag, has to be found: in a table's column, or in a file of the content.
NAMES = {
    "chara": "adv_characters.keyname",
    "manpu": "prefab_configurations.keyname",
    "lang": "languages.language_code",
    "bg": "resource_images.keyname",
    "bgm_play id": "resource_bgms",
    "se_play id": "resource_ses",
    "se_stop id": "resource_ses",
    "voice id": "resource_voices",
    "emote": ("models/kit/Faces.xml", r'name="(\w+)Face"'),
    "mouth": ("models/kit/Faces.xml", r'name="(\w+)Face"'),
    "pose": ("models/controllers/player.xml", r'when="([a-z]+)"'),
}
NUMBER = r"-?\d+"
# A fade takes no more seconds than this, and a time counts more thousandths.
ODD_TIME = 10
FORMS = {"Int": NUMBER, "Number": NUMBER, "Float": r"-?\d+(\.\d+)?", "Seconds": r"-?\d+(\.\d+)?"}

_LABEL = re.compile(r"\*\w+")
_LINE = re.compile(r'\[(?P<command>\w+)(?P<tags>( \w+="[^]["=*]*")*)\]')
_TAG = re.compile(r'(\w+)="([^"]*)"')
_COMMAND = re.compile(r'ScriptCommand<"(\w+)", (\w+)')
_READER = re.compile(r'Read(\w+)(?:<CommandConst::(\w+)>)?\("(\w+)"(?:, ([^)]+))?\)')
# What a tag reads as that may not be left out.
_NO_DEFAULT = ("CommandConst::Unset", '"L2R"')
_FULL_WIDTH = re.compile("[；＝＊]")


@dataclass
class Reader:
    """What `ReadInt("id", "-1")` and its like say of a tag."""

    kind: str
    enumeration: str
    default: str


@dataclass
class Scene:
    """How things stand at a line of a script."""

    labels: set = field(default_factory=set)
    # Who stands where.
    cast: dict = field(default_factory=dict)
    is_covered: bool = True


def is_script(place):
    return place.suffix == ".txt" and "scenarios" in place.parent.parts


def fill_languages(script):
    """A line shows only in its own language, so English stands in for the languages that a script lacks."""
    missing = [tag for tag in (f'lang="{language}"' for language in OTHER_LANGUAGES) if tag not in script]
    lines = []
    for line in script.splitlines():
        lines.append(line)
        if line.startswith((f"[mes {ENGLISH}", f"[bg_name_show {ENGLISH}")):
            lines += [line.replace(ENGLISH, tag, 1) for tag in missing]
    return "\n".join(lines) + "\n"


def check(content, names, report):
    for file in sorted((content / "scenarios").glob("*.txt")):
        scene = Scene()
        for number, line in enumerate(read_text(file).splitlines(), 1):
            if line and not line.startswith(";"):
                for fault in _faults(line, scene, names):
                    report.error(f"{file}:{number}", fault)


def _faults(line, scene, names):
    if _LABEL.fullmatch(line):
        if line in scene.labels:
            yield f"the label {line} is defined twice"
        scene.labels.add(line)
    elif not (found := _LINE.fullmatch(line)) or _FULL_WIDTH.search(line):
        yield 'write [command tag="value"], *label or ; comment; a value has none of []="* nor their full-width twins'
    elif (command := found["command"]) not in _commands():
        yield f'there is no command "{command}".{suggestion(command, _commands())}'
    else:
        tags = _TAG.findall(found["tags"])
        yield from _tag_faults(command, tags, names)
        yield from _stage_faults(command, dict(tags), scene)


def _tag_faults(command, tags, names):
    readers = _commands()[command]
    given = [name for name, _ in tags]
    is_spoken = given[:1] == ["lang"]
    if is_spoken and len(tags) != 2:
        yield "a line that begins with its language has one more tag"
    for missing in (tag for tag, reader in readers.items() if reader.default in _NO_DEFAULT and tag not in given):
        yield f"{command} needs the tag {missing}"
    if "text" in given and "lang" not in given:
        yield 'write lang="en" first, or the line shows in Japanese only'
    for name, value in tags:
        if name not in readers:
            yield f'{command} has no tag "{name}".{suggestion(name, readers)}'
        elif given.count(name) > 1:
            yield f"{name} is given twice"
        elif " " in value and not is_spoken:
            yield f'{name} holds a blank; write lang="en" first, or a full-width blank'
        elif name == "text" and (fault := texts.fault_of(value)):
            yield fault
        elif not _is_readable(value, readers[name]):
            yield f'{name} cannot be "{value}"'
        elif fault := _time_fault(name, value, readers[name]):
            yield fault
        else:
            kind = NAMES.get(name, NAMES.get(f"{command} {name}"))
            if value and kind and (fault := names.fault(kind, int(value) if name == "id" else value)):
                yield fault


def _stage_faults(command, tags, scene):
    """Whoever is not on the stage does nothing, and lines that are spoken behind the curtain are missed."""
    chara = tags.get("chara")
    if command in ("chara_show", "chara_linemove"):
        scene.cast[tags.get("pos", "center")] = chara
    elif command.startswith("chara_") and chara and chara not in scene.cast.values():
        yield f"{chara} is not on the stage; write chara_show first"
    elif command == "chara_hide":
        scene.cast = {place: each for place, each in scene.cast.items() if each != chara}
    elif command in ("blind_show", "blind_hide"):
        # View 1 is the stage alone, which leaves the lines in sight.
        scene.is_covered = command == "blind_show" and tags.get("view") != "1"
    elif command == "mes" and scene.is_covered:
        yield "the stage is covered; write blind_hide first"


@cache
def _commands():
    """Each command's tags, with what reads them."""
    declared = structs(COMMANDS)

    def readers(name):
        if name not in declared:
            return {}
        own = {found[3]: Reader(found[1], found[2], found[4]) for found in _READER.finditer(declared[name].body)}
        return readers(declared[name].base) | own

    commands = _COMMAND.findall(source_text(COMMANDS))
    return {name: readers(argument) for name, argument in commands if name != UNPLAYED}


def _time_fault(name, value, reader):
    """The fades of sounds and backdrops are written in seconds, and all other times in thousandths."""
    if name == "fade" and reader.kind == "Float" and float(value) > ODD_TIME:
        return f"this fade counts seconds; write {float(value) / 1000:g}"
    if reader.kind == "Seconds" and 0 < float(value) <= ODD_TIME:
        return f"{name} counts thousandths of a second; write {float(value) * 1000:g}"
    return None


def _is_readable(value, reader):
    if reader.kind == "Name":
        return value in enumerations(CONSTANTS)[f"CommandConst::{reader.enumeration}"].numbers or value.isdecimal()
    return bool(re.fullmatch(FORMS.get(reader.kind, ".*"), value))
