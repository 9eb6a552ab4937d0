#!/usr/bin/env bash
# Installs what is missing, builds the game and starts it. Options go to the game; try --help.
set -euo pipefail
root=$(cd "$(dirname "$0")" && pwd)

"$root/tools/install-packages.sh"
[[ -f $root/build/release/build.ninja ]] || cmake -S "$root" --preset release --log-level=WARNING
cmake --build "$root/build/release" --target quor
exec "$root/build/release/bin/quor" "$@"
