"""What content is looked at with while it is made."""

from firing_range import show_attacks


def test_an_enemy_shows_each_of_its_attacks(game, tmp_path):
    (tmp_path / "mimic").mkdir()
    show_attacks(game, 2004, tmp_path / "mimic")
    assert len(list((tmp_path / "mimic").glob("*_hit.png"))) == 4


def test_a_floor_shows_in_its_own_light(launch, tmp_path):
    viewer = launch(scene="MapViewer")
    pictures = [tmp_path / f"{time}.png" for time in ("Noon", "Night")]
    for picture in pictures:
        viewer.send("map", "frost_03", picture.stem)
        viewer.frames(2)
        viewer.send("shot", picture)
    noon, night = (picture.read_bytes() for picture in pictures)
    assert noon != night
