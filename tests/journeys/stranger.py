"""A server that lies: it stands before an honest one, and changes the answers that a test tells it to."""

import json
import ssl
import subprocess
from http.server import BaseHTTPRequestHandler, ThreadingHTTPServer
from threading import Thread
from urllib.parse import urlsplit

from driver import BIN
from wire import encipher

INFO = "/app/get_server_info"


def plain(**payload):
    """A successful reply as anybody could write it."""
    return json.dumps({"result_code": 0, "time": "2026-01-05T12:00:00+00:00", **payload}).encode()


class Authority:
    """Vouches for secure servers on 127.0.0.1 to 127.0.0.3, and only `program` trusts it."""

    name = "quor.localhost"  # Of the first, for whoever wants it to look like a server on the Internet.

    def __init__(self, folder):
        self.program, self._certificate, self._key = folder / "trusting", folder / "tls.crt", folder / "tls.key"
        names = f"subjectAltName=DNS:{self.name},IP:127.0.0.1,IP:127.0.0.2,IP:127.0.0.3"
        request = ["openssl", "req", "-x509", "-newkey", "rsa:2048", "-noenc", "-subj", "/CN=Quor", "-addext", names]
        request += ["-out", self._certificate, "-keyout", self._key]
        subprocess.run(request, check=True, capture_output=True)
        trust = f"mount --bind {self._certificate} {ssl.get_default_verify_paths().openssl_cafile}"
        command = f"""unshare --map-root-user --mount sh -c '{trust} && exec "$@"' - {BIN}/quor-drive "$@"\n"""
        self.program.write_text(f"#!/bin/sh\nexec {command}")
        self.program.chmod(0o755)

    def secure(self, http):
        context = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
        context.load_cert_chain(self._certificate, self._key)
        http.socket = context.wrap_socket(http.socket, server_side=True)


class Stranger:
    """Each address of 127.0.0.0/8 is another host. `asked` holds the requests: their path, and their headers."""

    def __init__(self, server, host="127.0.0.1", authority=None):
        self.honest = server.client()
        self.asked = []
        self.moved_to = None  # An address that every request is sent on to.
        self.answers = {}
        self._http = ThreadingHTTPServer((host, 0), self._handler())
        self._http.daemon_threads = True
        if authority:
            authority.secure(self._http)
        self.address = f"{'https' if authority else 'http'}://{host}:{self._http.server_port}"
        self.profile_file = server.folder / f"stranger{self._http.server_port}.json"
        self.profile_file.write_text(json.dumps({**self.honest.profile, "BaseUri": self.address + "/api/"}))
        self.lead_to(self)
        Thread(target=self._http.serve_forever, daemon=True).start()

    def answer(self, path, body=b"", status=200, **headers):
        """For every address that ends with `path`. A list of chunks may be endless."""
        self.answers[path] = lambda _: (status, headers, body)

    def change(self, path, **members):
        """Puts these members into the honest reply, or what a function makes of them. Only for calls that come before
        there is a session, unless nothing is enciphered."""

        def lie(honest):
            payload = self.honest.open(honest)
            payload |= {name: new(payload[name]) if callable(new) else new for name, new in members.items()}
            if self.honest.profile["RequestEncryption"]:
                payload = {"crypt": encipher(json.dumps(payload).encode(), self.honest.profile["CryptoCommonKey"])}
            return 200, {"Content-Type": "application/json"}, plain(**payload)

        self.answers[path] = lie

    def lead_to(self, server, files=None):
        """Says that the game is served there, and its files at `files`."""
        files = (files or server).address
        self.change(INFO, hostname=server.address + "/", asset_bundle_hostname=files, resources_hostname=files)

    def paths(self):
        return [path for path, _ in self.asked]

    def close(self):
        self._http.shutdown()
        self._http.server_close()

    def _retell(self, request, honest):
        if self.moved_to:
            return 302, {"Location": self.moved_to + request.path}, b""
        path = urlsplit(request.path).path
        lie = next((self.answers[end] for end in self.answers if path.endswith(end)), None)
        return lie(honest) if lie else (honest.status, {}, honest.data)

    def _respond(self, request):
        body = request.rfile.read(int(request.headers.get("Content-Length", 0)))
        self.asked.append((request.path, dict(request.headers)))
        sent = {name: value for name, value in request.headers.items() if name.startswith(("X-", "Content-Type"))}
        honest = self.honest.request(request.command, request.path, body or None, sent)
        status, headers, body = self._retell(request, honest)
        request.send_response(status)
        for name, value in {"Content-Type": honest.getheader("Content-Type"), **headers}.items():
            request.send_header(name, value)
        if isinstance(body, bytes):
            request.send_header("Content-Length", len(body))
        request.end_headers()
        for chunk in [body] if isinstance(body, bytes) else body:
            request.wfile.write(chunk)

    def _handler(self):
        stranger = self

        class Handler(BaseHTTPRequestHandler):
            def do_GET(self):
                try:
                    stranger._respond(self)
                except (BrokenPipeError, ConnectionResetError):
                    pass

            do_POST = do_GET

            def log_message(self, *_):
                pass

        return Handler
