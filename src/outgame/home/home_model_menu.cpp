/*
 * Opens the home menu, waits for one choice and starts the matching dialog or static handler of
 * the menu view. None of the chosen calls is awaited, so the next screen opens while the menu is
 * still closing. The set-up of the news board is here as well.
 */
#include "outgame/home/home_model.h"

#include "app/dialogs/custom_dialog.h"
#include "masterdata/queries/constants.h"
#include "outgame/home/dialogs/menu_dialog.h"
#include "persistence/stores/home_data_store.h"
#include "settings/news_board.h"

namespace Quor {

Task<> HomeModel::ShowMenuDialog() {
    const auto home = GetDataStore<HomeDataStore>();
    const auto menu = co_await CustomDialog<MenuDialogView>::Open(Share(MenuDialogParameter{
        .IsBadgeLoginBonus = home->IsBadgeLoginBonus.Value(), .IsBadgeManga = home->IsBadgeManga.Value()}));

    // The route runs on while the menu closes.
    switch (co_await menu->OnChoice()) {
    case MenuType::None:
        break;
    case MenuType::LoginBonus:
        ShowLoginBonusDialog(false);
        break;
    case MenuType::Comic:
        ShowComicDialog();
        break;
    case MenuType::Story:
        ShowStoryDialog();
        break;
    case MenuType::Help:
        MenuDialogView::OnClickSettingSupport();
        break;
    case MenuType::VeyrCrystal:
        MenuDialogView::OnClickSettingVeyrCrystal();
        break;
    case MenuType::Setting:
        ShowSettings();
        break;
    case MenuType::Contact:
        MenuDialogView::OnClickSupportInquiry();
        break;
    case MenuType::Account:
        ShowAccountDialog();
        break;
    }
    co_await menu->Close();
}

// Each call puts a new board in _news before starting its set-up, so whatever the former board
// held is no longer reached through _news.
Task<> HomeModel::SetUpWatchedNewsDataAsync() {
    _news = New<NewsBoard>(MasterUtility::GetConstString("Sabrette_info_url"), "news_dialog_title_text");
    return _news->SetUpWatchedNewsDataAsync();
}

} // namespace Quor
