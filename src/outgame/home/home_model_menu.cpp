#include "outgame/home/home_model.h"

#include "app/dialogs/custom_dialog.h"
#include "app/text/text_manager.h"
#include "network/web_address.h"
#include "outgame/home/dialogs/menu_dialog.h"
#include "persistence/stores/home_data_store.h"
#include "settings/web_view_dialog.h"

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

std::string HomeModel::GetNewsURL() {
    return WebAddress::OfConstant("Sabrette_info_url");
}

Task<> HomeModel::SetUpWatchedNewsDataAsync() {
    _localWatchedNewsData = LocalWatchedNewsData::LoadWatchedNewsData();
    co_await _localWatchedNewsData.CheckCurrentNewsId(GetNewsURL());
    _isNewsBatch.Set(!_localWatchedNewsData.IsWatchedAllNews());
}

Task<> HomeModel::ShowNewsDialog() {
    _localWatchedNewsData.SaveWatchedNewsData();
    _isNewsBatch.Set(false);
    const auto parameter = MakeShared<NewsWebViewDialogParameter>();
    parameter->Title = TextManager::Get("news_dialog_title_text");
    parameter->Url = GetNewsURL();
    return CustomDialog<NewsWebViewDialogView>::Show(parameter);
}

} // namespace Quor
