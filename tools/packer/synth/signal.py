"""Building blocks that work on arrays of samples."""

import re

import numpy as np

RATE = 44100
SEMITONES = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}
ACCIDENTALS = {"": 0, "#": 1, "b": -1}
NOTE = re.compile(r"([A-G])([#b]?)(\d)")
REVERB_SECONDS = 1.4
FILTER_REACH = 24


def samples_in(seconds):
    return max(1, round(seconds * RATE))


def clock(count):
    return np.arange(count) / RATE


def key_number(note):
    """Semitones above C-1: "A4" is 69."""
    match = NOTE.fullmatch(note)
    if not match:
        raise ValueError(f'"{note}" is not a note')
    letter, accidental, octave = match.groups()
    return SEMITONES[letter] + ACCIDENTALS[accidental] + 12 * (int(octave) + 1)


def hertz(key):
    return 440.0 * 2 ** ((key - 69) / 12)


def glide(frequencies, count):
    """One frequency per sample, passing through the given ones at an even musical pace."""
    return np.exp(np.interp(np.linspace(0, 1, count), np.linspace(0, 1, len(frequencies)), np.log(frequencies)))


def ramps(count, attack, release):
    """An envelope that rises over `attack` seconds and falls to nothing over the last `release` seconds."""
    time = clock(count)
    return np.minimum(time / attack, 1) * np.minimum(time[::-1] / release, 1) ** 2


def to_peak(samples, peak=1.0):
    return samples * (peak / max(np.abs(samples).max(), 1e-9))


def mix_into(target, samples, start):
    end = min(start + samples.shape[-1], target.shape[-1])
    target[..., start:end] += samples[..., : end - start]


def band_noise(centres, octaves, random):
    """Noise in a band `octaves` wide, whose centre follows one frequency per sample."""
    size = 1024
    hop = size // 4
    count = len(centres)
    starts = np.arange(0, count + size, hop)
    bins = np.maximum(np.fft.rfftfreq(size, 1 / RATE), 1)

    frame_centres = centres[np.clip(starts - size // 2, 0, count - 1), None]
    bands = np.exp(-2 * (np.log2(bins / frame_centres) / octaves) ** 2) / np.sqrt(bins)
    bands /= np.linalg.norm(bands, axis=1, keepdims=True)
    frames = np.fft.irfft(bands * np.exp(2j * np.pi * random.random(bands.shape))) * np.hanning(size)

    result = np.zeros(starts[-1] + size)
    for start, frame in zip(starts, frames):
        mix_into(result, frame, start)
    return to_peak(result[size : size + count])


def reverberation(samples, random):
    """The echo of a small hall, as long as `samples`, which should end in silence."""
    count = samples_in(REVERB_SECONDS)
    response = band_noise(glide([3000, 700], count), 4, random) * np.exp(-5.5 * clock(count)) * ramps(count, 0.03, 0.3)
    response /= 2 * np.linalg.norm(response)
    return convolved(samples, response)


def convolved(samples, response):
    """Works block by block, since one transform of a whole song takes several times as long."""
    size = 2 << len(response).bit_length()
    block = size - len(response)
    spectrum = np.fft.rfft(response, size)
    result = np.zeros(len(samples))
    for start in range(0, len(samples), block):
        mix_into(result, np.fft.irfft(np.fft.rfft(samples[start : start + block], size) * spectrum), start)
    return result


def at_half_rate(samples):
    """Every second sample, without the highs that would fold back."""
    taps = np.sinc(np.arange(-FILTER_REACH, FILTER_REACH + 1) * 0.47) * np.hamming(2 * FILTER_REACH + 1)
    return np.convolve(samples, taps / taps.sum())[: len(samples) : 2]
