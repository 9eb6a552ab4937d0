#pragma once

#include "engine/engine.h"
#include "framework/core/initialization_guard.h"
#include "framework/core/presenter_base.h"

namespace Quor {

class NewsBoard;
class TitleModel;
class TitleView;

/// The title screen's actions, and the boot sequence up to a logged-in player.
class TitlePresenter final : public Kestrel::PresenterBase {
public:
    TitlePresenter();
    void Initialize() override;

private:
    // The screen: title_presenter.cpp.
    Task<> BindWhenReady();
    void BindButtons();
    void ShowCacheClearButton();
    Task<> OnClickStart();
    Task<> OnClickCacheClear();
    Task<> OnClickTakeover();
    static Task<> OnClickComicSite();
    Task<> OnClickDeleteUserData();
    Task<> DisplayAccountDeleteDialog();

    // The boot: title_presenter_boot.cpp. Each step gives false to stop on the title.
    Task<bool> Guarded(Task<bool> step);
    Task<bool> StartProc();
    Task<bool> SetupRemoteData();
    Task<bool> IsServerOpen();
    Task<bool> EnsureAccount();
    Task<bool> Login();
    static Task<bool> EnterGame();

    Ref<TitleModel> _model;
    Ref<TitleView> _view;
    FIELDS(_model, _view)

    InitializationGuard _initializing;
    Owned<NewsBoard> _news;
    /// The master data and the catalogue have been set up in this scene.
    bool _isSetupServerinfo = false;
};

} // namespace Quor
