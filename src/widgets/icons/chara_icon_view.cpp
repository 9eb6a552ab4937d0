/*
 * Draws agent portraits and the button for chapter buffs. The RefreshIcon forms of the portrait
 * all go through ShowPortrait, which initializes the view once and then sets frame and picture;
 * each form then changes only its own parts. Since icons can be refreshed repeatedly, whatever a
 * form doesn't touch keeps the state of an earlier call. Both views guard their first setup with
 * IsInitialized.
 */
#include "widgets/icons/chara_icon_view.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "base/date_time.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "protocol/schema/chapter_buffs.h"
#include "protocol/schema/veyras.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/terms.h"
#include "rules/queries/texts.h"
#include "widgets/icons/element_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(CharaIconFrameView);
REGISTER_COMPONENT(CharaIconView);
REGISTER_COMPONENT(ChapterBuffIconView);

namespace {

constexpr int FirstGrade = 1;
constexpr int LeaderPlace = 1;
constexpr int SecondPlace = 2;

bool HasChapterBuff(int veyraId) {
    return !MasterUtility::GetChapterBuffList(veyraId, DateTime()).empty();
}

} // namespace

void CharaIconFrameView::SetGrayscale(bool isGrayscale) {
    _targetImage->Grey = isGrayscale;
}

void CharaIconView::Initialize() {
    // The exchange sets the flag and returns its old value, so only the first call gets past this
    // point. Later refreshes therefore don't wipe marks set in between.
    if (std::exchange(IsInitialized, true)) {
        return;
    }
    _frameView->Initialize();
    _charaIcon->SetEnabled(false);
    _gradeText->SetText({});
    for (const Ref<Node>& mark : {_focusObject, _gradeUpArrowObject, _tagDeck1stObject, _tagDeck2ndObject,
                                  _chapterBuffEffect, _lockObject, _unlockObject}) {
        mark->SetActive(false);
    }
}

// The buttons's listeners are touched only for an agent that is not owned and may not be clicked.
// For others the button keeps its state, so a caller may set it up beforehand.
void CharaIconView::RefreshIcon(const OwnedAgent& userVeyra, const MasterData::Veyra& veyra, bool isViewGradeUp,
                                bool isFocus, bool isInteractableOnLock, int deckCurrentNo, bool isChapterBuff) {
    ShowPortrait(veyra);
    _veyraId = veyra.Id();
    RefreshFocus(isFocus);
    RefreshDeckCurrentNo(deckCurrentNo);
    // SetLevelText touches the arrow only when isViewGradeUp is set, so it is cleared here first;
    // otherwise a reused icon could keep an old arrow.
    _gradeUpArrowObject->SetActive(false);
    SetLevelText(userVeyra, isViewGradeUp);
    SetGrayscale(!userVeyra);
    // This undoes a click handler that the overload with a callback has just subscribed. Nothing
    // here makes the button interactable again.
    if (!userVeyra && !isInteractableOnLock) {
        _charaIconButton->RemoveAllListeners();
        _charaIconButton->Interactable = false;
    }
    // When the flag is false the effect is not switched off but keeps its last state.
    if (isChapterBuff) {
        _chapterBuffEffect->SetActive(HasChapterBuff(_veyraId));
    }
}

void CharaIconView::RefreshIcon(const OwnedAgent& userVeyra, const MasterData::Veyra& veyra,
                                std::function<void(int veyraId)> onClickIcon, bool isViewGradeUp, bool isFocus,
                                bool isInteractableOnLock, int deckCurrentNo, bool isChapterBuff) {
    // The button must be set up before the shared refresh, which may disable it again for a locked
    // agent. In the reverse order a locked icon would become clickable.
    _charaIconButton->RemoveAllListeners();
    _charaIconButton->Interactable = onClickIcon != nullptr;
    if (onClickIcon) {
        // The id is copied into the handler, because the row is only a reference and the click
        // comes later.
        _charaIconButton->OnClick().Subscribe(this, [onClickIcon, veyraId = veyra.Id()] { onClickIcon(veyraId); });
    }
    RefreshIcon(userVeyra, veyra, isViewGradeUp, isFocus, isInteractableOnLock, deckCurrentNo, isChapterBuff);
}

// The remembered id, focus, deck tags and grey state are not changed here, so VeyraId() still
// gives the agent of the last roster refresh.
void CharaIconView::RefreshIcon(const MasterData::Veyra& veyra, std::function<void()> onClickIcon) {
    ShowPortrait(veyra);
    _charaIconButton->RemoveAllListeners();
    if (onClickIcon) {
        _charaIconButton->OnClick().Subscribe(this, std::move(onClickIcon));
    }
    _gradeText->SetText({});
    _gradeUpArrowObject->SetActive(false);
    // The name is optional in the template, so it is tested before use.
    if (_nameText) {
        _nameText->SetText(VeyraExtensions::GetName(veyra));
        _nameText->GetNode()->SetActive(true);
    }
}

void CharaIconView::RefreshIcon(const MasterData::Veyra& veyra, LocalAppConst::AttributeType attribute, bool isWeak,
                                bool isEffectiveness) {
    ShowPortrait(veyra);
    _charaIconButton->RemoveAllListeners();
    _charaIcon->GetNode()->SetActive(true);
    _elementIconView->GetNode()->SetActive(true);
    _elementIconView->Refresh(attribute, isWeak, isEffectiveness);
}

void CharaIconView::ShowPortrait(const MasterData::Veyra& veyra) {
    Initialize();
    _frameView->SetRarity(veyra.Rarity());
    GameManager::IconLoader().LoadCharaIcon(_charaIcon, veyra.Icon());
}

void CharaIconView::SetLevelText(const OwnedAgent& userVeyra, bool isViewGradeUp) {
    // An agent that is not owned shows the text of grade 1.
    _gradeText->SetText(userVeyra ? UserVeyraExtensions::GetGradeText(userVeyra)
                                  : CharacterUtility::GetGradeText(FirstGrade));
    if (isViewGradeUp) {
        _gradeUpArrowObject->SetActive(UserVeyraExtensions::CanGradeUp(userVeyra));
    }
}

// Any number other than 1 or 2, such as 0, hides both tags.
void CharaIconView::RefreshDeckCurrentNo(int deckCurrentNo) {
    _tagDeck1stObject->SetActive(deckCurrentNo == LeaderPlace);
    _tagDeck2ndObject->SetActive(deckCurrentNo == SecondPlace);
}

// Portrait and frame are separate images and must turn grey together.
void CharaIconView::SetGrayscale(bool isGrayscale) {
    _charaIcon->Grey = isGrayscale;
    _frameView->SetGrayscale(isGrayscale);
}

Stream<> CharaIconView::OnClickCharaIconButton() const {
    return _charaIconButton->OnClick();
}

void ChapterBuffIconView::Initialize() {
    // Only the first call hides the button; later calls leave alone what SetIconActive chose.
    if (!std::exchange(IsInitialized, true)) {
        SetIconActive(0);
    }
}

void ChapterBuffIconView::SetIconActive(int veyraId) {
    // The test for 0 comes first, so hiding needs no lookup of buffs.
    _chapterBuffButton->GetNode()->SetActive(veyraId != 0 && HasChapterBuff(veyraId));
}

bool ChapterBuffIconView::IsIconActive() const {
    return _chapterBuffButton->GetNode()->IsActiveSelf();
}

void ChapterBuffIconView::RefreshIcon() {
    _chapterBuffButton->RemoveAllListeners();
}

Stream<> ChapterBuffIconView::OnClickChapterBuffIconButton() const {
    return _chapterBuffButton->OnClick();
}

} // namespace Quor
