"""Turns sound recipes and songs into audio files. See docs/sound.md."""
