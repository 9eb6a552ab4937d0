"""A mistake in a template stops the packer, with the file and line where it was made."""

import sys
from pathlib import Path

import pytest

REPOSITORY = Path(__file__).resolve().parents[2]
sys.path.insert(0, str(REPOSITORY / "tools"))

from packer import ContentError, catalog, templates  # noqa: E402

KIT = {
    "ui/kit/Label.xml": '<Row><param name="caption"/><param name="badge"/>'
    '<Text key="$caption"/><Image sprite="$badge"/></Row>',
    "ui/shop/kit/Offer.xml": '<Label caption="$name" badge="icons/coin"><param name="name" default="Known"/></Label>',
}
MISTAKES = [
    ("<Dialog><Text", "not valid XML"),
    ('<Text key="Knwon"/>', 'there is no text of that key; add "Knwon".*Did you mean "Known"'),
    ('<Offer name="Unknown"/>', "there is no text of that key"),
    ('<Include template="ui/kit/Label" caption="Known" badge="coin"/>', 'there is no picture "coin"'),
    ('<Include template="ui/kit/Lable"/>', 'there is no template "ui/kit/Lable". Did you mean "ui/kit/Label.xml"'),
    ('<Wheel panels="icons/coin icons/con"/>', 'there is no picture "icons/con". Did you mean "icons/coin"'),
]


@pytest.mark.parametrize("mistake, message", MISTAKES)
def test_a_mistake_is_refused_at_its_line(tmp_path, mistake, message):
    sources = {**KIT, "ui/shop/offers.xml": f'<Column name="Unknown">\n<Offer/>\n{mistake}</Column>'}
    files = {path: tmp_path / Path(path).name for path in sources}
    for path, text in sources.items():
        files[path].write_text(text)
    assets = catalog.AssetIndex(catalog.Manifest(REPOSITORY / "content"), ["pictures/icons/coin.png"])
    with pytest.raises(ContentError, match=rf"^\S*offers.xml:3: {message}[^\n]*$"):
        templates.check(files, assets, {"Known"})
