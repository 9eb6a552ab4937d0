"""A mistake in a story script stops the packer, with the file and line where it was made."""

import pytest

from packer import ContentError, scripts
from packer.master.report import Report

MISTAKES = [
    ("   ", "write \\[command"),
    ("[mes_clear", "write \\[command"),
    ("[wait time=5]", "write \\[command"),
    ('[mes lang="en" text="a＝b"]', "write \\[command"),
    ("*start", "the label \\*start is defined twice"),
    ("[mes_claer]", 'there is no command "mes_claer". Did you mean "mes_clear"'),
    ('[goto label="start"]', 'there is no command "goto"'),
    ('[wait tiem="5"]', 'wait has no tag "tiem". Did you mean "time"'),
    ('[wait time="soon"]', 'time cannot be "soon"'),
    ('[wait time="1" time="2"]', "time is given twice"),
    ('[wait time="0.5"]', "time counts thousandths of a second; write 500"),
    ('[bgm_stop fade="800"]', "this fade counts seconds; write 0.8"),
    ('[chara_show chara="kaelis" pos="Left"]', 'pos cannot be "Left"'),
    ('[chara_show chara="kaelsi"]', 'there is no {"Keyname": "kaelsi", ...}; .*Did you mean "kaelis"'),
    (
        '[chara_show chara="kaelis" emote="smlie"]',
        'there is no "smlie"; add it to content/models/kit/Faces.xml. Did you mean "smile"',
    ),
    ("[chara_hide]", "chara_hide needs the tag chara"),
    ('[se_play id="987654"]', 'there is no {"Id": 987654, ...}'),
    ('[bg_show bg="two words"]', "bg holds a blank"),
    ('[mes text="Hello"]', 'write lang="en" first'),
    ('[mes lang="en" text="<b>Hello"]', "<b> is opened 1 times"),
    ('[chara_pose chara="brumo" pose="think"]', "brumo is not on the stage"),
    ('[mes lang="fr" text="Hello"]', 'there is no {"LanguageCode": "fr", ...}'),
]


@pytest.mark.parametrize("line, message", MISTAKES)
def test_a_mistake_is_refused_at_its_line(tmp_path, names, line, message):
    (tmp_path / "scenarios").mkdir()
    (tmp_path / "scenarios/draft.txt").write_text(
        f'; A draft.\n*start\n[blind_hide]\n[mes lang="en" text="Hello, you."]\n{line}\n'
    )
    with pytest.raises(ContentError, match=rf"^\S*draft.txt:5: {message}[^\n]*$"), Report() as report:
        scripts.check(tmp_path, names, report)
