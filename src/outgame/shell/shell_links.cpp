/*
 * Lets a screen block the shell's input, listen for the end of a dialog, and send the player to
 * the shop. The functions keep no state between calls and look up the shell's components when they
 * need them. The two offers ask first, move to the shop only on a yes, and return the answer.
 */
#include "outgame/shell/shell_links.h"

#include "app/dialogs/common_dialog.h"
#include "app/input_guard.h"
#include "engine/scene/lookup.h"
#include "engine/ui/canvas.h"
#include "outgame/shell/base_home_view.h"
#include "outgame/shell/footer/footer_model.h"
#include "outgame/shop/shop_presenter.h"
#include "rules/text/text_manager.h"

#include <memory>

namespace Quor::ShellLinks {

Disposable BlockInput(Ref<CanvasGroup> content) {
    // The shell is looked up once, so the release reaches the same one that was blocked. Shell and
    // content are tested on both calls, since either may be absent.
    const auto setBlocked = [shell = FindComponent<BaseHomeView>(), content](bool isBlocked) {
        if (shell) {
            shell->SetTapBlock(isBlocked);
        }
        if (content) {
            content->BlocksRaycasts = !isBlocked;
        }
    };
    setBlocked(true);
    // The callback below captures this without using it, because the capture is what keeps the
    // taps blocked after the function returns.
    const auto taps = std::make_shared<Disposable>(InputGuard::BlockTaps());
    return Disposable([setBlocked, taps] { setBlocked(false); });
}

Stream<bool> OnDecisionOrScroll(const QuorDialogView& dialog) {
    // Needs the shell to be present, as the lookup is not tested here.
    return dialog.OnDecision().Merge(FindComponent<BaseHomeView>()->OnScroll.MapTo(false));
}

Task<bool> OfferGoldShop(std::string messageKey) {
    const bool agreed = co_await CommonDialog::ShowConfirmDialog(TextManager::Get("shop_deficit_gold_title"),
                                                                 TextManager::Get(messageKey), {}, Size::Small);
    if (agreed) {
        // Looked up after the answer, so no reference to the shell is held while the dialog is
        // open.
        const auto shell = FindComponent<BaseHomeView>();
        shell->MoveScroll(BaseHomeModel::GetIndexByObjectType(BaseHomeModel::ObjectType::Shop));
        shell->ShopUIPresenter->ScrollGoldShop();
    }
    co_return agreed;
}

Task<bool> AskForCrystals(bool isPaidOnly) {
    const char* titleKey = isPaidOnly ? "shop_deficit_paid_crystal_title" : "shop_deficit_crystal_title";
    const char* messageKey = isPaidOnly ? "shop_deficit_paid_crystal" : "shop_deficit_crystal";
    return CommonDialog::ShowHasCrystalDialog(TextManager::Get(titleKey), TextManager::Get(messageKey),
                                              /*isUseCrystal=*/true, {}, /*isModalClickable=*/true, Size::Small);
}

Task<bool> OfferCrystalShop() {
    // Uses the default of AskForCrystals, so the message is the one for crystals of either kind.
    const bool agreed = co_await AskForCrystals();
    if (agreed) {
        FindComponent<FooterModel>()->SelectShop();
        FindComponent<ShopPresenter>()->ScrollCrystalShop();
    }
    co_return agreed;
}

Task<> ShowCampaignFinish(CampaignUtility::CampaignType campaignType) {
    // Material campaigns have their own message; every other type shares the second one.
    const bool isMaterial = campaignType == CampaignUtility::CampaignType::Material;
    return CommonDialog::ShowCommonDialog(
        TextManager::Get("campaing_finished"),
        TextManager::Get(isMaterial ? "campaing_reduce_stopped_3" : "campaing_reduce_stopped_2"), Size::Small);
}

} // namespace Quor::ShellLinks
