#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "protocol/schema/fwd.h"

#include <functional>

namespace Quor {

class BalloonTipView;
class Button;
class ChapterBuffIconView;
class CharacterTextureView;
class CharaPriceView;
class CharaReleaseEffect;
class CharaRosterView;
class CharaSummaryView;
class CharaUnlockDialogView;
class ElementIconView;
class SkillIconView;
class Text;

struct CharaDetailDialogParameter : DialogParameterBase {
    /// The agent that the gear tab shows.
    int VeyraIdAtEquip = 0;
    /// The agent in focus. The view rewrites it.
    int VeyraIdAtCharaDetail = 0;

    // The server calls. Each gives true on success, and has reported its own failure.
    std::function<Task<bool>(int userVeyraId)> OnReinforceVeyra;
    std::function<Task<bool>(int veyraId)> OnPurchaseVeyra;
    std::function<Task<bool>()> OnGetUserVeyraList;
    std::function<Task<bool>()> OnGetServerTime;

    bool WasGradeUp = false;
};

/// Browses all agents: one can be chosen for the gear tab, raised in grade, or bought.
class CharaDetailDialogView final : public QuorDialogViewBase<CharaDetailDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/characters/chara_detail_dialog";

private:
    void Initialize() override;
    void SetParameters(Shared<CharaDetailDialogParameter> param) override;
    Task<> OnOpen() override;
    Task<> OnClose() override;
    void OnHide() override;

    int FocusId() const { return _param->VeyraIdAtCharaDetail; }
    MasterData::Veyra FocusRow() const;
    /// The action is left out while a model loads.
    void WhenIdle(Stream<> clicks, std::function<void()> action);
    void OnClickCharaIcon(int veyraId);
    void RefreshVeyraUI();
    Task<> LoadModel();
    void RefreshButtons();
    void RefreshSkillIcon(Ref<SkillIconView> icon, int skillId, bool isSpecialSkill);
    void RefreshElement();
    void SetActiveDeckCount(int count);
    void RefreshVeyraListFocus();
    void CreateVeyraIcons();
    void ShowChapterBuffDetailBallonText();
    Task<> ShowGradeUpDialog();

    // Selling: chara_detail_dialog_unlock.cpp.
    void SetSealType();
    Task<> OnClickUnlock();
    void ShowVeyraPack() const;
    Task<> ShowCharaUnlockDialog();
    /// True when the agent has been bought.
    Task<bool> RunUnlockDialog(Ref<CharaUnlockDialogView> dialog);
    Task<bool> BuyVeyra();
    Task<> PlayReleaseCharacterEffect();
    Task<> PlayUnlockBurst();
    Task<> ShowCharaUnlockResultDialog();
    Task<> FetchAfterStorePurchase();

    Ref<CharaSummaryView> _summary;
    Ref<CharacterTextureView> _characterTexture;
    Ref<CharaRosterView> _roster;
    Ref<Button> _profileButton;
    Ref<Button> _selectButton;
    Ref<Text> _selectButtonText;
    Ref<Button> _gradeUpButton;
    Ref<Node> _gradeUpArrowObject;
    Ref<Button> _skillDetailButton;
    Ref<Button> _unlockButton;
    Ref<CharaPriceView> _price;
    Ref<Button> _veyraPackButton;
    Ref<SkillIconView> _skillIcon;
    Ref<SkillIconView> _specialSkillIcon;
    Ref<ChapterBuffIconView> _chapterBuffIcon;
    Ref<BalloonTipView> _balloonTip;
    Vector2 _balloonRelativePosition;
    Vector2 _chapterBuffRelativePosition;
    Ref<Node> _deckCountText1;
    Ref<Node> _deckCountText2;
    Ref<ElementIconView> _elementIconView;
    Ref<Text> _elementText;
    Ref<CharaReleaseEffect> _charaReleaseEffect;
    /// Inside the backdrop, which has to go on taking taps.
    Ref<CanvasGroup> _canvasGroup;
    FIELDS(_summary, _characterTexture, _roster, _profileButton, _selectButton, _selectButtonText, _gradeUpButton,
           _gradeUpArrowObject, _skillDetailButton, _unlockButton, _price, _veyraPackButton, _skillIcon,
           _specialSkillIcon, _chapterBuffIcon, _balloonTip, _balloonRelativePosition, _chapterBuffRelativePosition,
           _deckCountText1, _deckCountText2, _elementIconView, _elementText, _charaReleaseEffect, _canvasGroup)

    bool _isRefreshVeyra = false;
    /// A store purchase has been tried, and may have gone through whatever it reported.
    bool _isPurchaceVeyra = false;
};

} // namespace Quor
