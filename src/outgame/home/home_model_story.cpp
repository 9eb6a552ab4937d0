/*
 * Opens the story and comic lists and keeps the comic badge up to date. Both lists are fetched
 * before their dialog opens, and a failed fetch opens nothing. For comics, ReadComics collects the
 * ids viewed while the dialog is up, and ShowComicDialog then reports them one by one through
 * RequestViweComic.
 */
#include "outgame/home/home_model.h"

#include "app/dialogs/custom_dialog.h"
#include "framework/core/events.h"
#include "network/endpoints/comic.h"
#include "network/endpoints/home.h"
#include "persistence/stores/home_data_store.h"
#include "scenario/adv_dialog_presenter.h"
#include "scenario/comics/comic_select_dialog.h"
#include "scenario/library/scenario_scene_dialog.h"

#include <algorithm>

namespace Quor {

Task<> HomeModel::ShowStoryDialog() {
    const auto [response, ok] = co_await CallApi(Server::Home::HomeGetScenarioListPost);
    if (!ok) {
        co_return;
    }
    UpdateScenarioDataList(response.Data);
    const auto dialog = co_await CustomDialog<ScenarioSceneDialogView>::Open(
        Share(ScenarioSceneDialogParameter{.UserScenarioDataList = response.Data->UserScenarios}));
    // The open and close signals come as a pair around the dialog. A failed request returns
    // earlier and sends neither.
    OnOpenScenario.Send();
    co_await dialog->OnClickClose();
    OnCloseScenario.Send();
    co_await dialog->Close();
}

/// What was read is reported once the list has closed. A report that fails leaves its comic new.
Task<> HomeModel::ShowComicDialog() {
    const auto [response, ok] = co_await CallApi(Server::Comic::ComicGetComicListPost);
    if (!ok) {
        co_return;
    }
    UpdateUserComicList(response.Data->UserComics);
    for (const int comicId : co_await ReadComics()) {
        co_await RequestViweComic(comicId);
    }
    // Set after the reports, since each successful one updates a comic through UpdateUserComic and
    // so can change the answer.
    GetDataStore<HomeDataStore>()->SetIsBadgeManga(ComicSelectDialogView::IsHaveNewComic());
}

// Duplicates are dropped and the order is kept: viewing 4, 7 and 4 again gives 4, 7, so each comic
// is reported once.
Task<std::vector<int>> HomeModel::ReadComics() {
    // Shared because the callback is handed to the dialog and keeps its own hold on the list.
    const auto readIds = std::make_shared<std::vector<int>>();
    const auto alreadyReadComic = [readIds](int comicId) {
        if (std::ranges::count(*readIds, comicId) == 0) {
            readIds->push_back(comicId);
        }
    };
    const auto dialog = co_await CustomDialog<ComicSelectDialogView>::Open(
        Share(ComicSelectDialogParameter{.ViewComicRequest = alreadyReadComic}));
    IsShowCharaAction.Send(false);
    co_await dialog->OnClickClose();
    IsShowCharaAction.Send(true);
    co_await dialog->Close();
    co_return *readIds;
}

Task<> HomeModel::RequestViweComic(int comicId) {
    const auto [response, ok] = co_await CallApi(Server::Comic::ComicViewComicPost, {.ComicId = comicId});
    if (ok) {
        UpdateUserComic(response.Data->UserComic);
    }
}

Task<> HomeModel::ShowTestAdvDialog() {
    return Kestrel::Events::GetReference<AdvDialogPresenter>()->PlayTestAdv();
}

} // namespace Quor
