"""The steps of pack_content.py."""


class ContentError(Exception):
    """A fault in the content. The message tells its author where it is."""
