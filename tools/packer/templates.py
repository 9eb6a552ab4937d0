"""Checks that the XML templates are well formed, and that the texts and pictures that they name exist."""

import posixpath
import re
from dataclasses import dataclass
from functools import cache
from xml.parsers import expat

from .master.names import CLIP, PICTURE, TEMPLATE, UI_TEXT

# All layers have a rule there.
LAYER = ("battle/contacts.xml", r'[" ]([A-Z]\w+)[",]')
# What an attribute names.
NAMES = {
    "key": UI_TEXT,
    "sprite": PICTURE,
    "picture": PICTURE,
    "seName": CLIP,
    "template": TEMPLATE,
    "layer": LAYER,
    "layers": LAYER,
}
SHARED_KIT_FOLDER = "ui"
# Test scenes may run without the game's texts.
TEST_FOLDER = "tests/"
_COMPUTED = re.compile(r"[$@]")
_ADDRESS = re.compile(r"/\w+(/\w+)+")
# A parameter is the whole value, or completes an address, as in "sounds/effects/$sound.wav".
_PARAMETER = re.compile(r"(?P<start>\w+/[\w/]*)?\$\{?(?P<name>\w+)\}?(?P<end>(?(start)[\w.]*))")


@dataclass
class Element:
    tag: str
    attributes: dict
    place: str


def check(files, names, report):
    """`files` maps each template's packed path to its source file."""
    templates = {path: _parse(file, report) for path, file in files.items()}
    checker = _Checker(templates, names, report)
    checker.run()
    checker.check_comics()
    checker.check_special_moves()


def _parse(file, report):
    """The file's elements, in the order written."""
    elements = []
    parser = expat.ParserCreate()

    def add(tag, attributes):
        elements.append(Element(tag, attributes, f"{file}:{parser.CurrentLineNumber}"))

    parser.StartElementHandler = add
    try:
        parser.Parse(file.read_bytes(), True)
    except expat.ExpatError as error:
        report.error(f"{file}:{error.lineno}", f"not valid XML: {expat.ErrorString(error.code)}")
    return elements


class _Checker:
    def __init__(self, templates, names, report):
        self._templates = templates
        self._names = names
        self._report = report
        self._folders = {posixpath.dirname(path.removeprefix("pictures/")) for path in names.assets.paths}
        self._parameters = {}

    def run(self):
        for path, elements in self._templates.items():
            if path.startswith(TEST_FOLDER):
                continue
            for element in elements:
                for name, value in element.attributes.items():
                    if value and not _COMPUTED.search(value):
                        self._check(element.place, value, self._meaning(path, element, name))

    def check_comics(self):
        """A page's balloons take the comic's texts in order."""
        balloons = {path for path, elements in self._templates.items() if any(map(_takes_comic_text, elements))}
        for comic in self._names.tables["comics"]:
            path = f"ui/comics/{comic.Prefab}.xml"
            places = sum(self._included_by(path, element) in balloons for element in self._templates.get(path, ()))
            texts = len(self._names.tables["comic_texts"].where("ComicId", comic.Id))
            if path in self._templates and places != texts:
                fault = f"its page has {places} balloons, and content/master/comic_texts/ {texts} texts for them"
                self._report.error(comic, fault)

    def check_special_moves(self):
        for elements in self._templates.values():
            signals = {element.attributes.get("name") for element in elements if element.tag == "signal"}
            for element in elements:
                if element.attributes.get("isLeave") == "true" and "ReturnPlayer" not in signals:
                    fault = 'the agent leaves and never returns; add <signal time="..." name="ReturnPlayer"/>'
                    self._report.error(element.place, fault)

    def _check(self, place, value, meaning):
        if not meaning and _ADDRESS.fullmatch(value):
            meaning = TEMPLATE
        if meaning == TEMPLATE:
            value = value.strip("/").removesuffix(".xml")
        names = re.split(r"[\s,;]+", value)
        # A component's own field names a file if it points into a folder of them.
        for name in names if meaning else filter(self._is_in_folder, names):
            if fault := self._names.fault(meaning or PICTURE, name):
                self._report.error(place, fault)

    def _is_in_folder(self, name):
        return "/" in name and posixpath.dirname(name) in self._folders

    def _meaning(self, path, element, attribute):
        """The kind of what is named, or None. A parameter means what the attribute that it fills means."""
        if element.tag == "param":
            return self._parameters_of(path).get(element.attributes.get("name")) if attribute == "default" else None
        parameters = self._parameters_of(self._included_by(path, element))
        if attribute in parameters:
            return parameters[attribute]
        if element.tag[0].isupper() or element.tag == "with":
            return NAMES.get(attribute.rpartition(".")[2])
        return None

    def _parameters_of(self, path):
        if path not in self._parameters:
            elements = self._templates.get(path, [])
            names = (element.attributes.get("name") for element in elements if element.tag == "param")
            meanings = self._parameters[path] = dict.fromkeys(names)
            for element in elements:
                for attribute, value in element.attributes.items():
                    use = _PARAMETER.fullmatch(value)
                    if use and not meanings.get(use["name"], "is no parameter"):
                        address = use["start"] and f"{use['start']}{{}}{use['end']}"
                        meanings[use["name"]] = address or self._meaning(path, element, attribute)
        return self._parameters[path]

    def _included_by(self, path, element):
        if element.tag == "Include":
            return _path_of(element.attributes.get("template", ""))
        return next((kit for kit in _kit_paths(path, element.tag) if kit != path and kit in self._templates), None)


def _takes_comic_text(element):
    return "ComicTextBox" in element.attributes.get("component", "")


def _path_of(address):
    return address.lstrip("/").removesuffix(".xml") + ".xml"


@cache
def _kit_paths(path, tag):
    """Where the engine looks for a tag's template: in a folder "kit" beside or above the file."""
    folders = [path[: slash.start()] for slash in re.finditer("/", path)]
    return [f"{folder}/kit/{tag}.xml" for folder in [*reversed(folders), SHARED_KIT_FOLDER]]
