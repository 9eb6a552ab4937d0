#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class Button;

enum class MenuType { None, LoginBonus, Comic, Story, Help, VeyrCrystal, Setting, Contact, Account };

struct MenuDialogParameter : DialogParameterBase {
    bool IsBadgeLoginBonus = false;
    bool IsBadgeManga = false;
};

/// The home tab's list of lesser features. Its opener starts the one that is chosen.
class MenuDialogView final : public QuorDialogViewBase<MenuDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/home/menu_dialog";

    /// The close button is `None`.
    Stream<MenuType> OnChoice() const;

    static Task<> OnClickSettingSupport();
    static Task<> OnClickSettingVeyrCrystal();
    /// Opens the support page in the browser.
    static void OnClickSupportInquiry();

private:
    struct Entry {
        MenuType Type = MenuType::None;
        Ref<Quor::Button> Button;
        RECORD(Type, Button)
    };

    void SetParameters(Shared<Parameter> param) override;

    std::vector<Entry> _entryList;
    Ref<Node> _loginBonusNoticeObject;
    Ref<Node> _comicNoticeObject;
    FIELDS(_entryList, _loginBonusNoticeObject, _comicNoticeObject)
};

} // namespace Quor
