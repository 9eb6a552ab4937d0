/*
 * Presents an agent for unlocking and works out whether the player can pay. SetParameters fills
 * the texts and settles _isEnough and _isCrystal, which the opener can read along with the answer,
 * so both are valid only after it has run. The portrait waits for OnOpen.
 */
#include "outgame/characters/chara_unlock_dialog.h"

#include "app/controls/item_rows.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/agents.h"
#include "outgame/characters/chara_price_view.h"
#include "protocol/schema/veyras.h"
#include "rules/queries/player_holdings.h"
#include "rules/queries/texts.h"
#include "widgets/characters/character_texture_view.h"

namespace Quor {

REGISTER_COMPONENT(CharaUnlockDialogView);

namespace {

// Crystals and gold are read as currency balances, with the flag choosing gold; other ids are
// counted as items.
std::int64_t HeldCount(int itemId) {
    if (Utility::IsCurrencyCrystal(itemId) || Utility::IsCurrencyGold(itemId)) {
        return MasterUtility::GetCurrency(Utility::IsCurrencyGold(itemId));
    }
    return Utility::GetItemCount(itemId);
}

} // namespace

Stream<bool> CharaUnlockDialogView::OnAnswer() const {
    return YesOrNo(_unlockButton->OnClick());
}

void CharaUnlockDialogView::SetParameters(Shared<CharaUnlockDialogParameter> param) {
    const MasterData::Veyra veyra = MasterUtility::GetVeyra(param->CharacterId);
    // Kept hidden until OnOpen shows it after the base class has finished opening.
    _characterTexture->Hide();
    _unlockCharacterNameText->SetText(VeyraExtensions::GetName(veyra));
    _price->SetPriceText(veyra);

    const int itemId = veyra.RequirePriceType();
    // Item 0 is real money, which has no balance to compare, so it counts as enough. Otherwise an
    // exact match suffices: 300 held pays a price of 300.
    _isEnough = itemId == 0 || HeldCount(itemId) >= veyra.RequirePriceValue();
    _isCrystal = Utility::IsCurrencyCrystal(itemId);
    _useCrystalArea->SetActive(_isCrystal);
    if (_isCrystal) {
        ShowCrystalUse(*_useFreeCrystalContent, *_usePremiumCrystalContent, veyra.RequirePriceValue(),
                       Utility::IsPaidCrystal(itemId));
    }
}

Task<> CharaUnlockDialogView::OnOpen() {
    co_await QuorDialogViewBase::OnOpen();
    _characterTexture->Show();
    _characterTexture->LoadCharacter(_param->CharacterId, true);
}

} // namespace Quor
