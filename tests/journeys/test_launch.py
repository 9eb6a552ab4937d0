"""What the programs say when they cannot start."""

import os
import subprocess
from contextlib import closing

import pytest

from driver import BIN
from flows import log_in, sign_up
from stranger import Authority, Stranger
from wire import Server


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


def test_a_second_game_on_one_data_folder_is_refused(launch):
    first = launch(scene="tests/empty")
    first.frames(1)
    assert "already using" in refusal("quor-drive", "--data-dir", first.data)


def test_an_account_is_shown_to_no_other_server(server, launch, tmp_path):
    game = launch(profile=server.profile_file)
    sign_up(game)
    with closing(Server(tmp_path / "other")) as other:
        game.kill()
        for options in ["--profile", other.profile_file], []:
            assert "--data-dir" in refusal("quor-drive", "--data-dir", game.data, *options)
    server.kill()
    server.start(port=0)
    game.start()
    log_in(game)


def test_nobody_on_a_plain_line_gets_the_account_of_a_secure_server(server, launch, tmp_path):
    authority = Authority(tmp_path)
    with closing(Stranger(server, authority=authority)) as secure, closing(Stranger(server)) as plain:
        for each in secure, plain:
            profile = each.profile_file.read_text()
            each.profile_file.write_text(profile.replace("127.0.0.1", authority.name))
        game = launch(profile=secure.profile_file, program=authority.program)
        sign_up(game)
        game.kill()
        assert "--data-dir" in refusal("quor-drive", "--data-dir", game.data, "--profile", plain.profile_file)
        game.start()
        log_in(game)
