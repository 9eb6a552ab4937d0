#!/usr/bin/env bash
# Installs those of the project's Debian packages that are missing.
#   tools/install-packages.sh play    only what building and playing need
set -euo pipefail
lists=("$(dirname "$0")"/packages/*.txt)
if [[ ${1:-} == play ]]; then
    lists=("$(dirname "$0")/packages/play.txt")
fi

missing=()
while read -r package; do
    if [[ $(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null) != installed ]]; then
        missing+=("$package")
    fi
done < <(grep -hvE '^(#|$)' "${lists[@]}")
((${#missing[@]})) || exit 0

as_root=()
((EUID == 0)) || as_root=(sudo)
echo "Installing: ${missing[*]}"
"${as_root[@]}" apt-get update -qq
"${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}"
