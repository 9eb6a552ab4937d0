"""The local server, as a client with nothing but the wire format sees it."""

import http.client
import json
import re
import threading
from concurrent.futures import ThreadPoolExecutor
from contextlib import closing, contextmanager
from datetime import datetime

import pytest

from wire import Refused, Server

WIN = 2
RANK_S = 8
NO_PASS = 401
LIST_CALLS = [
    "/user/get_startup_data",
    "/home/get_home_info",
    "/home/get_campaign_list",
    "/home/get_scenario_list",
    "/shop/get_shop_list",
    "/shop/get_daily_pack_list",
    "/event/get_event_list",
    "/season/get_user_season_info",
    "/achievement/get_user_achievements",
    "/character/get_user_veyra_list",
]


@contextmanager
def refused(code):
    with pytest.raises(Refused) as refusal:
        yield
    assert refusal.value.code == code


def start_battle(client):
    party = client.call("/user/get_startup_data")["user_party"]
    chapter = client.call("/home/get_home_info")["user_chapter"]["chapter_id"]
    return client.call("/battle/start_battle", chapter_id=chapter, user_party=party)


def win(client, battle):
    return client.call(
        "/battle/finish_battle",
        transaction_id=battle["transaction_id"],
        stage_number=len(battle["stage_waves"]),
        battle_log={"hp": 1, "clear_time": 60000},
    )


@pytest.mark.parametrize("encryption", [True, False])
def test_a_battle_outlives_a_restart_and_is_paid_once(tmp_path, encryption):
    with closing(Server(tmp_path, encryption)) as server:
        client = server.client().sign_up()
        battle = start_battle(client)
        server.kill()
        server.start()
        with refused(101):
            win(client, battle)
        client.login()

        first, second = win(client, battle), win(client, battle)
        assert first["battle_state"] == second["battle_state"] == WIN
        assert battle["user"]["gold"] < first["user"]["gold"] == second["user"]["gold"]
        assert first["receive_items"] == second["receive_items"]


def test_a_battle_is_settled_by_the_month_in_which_it_began(server):
    server.stage(now="2031-01-31T23:56:00")
    client = server.client()
    client.master_hash = client.call("/app/get_server_info", platform_id=2)["master_crypto_key"]
    battle = start_battle(client.sign_up())
    server.stage(now="2031-02-01T00:01:00")
    with refused(107):
        client.call("/home/get_home_info")
    with refused(NO_PASS):
        client.call("/item/check_ad_skip_pass_limit")
    assert win(client, battle)["clear_rank"] == RANK_S
    with refused(107):
        client.call("/battle/start_battle", chapter_id=101, user_party=None)


def test_a_new_account_has_what_the_home_screen_relies_on(server):
    client = server.client().sign_up()
    replies = {path: client.call(path) for path in LIST_CALLS}
    for path, reply in replies.items():
        assert re.search(r"[+-]\d\d:\d\d$", reply["time"])
        assert [
            key
            for key, value in reply.items()
            if value is None and key.endswith(("s", "list")) and not key.endswith("bonus")
        ] == [], path

    owned = replies["/user/get_startup_data"]
    party = {owned["user_party"]["user_veyra_id_1"], owned["user_party"]["user_veyra_id_2"]}
    assert len(party) == 2 and party <= {piece["equip_user_veyra_id"] for piece in owned["user_equipments"]}
    assert replies["/home/get_home_info"]["hard_user_chapter"] is None


def test_server_info_leads_to_the_catalogue_and_the_tables(server):
    client = server.client()
    info = client.call("/app/get_server_info", platform_id=2, version="1.0.0", user_id=None)
    assert info["hostname"] + "api" == server.profile["BaseUri"]

    name = "/AssetBundles/Android/catalog_{client_version}_{asset_bundle_version_number}_{asset_bundle_version_hash}"
    assert client.request("GET", name.format(**info) + ".hash").data.decode() == info["asset_bundle_version_hash"]
    bundle = json.loads(client.request("GET", name.format(**info) + ".json").data)["bundles"][0]
    download = client.request("GET", "/AssetBundles/Android/{name}_{hash}.bundle".format(**bundle))
    assert len(download.data) == bundle["size"]

    archive = client.post_signed("/app/get_master_data", client.seal(b""))
    assert "json" not in archive.getheader("Content-Type") and len(archive.data) > 1000


def test_bad_input_is_refused_and_changes_nothing(server):
    server.stage(now="2031-01-01T12:00:00+00:00")
    client, other = server.client().sign_up(), server.client().sign_up()
    battle = start_battle(client)
    before = client.call("/user/get_startup_data")

    forger = server.client()
    forger.profile["HashSecret"] = "guess"
    with refused(102):
        forger.make_session()
    for stranger in server.client(), server.client().make_session():
        with refused(101):
            stranger.call("/user/get_startup_data")
    with refused(302):
        other.call("/account/login", uuid=other.credentials["uuid"], user_id=client.credentials["user_id"])
    with refused(4000):
        win(other, battle)
    with refused(304):
        other.call("/character/set_user_party", user_party=before["user_party"])
    with refused(3):
        client.call("/character/set_user_party", user_party={**before["user_party"], "user_veyra_id_1": 999})
    with refused(4002):
        client.call("/battle/start_battle", chapter_id=-1, user_party=before["user_party"])
    with refused(9):
        client.call("/rune/forge_rune", rune_id=1)
    for body, code in (b"{", 10), (client.seal(b"[" * 9999), 100), (client.seal(b'{"chapter_id": "x"}'), 100):
        with refused(code):
            client.open(client.post_signed("/battle/start_battle", body))
    assert client.post_signed("/battle/start_battle", b" " * 300_000).status == 413
    for path in "/../master.zip", "/%2e%2e/master.zip", "/AssetBundles/Android/../master.zip", "/":
        assert client.request("GET", path).status == 404

    assert client.call("/user/get_startup_data") == before


def test_a_take_over_moves_the_account_and_locks_the_old_device_out(server):
    old, new = server.client().sign_up(), server.client().make_session()
    code = old.call("/account/get_take_over_code")["take_over_id"]
    with refused(211):
        new.call("/account/check_take_over_data", auth_type=0, take_over_id=code, take_over_pass="")
    old.call("/account/set_take_over_password", take_over_pass="sesame1234")
    assert old.call("/account/get_take_over_code")["take_over_pass"] == "sesame1234"
    for guess_id, guess in (code, "sesame1235"), ("' OR 1=1 --", "sesame1234"):
        with refused(211):
            new.call("/account/take_over_data", auth_type=0, take_over_id=guess_id, take_over_pass=guess)

    new.adopt(new.call("/account/take_over_data", auth_type=0, take_over_id=code, take_over_pass="sesame1234"))
    assert new.credentials["user_id"] == old.credentials["user_id"]
    with refused(101):
        old.call("/user/get_startup_data")
    with refused(302):
        old.login()
    stored = b"".join(path.read_bytes() for path in (server.folder / "data").iterdir())
    assert b"sesame1234" not in stored and new.credentials["uuid"].encode() not in stored


def test_a_login_ends_the_accounts_other_session(server):
    phone, copy = server.client().sign_up(), server.client()
    copy.credentials = phone.credentials
    copy.login()
    with refused(101):
        phone.call("/user/get_startup_data")
    copy.call("/user/get_startup_data")


def test_a_link_belongs_to_one_account_until_that_is_deleted(server):
    first, second = server.client().sign_up(), server.client().sign_up()
    link = {"auth_type": 3, "id_token": "someone"}
    assert first.call("/account/connect_ext_account", **link)["connect_auth_type_list"] == [3]
    assert second.call("/account/check_take_over_data", **link)["user"]["id"] == first.credentials["user_id"]
    with refused(303):
        second.call("/account/connect_ext_account", **link)

    with refused(3):
        first.call("/account/delete_account", delete_code="")
    first.call("/account/delete_account", delete_code=first.call("/account/get_account_delete_code")["delete_code"])
    with refused(300):
        first.login()
    second.call("/account/connect_ext_account", **link)
    assert second.call("/account/disconnect_ext_account", auth_type=3)["connect_auth_type_list"] == []


def test_a_scenario_stages_trouble(server):
    server.stage(now="2031-01-01T12:00:00+00:00", clock_offset_seconds=60, account={"level": 3, "action_point": 1})
    client = server.client().sign_up()
    reply = client.call("/user/get_user_data")
    assert (reply["user"]["level"], reply["user"]["action_point"]) == (3, 1)
    assert datetime.fromisoformat(reply["time"]) == datetime.fromisoformat("2031-01-01T12:01:00+00:00")

    server.stage(
        failures=[
            {"path": "/user/get_user_data", "result_code": 4, "times": 1},
            {"path": ".hash", "cut_short": True},
            {"path": ".json", "http_status": 500},
        ]
    )
    with refused(4):
        client.call("/user/get_user_data")
    client.call("/user/get_user_data")
    with pytest.raises(http.client.IncompleteRead):
        client.request("GET", "/AssetBundles/Android/catalog_1.hash")
    assert client.request("GET", "/AssetBundles/Android/catalog_1.json").status == 500

    server.stage(maintenance=True)
    assert server.client().call("/app/get_server_info", platform_id=2)["maintenance_state"] == 1
    with refused(9000):
        client.login()


def test_eight_clients_lose_no_answered_request_to_a_kill(server):
    server.stage(account={"action_point": 100_000})
    clients = [server.client().sign_up() for _ in range(8)]
    everyone_has_played = threading.Barrier(len(clients) + 1, timeout=120)

    def play(client):
        wins = 0
        try:
            while True:
                assert win(client, start_battle(client))["user"]["id"] == client.credentials["user_id"]
                wins += 1
                if wins == 2:
                    everyone_has_played.wait()
                if wins == 3:
                    busy_again.set()
        except (OSError, http.client.HTTPException):
            return wins

    busy_again = threading.Event()
    with ThreadPoolExecutor(len(clients)) as pool:
        games = [pool.submit(play, client) for client in clients]
        try:
            everyone_has_played.wait()
            busy_again.wait(120)
        finally:
            server.kill()
    server.start()

    for client, game in zip(clients, games):
        client.login()
        stored = sum(chapter["win_count"] for chapter in client.call("/home/get_home_info")["user_chapters"])
        assert stored - game.result() in (0, 1)
