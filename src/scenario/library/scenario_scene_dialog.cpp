#include "scenario/library/scenario_scene_dialog.h"

#include "app/assets/background_sprite_loader.h"
#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/controls/toggle.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "framework/core/events.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/tables.h"
#include "masterdata/system_voice.h"
#include "protocol/models/home.h"
#include "rules/text/text_manager.h"
#include "scenario/adv_dialog_presenter.h"
#include "scenario/library/scenario_area.h"
#include "sound/sound_manager.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(ScenarioContentView);
REGISTER_COMPONENT(ScenarioSceneDialogView);

using MasterData::Scenario;

void ScenarioContentView::OnCreate() {
    ViewBase::OnCreate();
    _scenarioPanelButton->OnClick().Subscribe(this, [this] { OnClickScenarioPanel(); });
}

void ScenarioContentView::InitializeScenario(const Scenario& scenario, bool isUnlocked) {
    _scenario = scenario;
    _numberText->SetText(TextManager::Format("story_number_format", scenario.OrderId()));
    _scenarioText->SetText(TextManager::Get(isUnlocked ? scenario.Name() : "story_title_N0_pre"));
    _lock->SetActive(!isUnlocked);
    _playMark->SetActive(isUnlocked);
    _scenarioPanelButton->Interactable = isUnlocked;
    ShowThumbnail();
}

/// The resource image whose key is the script's name, if there is one.
void ScenarioContentView::ShowThumbnail() {
    GameManager::BgLoader().GetBackgroundByResourceImages(_thumbnail, _scenario.Script());
}

void ScenarioContentView::OnClickScenarioPanel() {
    Kestrel::Events::GetReference<AdvDialogPresenter>()->PlayScenarioAdv(AdvDialogParamater(_scenario));
}

void ScenarioSceneDialogView::Initialize() {
    const auto bindTab = [this](Ref<Toggle> tab, ScenarioType type) {
        tab->OnValueChanged().Filter([](bool isOn) { return isOn; }).Subscribe(this, [=, this] {
            ChangeScenarioType(type);
        });
    };
    bindTab(_mainScenarioButton, ScenarioType::Main);
    bindTab(_eventScenarioButton, ScenarioType::Event);
    _pager->OnChangePage().Subscribe(this, [this] { ChangeScenarioViewData(); });
}

void ScenarioSceneDialogView::SetParameters(Shared<ScenarioSceneDialogParameter> param) {
    SortScenariosIntoTabs();
    _tabArea->SetActive(!_eventScenarioDataList.empty());
    ResetScroll(_scrollRect);
    _scenarioContentList.clear();
    for (int slots = MasterUtility::GetConstInt("view_scenario_list"); slots > 0; --slots) {
        _scenarioContentList.push_back(CloneWhileOpen(_origin, _scenarioContentArea));
    }
    ChangeScenarioType(_currentSelectScenarioType);
}

Task<> ScenarioSceneDialogView::OnOpen() {
    co_await QuorDialogViewBase::OnOpen();
    SoundManager::Instance()->PlaySystemVoice(SystemVoiceConstants::SystemVoiceType::ScenarioVoice);
}

bool ScenarioSceneDialogView::IsUnLockScenario(const Scenario& scenario) const {
    const auto progress = _param->UserScenarioDataList.Find([&](const auto& record) {
        return record->Attribute == scenario.Attribute() && record->GroupId == scenario.GroupId();
    });
    return progress && progress->MaxOrderId >= scenario.OrderId();
}

/// The main story shows its locked scenes too.
void ScenarioSceneDialogView::SortScenariosIntoTabs() {
    _mainScenarioDataList.clear();
    _eventScenarioDataList.clear();
    std::vector<Scenario> scenarios = MasterUtility::GetTable<MasterData::Scenarios>().ToList();
    std::ranges::stable_sort(scenarios, {}, &Scenario::OrderId);
    for (const Scenario& scenario : scenarios) {
        if (scenario.EventManagementId() == 0) {
            _mainScenarioDataList.push_back(scenario);
        } else if (IsUnLockScenario(scenario)) {
            _eventScenarioDataList.push_back(scenario);
        }
    }
}

const std::vector<Scenario>& ScenarioSceneDialogView::GetCurrentSelectedScenarioList() const {
    return _currentSelectScenarioType == ScenarioType::Main ? _mainScenarioDataList : _eventScenarioDataList;
}

void ScenarioSceneDialogView::ChangeScenarioType(ScenarioType type) {
    _currentSelectScenarioType = type;
    _pager->SetScenarioAreaData(static_cast<int>(GetCurrentSelectedScenarioList().size()),
                                static_cast<int>(_scenarioContentList.size()));
}

void ScenarioSceneDialogView::ChangeScenarioViewData() {
    const std::vector<Scenario>& scenarios = GetCurrentSelectedScenarioList();
    std::size_t index = _pager->FirstIndex();
    for (const Ref<ScenarioContentView>& slot : _scenarioContentList) {
        slot->GetNode()->SetActive(index < scenarios.size());
        if (index < scenarios.size()) {
            slot->InitializeScenario(scenarios[index], IsUnLockScenario(scenarios[index]));
        }
        ++index;
    }
}

} // namespace Quor
