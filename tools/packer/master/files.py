"""Writes the table files, the local tables that ship with the game and the archive for the server."""

import hashlib
import io
import json
import subprocess
import tempfile
import zipfile
from concurrent.futures import ThreadPoolExecutor
from functools import partial
from pathlib import Path

from cryptography.hazmat.primitives import ciphers, padding

from .. import ContentError
from ..output import Ledger, digest, write_atomically

PLAIN_FOLDER = "tables"
LOCAL_FOLDER = "MasterData"
ARCHIVE = "server/master.zip"
LEDGER = ".master.json"
BLOCK_SIZE = 16
KEY_ITERATIONS = 1000


def write(tables, local_names, local_passphrase, output):
    _compile_changed(tables, output)
    files = {name: (output / PLAIN_FOLDER / name).read_bytes() for name in tables}
    for name in local_names:
        _write_if_changed(output / LOCAL_FOLDER / name, seal(files.pop(name), local_passphrase))
    _write_if_changed(output / ARCHIVE, _zip(files))


def seal(payload, passphrase):
    """The game's encrypted file format. Salt and vector come from the content, so that builds are reproducible."""
    header = hashlib.sha256(passphrase.encode() + payload).digest()
    salt, vector = header[:BLOCK_SIZE], header[BLOCK_SIZE:]
    key = hashlib.pbkdf2_hmac("sha1", passphrase.encode(), salt, KEY_ITERATIONS, BLOCK_SIZE)
    padder = padding.PKCS7(8 * BLOCK_SIZE).padder()
    plain = padder.update(bytes(BLOCK_SIZE) + payload) + padder.finalize()
    encryptor = ciphers.Cipher(ciphers.algorithms.AES(key), ciphers.modes.CBC(vector)).encryptor()
    return header + encryptor.update(plain) + encryptor.finalize()


def _compile_changed(tables, output):
    ledger = Ledger(output / LEDGER)
    with ThreadPoolExecutor() as pool:
        list(pool.map(partial(_compile, ledger=ledger), tables.values()))
    ledger.save()


def _compile(table, ledger):
    """Runs flatc unless the table's file is current."""
    name = f"{PLAIN_FOLDER}/{table.name}"
    rows = [{table.columns[name].schema_name: value for name, value in row.values.items()} for row in table]
    text = json.dumps({"list": rows}, ensure_ascii=False).encode()
    key = digest(text + table.schema.schema_file.read_bytes())
    if ledger.is_current(name, key):
        return

    with tempfile.TemporaryDirectory() as scratch:
        source = Path(scratch) / f"{table.name}.json"
        source.write_bytes(text)
        root = f"MasterData.{table.schema.root}"
        command = ["flatc", "--binary", "--force-defaults", "--root-type", root, "-o", scratch]
        result = subprocess.run([*command, table.schema.schema_file, source], capture_output=True, text=True)
        if result.returncode != 0:
            raise ContentError(f"{table.folder}: {(result.stdout + result.stderr).strip()}")
        ledger.write(name, key, source.with_suffix(".bin").read_bytes())


def _zip(files):
    buffer = io.BytesIO()
    with zipfile.ZipFile(buffer, "w") as archive:
        for name, data in files.items():
            # An entry made this way carries a fixed date.
            archive.writestr(zipfile.ZipInfo(name), data, zipfile.ZIP_DEFLATED)
    return buffer.getvalue()


def _write_if_changed(path, data):
    if not path.exists() or path.read_bytes() != data:
        write_atomically(path, data)
