#!/usr/bin/env bash
set -euo pipefail
root=$(dirname "$(readlink -f "$0")")
build=$root/build/release

for option in "$@"; do
    if [[ $option == -h || $option == --help ]]; then
        cat <<'USAGE'
Usage: run.sh [options]
Installs what is missing, builds Quor and starts it. The mouse is a finger and Escape is the back key.

  --data-dir DIR   Where saves are kept; by default $XDG_DATA_HOME/quor
  --profile FILE   The server to play on; by default one inside the game's process
USAGE
        exit
    fi
done

"$root/tools/install-packages.sh" play
# What somebody else has built, or what lies on a read-only disk, is played as it is.
if [[ -w $build || ! -x $build/bin/quor ]]; then
    [[ -x $build/bin/quor ]] || echo "Building Quor. This takes some minutes, once."
    # A folder that was moved or copied is configured afresh.
    if [[ ! -f $build/build.ninja ]] || ! grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$build/CMakeCache.txt"; then
        cmake -S "$root" --preset release --fresh --log-level=WARNING
    fi
    cmake --build "$build" --target quor quor-server
fi
exec "$build/bin/quor" "$@"
