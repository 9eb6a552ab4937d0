#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"
#include "protocol/schema/items.h"

#include <string>

namespace Quor {

class Image;
class Text;

/// The icon that an item has as a means of payment.
std::string PurchaseIconOf(const MasterData::Item& item);

/// A row of icon, name and count. Its template is "ui/widgets/pack_item".
class PackItemContent final : public Kestrel::ViewBase<> {
public:
    PackItemContent();

    /// An empty icon name leaves the picture as it is.
    void Initialize(const std::string& icon, std::string name, std::string num, bool isVeyra = false);
    void SetIcon(const std::string& icon);
    void SetNameText(std::string name);
    void SetNumText(std::string num);

private:
    Ref<Image> _image;
    Ref<Text> _nameText;
    Ref<Text> _numText;
    FIELDS(_image, _nameText, _numText)
};

/// An item's count before and after a payment. Its template is "ui/widgets/use_item_count".
class UseItemCountCountentView final : public Kestrel::ViewBase<> {
public:
    void SetData(int itemId, int before, int after);

private:
    Ref<Image> _image;
    Ref<Text> _nameText;
    Ref<Text> _beforeNumText;
    Ref<Text> _afterNumText;
    FIELDS(_image, _nameText, _beforeNumText, _afterNumText)
};

/// Shows what a payment in crystals takes of the free ones, which go first, and of the paid ones.
void ShowCrystalUse(UseItemCountCountentView& free, UseItemCountCountentView& premium, int useCount, bool isPaidOnly);

/// A reward's icon and quantity. Its template is "ui/widgets/reward_item".
class RewardItemView final : public Kestrel::ViewBase<> {
public:
    /// Shows nothing for an item without an icon.
    void RefreshData(int itemId, int itemQuantity);
    void SetUIAlpha(float alpha);

private:
    Ref<Image> _rewardImage;
    Ref<Text> _rewardText;
    FIELDS(_rewardImage, _rewardText)
};

} // namespace Quor
