"""Renders a song: a tempo, its parts, and the phrases of its intro and its loop."""

import re
from dataclasses import dataclass, field

import numpy as np

from .instruments import DRUMS, INSTRUMENTS
from .recipes import finite
from .signal import RATE, REVERB_SECONDS, at_half_rate, hertz, key_number, mix_into, reverberation, samples_in

STEPS_PER_BAR = 16
STEPS_PER_BEAT = 4
PART_DEFAULTS = {"gain": 0.5, "pan": 0, "reverb": 0.3, "octave": 4, "hold": 0.95}
CHORD = re.compile(r"([A-G][#b]?)(\w*)")
CHORD_SHAPES = {
    "": (0, 4, 7),
    "m": (0, 3, 7),
    "7": (0, 4, 7, 10),
    "m7": (0, 3, 7, 10),
    "maj7": (0, 4, 7, 11),
    "sus": (0, 5, 7),
    "dim": (0, 3, 6),
}
# A degree of the chord as (index into its shape, octaves up).
DEGREES = {"1": (0, 0), "3": (1, 0), "5": (2, 0), "8": (0, 1), "10": (1, 1), "12": (2, 1)}
DRUM_HITS = {"x": 1, "o": 0.5}
# A drum is recorded a few times and then replayed, which is quick and still does not sound like a machine.
DRUM_TAKES = 4
# Low enough for the effects to stand out.
LOUDNESS = 0.1
# Songs are long, and every one is downloaded and held in memory.
SONG_RATE = RATE // 2
TAIL = samples_in(2 * REVERB_SECONDS)
JOIN = round(0.04 * SONG_RATE)


@dataclass
class Part:
    """One player. It keeps playing its last pattern until a later phrase gives it another."""

    instrument: str
    settings: dict


@dataclass
class Phrase:
    """Some bars: the chord at every step, and the line that each part plays over them."""

    chords: list
    level: float
    lines: list = field(default_factory=list)


class Song:
    """A song file, read and ready to be played."""

    def __init__(self, lines, random):
        self._random = random
        self._tempo = 120
        self._parts = {}
        self._riffs = {}
        self._sections = {}
        self._phrases = None
        self._sounds = {}
        for line in lines:
            with line.blamed():
                self._read(line)

    def render(self, section):
        """Returns the two channels of the `intro` or the `loop`, at `SONG_RATE`."""
        loop, tail = self._play("loop")
        # The last notes ring on into the start, so that the loop has no seam.
        mix_into(loop, tail, 0)
        samples = loop if section == "loop" else _leading_into(loop, self._play("intro")[0])
        return np.tanh(samples * LOUDNESS / np.sqrt(np.mean(loop**2)))

    def _read(self, line):
        keyword, *rest = line.arguments()
        if keyword == "tempo":
            self._tempo = finite(rest[0])
            if self._tempo <= 0:
                raise ValueError("a tempo is more than 0 beats a minute")
        elif keyword == "part":
            name, instrument = rest
            if instrument not in INSTRUMENTS and instrument not in DRUMS:
                raise ValueError(f'unknown instrument "{instrument}"')
            self._parts[name] = Part(instrument, line.numbers(PART_DEFAULTS))
        elif keyword == "riff":
            self._riffs["@" + rest[0]] = rest[1:]
        elif keyword in ("intro", "loop"):
            self._phrases = self._sections[keyword] = []
        elif keyword == "chords" and self._sections:
            self._phrases.append(Phrase(_chords(self._spelled_out(rest)), **line.numbers({"level": 1})))
        elif keyword in self._parts and self._sections and self._phrases:
            self._phrases[-1].lines.append(line)
        else:
            raise ValueError(f'"{keyword}" does not belong here')

    def _spelled_out(self, words):
        for word in words:
            if word.startswith("@") and word not in self._riffs:
                raise ValueError(f'there is no riff "{word[1:]}"')
        return [part for word in words for part in self._riffs.get(word, [word])]

    def _play(self, section):
        """Returns the section and what rings on after its end."""
        phrases = self._sections[section]
        length = self._sample_of(sum(len(phrase.chords) for phrase in phrases))
        mix = np.zeros((2, length + TAIL))
        echo = np.zeros(length + TAIL)
        # Used for every part, since fresh memory of this size takes longer than the sums.
        track, share = np.empty((2, length + TAIL))
        for name, part in self._parts.items():
            track.fill(0)
            for step, sound in self._notes(name, phrases):
                mix_into(track, part.settings["gain"] * sound, self._sample_of(step))
            angle = (part.settings["pan"] + 1) * np.pi / 4
            for target, level in ((mix[0], np.cos(angle)), (mix[1], np.sin(angle)), (echo, part.settings["reverb"])):
                target += np.multiply(track, level, out=share)
        mix = np.array([at_half_rate(channel + reverberation(echo, self._random)) for channel in mix])
        return mix[:, : length // 2], mix[:, length // 2 :]

    def _notes(self, name, phrases):
        """Yields the (step, samples) of every note of one part."""
        start = 0
        line = None
        for phrase in phrases:
            line = next((own for own in phrase.lines if own.words[0] == name), line)
            if line:
                with line.blamed():
                    pattern = _pattern(self._spelled_out(line.words[1:]))
                    for step, symbol, steps in _repeated(pattern, len(phrase.chords)):
                        for sound in self._voice(self._parts[name], symbol, steps, phrase.chords[step]):
                            yield start + step, phrase.level * sound
            start += len(phrase.chords)

    def _voice(self, part, symbol, steps, chord):
        if symbol == "-":
            return []
        if part.instrument in DRUMS:
            return [DRUM_HITS[symbol] * self._hit(part.instrument, self._random.integers(DRUM_TAKES))]
        keys = _keys(symbol, chord, int(part.settings["octave"]))
        count = round(self._sample_of(steps) * part.settings["hold"])
        return [self._sound(part.instrument, key, count) / np.sqrt(len(keys)) for key in keys]

    def _hit(self, drum, take):
        if (drum, take) not in self._sounds:
            self._sounds[drum, take] = DRUMS[drum].hit(self._random)
        return self._sounds[drum, take]

    def _sound(self, name, key, count):
        if (name, key, count) not in self._sounds:
            instrument = INSTRUMENTS[name]
            frequencies = np.full(count + samples_in(instrument.release), hertz(key))
            self._sounds[name, key, count] = instrument.play(frequencies, self._random)
        return self._sounds[name, key, count]

    def _sample_of(self, step):
        return round(step * RATE * 60 / (self._tempo * STEPS_PER_BEAT))


def _bars(words):
    return [bar.split() for bar in " ".join(words).split("|")]


def _chords(words):
    """The (root name, shape) at every step. The chords of a bar share it evenly."""
    chords = []
    for bar in _bars(words):
        for step in range(STEPS_PER_BAR):
            name = bar[step * len(bar) // STEPS_PER_BAR]
            match = CHORD.fullmatch(name)
            if not match or match[2] not in CHORD_SHAPES:
                raise ValueError(f'"{name}" is not a chord')
            chords.append((match[1], CHORD_SHAPES[match[2]]))
    return chords


def _pattern(words):
    """The (symbol, length in steps) of each note. A length holds until the next one is written."""
    notes = []
    steps = STEPS_PER_BEAT
    for number, bar in enumerate(_bars(words), start=1):
        for word in bar:
            symbol, _, length = word.partition(":")
            steps = int(length or steps)
            notes.append((symbol, steps))
        filled = sum(length for _, length in notes[-len(bar) :])
        if "|" in words and filled != STEPS_PER_BAR:
            raise ValueError(f"bar {number} has {filled} steps, not {STEPS_PER_BAR}")
    if not notes or min(length for _, length in notes) < 1:
        raise ValueError("a pattern needs notes of one step or more")
    return notes


def _repeated(pattern, total):
    step = 0
    while step < total:
        for symbol, steps in pattern:
            if step < total:
                yield step, symbol, steps
            step += steps


def _keys(symbol, chord, octave):
    """The keys that a symbol plays. Chord roots stay within a tritone of the octave's C, so that parts move little."""
    name, shape = chord
    lowest = key_number(f"C{octave}") - 5
    root = lowest + (key_number(f"{name}{octave}") - lowest) % 12
    if symbol == "*":
        return [lowest + (root + interval - lowest) % 12 for interval in shape]
    if symbol in DEGREES:
        index, octaves = DEGREES[symbol]
        return [root + shape[index] + 12 * octaves]
    return [key_number(symbol)]


def _leading_into(loop, intro):
    """Ends the intro on the loop's own last samples, which the loop's start continues without a click."""
    blend = np.linspace(0, 1, JOIN)
    intro[:, -JOIN:] = intro[:, -JOIN:] * (1 - blend) + loop[:, -JOIN:] * blend
    return intro
