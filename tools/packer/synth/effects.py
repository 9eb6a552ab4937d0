"""Renders a sound effect: a heading and one line per layer."""

import numpy as np

from .instruments import INSTRUMENTS
from .recipes import finite
from .signal import (
    REVERB_SECONDS,
    clock,
    glide,
    hertz,
    key_number,
    mix_into,
    ramps,
    reverberation,
    samples_in,
    to_peak,
)

HEADING_DEFAULTS = {"level": 0.7, "reverb": 0}
LAYER_DEFAULTS = {
    "at": 0,
    "len": 0.2,
    "gain": 1,
    "attack": 0.001,
    "decay": 4,
    "tremolo": 0,
    "repeat": 1,
    "every": 0,
    "grow": 1,
    "scatter": 0,
}
SILENCE = 0.002


def render(recipe, random):
    """Returns one channel of samples."""
    heading, *layers = recipe.lines
    with heading.blamed():
        settings = heading.numbers(HEADING_DEFAULTS)
        if not layers:
            raise ValueError("a sound needs a layer")
    strokes = []
    for layer in layers:
        with layer.blamed():
            strokes += _strokes(layer, random)

    samples = np.zeros(max(start + len(stroke) for start, stroke in strokes) + samples_in(REVERB_SECONDS))
    for start, stroke in strokes:
        mix_into(samples, stroke, start)
    if settings["reverb"]:
        samples += settings["reverb"] * reverberation(samples, random)
    return _without_silent_tail(to_peak(samples, settings["level"]))


def _strokes(layer, random):
    """The (start sample, samples) of each time that the layer sounds."""
    name, *pitches = layer.arguments()
    settings = layer.numbers(LAYER_DEFAULTS)
    if name not in INSTRUMENTS or not pitches:
        raise ValueError(f"expected one of {', '.join(INSTRUMENTS)} and then a pitch")

    count = samples_in(settings["len"])
    envelope = _envelope(count, settings)
    strokes = []
    for index, pitch in enumerate(pitches * int(settings["repeat"])):
        frequencies = glide([_frequency(point) for point in pitch.split(">")], count)
        frequencies *= 2 ** (settings["scatter"] * random.uniform(-0.5, 0.5))
        start = settings["at"] + settings["every"] * (index + settings["scatter"] * random.random())
        gain = settings["gain"] * settings["grow"] ** index
        strokes.append((samples_in(start), gain * envelope * INSTRUMENTS[name].play(frequencies, random)))
    return strokes


def _envelope(count, settings):
    time = clock(count)
    falling = np.exp(-settings["decay"] * np.maximum(time - settings["attack"], 0) / settings["len"])
    trembling = 0.6 + 0.4 * np.cos(2 * np.pi * settings["tremolo"] * time)
    return ramps(count, settings["attack"], settings["len"] / 4) * falling * trembling


def _frequency(pitch):
    return finite(pitch) if pitch[0].isdigit() else hertz(key_number(pitch))


def _without_silent_tail(samples):
    heard = np.flatnonzero(np.abs(samples) > SILENCE)
    if not heard.size:
        raise ValueError("it is silent")
    count = heard[-1] + 1
    return samples[:count] * ramps(count, attack=0.0002, release=0.005)
