// For script writers: the scene "AdvViewer" lists the scripts, and the scene "Adv" plays the one that is chosen. Both
// need the master data, so go to the first by the button "stories" of the test scene tests/app/dialogs.

#include "engine/assets/content.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/dropdown.h"
#include "engine/ui/controls/text_input.h"
#include "framework/core/scene_base.h"
#include "scenario/adv_dialog_presenter.h"

#include <algorithm>
#include <filesystem>

namespace Quor {
namespace {

constexpr std::string_view ScriptFolderPath = "scenarios";
constexpr std::string_view ScriptExtension = ".txt";

std::string chosenScript;

std::vector<std::string> GetAllScriptFileName() {
    std::vector<std::string> names;
    for (const std::filesystem::path file : Content::List(ScriptFolderPath)) {
        if (file.extension() == ScriptExtension) {
            names.push_back(file.stem());
        }
    }
    return names;
}

/// Starts the script that is picked from the list, or the one whose name is typed.
class AdvViewerPresenter final : public Kestrel::PresenterBase {
    void Initialize() override { IsInitialized = true; }

    void OnInitializedScene() override {
        _scenarioDropDown->SetOptions(GetAllScriptFileName());
        _scenarioDropDown->OnValueChanged().Subscribe(
            this, [this](int index) { _selectedName = _scenarioDropDown->Options().at(index); });
        _startAdvButtonUseDropDown->OnClick().Subscribe(this, [this] { PlayScenario(_selectedName); });
        _startAdvButtonUseInputText->OnClick().Subscribe(this, [this] { PlayScenario(_fileNameText->GetText()); });
    }

    void PlayScenario(const std::string& fileName) {
        if (std::ranges::count(_scenarioDropDown->Options(), fileName) > 0) {
            chosenScript = fileName;
            _sceneBase->ChangeScene("Adv");
        }
    }

    Ref<Kestrel::SceneBase> _sceneBase;
    Ref<Dropdown> _scenarioDropDown;
    Ref<TextInput> _fileNameText;
    Ref<Button> _startAdvButtonUseDropDown;
    Ref<Button> _startAdvButtonUseInputText;
    FIELDS(_sceneBase, _scenarioDropDown, _fileNameText, _startAdvButtonUseDropDown, _startAdvButtonUseInputText)

    std::string _selectedName;
};

/// Plays the chosen script, and goes back to the viewer.
class AdvScenePresenter final : public Kestrel::PresenterBase {
    void Initialize() override { IsInitialized = true; }
    void OnInitializedScene() override { PlayAndReturn(); }

    Task<> PlayAndReturn() {
        co_await _storyPlayer->Play(chosenScript);
        _sceneBase->ChangeScene("AdvViewer");
    }

    Ref<Kestrel::SceneBase> _sceneBase;
    Ref<AdvDialogPresenter> _storyPlayer;
    FIELDS(_sceneBase, _storyPlayer)
};

} // namespace

REGISTER_COMPONENT(AdvViewerPresenter);
REGISTER_COMPONENT(AdvScenePresenter);

} // namespace Quor
