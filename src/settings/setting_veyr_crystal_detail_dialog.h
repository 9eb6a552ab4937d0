#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class Text;

/// Shows the player's crystals and gold, the paid apart from the free.
class SettingVeyrCrystalDetailDialogView final : public QuorDialogViewBase<> {
public:
    static constexpr std::string_view PrefabPath = "ui/settings/setting_veyr_crystal_detail_dialog";

private:
    void SetParameters(Shared<Parameter> param) override;

    Ref<Text> _crystalNum;
    Ref<Text> _freeCrystalNum;
    Ref<Text> _goldNum;
    Ref<Text> _freeGoldNum;
    FIELDS(_crystalNum, _freeCrystalNum, _goldNum, _freeGoldNum)
};

} // namespace Quor
