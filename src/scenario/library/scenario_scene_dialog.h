#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "base/shared_list.h"
#include "framework/core/view_base.h"
#include "protocol/models/fwd.h"
#include "protocol/schema/scenarios.h"

namespace Quor {

class Button;
class Image;
class ScenarioAreaView;
class Text;
class Toggle;

/// One row of the story list. A tap plays its scene over the list.
class ScenarioContentView final : public Kestrel::ViewBase<> {
public:
    void InitializeScenario(const MasterData::Scenario& scenario, bool isUnlocked);

private:
    void OnCreate() override;
    void OnClickScenarioPanel();
    void ShowThumbnail();

    Ref<Node> _lock;
    Ref<Node> _playMark;
    Ref<Image> _thumbnail;
    Ref<Text> _numberText;
    Ref<Text> _scenarioText;
    Ref<Button> _scenarioPanelButton;
    FIELDS(_lock, _playMark, _thumbnail, _numberText, _scenarioText, _scenarioPanelButton)

    MasterData::Scenario _scenario;
};

struct ScenarioSceneDialogParameter : DialogParameterBase {
    SharedList<Shared<Server::Models::UserScenario>> UserScenarioDataList;
};

/// Lists the story's scenes, and those of events once one has been reached.
class ScenarioSceneDialogView final : public QuorDialogViewBase<ScenarioSceneDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/story/story_list_dialog";

private:
    enum class ScenarioType { Main, Event };

    void Initialize() override;
    void SetParameters(Shared<ScenarioSceneDialogParameter> param) override;
    Task<> OnOpen() override;

    bool IsUnLockScenario(const MasterData::Scenario& scenario) const;
    void SortScenariosIntoTabs();
    void ChangeScenarioType(ScenarioType type);
    void ChangeScenarioViewData();
    const std::vector<MasterData::Scenario>& GetCurrentSelectedScenarioList() const;

    Ref<ScenarioAreaView> _pager;
    Ref<Node> _scenarioContentArea;
    Ref<ScenarioContentView> _origin;
    Ref<ScrollView> _scrollRect;
    Ref<Toggle> _mainScenarioButton;
    Ref<Toggle> _eventScenarioButton;
    Ref<Node> _tabArea;
    FIELDS(_pager, _scenarioContentArea, _origin, _scrollRect, _mainScenarioButton, _eventScenarioButton, _tabArea)

    std::vector<MasterData::Scenario> _mainScenarioDataList;
    std::vector<MasterData::Scenario> _eventScenarioDataList;
    ScenarioType _currentSelectScenarioType = ScenarioType::Main;
    std::vector<Ref<ScenarioContentView>> _scenarioContentList;
};

} // namespace Quor
