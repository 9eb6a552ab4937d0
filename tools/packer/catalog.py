"""The address manifest, and the catalogue and bundles that the server hands out."""

import json
import posixpath
from fnmatch import fnmatchcase
from functools import partial

from . import ContentError
from .documents import read_json
from .output import digest
from .products import Product

MANIFEST = "addresses.json"
SHAPE = {"prefixes": {str: str}, "labels": {str: [str]}, "bundles": {str: [str]}}
SERVER_FOLDER = "server/assets"
DOWNLOAD_LABEL = "default"
HASH_LENGTH = 32


class Manifest:
    """content/addresses.json: which folder an address means, and which files form labels and bundles."""

    def __init__(self, source):
        self._file = source / MANIFEST
        data = read_json(self._file, SHAPE)
        self.prefixes = data["prefixes"]
        self.labels = data["labels"]
        self.bundles = data["bundles"]

    def check_patterns(self, paths):
        """Whatever matches no file is misspelt."""
        folders = {prefix: [f"{folder}*"] for prefix, folder in self.prefixes.items()}
        for group, lines in (folders, self.prefixes), (self.labels, self.labels), (self.bundles, self.bundles):
            for name, patterns in group.items():
                for pattern in patterns:
                    if not any(fnmatchcase(path, pattern) for path in paths):
                        raise ContentError(f'{self._file}:{lines.lines[name]}: "{pattern}" matches no file')

    def stems_of(self, address):
        """The packed paths, without extension, that the game tries when it is asked for `address`."""
        prefix = max((prefix for prefix in self.prefixes if address.startswith(prefix)), key=len, default="")
        mapped = self.prefixes.get(prefix, "") + address[len(prefix) :]
        return [posixpath.splitext(path)[0] for path in (mapped, address)]

    def bundle_of(self, path):
        return next((name for name, patterns in self.bundles.items() if _matches(path, patterns)), None)

    def labels_of(self, path):
        return [label for label, patterns in self.labels.items() if _matches(path, patterns)]


class AssetIndex:
    """Answers whether an address leads to a file, shipped or bundled."""

    def __init__(self, manifest, paths):
        self.manifest = manifest
        self.paths = set(paths)
        self._stems = {posixpath.splitext(path)[0] for path in self.paths}

    def exists(self, address):
        return not self._stems.isdisjoint(self.manifest.stems_of(address))

    def beside(self, stem):
        """The names of the files in its folder."""
        folder = posixpath.dirname(stem)
        return {posixpath.basename(each) for each in self._stems if posixpath.dirname(each) == folder}


def distribute(manifest, products):
    """Returns the files to write: shipped products, the shipped catalogue, the bundles and their catalogue."""
    shipped = []
    groups = {}
    for product in products:
        bundle = manifest.bundle_of(product.path)
        group = groups.setdefault(bundle, []) if bundle else shipped
        group.append(product)
    return [*shipped, _shipped_catalog(manifest, shipped), *_server_files(manifest, groups)]


def _matches(path, patterns):
    return any(fnmatchcase(path, pattern) for pattern in patterns)


def _json_bytes(value):
    return json.dumps(value, separators=(",", ":")).encode()


def _shipped_catalog(manifest, products):
    listed = [product for product in products if not product.path.startswith("server/")]
    assets = [{"path": product.path, "labels": manifest.labels_of(product.path)} for product in listed]
    prefixes = [{"prefix": prefix, "folder": folder} for prefix, folder in manifest.prefixes.items()]
    return Product.of_bytes("catalog.json", _json_bytes({"prefixes": prefixes, "assets": assets}))


def _server_files(manifest, groups):
    files = []
    catalog = {"bundles": []}
    for name, members in groups.items():
        data = bytearray()
        assets = []
        for product in members:
            content = product.read()
            labels = [DOWNLOAD_LABEL, *manifest.labels_of(product.path)]
            assets.append({"path": product.path, "labels": labels, "offset": len(data), "size": len(content)})
            data += content
        checksum = digest(data)
        catalog["bundles"].append({"name": name, "hash": checksum, "size": len(data), "assets": assets})
        files.append(Product(f"{SERVER_FOLDER}/{name}_{checksum}.bundle", checksum, partial(bytes, data)))

    text = _json_bytes(catalog)
    files.append(Product.of_bytes(f"{SERVER_FOLDER}/catalog.json", text))
    files.append(Product.of_bytes(f"{SERVER_FOLDER}/catalog.hash", digest(text)[:HASH_LENGTH].encode()))
    return files
