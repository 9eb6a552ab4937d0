#!/usr/bin/env bash
# Installs what is missing, builds, and runs the tests under the sanitizers.
#   ./test.sh [filter]    only the test programs (folders of tests/) and journeys whose names contain the filter
# PRESET=dev skips the sanitizers and builds sooner.
set -euo pipefail
cd "$(dirname "$0")"
preset=${PRESET:-debug}
filter=${1:-}
no_tests_collected=5

tools/install-packages.sh
cmake --preset "$preset" --log-level=WARNING
tests=(--test-dir "build/$preset" --tests-regex "${filter:-.}")
readarray -t programs < <(ctest "${tests[@]}" --show-only | sed -n 's/^ *Test *#.*: /test-/p')
cmake --build --preset "$preset" --target quor quor-server quor-drive "${programs[@]}"

ctest "${tests[@]}" --parallel "$(nproc)" --output-on-failure
QUOR_BUILD=build/$preset pytest-3 -q --numprocesses "$(nproc)" -k "$filter" ||
    [[ $? == "$no_tests_collected" && -n $filter ]]
