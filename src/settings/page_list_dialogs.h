#pragma once

#include "app/dialogs/quor_dialog_view.h"

// Each entry of these lists is a `WebPageButton`, which opens its page by itself.
namespace Quor {

/// Lists the five legal pages.
class SettingTermsDialogView final : public QuorDialogViewBase<> {
public:
    static constexpr std::string_view PrefabPath = "ui/settings/setting_terms_dialog";
};

/// Offers the FAQ and the help.
class SettingSupportDialogView final : public QuorDialogViewBase<> {
public:
    static constexpr std::string_view PrefabPath = "ui/settings/setting_support_dialog";
};

} // namespace Quor
