/*
 * Runs the dialog for special, daily and weekly packs. Rows for all three tabs are built together
 * from the reply held in the parameter, so changing tabs only switches areas on and off. While it
 * is open, a timer refreshes the remaining time and asks the opener for new packs once a renewal
 * has passed. The opener hands them back through RefreshDailyPackParameter, which rebuilds the
 * rows. The chosen tab is saved on closing and restored on the next opening.
 */
#include "outgame/shop/daily/daily_pack_dialog.h"

#include "engine/reactive/streams.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/controls/toggle.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/date_time_utility.h"
#include "masterdata/system_voice.h"
#include "persistence/quor_save_utility.h"
#include "persistence/save_keys.h"
#include "persistence/stores/api_access_data_store.h"
#include "protocol/models/shop.h"
#include "purchases/purchaser_manager.h"
#include "sound/sound_manager.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(DailyPackDialogView);

using LocalAppConst::ShopsType;

void DailyPackDialogView::Initialize() {
    PurchaserManager::Instance()->IsStoreBusy.Subscribe(this, [this](bool isBusy) { SetMask(isBusy); });
    for (int index = 0; const PackTab& tab : _tabs) {
        // Each handler captures its own number, so the order of _tabs has to match TabIndex.
        tab.Toggle->OnValueChanged().Subscribe(this, [this, tabIndex = static_cast<TabIndex>(index++)](bool isOn) {
            // The toggle that goes off reports a change as well, and that one is ignored.
            if (isOn) {
                SelectTab(tabIndex);
            }
        });
    }
}

void DailyPackDialogView::SetParameters(Shared<DailyPackDialogParameter> param) {
    const bool hasSpecialPacks = !PacksOf(TabIndex::Special).empty();
    _tabs.at(static_cast<int>(TabIndex::Special)).Toggle->GetNode()->SetActive(hasSpecialPacks);
    const auto stored = QuorSaveUtility::LoadOrDefault<DailyPackDialogData>(SaveKeys::DailyPackShopDialog);
    auto tab = static_cast<TabIndex>(stored.SelectedTab);
    // Weekly is kept, and Special only if it has packs. Anything else becomes Daily, including a
    // stored number that matches no tab.
    if (tab != TabIndex::Weekly && (tab != TabIndex::Special || !hasSpecialPacks)) {
        tab = TabIndex::Daily;
    }
    _tabs.at(static_cast<int>(tab)).Toggle->SetOn(true);
    // Called directly as well, since a toggle that is already on may report no change.
    SelectTab(tab);
    RefreshDailyPackContent();

    // Runs on unscaled time, so a changed time scale does not slow the check. Holding it in
    // _whileOpen ties it to this opening.
    _whileOpen += Streams::IntervalUnscaled(_updateIntervalTime).Subscribe(this, [this] {
        DispLastestTime();
        RefreshDailyPackList();
    });
}

Task<> DailyPackDialogView::OnOpen() {
    co_await QuorDialogViewBase::OnOpen();
    SoundManager::Instance()->PlaySystemVoice(SystemVoiceConstants::SystemVoiceType::ShopVoice);
}

Task<> DailyPackDialogView::OnClose() {
    QuorSaveUtility::Save(SaveKeys::DailyPackShopDialog, DailyPackDialogData{static_cast<int>(_selectedTab)});
    return QuorDialogViewBase::OnClose();
}

void DailyPackDialogView::SelectTab(TabIndex tab) {
    _selectedTab = tab;
    for (int index = 0; const PackTab& each : _tabs) {
        each.ContentArea->SetActive(index++ == static_cast<int>(tab));
    }
    ResetScroll(_scrollRect);
    DispLastestTime();
}

SharedList<ShopCatalogue::Pack> DailyPackDialogView::PacksOf(TabIndex tab) const {
    const Models::GetDailyPackListResponse& list = *_param->DailyPacks;
    if (tab == TabIndex::Special) {
        return list.SpecialShopPacks;
    }
    // Whatever is neither Special nor Daily is treated as Weekly.
    return tab == TabIndex::Daily ? list.DailyShopPacks : list.WeeklyShopPacks;
}

void DailyPackDialogView::RefreshDailyPackParameter(Shared<Models::GetDailyPackListResponse> dailyPacks) {
    // Changes the shared parameter itself, so everyone who holds it sees the new reply.
    _param->DailyPacks = std::move(dailyPacks);
    RefreshDailyPackContent();
}

void DailyPackDialogView::RefreshDailyPackContent() {
    // Old rows go first, because the calls below append to _contents and to the tabs' areas.
    ContentsDelete();
    CreateDailyPackListContents(TabIndex::Special, ShopsType::Special);
    CreateDailyPackListContents(TabIndex::Daily, ShopsType::Daily);
    CreateDailyPackListContents(TabIndex::Weekly, ShopsType::Weekly);
    DispLastestTime();
}

void DailyPackDialogView::CreateDailyPackListContents(TabIndex tab, ShopsType shopType) {
    for (const ShopCatalogue::Pack& pack : PacksOf(tab)) {
        const auto row = CloneWhileOpen(_dailyPackContentOrigin, _tabs.at(static_cast<int>(tab)).ContentArea);
        const DailyPackContent content{shopType, pack, row};
        row->GetNode()->SetActive(true);
        row->SetData(content, _param->DailyPacks->UserShopPacks);
        row->OnClickPackItemButton().Subscribe(
            this, [this, content](LocalAppConst::ShopPackType type) { OnClickPackButton(content, type); });
        _contents.push_back(content);
    }
}

void DailyPackDialogView::ContentsDelete() {
    // The exchange empties _contents before the first row is destroyed, so the list never holds a
    // destroyed row.
    for (const DailyPackContent& content : std::exchange(_contents, {})) {
        content.ContentView->GetNode()->SetActive(false);
        content.ContentView->GetNode()->Destroy();
    }
}

void DailyPackDialogView::StopAdRecoverTimeCount() {
    for (const DailyPackContent& content : _contents) {
        content.ContentView->SetStopAdRecoverTimeCount(true);
    }
}

bool DailyPackDialogView::IsNotTakenFreeDailyPack() const {
    return PacksOf(TabIndex::Daily).Any([this](const ShopCatalogue::Pack& pack) {
        const auto record = ShopCatalogue::RecordOf(*pack, _param->DailyPacks->UserShopPacks);
        // A pack counts if it has an ad allowance, the player has a record for it, and no recovery
        // time is running. A pack without a record does not count.
        return pack->AdsenseTimes != 0 && record && !ShopCatalogue::AdRecoveryTime(*pack, record);
    });
}

std::optional<DateTime> DailyPackDialogView::RenewalOf(TabIndex tab) const {
    // The server gives the next renewal as the packs' start. The rows' packs are asked, since the reply to a purchase
    // may already hold the next day's.
    const ShopsType shopType = tab == TabIndex::Daily ? ShopsType::Daily : ShopsType::Weekly;
    // The first row of a type speaks for all the packs of that type.
    const auto first = std::ranges::find(_contents, shopType, &DailyPackContent::ShopType);
    // Special packs have no renewal. They are refused here because the choice above would have
    // mapped them to Weekly.
    return tab == TabIndex::Special || first == _contents.end() ? std::nullopt : first->ShopPack->StartAt;
}

void DailyPackDialogView::DispLastestTime() {
    const std::optional<DateTime> renewal = RenewalOf(_selectedTab);
    const DateTime now = ServerClock().Now();
    _timeLimit->SetActive(renewal.has_value());
    // Once the renewal has passed, the last text stays until new packs arrive, so no negative time
    // is worked out.
    if (renewal && now <= *renewal) {
        _lastestText->SetText(DateTimeUtility::GetDailyQuestElapsedTimeText(now, *renewal));
    }
}

void DailyPackDialogView::RefreshDailyPackList() {
    const auto hasPassed = [this](TabIndex tab) {
        const std::optional<DateTime> renewal = RenewalOf(tab);
        return renewal && ServerClock().IsAfter(*renewal);
    };
    // TryBegin stands last so that the pause is not started unless a tab is due. The timer comes
    // back here at every tick, and nothing is sent while TryBegin refuses.
    if ((hasPassed(TabIndex::Daily) || hasPassed(TabIndex::Weekly)) && _renewalPause.TryBegin()) {
        _param->OnChangeDailyPack.Send(); // One reply renews both.
    }
}

} // namespace Quor
