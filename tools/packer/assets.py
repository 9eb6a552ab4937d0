"""Mirrors everything but the master tables into the output folder, touching only what changed."""

import os
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

from . import ContentError, catalog
from .output import Ledger
from .products import Product, products_of
from .stamp import walk

LEDGER = ".assets.json"
NOT_ASSETS = ("master/", catalog.MANIFEST)


def pack(source, test_source, output):
    """Packs the assets and returns their `catalog.AssetIndex`."""
    manifest = catalog.Manifest(source)
    products = _collect(source, test_source)
    with ThreadPoolExecutor(os.cpu_count()) as pool:
        list(pool.map(Product.read, filter(Product.needs_work, products)))
    _write(catalog.distribute(manifest, products), output)
    return catalog.AssetIndex(manifest, (product.path for product in products))


def template_files(source, test_source):
    """The XML sources, by their place in the output."""
    return {path: file for file, path in _sources(source, test_source) if path.endswith(".xml")}


def _sources(source, test_source):
    """Yields each source file with its place in the output."""
    for entry in walk(source):
        path = os.path.relpath(entry.path, source)
        if not path.startswith(NOT_ASSETS):
            yield Path(entry.path), f"server/{path}" if path.startswith("web/") else path
    for entry in walk(test_source):
        yield Path(entry.path), f"tests/{os.path.relpath(entry.path, test_source)}"


def _collect(source, test_source):
    products = []
    origins = {}
    for file, path in _sources(source, test_source):
        for product in products_of(file, path):
            if product.path in origins:
                raise ContentError(f"{file}: {product.path} is already made from {origins[product.path]}")
            origins[product.path] = file
            products.append(product)
    return products


def _write(products, output):
    """Files that other steps put in the output are left alone."""
    ledger = Ledger(output / LEDGER)
    ledger.keep_only({product.path for product in products})
    try:
        for product in products:
            if not ledger.is_current(product.path, product.key):
                ledger.write(product.path, product.key, product.read())
    finally:
        ledger.save()
