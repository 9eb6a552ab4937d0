#pragma once

#include "base/date_time.h"
#include "framework/dialogs/dialog.h"
#include "framework/scroll/infinite_scroll_view.h"

namespace Quor {

class ScrollView;
class Text;

struct PresentDialogItemData {
    int Id = 0;
    std::string Title;
    DateTime Expire;
    DateTime Receive;
    std::string Reason;
};

struct PresentDialogParameter : Kestrel::DialogParameterBase {
    std::vector<PresentDialogItemData> Items;
};

/// One row of the present list.
class PresentItemView final : public Kestrel::ViewBase<PresentDialogItemData> {
public:
    void Refresh(const PresentDialogItemData& data) override;

private:
    Ref<Text> _title;
    Ref<Text> _reason;
    Ref<Text> _getAt;
    Ref<Text> _expireAt;
    FIELDS(_title, _reason, _getAt, _expireAt)
};

/// Lists presents. Open it with `Kestrel::Dialog` in a scene that includes "ui/shell/present_dialog".
class PresentDialogView final : public Kestrel::DialogViewBase<PresentDialogParameter> {
private:
    void SetParameters(Shared<PresentDialogParameter> parameter) override;
    void PlayOpen() override;

    Ref<Kestrel::InfiniteScrollView<PresentDialogItemData>> _scrollView;
    FIELDS(_scrollView)
};

/// Shows the one present list, with sample rows when it is given none.
class PresentDialogPresenter final : public Kestrel::PresenterBase, public Kestrel::IDialogHandler {
public:
    void Initialize() override;
    void Open(const std::type_info& viewType, Shared<Kestrel::DialogParameterBase> parameter,
              Kestrel::DialogCallback onClick) override;
    void Close(const std::type_info& viewType) override;

private:
    Ref<PresentDialogView> _view;
    FIELDS(_view)
};

} // namespace Quor
