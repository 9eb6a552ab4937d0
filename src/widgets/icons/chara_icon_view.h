#pragma once

#include "protocol/models/fwd.h"
#include "protocol/schema/fwd.h"
#include "widgets/icons/icon_parts.h"

#include <functional>

namespace Quor {

class Button;
class ElementIconView;
class Text;

/// The frame of an agent's portrait.
class CharaIconFrameView final : public RarityFrameView {
public:
    void SetRarity(int rarity) { ShowSprite(FrameOrCommon(rarity)); }
    void SetGrayscale(bool isGrayscale);
};

/// An agent's portrait. Each form of refresh leaves alone what it does not show. Its template is
/// "ui/widgets/chara_icon".
class CharaIconView final : public Kestrel::ViewBase<> {
public:
    using OwnedAgent = Shared<Server::Models::UserVeyra>;

    /// Every refresh does this first.
    void Initialize();
    /// For a roster. An agent that is not owned is grey. `deckCurrentNo` is 1 for the leader and 2 for the second.
    void RefreshIcon(const OwnedAgent& userVeyra, const MasterData::Veyra& veyra, bool isViewGradeUp, bool isFocus,
                     bool isInteractableOnLock, int deckCurrentNo, bool isChapterBuff);
    /// The same, and replaces every listener of the button.
    void RefreshIcon(const OwnedAgent& userVeyra, const MasterData::Veyra& veyra,
                     std::function<void(int veyraId)> onClickIcon, bool isViewGradeUp, bool isFocus,
                     bool isInteractableOnLock, int deckCurrentNo, bool isChapterBuff);
    /// The portrait alone.
    void RefreshIcon(const MasterData::Veyra& veyra, std::function<void()> onClickIcon = {});
    /// With an element mark.
    void RefreshIcon(const MasterData::Veyra& veyra, LocalAppConst::AttributeType attribute, bool isWeak,
                     bool isEffectiveness);

    void SetLevelText(const OwnedAgent& userVeyra, bool isViewGradeUp);
    void RefreshFocus(bool isFocus) { _focusObject->SetActive(isFocus); }
    void RefreshDeckCurrentNo(int deckCurrentNo);
    void SetGrayscale(bool isGrayscale);
    void SetLockIconActive(bool active) { _lockObject->SetActive(active); }
    void SetUnLockIconActive(bool active) { _unlockObject->SetActive(active); }

    Stream<> OnClickCharaIconButton() const;
    /// Of the last roster refresh.
    int VeyraId() const { return _veyraId; }

    bool IsInitialized = false;

private:
    void ShowPortrait(const MasterData::Veyra& veyra);

    Ref<CharaIconFrameView> _frameView;
    Ref<Image> _charaIcon;
    Ref<Node> _focusObject;
    Ref<Text> _gradeText;
    Ref<Node> _gradeUpArrowObject;
    Ref<Button> _charaIconButton;
    Ref<Node> _tagDeck1stObject;
    Ref<Node> _tagDeck2ndObject;
    Ref<Node> _lockObject;
    Ref<Node> _unlockObject;
    Ref<Node> _chapterBuffEffect;
    Ref<ElementIconView> _elementIconView;
    OptionalRef<Text> _nameText;
    FIELDS(_frameView, _charaIcon, _focusObject, _gradeText, _gradeUpArrowObject, _charaIconButton, _tagDeck1stObject,
           _tagDeck2ndObject, _lockObject, _unlockObject, _chapterBuffEffect, _elementIconView, _nameText)

    int _veyraId = 0;
};

/// The button beside an agent that carries a buff of a running event. Its template is "ui/widgets/chapter_buff_icon".
class ChapterBuffIconView final : public Kestrel::ViewBase<> {
public:
    /// The first call hides the button.
    void Initialize();
    /// Shows the button if that agent has such a buff. 0 hides it.
    void SetIconActive(int veyraId);
    bool IsIconActive() const;
    /// Removes every listener of the button.
    void RefreshIcon();
    Stream<> OnClickChapterBuffIconButton() const;

    bool IsInitialized = false;

private:
    Ref<Button> _chapterBuffButton;
    FIELDS(_chapterBuffButton)
};

} // namespace Quor
