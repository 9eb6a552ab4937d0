"""Lets a picture show other pictures: `<image href="../icons/coin.svg" x="0" y="0" width="64" height="64"/>`."""

import re

from . import ContentError

_IMAGE = re.compile(r'<image href="(?P<file>[^"]+\.svg)"(?P<place>[^>]*)/>')
_ROOT = re.compile(r"<svg(?P<attributes>[^>]*)>")
_OWN_SIZE = re.compile(r' (?:width|height)="[^"]*"')
_ID = re.compile(r'( id="|href="#|url\(#)')


def assemble(source):
    """The SVG with the pictures that it shows written into it, so that its hash follows theirs."""

    def nested(image):
        part = source.parent / image["file"]
        if not part.is_file():
            raise ContentError(f'{source}: there is no picture "{image["file"]}"')
        text = _ID.sub(rf"\1part{image.start()}-", assemble(part))
        return _ROOT.sub(lambda root: f'<svg{_OWN_SIZE.sub("", root["attributes"])}{image["place"]}>', text, count=1)

    return _IMAGE.sub(nested, source.read_text(encoding="utf-8"))
