/*
 * Lets the player fill a two-place party by tapping roster icons or take-off buttons. Both routes
 * run through OnClickOwnedIcon, which edits the Party in the dialog's parameter by way of Seat and
 * then redraws the changed place and the roster marks. The parameter is the record of the choice,
 * and the places only mirror it. Texts and icons are drawn when the parameter arrives, while the
 * models load only after the base opening has finished.
 */
#include "outgame/characters/deck_dialog.h"

#include "app/dialogs/common_dialog.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/agents.h"
#include "masterdata/system_voice.h"
#include "outgame/characters/agent_texts.h"
#include "outgame/characters/chara_roster_view.h"
#include "protocol/schema/veyras.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"
#include "widgets/balloon_tip_view.h"
#include "widgets/characters/chara_release_effect.h"
#include "widgets/characters/character_texture_view.h"
#include "widgets/icons/chara_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(DeckPlaceView);
REGISTER_COMPONENT(DeckDialogView);

namespace {

// Matches the place numbers that Deck::PlaceOf gives; Seat takes any other number as the sub
// place.
constexpr int LeaderPlace = 1;
// Doubles as the content of an empty place, so PlaceOf(Nobody) finds a free one.
constexpr int Nobody = 0;

} // namespace

void DeckPlaceView::Refresh(int veyraId) {
    _veyraId = veyraId;
    const bool isTaken = veyraId > Nobody;
    // The old model goes at once and stays hidden until LoadModel runs, so a caller has to follow
    // up with that.
    _characterTexture->Hide();
    _notSetObject->SetActive(!isTaken);
    TakeOffButton->Interactable = isTaken;
    ChapterBuffIcon->SetIconActive(veyraId);
    if (!isTaken) {
        for (const Ref<Text>& text : {_nameText, _attackCountText, _hpCountText}) {
            text->SetText(TextManager::Get("no_status"));
        }
        return;
    }
    _nameText->SetText(VeyraExtensions::GetName(MasterUtility::GetVeyra(veyraId)));
    _attackCountText->SetText(
        std::to_string(CharacterUtility::GetUserVeyraTotalAttack(veyraId, WeaponTakeType::Higher)));
    _hpCountText->SetText(std::to_string(CharacterUtility::GetUserVeyraTotalHp(veyraId)));
}

Task<> DeckPlaceView::LoadModel() {
    if (_veyraId > Nobody) {
        co_await _characterTexture->LoadCharacter(_veyraId);
    }
    // The agent may have been taken off during the load.
    if (_veyraId > Nobody) {
        _characterTexture->Show();
    }
}

void DeckDialogView::Initialize() {
    BindPlace(_charaInfo1, &EquipModel::Deck::Leader);
    BindPlace(_charaInfo2, &EquipModel::Deck::Sub);
    _roster->OnClickIcon.Subscribe(this, [this](int veyraId) {
        if (CharacterUtility::GetUserVeyra(veyraId)) {
            OnClickOwnedIcon(veyraId);
        } else {
            OnClickLockedIcon(veyraId);
        }
    });
    _charaReleaseEffect->Initialize();
}

void DeckDialogView::BindPlace(Ref<DeckPlaceView> place, int EquipModel::Deck::* member) {
    // The member is read at the tap, not at binding, so the handler acts on whoever holds the
    // place by then. That agent is seated, so the call empties the place.
    place->TakeOffButton->OnClick().Subscribe(this, [this, member] { OnClickOwnedIcon(_param->Party.*member); });
    place->ChapterBuffIcon->OnClickChapterBuffIconButton().Subscribe(this, [this, place, member] {
        if (const std::string text = AgentTexts::ChapterBuff(_param->Party.*member); !text.empty()) {
            _chapterBuffBalloonTip->Show(text, place->ChapterBuffIcon->GetNode()->Position(),
                                         _chapterBuffRelativePosition, BalloonTipView::TailPosition::Left);
        }
    });
}

void DeckDialogView::SetParameters(Shared<DeckDialogParameter> param) {
    _charaInfo1->Refresh(param->Party.Leader);
    _charaInfo2->Refresh(param->Party.Sub);
    _roster->CreateVeyraIcons();
    RefreshFocus();
}

Task<> DeckDialogView::OnOpen() {
    co_await QuorDialogViewBase::OnOpen();
    SoundManager::Instance()->PlaySystemVoice(SystemVoiceConstants::SystemVoiceType::DeckSelectVoice);
    co_await _charaInfo1->LoadModel();
    co_await _charaInfo2->LoadModel();
    // Switched on only after both models have loaded, and off again in OnHide.
    _charaReleaseEffect->GetNode()->SetActive(true);
}

void DeckDialogView::OnHide() {
    _roster->ClearContents();
    _charaReleaseEffect->GetNode()->SetActive(false);
}

void DeckDialogView::OnClickOwnedIcon(int veyraId) {
    // With leader 7 and an empty sub, a tap on 7 finds place 1 and clears it, while a tap on 9
    // finds no place, then the free place 2, and sits there. With both places taken, a tap on a
    // third agent does nothing.
    if (const int place = _param->Party.PlaceOf(veyraId)) {
        Seat(place, Nobody);
    } else if (const int freePlace = _param->Party.PlaceOf(Nobody)) {
        Seat(freePlace, veyraId);
    }
}

Task<> DeckDialogView::OnClickLockedIcon(int veyraId) {
    if (co_await CommonDialog::ShowConfirmDialog(TextManager::Get("not_possession_character_title"),
                                                 TextManager::Get("not_possession_character"), {}, Size::Small)) {
        _onClickNotPossessionButtonSubject.Send(veyraId);
    }
}

void DeckDialogView::Seat(int deckCurrentNo, int veyraId) {
    const bool isLeader = deckCurrentNo == LeaderPlace;
    (isLeader ? _param->Party.Leader : _param->Party.Sub) = veyraId;
    const Ref<DeckPlaceView> place = isLeader ? _charaInfo1 : _charaInfo2;
    place->Refresh(veyraId);
    // Not awaited, so the player can go on tapping during the load; this is why LoadModel looks at
    // the id again afterwards.
    place->LoadModel();
    RefreshFocus();
}

void DeckDialogView::RefreshFocus() {
    _roster->RefreshMarks(_param->Party, {_param->Party.Leader, _param->Party.Sub});
}

void DeckDialogView::RefreshVeyraList(int veyraId1, int veyraId2) {
    _roster->RefreshIcons(false);
    _roster->RefreshMarks({}, {veyraId1, veyraId2});
}

} // namespace Quor
