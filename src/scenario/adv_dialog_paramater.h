#pragma once

#include "framework/dialogs/dialog_parameter.h"
#include "protocol/schema/scenarios.h"

namespace Quor {

/// The scene to play: its row or, without one, its id.
struct AdvDialogParamater : Kestrel::DialogParameterBase {
    AdvDialogParamater() = default;
    explicit AdvDialogParamater(const MasterData::Scenario& scenario)
        : Scenario(scenario), ScenarioId(scenario.Id()), ScriptFileName(scenario.Script()) {}

    void SetupForDebug(std::string fileName) {
        ScriptFileName = std::move(fileName);
        IsDebug = true;
    }

    MasterData::Scenario Scenario;
    int ScenarioId = 0;
    std::string ScriptFileName;
    bool IsDebug = false;
};

} // namespace Quor
