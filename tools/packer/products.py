"""What each source file becomes, and the cache that spares checkouts from making it twice."""

import os
import re
import subprocess
from dataclasses import dataclass
from functools import cache, partial
from pathlib import Path, PurePosixPath
from typing import Callable

from . import ContentError, collage, floors, read_text, scripts
from .output import digest, write_atomically
from .synth import recipes

PICTURE_SCALE = 2
# A picture this wide is also packed at half the resolution, which is all that a small window needs to decode.
NARROWEST_WITH_HALF = 400
HALVES = "halves"
_WIDTH = re.compile(rb'<svg[^>]*?\swidth="(\d+)')


@dataclass(frozen=True)
class Product:
    """One packed file. `key` changes whenever its bytes may; `make` returns the bytes."""

    path: str
    key: str
    make: Callable[[], bytes]
    costly: bool = False

    @staticmethod
    def of_bytes(path, data):
        return Product(path, digest(data), partial(bytes, data))

    def needs_work(self):
        return self.costly and not self._cache_file().exists()

    def read(self):
        if not self.costly:
            return self.make()
        if self.needs_work():
            write_atomically(self._cache_file(), self.make())
        return self._cache_file().read_bytes()

    def _cache_file(self):
        home = os.environ.get("XDG_CACHE_HOME") or Path.home() / ".cache"
        return Path(home) / "quor" / self.key[:2] / self.key


def products_of(source, path):
    """The products of the file `source`, whose place in the packed content is `path`."""
    place = PurePosixPath(path)
    if place.suffix == ".svg":
        return _picture_products(source, place.with_suffix(".png"))
    if place.suffix in recipes.SUFFIXES:
        return [_sound_product(place.parent, recipe) for recipe in recipes.read(source, read_text(source))]
    if place.suffix == floors.SUFFIX:
        files = floors.files_of(source, read_text(source))
        return [Product.of_bytes(str(place.parent / name), text.encode()) for name, text in files]
    if scripts.is_script(place):
        return [Product.of_bytes(path, scripts.fill_languages(read_text(source)).encode())]
    return [Product.of_bytes(path, source.read_bytes())]


def _picture_products(source, place):
    drawing = collage.assemble(source).encode()
    scales = {str(place): PICTURE_SCALE}
    if (width := _WIDTH.search(drawing)) and int(width[1]) >= NARROWEST_WITH_HALF and place.parts[0] == "pictures":
        scales[f"{HALVES}/{place}"] = PICTURE_SCALE // 2
    return [
        Product(path, digest(drawing + f"x{scale}".encode()), partial(_rasterise, source, drawing, scale), costly=True)
        for path, scale in scales.items()
    ]


def _rasterise(source, drawing, scale):
    result = subprocess.run(["rsvg-convert", f"--zoom={scale}"], input=drawing, capture_output=True)
    if result.returncode != 0:
        collage.refuse_broken(source)
        raise ContentError(f"{source}: {result.stderr.decode().strip()}")
    return result.stdout


def _sound_product(folder, recipe):
    key = digest(_synthesiser_source() + recipe.identity().encode())
    return Product(str(folder / f"{recipe.name}.wav"), key, partial(_synthesise, recipe), costly=True)


@cache
def _synthesiser_source():
    return b"".join(file.read_bytes() for file in sorted(Path(recipes.__file__).parent.glob("*.py")))


def _synthesise(recipe):
    # Imported late: numpy takes longer to load than a run without new sounds takes in all.
    from .synth import render

    return render.wave_file(recipe)
