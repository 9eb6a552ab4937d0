#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

struct NewsWebViewDialogParameter : DialogParameterBase {
    std::string Title;
    std::string Url;
};

/// Shows the news pages.
class NewsWebViewDialogView final : public QuorDialogViewBase<NewsWebViewDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/dialogs/news_web_view_dialog";
};

struct SettingWebViewDialogParameter : DialogParameterBase {
    std::string Title;
    std::string Url;
};

/// Shows the legal and help pages.
class SettingWebViewDialogView final : public QuorDialogViewBase<SettingWebViewDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/dialogs/setting_web_view_dialog";
};

} // namespace Quor
