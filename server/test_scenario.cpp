/*
 * Rereads a test's scenario file when its text changes, and counts requests against the failures
 * staged in it.
 */
#include "server/test_scenario.h"

#include "server/json_file.h"

namespace Quor::LocalServer {

const TestScenario& ScenarioWatcher::Current() {
    if (_path.empty() || !Files::Exists(_path)) {
        return _scenario;
    }
    // An empty file is one that the test is just writing.
    if (std::string text = Files::ReadText(_path); !text.empty() && text != _text) {
        _scenario = ReadJsonFile<TestScenario>(_path);
        // Kept only after the parse, so that a file that throws is tried again.
        _text = std::move(text);
        _matches.clear();
    }
    return _scenario;
}

std::optional<StagedFailure> ScenarioWatcher::TakeFailure(std::string_view address) {
    for (int place = 0; const StagedFailure& failure : Current().Failures) {
        const std::pair counter{place++, std::string(failure.EachAddress ? address : "")};
        if (!address.ends_with(failure.Path)) {
            continue;
        }
        // With `After` 2 and `Times` 1, the third match gives 0 and fails, and the fourth gives 1
        // and passes.
        const int failedBefore = _matches[counter]++ - failure.After;
        if (failedBefore >= 0 && (!failure.Times || failedBefore < *failure.Times)) {
            return failure;
        }
    }
    return std::nullopt;
}

} // namespace Quor::LocalServer
