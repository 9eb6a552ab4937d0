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
        _text = std::move(text);
    }
    return _scenario;
}

std::optional<StagedFailure> ScenarioWatcher::TakeFailure(std::string_view address) {
    for (StagedFailure& failure : Current().Failures) {
        if (!address.ends_with(failure.Path) || failure.Times == 0) {
            continue;
        }
        if (failure.Times) {
            --*failure.Times;
        }
        return failure;
    }
    return std::nullopt;
}

} // namespace Quor::LocalServer
