#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "base/ordered_map.h"
#include "outgame/shell/shared_input_block.h"
#include "protocol/local_app_const.h"
#include "protocol/models/fwd.h"
#include "protocol/schema/equipments.h"
#include "widgets/level_up/shown_gold_price.h"

namespace Quor {

class BalloonTipView;
class Button;
class CharaIconView;
class EquipIconView;
class ItemIconView;
class LevelUpButton;
class LevelUpDirectionContent;
class SkillIconView;
class Text;
class WeaponCategoryIconView;

struct EquipDetailDialogParameter : DialogParameterBase {
    /// The agent that the gear tab shows.
    int VeyraId = 0;
    int UserEquipmentId = 0;
    std::function<Task<bool>(int userVeyraId)> OnTakeOffEquipment;
    std::function<Task<bool>(int userEquipmentId)> OnReinforceEquipment;
    /// Set by the view after a level-up or a take-off.
    bool WasChange = false;
};

/// Describes an owned piece, levels it up, and takes it from another agent. Its decision button means "put it on the
/// tab's agent", which for a piece that is there already takes it off.
class EquipDetailDialogView final : public QuorDialogViewBase<EquipDetailDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/equipment/equip_detail_dialog";

    /// The piece's values at that level, each with the next level's gain unless `isLevelLimit`.
    static void SetStatusText(const MasterData::Equipment& equipment, int level, bool isLevelLimit,
                              LocalAppConst::EquipmentType equipmentType, Ref<Text> longWeaponAttackCountText,
                              Ref<Text> shortWeaponAttackCountText, Ref<Text> equipDetailStatusText);

    /// Adds every skill along the piece's line of upgrades, each with the rarity that first has it.
    static void AddEquipmentSkillIdRecursively(const MasterData::Equipment& equipment,
                                               OrderedMap<int, int>& skillIdDict, int recursiveCount);

private:
    // What it shows: equip_detail_dialog.cpp.
    void Initialize() override;
    void SetParameters(Shared<EquipDetailDialogParameter> param) override;
    Task<> OnOpen() override;
    void OnHide() override;
    LocalAppConst::EquipmentType Type() const;
    void RefreshTitle();
    void RefreshEquipUI();
    void RefreshEquippedUI();
    void RefreshStatus();
    void InitEquipLock();
    void CreateSkillIcons();
    Task<> TakeOffEquipped();

    // Its price, and paying it: equip_detail_dialog_level_up.cpp.
    void RefreshButton();
    void RefreshRequireItemIcon();
    void OnClickLevelUpButton();
    /// Says so, and shows the full price, if a discount that is shown has ended.
    bool NoticeEndedCampaign();
    Task<> LevelUp();
    Task<bool> RaiseLevel();
    Task<> LevelUpProduction();

    Ref<EquipIconView> _equipIconView;
    Ref<Node> _blankCharaPlateObject;
    Ref<CharaIconView> _equippedCharaIcon;
    Ref<Button> _takeOffEquippedButton;
    Ref<Text> _equipDetailEquipmentsNameText;
    Ref<WeaponCategoryIconView> _weaponCategoryIconView;
    Ref<Text> _equipDetailLevelText;
    Ref<Node> _longWeaponArea;
    Ref<Text> _longWeaponAttackCountText;
    Ref<Text> _longWeaponAttackHeadlineText;
    Ref<Node> _shortWeaponArea;
    Ref<Text> _shortWeaponAttackCountText;
    Ref<Text> _shortWeaponAttackHeadlineText;
    Ref<Text> _equipDetailStatusText;
    Ref<Node> _skillArea;
    Ref<Node> _skillContentArea;
    Ref<SkillIconView> _skillIconOrigin;
    Ref<ItemIconView> _requireItemIcon;
    Ref<Button> _equipButton;
    Ref<Text> _equipButtonText;
    Ref<Button> _equipLockButton;
    Ref<LevelUpButton> _levelUpButton;
    Ref<Node> _goldCountObject;
    Ref<Text> _goldCountText;
    Ref<Node> _goldCampaignText;
    Ref<Node> _reinforceCampaignText;
    Ref<Node> _levelMaxTextObject;
    Ref<Button> _tipsButton;
    Ref<BalloonTipView> _balloonTip;
    Vector2 _lockButtonRelativePosition;
    Vector2 _requireIconRelativePosition;
    /// Between them they hold every control but the level-up button.
    std::vector<Ref<CanvasGroup>> _controlGroups;
    Ref<LevelUpDirectionContent> _directionContent;
    FIELDS(_equipIconView, _blankCharaPlateObject, _equippedCharaIcon, _takeOffEquippedButton,
           _equipDetailEquipmentsNameText, _weaponCategoryIconView, _equipDetailLevelText, _longWeaponArea,
           _longWeaponAttackCountText, _longWeaponAttackHeadlineText, _shortWeaponArea, _shortWeaponAttackCountText,
           _shortWeaponAttackHeadlineText, _equipDetailStatusText, _skillArea, _skillContentArea, _skillIconOrigin,
           _requireItemIcon, _equipButton, _equipButtonText, _equipLockButton, _levelUpButton, _goldCountObject,
           _goldCountText, _goldCampaignText, _reinforceCampaignText, _levelMaxTextObject, _tipsButton, _balloonTip,
           _lockButtonRelativePosition, _requireIconRelativePosition, _controlGroups, _directionContent)

    Shared<Server::Models::UserEquipment> _userEquipment;
    MasterData::Equipment _equipment;
    ShownGoldPrice _levelUpGold{CampaignUtility::TargetQuestType::EquipEnhancement};
    bool _isCampaignMaterial = false;
    /// From an accepted tap until its sparks have landed. Taps are dropped meanwhile.
    bool _isLevelUpProcessing = false;
    /// The next level-up is the first of its press.
    bool _isFirstReinforce = true;
    SharedInputBlock _inputBlock;
};

} // namespace Quor
