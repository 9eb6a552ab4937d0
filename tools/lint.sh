#!/usr/bin/env bash
# Checks the order and the style of every source. With --fix it formats them first.
set -euo pipefail
cd "$(dirname "$0")/.."
readarray -t scripts < <(git ls-files '*.sh' .ci/run)

format_cpp() {
    git ls-files -z '*.h' '*.cpp' | xargs -0 -P "$(nproc)" -n 64 clang-format-19 "$@"
}

if [[ ${1:-} == --fix ]]; then
    format_cpp -i
    black --quiet tools tests
    shfmt --write "${scripts[@]}"
fi

printf '%s\n' tools/check_*.py | xargs -P "$(nproc)" -n 1 python3
format_cpp --dry-run --Werror
black --quiet --check --diff tools tests
flake8 tools tests
shfmt --diff "${scripts[@]}"
shellcheck "${scripts[@]}"
