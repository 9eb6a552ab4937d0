"""A hand-written JSON file of another form than expected stops the packer, with its file and line."""

import json

import pytest

from packer import ContentError, catalog
from packer.documents import read_json

ADDRESSES = {"prefixes": {"Icon/": "icons/"}, "labels": {"Late": ["icons/*"]}, "bundles": {}}


@pytest.mark.parametrize(
    "change, message",
    [
        ({"labels": {"Late": 5}}, '"Late" is 5, but has to be a list'),
        ({"labels": {"Late": [None]}}, 'a value of "Late" is null, but has to be a text'),
        ({"prefixes": []}, r'"prefixes" is \[\], but has to be an object'),
        ({"lables": {}}, 'the file has no "lables"; there are prefixes, labels, bundles'),
        ({"prefixes": {"Icon/": "incos/"}}, r'"incos/\*" matches no file'),
        ({"bundles": {"music": ["sounds/*"]}}, r'"sounds/\*" matches no file'),
    ],
)
def test_a_wrong_value_is_refused_at_its_line(tmp_path, change, message):
    file = tmp_path / "addresses.json"
    file.write_text("{\n" + ",\n".join(f'"{key}": {json.dumps(value)}' for key, value in (ADDRESSES | change).items()))
    line = [*ADDRESSES, *change].index(next(iter(change))) + 2
    with pytest.raises(ContentError, match="not valid JSON"):
        catalog.Manifest(tmp_path)
    file.write_text(file.read_text() + "\n}")
    with pytest.raises(ContentError, match=rf"^\S*addresses.json:{line}: {message}$"):
        catalog.Manifest(tmp_path).check_patterns(["icons/coin.png"])


@pytest.mark.parametrize(
    "text, message",
    [
        ("[]", "1: the file is [], but has to be an object"),
        ('{"prefixes": {}, "labels": {}}', '1: the file lacks "bundles"'),
        ('{"prefixes": {},\n"prefixes": {}}', '2: not valid JSON: "prefixes" is given twice'),
        ('{"prefixes": {},\n"labels": NaN}', "2: not valid JSON: NaN is no JSON"),
        (None, " No such file or directory"),
    ],
)
def test_a_file_that_lacks_what_the_game_needs_is_refused(tmp_path, text, message):
    if text is not None:
        (tmp_path / "addresses.json").write_text(text)
    with pytest.raises(ContentError) as refusal:
        catalog.Manifest(tmp_path)
    assert str(refusal.value) == f"{tmp_path}/addresses.json:{message}"


def test_what_may_lack_may_be_null(tmp_path):
    (tmp_path / "settings.json").write_text('{"Profile": null}')
    assert read_json(tmp_path / "settings.json", {"Profile?": dict}) == {"Profile": None}
