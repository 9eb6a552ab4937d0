"""Checks that the XML templates are well formed, and that the texts and pictures that they name exist."""

import posixpath
import re
from dataclasses import dataclass
from functools import cache
from xml.parsers import expat

from .master.report import Report
from .master.source import suggestion

TEXT, PICTURE = "text", "picture"
SHARED_KIT_FOLDER = "ui"
PICTURE_FOLDER = "pictures/"
# Test scenes may run without the game's texts.
TEST_FOLDER = "tests/"
_COMPUTED = re.compile(r"[$@]")
_ADDRESS = re.compile(r"/\w+(/\w+)+")


@dataclass
class Element:
    tag: str
    attributes: dict
    place: str


def check(files, assets, text_keys):
    """`files` maps each template's packed path to its source file. Raises `ContentError`."""
    report = Report()
    templates = {path: _parse(file, report) for path, file in files.items()}
    _Checker(templates, assets, text_keys, report).run()
    report.stop_on_errors()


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
    def __init__(self, templates, assets, text_keys, report):
        self._templates = templates
        self._text_keys = text_keys
        self._report = report
        self._assets = assets
        self._pictures = {
            path.removeprefix(PICTURE_FOLDER).removesuffix(".png") for path in assets.paths if path.endswith(".png")
        }
        self._picture_folders = {posixpath.dirname(picture) for picture in self._pictures} - {""}
        self._parameters = {}

    def run(self):
        for path, elements in self._templates.items():
            if path.startswith(TEST_FOLDER):
                continue
            for element in elements:
                for name, value in element.attributes.items():
                    if value and not _COMPUTED.search(value):
                        if name == "template" or _ADDRESS.fullmatch(value):
                            self._check_template(element.place, value)
                        self._check_value(element.place, value, self._meaning(path, element, name))

    def _check_template(self, place, address):
        path = _path_of(address)
        if path not in self._templates:
            self._report.error(place, f'there is no template "{address}".{suggestion(path, self._templates)}')

    def _check_value(self, place, value, meaning):
        if meaning == TEXT and value not in self._text_keys:
            remedy = f'add "{value}": "..." to content/master/ui_texts/.{suggestion(value, self._text_keys)}'
            self._report.error(place, f"there is no text of that key; {remedy}")
        elif meaning == PICTURE:
            self._check_picture(place, value)
        elif "/" in value:
            # A component's own field names a picture if it points into a folder of them.
            for item in re.split(r"[\s,;]+", value):
                if posixpath.dirname(item) in self._picture_folders and not self._assets.exists(item):
                    self._check_picture(place, item)

    def _check_picture(self, place, name):
        if name.removesuffix(".png") not in self._pictures and not self._assets.exists(name):
            self._report.error(place, f'there is no picture "{name}".{suggestion(name, self._pictures)}')

    def _meaning(self, path, element, attribute):
        """TEXT, PICTURE or None. A parameter means what the attribute that it fills means."""
        if element.tag == "param":
            return self._parameters_of(path).get(element.attributes.get("name")) if attribute == "default" else None
        parameters = self._parameters_of(self._included_by(path, element))
        if attribute in parameters:
            return parameters[attribute]
        if element.tag[0].isupper() or element.tag == "with":
            return {"key": TEXT, "sprite": PICTURE, "picture": PICTURE}.get(attribute.rpartition(".")[2])
        return None

    def _parameters_of(self, path):
        if path not in self._parameters:
            elements = self._templates.get(path, [])
            names = (element.attributes.get("name") for element in elements if element.tag == "param")
            meanings = self._parameters[path] = dict.fromkeys(names)
            for element in elements:
                for attribute, value in element.attributes.items():
                    if value.startswith("$") and (name := value[1:].strip("{}")) in meanings:
                        meanings[name] = meanings[name] or self._meaning(path, element, attribute)
        return self._parameters[path]

    def _included_by(self, path, element):
        if element.tag == "Include":
            return _path_of(element.attributes.get("template", ""))
        return next((kit for kit in _kit_paths(path, element.tag) if kit != path and kit in self._templates), None)


def _path_of(address):
    return address.lstrip("/").removesuffix(".xml") + ".xml"


@cache
def _kit_paths(path, tag):
    """Where the engine looks for a tag's template: in a folder "kit" beside or above the file."""
    folders = [path[: slash.start()] for slash in re.finditer("/", path)]
    return [f"{folder}/kit/{tag}.xml" for folder in [*reversed(folders), SHARED_KIT_FOLDER]]
