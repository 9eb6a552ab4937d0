/*
 * Plays the chest openings of a draw one after another, then hands over to the results.
 * StartTreasureBox takes the prizes from the store, InitActive clears the stage, and a frame later
 * PlayTreasureBoxEffectDirector starts the chest for the next prize. Signals from that chest's
 * timeline reveal the prize and call ShowTreasureBoxButton, which loops back to InitActive or ends
 * in ShowResults. _currentItem marks the position in the list, and _cues holds the subscriptions
 * of the current step, so clearing it cancels whatever is still pending.
 */
#include "outgame/gacha/draw/treasure_box_view.h"

#include "engine/reactive/streams.h"
#include "engine/render/world/sprite_renderer.h"
#include "engine/scene/lookup.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/tables.h"
#include "masterdata/queries/weapons.h"
#include "outgame/equipment/equip_model.h"
#include "outgame/gacha/box_gacha_dialog.h"
#include "outgame/gacha/draw/treasure_box_result_icons_view.h"
#include "outgame/gacha/draw/treasure_box_timeline_object.h"
#include "outgame/gacha/panels/treasure_box_play_button_view.h"
#include "outgame/shell/base_home_view.h"
#include "persistence/stores/reply_stores.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/rarities.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"
#include "widgets/characters/special_move_stage.h"
#include "widgets/icons/treasure_box_icon_view.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(TreasureBoxView);

namespace {

namespace GachaCategory = LocalAppConst::GachaCategory;
namespace Rarity = LocalAppConst::Rarity;

// How long an agent's chest plays before the special move interrupts it, unless a skip brings the
// move on earlier.
constexpr double SpecialMoveDelay = 1.5;

// Veyra prizes use the Epic chests, and anything below Common is raised to Common, so that
// DirectorFor compares against a rarity that chests are made for.
int ChestRarity(int itemRarity) {
    return itemRarity == Rarity::Veyra ? Rarity::Epic : std::max(itemRarity, Rarity::Common);
}

/// A ten-shot and an agent gacha share the chests of the category before them.
int ChestCategory(int category) {
    // Subtracting 1 relies on the numbering of the categories: each of these four has to come
    // directly after the one whose chests it shares.
    switch (category) {
    case GachaCategory::SpecialTenShotGacha:
    case GachaCategory::PaidStoneTenShotGacha:
    case GachaCategory::EventTenShotGacha:
    case GachaCategory::VeyraGacha:
        return category - 1;
    default:
        return category;
    }
}

void PlayMusic(std::string_view constant) {
    SoundManager::Instance()->BGM()->PlayToMasterId(MasterUtility::GetConstInt(constant));
}

} // namespace

void TreasureBoxView::Initialize() {
    _skipButton->OnClick().Subscribe(this, [this] { SkipEffect(); });
    _allSkipButton->OnClick().Subscribe(this, [this] { AllSkipEffect(); });
}

void TreasureBoxView::SetParameters(Shared<TreasureBoxParameter> param) {
    _isFirstGacha = param->IsFirst && param->GachaCategory == GachaCategory::SpecialTenShotGacha;
    for (const Ref<TreasureBoxTimelineObject>& director : _directorList) {
        director->SetTimelineAudioClip();
    }
    StartTreasureBox();
    _iconView->SetEvent(true);
}

Task<> TreasureBoxView::OnOpen() {
    PlayMusic("bgm_gacha");
    co_await QuorDialogView::OnOpen();
    // The screens behind are switched off only after the base class has finished opening, and
    // OnClose brings them back before the base class starts closing.
    SetScreenCovered(true);
}

Task<> TreasureBoxView::OnClose() {
    SetScreenCovered(false);
    PlayMusic("bgm_home");
    co_await QuorDialogView::OnClose();
    // An agent that was won comes with no other reply.
    FindComponent<EquipModel>()->GetUserVeyraList();
}

void TreasureBoxView::OnHide() {
    // Drops the pending next-frame start, signals and timers, so that none of them acts on a
    // hidden dialog.
    _cues.Clear();
    _iconView->SetEvent(false);
}

void TreasureBoxView::SetScreenCovered(bool isCovered) const {
    if (const auto shell = FindComponent<BaseHomeView>()) {
        shell->SetActiveForMainCanvas(!isCovered);
    }
    if (const auto boxDialog = FindComponent<BoxGachaDialogView>(); boxDialog && IsBoxGacha()) {
        boxDialog->SetCamera(!isCovered);
    }
}

bool TreasureBoxView::IsBoxGacha() const {
    return _param->GachaCategory == GachaCategory::BoxEventGacha;
}

void TreasureBoxView::StartTreasureBox() {
    _gachaItemList = GetDataStore<GachaResultDataStore>()->PlayGachaResponse()->GachaItems;
    _currentItem = 0;
    // With 0 the second play button stays hidden on the results. AppearanceChangeGachaButton has
    // to supply the new count after this call and before the results appear.
    _maxCount = 0;
    InitActive();
}

/// Clears the stage for the next prize, which comes with the next frame.
void TreasureBoxView::InitActive() {
    IsEndEffect = false;
    _takesBackgroundTaps = false;
    InitDirectorRoot();
    _treasureBoxRoot->SetActive(true);
    _resultArea->SetActive(false);
    _resultIconsView->Hide();
    _descriptionPlate->SetActive(false);
    _skipButton->GetNode()->SetActive(true);
    _allSkipButton->GetNode()->SetActive(_gachaItemList.Count() > 1);
    // Subscribed after InitDirectorRoot, which clears _cues and would otherwise cancel this start
    // as well.
    _cues += Streams::NextFrame().Subscribe(this, [this] { PlayTreasureBoxEffectDirector(); });
}

void TreasureBoxView::InitDirectorRoot() {
    // Signals of the previous chest are cut off first; a late one could otherwise advance the list
    // a second time.
    _cues.Clear();
    _currentDirector = nullptr;
    _caption->SetActive(false);
    for (const Ref<TreasureBoxTimelineObject>& director : _directorList) {
        director->Initialize(_isFirstGacha);
    }
}

void TreasureBoxView::PlayTreasureBoxEffectDirector() {
    if (_gachaItemList.empty()) {
        return ShowResults();
    }
    // The index moves on before the chest plays, so it already names the next prize. With 3 prizes
    // it is 1 during the first chest and 3 during the last, where ShowTreasureBoxButton finds
    // nothing left and goes to the results.
    const Models::ItemObject& prize = *_gachaItemList[_currentItem++];
    _item = MasterUtility::GetItem(prize.ItemId);
    _isSkip = false;
    _currentDirector = _item.IsValid() ? DirectorFor(_item.Rarity()) : nullptr;
    // A prize without a valid item or a fitting chest gets no opening, and the list moves straight
    // on.
    if (!_currentDirector) {
        return ShowTreasureBoxButton();
    }

    _iconView->GachaRefreshIcon(MasterUtility::GetEquipment(prize.ItemId), _item, prize.ItemCount, AttributeOf(prize));
    // The listeners are attached before Play, so that a signal at the very start of the timeline
    // is not missed.
    _cues += _currentDirector->OnSignal("SetCharaIcon").Subscribe(this, [this] { RevealPrize(); });
    _cues += _currentDirector->OnSignal("ShowTreasureBoxButton").Subscribe(this, [this] { ShowTreasureBoxButton(); });
    if (IsAgent()) {
        _cues += Streams::Timer(SpecialMoveDelay).Subscribe(this, [this] { VeyraEffet(); });
    }
    _currentDirector->Play(_iconView->GetNode());
}

Ref<TreasureBoxTimelineObject> TreasureBoxView::DirectorFor(int itemRarity) const {
    std::vector<Ref<TreasureBoxTimelineObject>> candidates = _directorList;
    std::erase_if(candidates, [&](const auto& director) { return director->Rarity != ChestRarity(itemRarity); });
    // Categories matter only when several chests share the rarity. A sole match is used whatever
    // its Categorys say, but if none of several lists the category, the result is empty. If more
    // than one is still left, the first in _directorList wins.
    if (candidates.size() > 1) {
        std::erase_if(candidates, [&](const auto& director) {
            const std::vector<int> categories = MasterUtility::GetDelimitedIntList(director->Categorys);
            return std::ranges::count(categories, ChestCategory(_param->GachaCategory)) == 0;
        });
    }
    return candidates.empty() ? nullptr : candidates.front();
}

bool TreasureBoxView::IsAgent() const {
    return _item.Category() == LocalAppConst::ItemCategory::VeyraId;
}

void TreasureBoxView::RevealPrize() {
    _iconView->CharaIcon()->GetNode()->SetActive(IsAgent());
    const MasterData::Rarity rarity = MasterUtility::GetRarity(_item.Rarity());
    _rarityText->SetText(rarity.IsValid() ? TextManager::Get(rarity.Name()) : "");
    _nameText->SetText(TextManager::Get(_item.Name()));
    _discription->SetText(TextManager::Get(_item.Description()));
    _caption->SetActive(true);
}

/// Holds the chest shut while the agent shows its special move, once for each prize.
Task<> TreasureBoxView::VeyraEffet() {
    // Kept in a local because _currentDirector can change while the special move is awaited; the
    // chest that was paused has to be the one resumed.
    const Ref<TreasureBoxTimelineObject> director = _currentDirector;
    // Both the timer and the skip button lead here. The exchange marks the turn as used even when
    // the chest is already past its skip point, so whichever comes second returns at once.
    if (std::exchange(_isSkip, true) || director->GetIsSkipTime()) {
        co_return;
    }
    // Hidden during the special move, so that the player cannot leave for the results while this
    // chest is paused.
    _allSkipButton->GetNode()->SetActive(false);
    director->Pause(true);
    co_await SpecialMoveStage::Play(_item.Value1());
    director->Pause(false);
    _allSkipButton->GetNode()->SetActive(_gachaItemList.Count() > 1);
}

Task<> TreasureBoxView::SkipEffect() {
    const Ref<TreasureBoxTimelineObject> director = _currentDirector;
    // There is no chest between InitActive and the next frame, so a tap in that gap does nothing.
    if (!director) {
        co_return;
    }
    if (IsAgent()) {
        // An agent's special move is not skipped: it plays now if it has not had its turn, and the
        // jump follows.
        co_await VeyraEffet();
    }
    director->SkipEffect();
}

void TreasureBoxView::AllSkipEffect() {
    if (_currentDirector) {
        // Moving the index to the end makes ShowTreasureBoxButton choose the results over another
        // chest.
        _currentItem = _gachaItemList.Count();
        ShowTreasureBoxButton();
    }
}

void TreasureBoxView::ShowTreasureBoxButton() {
    if (_currentItem < _gachaItemList.Count()) {
        InitActive();
    } else {
        ShowResults();
    }
}

} // namespace Quor
