"""What the programs say when they cannot start."""

import json
import os
import subprocess

import pytest

from driver import BIN


def refusal(program, *options):
    environment = {name: value for name, value in os.environ.items() if "DISPLAY" not in name}
    result = subprocess.run(
        [BIN / program, *options], capture_output=True, text=True, stdin=subprocess.DEVNULL, env=environment, timeout=60
    )
    assert result.returncode != 0
    (line,) = result.stderr.splitlines()
    return line


@pytest.mark.parametrize(
    "program, options, cause",
    [
        ("quor", ["--colour"], "--colour"),
        ("quor", [], "display"),
        ("quor-drive", ["--data-dir", "/proc/quor"], "cannot use the data folder /proc/quor"),
    ],
)
def test_a_bad_start_gives_one_clear_line(program, options, cause):
    assert cause in refusal(program, *options)


@pytest.mark.parametrize(
    "change, cause",
    [
        ({"CryptoCommonKey": "..."}, "at least 16 characters"),
        ({"BaseUri": "example.org/api"}, "no http or https address"),
    ],
)
def test_a_profile_that_can_reach_no_server_is_refused(tmp_path, change, cause):
    profile = {"BaseUri": "https://example.org/api", "HashSecret": "secret", "CryptoCommonKey": "0123456789abcdef"}
    file = tmp_path / "profile.json"
    file.write_text(json.dumps(profile | change))
    assert cause in refusal("quor-drive", "--data-dir", tmp_path, "--profile", file)


def test_a_second_game_on_one_data_folder_is_refused(launch):
    first = launch(scene="tests/empty")
    first.frames(1)
    assert "already using" in refusal("quor-drive", "--data-dir", first.data)
