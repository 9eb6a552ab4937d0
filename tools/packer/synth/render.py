"""Turns a recipe into the bytes of a WAV file."""

import io
import wave
import zlib

import numpy as np

from . import effects, songs
from .signal import RATE

FULL_SCALE = 32767


def wave_file(recipe):
    # Seeded by the file's first line, so that a song's intro and loop agree and every build gives the same bytes.
    random = np.random.default_rng(zlib.crc32(" ".join(recipe.lines[0].words).encode()))
    with recipe.lines[0].blamed():
        if recipe.kind == "effect":
            rate, channels = RATE, effects.render(recipe, random)[None, :]
        else:
            rate, channels = songs.SONG_RATE, songs.Song(recipe.lines, random).render(recipe.kind)
        if not np.isfinite(channels).all():
            raise ValueError("its numbers come to no sound")

    buffer = io.BytesIO()
    with wave.open(buffer, "wb") as file:
        file.setparams((len(channels), 2, rate, 0, "NONE", ""))
        file.writeframes(np.round(np.clip(channels.T, -1, 1) * FULL_SCALE).astype("<i2").tobytes())
    return buffer.getvalue()
