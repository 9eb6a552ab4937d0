/*
 * Runs the screen on which the player is asked about the download and watches it. DownloadScene
 * waits until the presenter is ready, fades in and then starts Run. The presenter sets up the
 * model, passes its three published values on to the view, and in Run goes from the question
 * through the download to the title scene. The view only turns numbers into texts and the length
 * of the bar.
 */
#include "app/dialogs/common_dialog.h"
#include "app/fade/fade_manager.h"
#include "app/game_manager.h"
#include "app/scenes/quor_scene_base.h"
#include "base/files.h"
#include "base/log.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "framework/assets/remote_asset_utility.h"
#include "framework/core/view_base.h"
#include "rules/text/text_manager.h"
#include "settings/performance_manager.h"
#include "sound/sound_manager.h"
#include "title/download/download_model.h"

namespace Quor {
namespace {

// 1 << 20 is 1048576.
constexpr double BytesPerMebibyte = 1 << 20;
constexpr double SecondsOnFullBar = 1;

std::string NumberText(std::string_view key, double value) {
    // Formatted twice: the number takes its form from one text entry, and the result is then put
    // into the text of the given key.
    return TextManager::Format(key, ToText(value, TextManager::Get("download_size_format")));
}

} // namespace

/// The download's bar and its three numbers.
class DownloadView final : public Kestrel::ViewBase<float> {
public:
    void Refresh(const float& progress) override {
        _progressBar->SetFillAmount(progress);
        // The model's progress runs from 0 to 1, so 0.625 is shown as 62.5 before rounding by the
        // format.
        _assetProgressText->SetText(NumberText("download_size_percent", progress * 100));
    }

    void SetDownloadAssetSize(double bytes) {
        _assetDownloadSizeText->SetText(NumberText("download_mb", bytes / BytesPerMebibyte));
    }

    void SetDownloadAssetCount(int finished, int total) {
        _assetDownloadCountText->SetText(TextManager::Format("download_item_count", finished, total));
    }

private:
    Ref<Image> _progressBar;
    Ref<Text> _assetDownloadSizeText;
    Ref<Text> _assetDownloadCountText;
    Ref<Text> _assetProgressText;
    FIELDS(_progressBar, _assetDownloadSizeText, _assetDownloadCountText, _assetProgressText)
};

/// Asks about the download and runs it. Every way out leads to the title.
class DownloadPresenter final : public Kestrel::PresenterBase {
public:
    void Initialize() override {
        // Comes before the subscriptions, so that the total shown beside the count is already
        // known.
        _model->SetupDownload();
        _model->Progress.Subscribe(this, [this](float progress) { _view->Refresh(progress); });
        _model->FinishDownloadAssetSize.Subscribe(this, [this](double bytes) { _view->SetDownloadAssetSize(bytes); });
        _model->FinishDownloadAssetCount.Subscribe(
            this, [this](int count) { _view->SetDownloadAssetCount(count, _model->DownloadAssetsTotalCount()); });
        // Set last, because DownloadScene waits for it before fading in and calling Run.
        IsInitialized = true;
    }

    Task<> Run() {
        // A refusal skips the download and goes straight to the scene change below.
        if (co_await ShowDownloadConfirmDialog()) {
            if (co_await _model->DownloadAssets()) {
                // Leaves the full bar in view for a moment before the scene changes.
                co_await Delay(SecondsOnFullBar);
            } else {
                // Done before the dialog, so the catalog is gone even if the player closes the
                // game while the message is showing.
                ForgetCatalog();
                co_await CommonDialog::ShowErrorDialog(TextManager::Get("asset_download_error_dialog_title_text"),
                                                       TextManager::Get("asset_download_error_dialog_message_text"));
            }
        }
        GameManager::ChangeScene(SceneName::Title);
    }

private:
    /// It may be what is wrong, and then every later download would fail too. The title fetches it anew.
    static void ForgetCatalog() {
        try {
            Kestrel::RemoteAssetUtility::DeleteCatalogFile();
        } catch (const FileError& error) {
            // Only logged: if the error left this function, Run would end without the dialog and
            // without reaching the title.
            Log::Warning(error.what());
        }
    }

    Task<bool> ShowDownloadConfirmDialog() const {
        // 1572864 bytes are 1.5 mebibytes, which the format below shows with two decimals as 1.50.
        const double mebibytes = static_cast<double>(_model->TotalByte()) / BytesPerMebibyte;
        return CommonDialog::Ask(Share(CommonDialogParameter{
            .Title = TextManager::Get("asset_download_check_dialog_title_text"),
            .Message = TextManager::Format("asset_download_check_dialog_message_text", ToText(mebibytes, "#0.00")),
            .NegativeButtonText = TextManager::Get("common_dialog_negative_button_text"),
            .PositiveButtonText = TextManager::Get("common_dialog_positive_button_text"),
        }));
    }

    Ref<DownloadView> _view;
    Ref<DownloadModel> _model;
    FIELDS(_view, _model)
};

/// The stop between title and home at which missing assets are downloaded.
class DownloadScene final : public QuorSceneBase {
    Routine OnStart() override {
        PerformanceManager::Instance()->ReSetGraphicSetting();
        SoundManager::Instance()->BGM()->Play(SoundDefine::BGMType::Home);
        // The presenter's Initialize may not have run yet when this routine starts.
        co_await WaitUntil([this] { return _presenter->IsInitialized; });
        co_await FadeManager::Instance()->FadeIn();
        // Not awaited: the routine ends here while the question and the download go on in their
        // own task.
        _presenter->Run();
    }

    Ref<DownloadPresenter> _presenter;
    FIELDS(_presenter)
};

REGISTER_COMPONENT(DownloadView);
REGISTER_COMPONENT(DownloadPresenter);
REGISTER_COMPONENT(DownloadScene);

} // namespace Quor
