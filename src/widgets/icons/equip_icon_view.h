#pragma once

#include "protocol/models/fwd.h"
#include "protocol/schema/fwd.h"
#include "widgets/icons/marked_icon_view.h"

namespace Quor {

class Button;
class EquipIconCategoryView;
class EquipIconFrameView;
class EquipIconMarkView;
class EquipIconStarView;
class Image;

/// A piece of equipment, owned or from the tables. Its template is "ui/widgets/equip_icon".
class EquipIconView final : public MarkedIconView {
public:
    /// Every refresh does this first.
    void Initialize();
    /// `targetVeyraId` is the agent that the screen is about, or 0.
    void RefreshIcon(const Shared<Server::Models::UserEquipment>& userEquipment, int targetVeyraId = 0,
                     bool isViewStar = true, bool isViewMaxLevel = false, bool isShowLevel = true);
    /// With an empty `equipment` and `useItemIcon` it shows the item instead.
    void RefreshIcon(const MasterData::Item& item, const MasterData::Equipment& equipment, int level = 1,
                     bool isViewStar = true, bool isViewMaxLevel = false, bool isShowLevel = true, int itemCount = 0,
                     bool useItemIcon = false, Attribute attribute = {});
    /// These two replace every listener of the button. The first reports the owned piece's id, the second the item's.
    void RefreshIconWithAction(const Shared<Server::Models::UserEquipment>& userEquipment, ClickAction onClickIcon,
                               int targetVeyraId = 0, bool isViewStar = true, bool isViewMaxLevel = false,
                               bool isShowLevel = true);
    void RefreshIconWithAction(const MasterData::Item& item, const MasterData::Equipment& equipment,
                               ClickAction onClickIcon, bool isViewStar = true, bool isViewMaxLevel = false,
                               bool isShowLevel = true, BalloonAction onClickIconBalloon = {}, int index = 0,
                               TailPosition tailPosition = TailPosition::Center, bool isBottom = false,
                               Attribute attribute = {});

    void SetEquipped(bool isEquipped) { SetMark(_equippedObject, isEquipped); }
    void RefreshLevelUpIcon(bool isActive) { SetMark(_canLevelUpIcon, isActive); }
    /// A locked icon takes no clicks, whatever `InteractableIconButton` says.
    void RefreshLockIcon(bool isActive);
    void InteractableIconButton(bool enable);

    Ref<Button> EquipIconButton() const { return _equipIconButton; }
    Stream<> OnClickEquipIconButton() const;
    /// Empty when the template has no lock button.
    std::optional<Stream<>> OnClickLockButton() const;

    /// Of the equipment last shown.
    int EquipmentId = 0;

private:
    void ShowEquipment(const MasterData::Equipment& equipment, int rarity, bool isViewStar);
    void ShowLevel(const Shared<Server::Models::UserEquipment>& piece, bool isViewMaxLevel, bool isShowLevel);
    void ShowSpecialMarks(const Server::Models::UserEquipment& piece, int targetVeyraId);
    void ShowItem(const MasterData::Item& item, int itemCount);
    void SetCountText(std::string text);

    Ref<EquipIconFrameView> _frameView;
    Ref<EquipIconCategoryView> _categoryView;
    Ref<EquipIconStarView> _starView;
    Ref<Image> _equipIcon;
    Ref<Node> _equippedObject;
    Ref<Text> _levelText;
    OptionalRef<Text> _countText;
    Ref<Button> _equipIconButton;
    OptionalRef<Node> _canLevelUpIcon;
    Ref<EquipIconMarkView> _specialIconView;
    Ref<EquipIconMarkView> _expertFrameView;
    OptionalRef<Button> _lockButton;
    FIELDS(_frameView, _categoryView, _starView, _equipIcon, _equippedObject, _levelText, _countText, _equipIconButton,
           _canLevelUpIcon, _specialIconView, _expertFrameView, _lockButton)
};

} // namespace Quor
