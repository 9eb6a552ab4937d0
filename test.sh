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
[[ -f build/$preset/build.ninja ]] || cmake --preset "$preset" --log-level=WARNING
cmake --build --preset "$preset"

ctest --test-dir "build/$preset" --parallel "$(nproc)" --output-on-failure --tests-regex "${filter:-.}"
QUOR_BUILD=build/$preset pytest-3 -q --numprocesses "$(nproc)" -k "$filter" ||
    [[ $? == "$no_tests_collected" && -n $filter ]]
