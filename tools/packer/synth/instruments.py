"""The instruments that effects and songs are played on."""

from dataclasses import dataclass

import numpy as np

from .signal import RATE, band_noise, clock, glide, ramps, samples_in, to_peak

HIGHEST_PARTIAL = 15000
VIBRATO_HERTZ = 5.5


@dataclass(frozen=True)
class Tone:
    """A sum of sine partials, each a (frequency ratio, strength) pair."""

    partials: tuple
    attack: float = 0.004
    release: float = 0.05
    decay: float = 0  # Per second, for the whole tone.
    dulling: float = 0  # Further decay per unit of frequency ratio: high partials die first.
    vibrato: float = 0
    detune: float = 0  # Above zero, two players slightly apart.

    def play(self, frequencies, random):
        time = clock(len(frequencies))
        wobble = 1 + self.vibrato * np.sin(2 * np.pi * VIBRATO_HERTZ * time) * np.minimum(time * 3, 1)
        phase = 2 * np.pi * np.cumsum(frequencies * wobble) / RATE
        players = [(1, 1), (1 + self.detune, 0.45)] if self.detune else [(1, 1)]

        samples = np.zeros(len(time))
        for ratio, strength in self.partials:
            if ratio * frequencies.max() < HIGHEST_PARTIAL:
                level = strength * self.colour(ratio * frequencies) * np.exp(-self.dulling * (ratio - 1) * time)
                for tuning, share in players:
                    samples += share * level * np.sin(phase * ratio * tuning + random.random() * (ratio - 1))
        return to_peak(samples) * np.exp(-self.decay * time) * ramps(len(time), self.attack, self.release)

    def colour(self, frequencies):
        return 1


@dataclass(frozen=True)
class Vowel(Tone):
    """A buzz shaped by the resonances of a mouth."""

    formants: tuple = ()

    def colour(self, frequencies):
        return 0.04 + sum(1 / (1 + ((frequencies - centre) / (0.14 * centre)) ** 2) for centre in self.formants)


@dataclass(frozen=True)
class Noise:
    """A band of noise around the pitch that it is played at."""

    octaves: float
    attack: float = 0.002
    release: float = 0.02

    def play(self, frequencies, random):
        return band_noise(frequencies, self.octaves, random) * ramps(len(frequencies), self.attack, self.release)


@dataclass(frozen=True)
class Drum:
    """Layers of (instrument, pitch glide, decay per second, strength)."""

    seconds: float
    layers: tuple

    def hit(self, random):
        count = samples_in(self.seconds)
        samples = np.zeros(count)
        for name, pitches, decay, strength in self.layers:
            samples += strength * INSTRUMENTS[name].play(glide(pitches, count), random) * np.exp(-decay * clock(count))
        return to_peak(samples)


def _harmonics(count, slope, step=1):
    return tuple((number, number**-slope) for number in range(1, count + 1, step))


def _listed(*strengths):
    return tuple(enumerate(strengths, start=1))


def _vowel(*formants):
    return Vowel(_harmonics(18, 0.9), attack=0.015, release=0.05, vibrato=0.012, formants=formants)


INSTRUMENTS = {
    "sine": Tone(_listed(1), attack=0.002, release=0.02),
    "triangle": Tone(_harmonics(9, 2, step=2), release=0.02),
    "square": Tone(_harmonics(13, 1.25, step=2), release=0.03, vibrato=0.003),
    "saw": Tone(_harmonics(20, 1.15), release=0.03),
    "bell": Tone(((1, 1), (2, 0.35), (3.01, 0.18), (4.2, 0.1), (5.4, 0.05)), 0.002, 0.4, decay=3, dulling=2),
    "metal": Tone(((1, 1), (1.47, 0.7), (2.09, 0.6), (2.56, 0.4), (3.73, 0.3)), 0.001, 0.05, dulling=4),
    "marimba": Tone(((1, 1), (2, 0.12), (4, 0.35), (9.2, 0.08)), 0.002, 0.12, decay=6, dulling=7),
    "harp": Tone(_harmonics(9, 1.5), 0.003, 0.3, decay=3, dulling=2.5),
    "piano": Tone(_listed(1, 0.5, 0.22, 0.14, 0.06, 0.04), 0.004, 0.15, decay=1.8, dulling=1, detune=0.001),
    "pluck": Tone(_harmonics(14, 1), 0.002, 0.06, decay=5, dulling=3, detune=0.004),
    "flute": Tone(_listed(1, 0.32, 0.14, 0.04, 0.02), 0.03, 0.1, decay=0.3, vibrato=0.005),
    "brass": Tone(_harmonics(12, 1.15), 0.022, 0.09, decay=0.5, dulling=0.2, vibrato=0.004, detune=0.003),
    "lead": Tone(_listed(1, 0.3, 0.45, 0.15, 0.2, 0.07, 0.1, 0.03, 0.05), 0.008, 0.07, 0.7, 0.2, 0.005, 0.003),
    "strings": Tone(_harmonics(10, 1.4), 0.14, 0.3, vibrato=0.002, detune=0.005),
    "bass": Tone(_listed(1, 0.55, 0.28, 0.14, 0.08, 0.04), 0.005, 0.04, decay=1.6, dulling=1.5),
    "growl": Tone(_harmonics(20, 1), 0.004, 0.03, decay=2, dulling=0.9),
    "ah": _vowel(950, 1450, 3100),
    "eh": _vowel(620, 2250, 3100),
    "ee": _vowel(380, 2800, 3500),
    "oh": _vowel(540, 950),
    "oo": _vowel(380, 850),
    "noise": Noise(2.5),
    "wind": Noise(0.8),
}

DRUMS = {
    "kick": Drum(0.25, (("sine", (150, 58, 48, 45, 44), 14, 1), ("noise", (2500,), 200, 0.25))),
    "snare": Drum(0.22, (("noise", (3500, 2500), 20, 1), ("sine", (220, 170, 165), 30, 0.55))),
    "rim": Drum(0.07, (("metal", (820,), 70, 1), ("noise", (2500,), 120, 0.5))),
    "hat": Drum(0.07, (("wind", (9500,), 60, 1),)),
    "tom": Drum(0.4, (("sine", (170, 105, 92, 88), 9, 1), ("noise", (700,), 40, 0.35))),
    "crash": Drum(1.6, (("noise", (8000, 6000), 3, 1),)),
}
