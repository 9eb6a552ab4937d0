"""A mistake in the server's mail or campaigns stops the packer, with the file and line where it was made."""

import pytest

from packer import ContentError, records
from packer.master.report import Report

MISTAKES = [
    ("mail.json", '{"mails": [\n{"id": 1, "titel": "Hello"}]}', 'Mail has no "titel". Did you mean "title"'),
    ("mail.json", '{"mails": [\n{"id": "one"}]}', '"one" is no int'),
    ("mail.json", '{"mails": [\n{"items": {"item_id": 100002}}]}', "is no ItemObject"),
    ("mail.json", '{"mails": [{"items": [\n{"item_id": [100002]}]}]}', "is no int"),
    (
        "mail.json",
        '{"mails": [{"id": 1, "items": [\n{"item_id": 987654, "item_count": 1}]}]}',
        'there is no {"Id": 987654, ...}; add it to content/master/items/',
    ),
    ("mail.json", '{"news": [\n{"id": 987}]}', "add content/web/webview/news/987"),
    ("mail.json", '{"news":\n[}', "not valid JSON"),
    ("mail.json", '{"mails": [\n{"id": 1}]}', 'this Mail needs "title"'),
    ("mail.json", '{"mails": [{"id": 1, "title": "A"},\n{"id": 1, "title": "B"}]}', "the id 1 is given twice"),
    ("mail.json", '{"mails": [{"id": 1, "title": "A", "items": [\n{"item_id": 100002}]}]}', 'needs "item_count"'),
    ("mail.json", '{"mails": [{"id": 1,\n"day": -1}]}', "-1 is less than 0"),
    ("mail.json", '{"mails": [{"id": 1,\n"day": true}]}', "true is no int"),
    ("campaigns.json", '[{"id": 1},\n{"nmae": "Fair"}]', 'Campaign has no "nmae". Did you mean "name"'),
]


@pytest.mark.parametrize("name, text, message", MISTAKES)
def test_a_mistake_is_refused_at_its_line(tmp_path, names, name, text, message):
    (tmp_path / "server").mkdir()
    (tmp_path / "server" / name).write_text(text)
    match = rf"^\S*{name}:2: [^\n]*{message}[^\n]*$"
    with pytest.raises(ContentError, match=match), Report() as report:
        records.check(tmp_path, names, report)


def test_campaigns_need_no_ids(tmp_path, names):
    (tmp_path / "server").mkdir()
    (tmp_path / "server" / "campaigns.json").write_text('[{"campaign_type": 1}, {"campaign_type": 2}]')
    with Report() as report:
        records.check(tmp_path, names, report)
