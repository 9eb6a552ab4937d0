"""Lets a picture show other pictures: `<image href="../icons/coin.svg" x="0" y="0" width="64" height="64"/>`."""

import re
from xml.parsers import expat

from . import ContentError, line_at, read_text

_IMAGE = re.compile(r'<image href="(?P<file>[^"]+\.svg)"(?P<place>[^>]*)/>')
_ROOT = re.compile(r"<svg(?P<attributes>[^>]*)>")
_OWN_SIZE = re.compile(r' (?:width|height)="[^"]*"')
_ID = re.compile(r'( id="|href="#|url\(#)')


def refuse_broken(source):
    """Names the file and line if the picture, or one that it shows, is no XML."""
    for image in _IMAGE.finditer(read_text(source)):
        refuse_broken((source.parent / image["file"]).resolve())
    try:
        expat.ParserCreate().Parse(source.read_bytes(), True)
    except expat.ExpatError as error:
        raise ContentError(f"{source}:{error.lineno}: not valid XML: {expat.ErrorString(error.code)}") from error


def assemble(source, shown_by=()):
    """The SVG with the pictures that it shows written into it, so that its hash follows theirs."""
    drawing = read_text(source)

    def nested(image):
        part = (source.parent / image["file"]).resolve()
        place = f"{source}:{line_at(drawing, image.start())}"
        if not part.is_file():
            raise ContentError(f'{place}: there is no picture "{image["file"]}"')
        if part in (source, *shown_by):
            raise ContentError(f'{place}: "{image["file"]}" would show itself without end')
        text = _ID.sub(rf"\1part{image.start()}-", assemble(part, (source, *shown_by)))
        return _ROOT.sub(lambda root: f'<svg{_OWN_SIZE.sub("", root["attributes"])}{image["place"]}>', text, count=1)

    return _IMAGE.sub(nested, drawing)
