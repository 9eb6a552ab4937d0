"""A mistake in a template stops the packer, with the file and line where it was made."""

from pathlib import Path

import pytest

from packer import ContentError, templates
from packer.master.report import Report

KIT = {
    "ui/kit/Label.xml": '<Row><param name="caption"/><param name="badge"/><param name="chime"/>'
    '<sound clip="sounds/$chime.wav"/><Text key="$caption"/><Image sprite="$badge"/></Row>',
    "ui/shop/kit/Offer.xml": '<Label caption="$name" badge="icons/coin"><param name="name" default="HudRage"/></Label>',
}
MISTAKES = [
    ("<Dialog><Text", "not valid XML"),
    (
        '<Text key="HudRaeg"/>',
        'there is no text "HudRaeg"; add it to content/master/ui_texts/.*Did you mean "HudRage"',
    ),
    ('<Offer name="Unknown"/>', 'there is no text "Unknown"'),
    ('<Include template="ui/kit/Label" caption="HudRage" badge="coin"/>', 'there is no asset "coin"'),
    ('<Include template="ui/kit/Label" chime="bel"/>', 'there is no asset "bel"; .*Did you mean "bell"'),
    ('<Include template="ui/kit/Lable"/>', 'there is no template "ui/kit/Lable"; .*Did you mean "ui/kit/Label"'),
    ('<Image seName="bel"/>', 'there is no clip "bel"; .*Did you mean "bell"'),
    (
        '<Camera layers="Enemy Enmy"/>',
        'there is no "Enmy"; add it to content/battle/contacts.xml.*Did you mean "Enemy"',
    ),
    ('<SpecialMove isLeave="true"/>', "the agent leaves and never returns"),
    ('<Wheel panels="icons/coin icons/con"/>', 'there is no asset "icons/con"; .*Did you mean "coin"'),
]


@pytest.mark.parametrize("mistake, message", MISTAKES)
def test_a_mistake_is_refused_at_its_line(tmp_path, names, mistake, message):
    sources = {**KIT, "ui/shop/offers.xml": f'<Column name="Unknown">\n<Offer/>\n{mistake}</Column>'}
    files = {path: tmp_path / Path(path).name for path in sources}
    for path, text in sources.items():
        files[path].write_text(text)
    with pytest.raises(ContentError, match=rf"^\S*offers.xml:3: {message}[^\n]*$"), Report() as report:
        templates.check(files, names, report)
