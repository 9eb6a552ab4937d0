"""The game's own content, in which the tests make their mistakes."""

from pathlib import Path

import pytest

from packer import catalog, master
from packer.master.names import Names

REPOSITORY = Path(__file__).resolve().parents[2]


@pytest.fixture(scope="session")
def content():
    return REPOSITORY / "content"


@pytest.fixture(scope="session")
def names(content):
    """All but the assets, of which there is one of a kind."""
    files = ["pictures/icons/coin.png", "sounds/bell.wav", "ui/kit/Label.xml", "server/web/webview/news/1.html"]
    assets = catalog.AssetIndex(catalog.Manifest(content), files)
    return Names(content, assets, master.read(content))
