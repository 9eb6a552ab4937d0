#!/usr/bin/env bash
# Installs what is missing, builds, and runs the tests under the sanitizers.
#   ./test.sh [filter]    only the test programs (folders of tests/) and Python files whose names contain the filter
# PRESET=dev skips the sanitizers and builds sooner.
set -euo pipefail
shopt -s nullglob
cd -P "$(dirname "$0")"
preset=${PRESET:-debug}
filter=${1:-}

tools/install-packages.sh
# A folder that was moved or copied is configured afresh.
fresh=()
grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "build/$preset/CMakeCache.txt" || fresh=(--fresh)
cmake --preset "$preset" --log-level=WARNING "${fresh[@]}"
tests=(--test-dir "build/$preset" --tests-regex "${filter:-.}")
readarray -t programs < <(ctest "${tests[@]}" --show-only | sed -n 's/^ *Test *#.*: /test-/p')
journeys=(tests/journeys/test_*"$filter"*.py)
scripts=(tests/packer/test_*"$filter"*.py "${journeys[@]}")
if ((${#programs[@]} + ${#scripts[@]} == 0)); then
    echo "No test has a name with '$filter' in it." >&2
    exit 1
fi

targets=("${programs[@]}")
((${#journeys[@]} == 0)) || targets+=(quor quor-server quor-drive)
((${#targets[@]} == 0)) || cmake --build --preset "$preset" --target "${targets[@]}"
((${#programs[@]} == 0)) || ctest "${tests[@]}" --parallel "$(nproc)" --output-on-failure
((${#scripts[@]} == 0)) || QUOR_BUILD=build/$preset pytest-3 -q --numprocesses "$(nproc)" "${scripts[@]}"
