"""A mistake in the server's mail or campaigns stops the packer, with the file and line where it was made."""

import sys
from pathlib import Path

import pytest

REPOSITORY = Path(__file__).resolve().parents[2]
CONTENT = REPOSITORY / "content"
sys.path.insert(0, str(REPOSITORY / "tools"))

from packer import ContentError, records  # noqa: E402
from packer.master import source  # noqa: E402
from packer.master.report import Report  # noqa: E402

MISTAKES = [
    ("mail.json", '{"mails": [\n{"id": 1, "titel": "Hello"}]}', 'Mail has no "titel". Did you mean "title"'),
    ("mail.json", '{"mails": [\n{"id": "one"}]}', '"one" is no int'),
    ("mail.json", '{"mails": [\n{"items": {"item_id": 100002}}]}', "is no ItemObject"),
    ("mail.json", '{"mails": [{"items": [\n{"item_id": [100002]}]}]}', "is no int"),
    (
        "mail.json",
        '{"mails": [{"id": 1, "items": [\n{"item_id": 987654, "item_count": 1}]}]}',
        "there is no item 987654",
    ),
    ("mail.json", '{"news": [\n{"id": 987}]}', "there is no content/web/webview/news/987.html"),
    ("mail.json", '{"news":\n[}', "not valid JSON"),
    ("mail.json", '{"mails": [\n{"id": 1}]}', 'this Mail needs "title"'),
    ("mail.json", '{"mails": [{"id": 1, "title": "A"},\n{"id": 1, "title": "B"}]}', "the id 1 is given twice"),
    ("mail.json", '{"mails": [{"id": 1, "title": "A", "items": [\n{"item_id": 100002}]}]}', 'needs "item_count"'),
    ("mail.json", '{"mails": [{"id": 1,\n"day": -1}]}', "-1 is less than 0"),
    ("mail.json", '{"mails": [{"id": 1,\n"day": true}]}', "true is no int"),
    ("campaigns.json", '[{"id": 1},\n{"nmae": "Fair"}]', 'Campaign has no "nmae". Did you mean "name"'),
]


@pytest.mark.parametrize("name, text, message", MISTAKES)
def test_a_mistake_is_refused_at_its_line(tmp_path, name, text, message):
    (tmp_path / "server").mkdir()
    (tmp_path / "server" / name).write_text(text)
    with pytest.raises(ContentError, match=rf"^\S*{name}:2: [^\n]*{message}[^\n]*$"):
        records.check(tmp_path, source.read(CONTENT / "master", Report()))


def test_campaigns_need_no_ids(tmp_path):
    (tmp_path / "server").mkdir()
    (tmp_path / "server" / "campaigns.json").write_text('[{"campaign_type": 1}, {"campaign_type": 2}]')
    records.check(tmp_path, source.read(CONTENT / "master", Report()))
