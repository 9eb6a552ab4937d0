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

apt_failed=100

install_missing() {
    local as_root=()
    ((EUID == 0)) || as_root=(sudo)
    # A source that cannot be read matters only if no other has the package.
    "${as_root[@]}" apt-get update -q || (($? == apt_failed)) &&
        "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends "${missing[@]}"
}

find_missing
((${#missing[@]})) || exit 0
status=0
install_missing || status=$?
# An installation that was broken off may have reported success.
find_missing
if ((${#missing[@]})); then
    echo "Not installed: ${missing[*]}"
    if ((status == apt_failed)); then
        echo "The errors above say why."
    else
        script=$(readlink -f "$0")
        echo "If you may not use sudo, ask whoever may to run ${script@Q} $*"
    fi
    exit 1
fi >&2
