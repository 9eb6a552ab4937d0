"""The asset packer, run on small content folders of its own."""

import hashlib
import io
import json
import wave

import pytest

from packer import ContentError, assets, output

MANIFEST = {"prefixes": {"Icon/": "pictures/"}, "labels": {"Late": ["late/*"]}, "bundles": {"late": ["late/*"]}}
SQUARE = '<svg xmlns="http://www.w3.org/2000/svg" width="10" height="7"/>'


@pytest.fixture
def pack(tmp_path, monkeypatch):
    """Writes the given files (None deletes one), packs into `out` and returns the index."""
    monkeypatch.setenv("XDG_CACHE_HOME", str(tmp_path / "cache"))

    def run(files):
        for name, text in {"addresses.json": json.dumps(MANIFEST), **files}.items():
            path = tmp_path / "content" / name
            path.parent.mkdir(parents=True, exist_ok=True)
            if text is None:
                path.unlink()
            else:
                path.write_bytes(text if isinstance(text, bytes) else text.encode())
        return assets.pack(tmp_path / "content", tmp_path / "none", tmp_path / "out")

    return run


def test_output_follows_the_source(pack, tmp_path):
    index = pack({"pictures/a.svg": SQUARE, "old.txt": "old", "kept.txt": "one"})
    picture = tmp_path / "out/pictures/a.png"
    assert picture.read_bytes()[16:24] == (20).to_bytes(4, "big") + (14).to_bytes(4, "big")
    assert index.exists("Icon/a.png") and not index.exists("Icon/b.png")

    written = picture.stat().st_mtime_ns
    pack({"old.txt": None, "kept.txt": "two"})
    assert not (tmp_path / "out/old.txt").exists()
    assert (tmp_path / "out/kept.txt").read_text() == "two"
    assert picture.stat().st_mtime_ns == written


def test_a_run_that_was_cut_short_leaves_nothing_stale(pack, tmp_path, monkeypatch):
    write = output.write_atomically

    def break_off_at_b(path, data):
        if path.name == "b.txt":
            raise KeyboardInterrupt
        write(path, data)

    pack({"a.txt": "one", "b.txt": "one"})
    with monkeypatch.context() as patch, pytest.raises(KeyboardInterrupt):
        patch.setattr(output, "write_atomically", break_off_at_b)
        pack({"a.txt": "two", "b.txt": "two"})
    pack({"a.txt": "one", "b.txt": "one"})
    assert (tmp_path / "out/a.txt").read_text() == "one"


def test_a_file_that_was_spoiled_or_deleted_is_made_again(pack, tmp_path):
    pack({"a.txt": "one", "b.txt": "two"})
    (tmp_path / "out/a.txt").write_text("off")
    (tmp_path / "out/b.txt").unlink()
    pack({})
    assert (tmp_path / "out/a.txt").read_text() + (tmp_path / "out/b.txt").read_text() == "onetwo"


def test_a_picture_follows_those_that_it_shows(pack, tmp_path):
    frame = '<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8" viewBox="0 0 8 8">{}</svg>'.format
    shown = frame('<image href="parts/dot.svg" width="4" height="4"/>')
    pack({"pictures/a.svg": shown, "pictures/parts/dot.svg": frame('<circle r="4" fill="red"/>')})
    before = (tmp_path / "out/pictures/a.png").read_bytes()
    pack({"pictures/parts/dot.svg": frame('<circle r="4" fill="blue"/>')})
    assert (tmp_path / "out/pictures/a.png").read_bytes() != before


def test_bundled_files_are_served_and_not_shipped(pack, tmp_path):
    pack({"late/a.txt": "first", "late/b.txt": "second"})
    served = tmp_path / "out/server/assets"
    [bundle] = json.loads((served / "catalog.json").read_text())["bundles"]
    checksum = bundle["hash"]
    data = (served / f"late_{checksum}.bundle").read_bytes()

    assert hashlib.sha256(data).hexdigest() == checksum
    assert [data[asset["offset"] :][: asset["size"]] for asset in bundle["assets"]] == [b"first", b"second"]
    assert not (tmp_path / "out/late").exists()


def test_a_song_is_as_long_as_its_bars(pack, tmp_path):
    pack({"a.song": "tempo 120\npart p bell\nriff two C | G\nintro\n chords C\n p *:16\nloop\n chords @two\n p 1:4"})
    for name, seconds in [("a_intro", 2), ("a", 4)]:
        with wave.open(io.BytesIO((tmp_path / f"out/{name}.wav").read_bytes())) as clip:
            assert clip.getnframes() == seconds * clip.getframerate()


@pytest.mark.parametrize(
    "name, text, complaint",
    [
        ("a.svg", "<svg", "a.svg"),
        ("a.svg", '<svg><image href="b.svg"/></svg>', 'a.svg:1: there is no picture "b.svg"'),
        ("a.svg", '<svg><image href="broken.svg"/></svg>', "broken.svg:2: not valid XML"),
        ("a.svg", '<svg>\n<image href="a.svg"/></svg>', 'a.svg:2: "a.svg" would show itself'),
        ("a.svg", b"<svg>\n\xe9</svg>", "a.svg:2: this is not UTF-8"),
        ("a.sounds", "beep\n  kazoo C4", "a.sounds:2: expected one of"),
        ("a.sounds", "beep\n  sine C4 lenght=1", 'a.sounds:2: unknown setting "lenght"'),
        ("a.sounds", "beep\n  sine C4\nbeep\n  sine D4", "already made"),
        ("a.song", "part p bell\nintro\n chords C", "a.song:1: a song needs a loop"),
        ("a.song", "\ntempo 0\nloop", "a.song:2: a tempo is more than 0"),
        ("a.song", "part p bell\nloop\n chords C\n p @tune", 'a.song:4: there is no riff "tune"'),
        ("a.song", "part p bell\nloop\n chords C\n p C4:4 | C4:16", "a.song:4: bar 1 has 4 steps"),
    ],
)
def test_a_fault_names_its_place(pack, name, text, complaint):
    with pytest.raises(ContentError, match=complaint):
        pack({"broken.svg": "<svg>\n<path></svg>", name: text})
