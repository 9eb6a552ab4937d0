#pragma once

#include "framework/core/initialization_guard.h"
#include "outgame/equipment/equip_content_list.h"
#include "widgets/balloon_tip_view.h"

#include <optional>

namespace Quor {

class Button;
class CharacterTextureView;
class EquipSlotView;
class Image;
class ScrollView;
class SlotPicker;
class Sprite;
class WeaponCategoryIconView;
class WindowedGrid;

/// The gear tab: an agent among its slots, over the grids of the owned equipment and items.
class EquipView final : public Kestrel::ViewBase<> {
public:
    using EquipmentType = LocalAppConst::EquipmentType;
    using Pieces = EquipContentList::Pieces;

    void Initialize();

    // The agent: equip_view.cpp.

    /// Loads the agent and its familiars, once the pager is at rest.
    Task<> ChangeCharaTexture(int veyraId);
    void SetActiveCharacterView(bool isActive);
    void SetGradeCountText(std::int64_t gradeCount);
    void SetEquipmentWeaponCategoryIcon(int veyraId);
    void SetGradeUpIcon(int veyraId);
    /// The place is 1 for the leader, 2 for the sub and 0 for anyone else.
    void SetPartyPlace(int place, bool isPartyFull);
    void EquipUnLock();
    void CheckPossibleEquipSynthesis();

    // The grids: equip_view_grids.cpp.

    void CreateEquipmentIcons(int veyraId);
    void AddEquipIcon(const Pieces& pieces);
    void RemoveEquipIcon(const Pieces& pieces);
    void ChangeCharaEquipIcon(int veyraId);
    void OnChangeSort(EquipSortType sortType, const EquipFilter& filter, int maxViewIcon);
    void SetActiveEquipContent(int maxViewIcon);
    /// Lifts the lock that a tap on an empty slot put on the pieces that do not fit it.
    void RefreshLockCategory();
    void CreateItemIcons();
    /// Marks anew what can be raised: the agent, and the pieces of the grid.
    void RefreshUpgradeMarks();
    void ScrollToTop();

    /// With the owned piece's id.
    Subject<int> OnClickEquipButtonAction;
    Property<bool> CanSynthesisEquip;
    bool IsInitialized = false;
    /// The tab pager is.
    bool IsMoving = false;
    /// Nothing is left to reveal.
    bool IsEquipIconActiveAll = true;

    std::vector<Ref<EquipSlotView>> Slots;
    Ref<Text> EquipmentVeyraNameText;
    Ref<Text> HpCountText;
    Ref<Text> AttackCountText;
    Ref<Button> ChangeCharaButton;
    Ref<Button> CharaGradeupButton;
    Ref<Button> LeaderSubSwapButton;
    Ref<Button> TipsButton;
    Ref<Button> EquipListSortButton;
    Ref<Button> AutoEquipButton;
    Ref<Button> SynthesizeButton;
    Ref<ScrollView> ScrollRect;

private:
    void InitializeEquipGrid();
    void FillEquipIcon(EquipIconView& icon, const EquipContent& entry);
    void OnEquipContentChanged();
    void SortEquipContentList(int maxViewIcon);
    void ShowEquipContent();
    /// Says why the grid is empty, if it is.
    void CheckNoEquipPossessionText();
    void OnClickEmptySlot(EquipmentType type);
    void OnClickItemIcon(int itemId, int index, BalloonTipView::TailPosition tailPosition, bool isBottom);

    Ref<Text> _gradeCountText;
    Ref<WeaponCategoryIconView> _weaponCategoryIconView;
    Ref<CharacterTextureView> _characterTexture;
    Ref<CharacterTextureView> _familiar1Texture;
    Ref<CharacterTextureView> _familiar2Texture;
    float _familiarSize = 0.5F;
    Ref<Node> _gradeUpIconObject;
    Ref<Image> _leaderSubSwapImage;
    /// For the leader, the sub, and anyone else.
    std::vector<Shared<Sprite>> _leaderSubSwapSprites;
    Ref<Node> _deckCountText1;
    Ref<Node> _deckCountText2;
    Ref<BalloonTipView> _balloonTip;
    Vector2 _balloonRelativePosition;
    Ref<SlotPicker> _slotPicker;
    Ref<Text> _equipListSortText;
    Ref<Text> _equipListSortFilterText;
    Ref<Image> _equipListSortButtonImage;
    Shared<Sprite> _equipListSortButtonSprite;
    Shared<Sprite> _equipListSortButtonFilterSprite;
    Ref<Node> _synthesizeNoticeObject;
    Ref<WindowedGrid> _equipContentArea;
    Ref<Node> _noEquipPossessionTextObj;
    Ref<Node> _noMatchTextObj;
    Ref<Node> _itemContentArea;
    Ref<ItemIconView> _itemIconOrigin;
    Ref<Node> _noItemPossessionTextObj;
    FIELDS(Slots, EquipmentVeyraNameText, HpCountText, AttackCountText, ChangeCharaButton, CharaGradeupButton,
           LeaderSubSwapButton, TipsButton, EquipListSortButton, AutoEquipButton, SynthesizeButton, ScrollRect,
           _gradeCountText, _weaponCategoryIconView, _characterTexture, _familiar1Texture, _familiar2Texture,
           _familiarSize, _gradeUpIconObject, _leaderSubSwapImage, _leaderSubSwapSprites, _deckCountText1,
           _deckCountText2, _balloonTip, _balloonRelativePosition, _slotPicker, _equipListSortText,
           _equipListSortFilterText, _equipListSortButtonImage, _equipListSortButtonSprite,
           _equipListSortButtonFilterSprite, _synthesizeNoticeObject, _equipContentArea, _noEquipPossessionTextObj,
           _noMatchTextObj, _itemContentArea, _itemIconOrigin, _noItemPossessionTextObj)

    InitializationGuard _initializing;
    int _veyraId = 0;
    EquipSortType _sortType = EquipSortType::Kind;
    EquipFilter _filter;
    std::optional<EquipmentType> _lockedType;
    EquipContentList _equipContentList;
    /// What the grid's cells stand for.
    std::vector<EquipContent> _shownEquipment;
    std::vector<Ref<ItemIconView>> _itemIcons;
};

} // namespace Quor
