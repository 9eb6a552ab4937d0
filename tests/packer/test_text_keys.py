"""Every text that the code or a template asks for by a literal key has a row."""

import json
import re
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
MASTER = ROOT / "content" / "master"


def keys_of(*tables):
    return {key for table in tables for file in (MASTER / table).rglob("*.json") for key in json.loads(file.read_text())}


def uses(folder, files, pattern):
    return {key: str(file.relative_to(ROOT))
            for file in (ROOT / folder).rglob(files) for key in re.findall(pattern, file.read_text())}


def missing(used, known):
    return {key: file for key, file in used.items() if key not in known}


def test_the_keys_in_the_code_have_texts():
    assert missing(uses("src", "*.cpp", r'TextManager::(?:Get|Format)\(\s*"(\w+)"'), keys_of("texts", "local_texts")) == {}
    assert missing(uses("src", "*.cpp", r'GetUiText\(\s*"(\w+)"'), keys_of("ui_texts", "local_ui_texts")) == {}


def test_the_keys_in_the_templates_have_texts():
    known = keys_of("texts", "local_texts", "ui_texts", "local_ui_texts")
    for folder in ["content/ui", "content/scenes", "content/singletons"]:
        assert missing(uses(folder, "*.xml", r'\b(?:key|label|title|placeholder)="(\w+)"'), known) == {}
