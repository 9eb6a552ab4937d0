/*
 * Ends the tutorial: reports it to the server, shows the farewell step and sends the player to the
 * next scene. ShowEndTutorialDialog leads, and AnnounceNextScene picks Download or Title by what
 * IsDownloadAssetBundle finds. EndTutorial clears the flag that the other methods test, so
 * whatever needs the current step has to happen before it.
 */
#include "tutorial/tutorial_sequence.h"

#include "app/dialogs/common_dialog.h"
#include "app/game_manager.h"
#include "app/services/adjust_manager.h"
#include "framework/assets/remote_asset_utility.h"
#include "network/api.h"
#include "rules/text/text_manager.h"
#include "tutorial/tutorial_model.h"
#include "tutorial/tutorial_view.h"

namespace Quor {
namespace {

using Kestrel::RemoteAssetUtility;
using Kestrel::Network::Api;

constexpr double FarewellSeconds = 1;

/// Nothing when the catalogue could not be fetched.
Task<std::optional<bool>> IsDownloadAssetBundle() {
    const bool isCatalogStale = Api::ServerAssetBundleVersionHash != Api::ClientAssetBundleVersionHash;
    // The new catalogue must be here before it is loaded and sizes are worked out from it.
    if (isCatalogStale && !co_await RemoteAssetUtility::DownloadCatalog()) {
        co_return std::nullopt;
    }
    co_await RemoteAssetUtility::LoadCatalogAsync();
    // A stale catalogue counts as a download by itself, and the size is then not calculated.
    co_return isCatalogStale || RemoteAssetUtility::CalculateDownloadSize(RemoteAssetUtility::RemoteAssetKeys) > 0;
}

/// Tells the player what comes next, and gives the scene for it.
Task<SceneName> AnnounceNextScene() {
    const std::optional<bool> needsDownload = co_await IsDownloadAssetBundle();
    // The optional is compared with true and false on purpose, since an optional that holds false
    // still tests as set. An empty one matches neither, so the player goes to Title without a
    // notice.
    if (needsDownload == true) {
        co_await CommonDialog::ShowNoticeDialog(TextManager::Get("end_tutorial_title"),
                                                TextManager::Get("end_tutorial"), Size::Small);
        co_return SceneName::Download;
    }
    if (needsDownload == false) {
        co_await CommonDialog::ShowNoticeDialog(TextManager::Get("tutorial_end_asset_dl_empty_title"),
                                                TextManager::Get("tutorial_end_asset_dl_empty_text"), Size::Small);
    }
    co_return SceneName::Title;
}

} // namespace

Task<> TutorialSequence::RequestEndTutorial() {
    if (_isPlayTutorial && co_await _model->SetUserTutorial()) {
        SaveTutorialType(TutorialType::End);
        AdjustManager::Instance()->TrackEvent(EventConstants::TutorialClear);
    }
}

Routine TutorialSequence::ShowEndTutorialDialog() {
    // Awaited directly, because StartNextTutorial would stop _opening, which is this very routine.
    co_await OpenNextTutorial(TutorialType::EndTutorialText);
    _view->SetActiveRaycastObject(true);
    co_await Delay(FarewellSeconds);
    // Must precede EndTutorial, after which CurrentContent finds nothing to close.
    CloseCurrentTutorial();
    EndTutorial();

    const SceneName next = co_await AnnounceNextScene();
    GameManager::ChangeScene(next);
    // The blocker stays up until Home is left, so no button there can be tapped during the change.
    co_await WaitUntil([] { return GameManager::GetCurrentSceneName() != SceneName::Home; });
    _view->SetActiveRaycastObject(false);
}

void TutorialSequence::EndTutorial() {
    _isPlayTutorial = false;
    _currentTutorialType = TutorialType::End;
    SaveTutorialType(TutorialType::End);
}

} // namespace Quor
