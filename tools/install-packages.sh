#!/usr/bin/env bash
# Installs those of the project's Debian packages that are missing.
#   tools/install-packages.sh play    only what building and playing need
set -euo pipefail
lists=("$(dirname "$0")"/packages/*.txt)
if [[ ${1:-} == play ]]; then
    lists=("$(dirname "$0")/packages/play.txt")
fi

find_missing() {
    missing=()
    while read -r package; do
        if [[ $(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null) != installed ]]; then
            missing+=("$package")
        fi
    done < <(grep -hvE '^(#|$)' "${lists[@]}")
}

install_missing() {
    local as_root=()
    ((EUID == 0)) || as_root=(sudo)
    "${as_root[@]}" apt-get update -qq &&
        "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends "${missing[@]}"
}

find_missing
((${#missing[@]})) || exit 0
install_missing || true
# An installation that was broken off may have reported success.
find_missing
if ((${#missing[@]})); then
    echo "Not installed: ${missing[*]}"
    script=$(readlink -f "$0")
    echo "If you may not use sudo, ask whoever may to run ${script@Q} $*"
    exit 1
fi >&2
