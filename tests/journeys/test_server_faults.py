"""The local server against a moved clock, guessers, damaged files and requests that no client sends."""

import socket
import subprocess
import time
from concurrent.futures import ThreadPoolExecutor
from contextlib import ExitStack, suppress
from urllib.parse import urlsplit

import pytest

from driver import BIN
from wire import Refused

NOON = "2031-02-01T12:00:00"
MINUTE, DAY = 60, 86400
PASSWORD = "sesame1234"


def energy(client):
    return client.call("/user/get_user_data")["user"]["action_point"]


def check_take_over(server, code, password):
    try:
        server.client().make_session().call(
            "/account/check_take_over_data", auth_type=0, take_over_id=code, take_over_pass=password
        )
        return True
    except Refused as refusal:
        assert refusal.code == 211
        return False


def issue_code(client):
    client.call("/account/set_take_over_password", take_over_pass=PASSWORD)
    return client.call("/account/get_take_over_code")["take_over_id"]


def test_a_clock_that_is_set_back_takes_nothing_stops_nothing_and_its_return_pays_nothing(server):
    server.stage(now=NOON, account={"action_point": 5})
    client = server.client().sign_up()
    server.kill()
    server.stage(now=NOON, clock_offset_seconds=-DAY)
    server.start()
    assert client.login()["user"]["login_days"] == 1 and energy(client) == 5

    server.stage(now=NOON, clock_offset_seconds=-DAY + 20 * MINUTE)
    refilled = energy(client)
    assert refilled > 5

    server.stage(now=NOON)
    assert client.login()["user"]["login_days"] == 1 and energy(client) == refilled


def test_wrong_passwords_lock_a_take_over_for_a_while(server):
    server.stage(now=NOON)
    code, other_code = (issue_code(server.client().sign_up()) for _ in range(2))
    assert not any(check_take_over(server, code, guess) for guess in ["wrong"] * 5 + [PASSWORD])
    assert check_take_over(server, other_code, PASSWORD)
    server.stage(now=NOON, clock_offset_seconds=5 * MINUTE)
    assert check_take_over(server, code, PASSWORD)


def test_a_lost_key_only_unsets_the_password(server):
    client = server.client().sign_up()
    code = issue_code(client)
    server.kill()
    for file in (server.folder / "data").glob("accounts.key*"):
        file.unlink()
    server.start()
    client.login()
    assert client.call("/account/get_take_over_code")["take_over_pass"] == ""
    assert issue_code(client) == code and check_take_over(server, code, PASSWORD)


def test_the_database_is_private_and_a_garbled_one_is_named(server):
    server.kill()
    files = list((server.folder / "data").glob("accounts.sqlite*"))
    assert {file.stat().st_mode & 0o777 for file in files} == {0o600}
    for file in files:
        file.write_text("garbled" * 1000)
    with pytest.raises(AssertionError, match="accounts.sqlite.*move it away"):
        server.start()

    server.kill()
    for file in [*files, server.log]:
        file.unlink(missing_ok=True)
    server.start()


def test_a_folder_belongs_to_one_server(server):
    second = subprocess.run([BIN / "quor-server", "--data-dir", server.folder / "data"], capture_output=True, text=True)
    assert second.returncode == 1 and "another server is already using" in second.stderr


@pytest.mark.parametrize(
    "method, headers",
    [
        ("PUT", {"Content-Length": "100000"}),
        ("POST", {"Content-Length": "100000", "Content-Encoding": "gzip"}),
        ("POST", {"Transfer-Encoding": "chunked"}),
        ("GET", {"Range": "bytes=" + ",".join(["0-"] * 40)}),
    ],
)
def test_what_no_client_sends_is_refused_unread(server, method, headers):
    response = server.client().request(method, "/AssetBundles/Android/catalog.json", headers=headers)
    assert response.status == 400 and len(response.data) < 10_000


def test_a_header_without_end_is_cut_off(server):
    address = urlsplit(server.profile["BaseUri"])
    with socket.create_connection((address.hostname, address.port)) as connection:
        connection.sendall(b"GET / HTTP/1.1\r\nX: ")
        with pytest.raises(OSError):
            for _ in range(100):
                connection.sendall(bytes(1_000_000))


def test_silent_connections_hold_nobody_up(server):
    address = urlsplit(server.profile["BaseUri"])
    with ExitStack() as connections:
        for _ in range(16):
            connections.enter_context(socket.create_connection((address.hostname, address.port)))
        asked_at = time.monotonic()
        server.client().make_session()
        assert time.monotonic() - asked_at < 4


def test_requests_that_never_end_hold_nobody_up(server):
    address = urlsplit(server.profile["BaseUri"])
    with ExitStack() as running:
        other = running.enter_context(ThreadPoolExecutor())
        drips = [
            running.enter_context(socket.create_connection((address.hostname, address.port)))
            for _ in range(24)  # As many as the server has workers.
        ]
        session = other.submit(server.client().make_session)
        until = time.monotonic() + 20
        while not session.done() and time.monotonic() < until:
            for connection in drips:
                with suppress(OSError):
                    connection.sendall(b"X")
            time.sleep(0.5)
        assert session.done()
