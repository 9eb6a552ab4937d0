"""The game's protocol, written from the wire format alone, and a server process to speak it to."""

import base64
import hashlib
import http.client
import json
import os
import subprocess
from pathlib import Path
from urllib.parse import urlsplit

from cryptography.hazmat.primitives import padding
from cryptography.hazmat.primitives.ciphers import Cipher, algorithms, modes

from driver import BIN

BLOCK_BYTES = 16
TIMEOUT_SECONDS = 60


class Refused(Exception):
    def __init__(self, code):
        super().__init__(f"result code {code}")
        self.code = code


def _cipher(key, vector):
    return Cipher(algorithms.AES(key[:BLOCK_BYTES].encode()), modes.CBC(vector))


def encipher(plain, key):
    vector = os.urandom(BLOCK_BYTES)
    padder = padding.PKCS7(8 * BLOCK_BYTES).padder()
    encryptor = _cipher(key, vector).encryptor()
    text = encryptor.update(padder.update(plain) + padder.finalize()) + encryptor.finalize()
    return base64.b64encode(vector + base64.b64encode(text)).decode()


def decipher(envelope, key):
    outer = base64.b64decode(envelope)
    decryptor = _cipher(key, outer[:BLOCK_BYTES]).decryptor()
    padded = decryptor.update(base64.b64decode(outer[BLOCK_BYTES:])) + decryptor.finalize()
    unpadder = padding.PKCS7(8 * BLOCK_BYTES).unpadder()
    return unpadder.update(padded) + unpadder.finalize()


class Client:
    """One device. `profile` holds the keys of a profile file."""

    def __init__(self, profile):
        self.profile = dict(profile)
        self.session_id = None
        self.session_key = None
        self.credentials = None
        self.master_hash = ""

    def request(self, method, path, body=None, headers=None):
        """One plain HTTP exchange. Returns the response, with its body in `data`."""
        connection = http.client.HTTPConnection(urlsplit(self.profile["BaseUri"]).netloc, timeout=TIMEOUT_SECONDS)
        try:
            connection.request(method, path, body, headers or {})
            response = connection.getresponse()
            response.data = response.read()
            return response
        finally:
            connection.close()

    def post_signed(self, path, body):
        path = urlsplit(self.profile["BaseUri"]).path + path
        parts = [path.encode(), body, (self.session_id or "").encode(), self.profile["HashSecret"].encode()]
        signature = hashlib.sha256(b" ".join(part for part in parts if part)).hexdigest()
        headers = {"Content-Type": "application/json", "X-APPS-REQUESTHASH": signature}
        if self.master_hash:
            headers["X-APPS-MASTERDATA-VERSIONHASH"] = self.master_hash
        if self.session_id:
            headers["X-APPS-SESSIONID"] = self.session_id
        return self.request("POST", path, body, headers)

    def seal(self, plain):
        if not self.profile["RequestEncryption"]:
            return plain
        return json.dumps({"crypt": encipher(plain, self._key())}).encode()

    def open(self, response):
        """The payload of a reply, with its time. Raises `Refused`."""
        assert response.status == 200, response.status
        reply = json.loads(response.data)
        if reply["result_code"] != 0:
            raise Refused(reply["result_code"])
        payload = json.loads(decipher(reply["crypt"], self._key())) if reply.get("crypt") else reply
        return {**payload, "time": reply["time"]}

    def call(self, path, **fields):
        return self.open(self.post_signed(path, self.seal(json.dumps(fields).encode() if fields else b"")))

    def make_session(self):
        self.session_id = self.session_key = None
        reply = self.call("/app/make_session", is_sampling=False)
        self.session_id, self.session_key = reply["session_id"], reply["temporary_common_key"]
        return self

    def adopt(self, reply):
        """Logs in to the account that a sign-up or a take-over handed out."""
        self.credentials = {"uuid": reply["uuid"], "user_id": reply["user"]["id"]}
        self.login()
        return self

    def sign_up(self):
        return self.adopt(self.make_session().call("/account/sign_up", nickname="ニックネーム", platform_id=2))

    def login(self):
        return self.make_session().call("/account/login", language="en", **self.credentials)

    def _key(self):
        return self.session_key or self.profile["CryptoCommonKey"]


class Server:
    """quor-server on a data folder of its own. It comes back on the same port after a kill."""

    def __init__(self, folder, encryption=True, new_players=False):
        self._flags = [] if new_players else ["--settled"]
        self.folder = Path(folder)
        self.folder.mkdir(parents=True, exist_ok=True)
        self.profile_file = self.folder / "profile.json"
        self.log = self.folder / "server.log"
        self.profile = {
            "HashSecret": os.urandom(8).hex(),
            "CryptoCommonKey": os.urandom(8).hex(),
            "RequestEncryption": encryption,
            "TimeoutSeconds": TIMEOUT_SECONDS,
        }
        self.profile_file.write_text(json.dumps(self.profile))
        self._port = 0
        self.stage()
        self.start()

    def stage(self, **scenario):
        """See server/test_scenario.h."""
        (self.folder / "scenario.json").write_text(json.dumps(scenario))

    def start(self, port=None):
        options = {
            "data-dir": self.folder / "data",
            "profile": self.profile_file,
            "port": self._port if port is None else port,
            "seed": 1,
            "scenario": self.folder / "scenario.json",
        }
        command = [BIN / "quor-server", *self._flags, *(f"--{name}={value}" for name, value in options.items())]
        with self.log.open("a") as log:
            self._process = subprocess.Popen(command, text=True, stdout=subprocess.PIPE, stderr=log)
        line = self._process.stdout.readline()
        assert line.startswith("listening on http://127.0.0.1:"), self.log.read_text()
        address = line.split()[-1]
        self._port = urlsplit(address).port
        self.profile["BaseUri"] = address + "api"
        self.profile_file.write_text(json.dumps(self.profile))

    def client(self):
        return Client(self.profile)

    def kill(self):
        self._process.kill()
        self._process.communicate()

    def close(self):
        """The server must end in order, and must have had nothing to complain about."""
        self._process.terminate()
        self._process.communicate(timeout=TIMEOUT_SECONDS)
        assert (self._process.returncode, self.log.read_text()) == (0, "")
