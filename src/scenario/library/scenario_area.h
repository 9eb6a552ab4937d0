#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"

#include <algorithm>

namespace Quor {

class Button;
class Text;

/// Which page of a list shows. Pages count from 1, and an empty list has one.
struct ScenarioAreaModel {
    void SetMaxPage(int entryCount) { MaxPage = std::max((entryCount + MaxShowPageNum - 1) / MaxShowPageNum, 1); }
    void SetPage(int delta) { CurrentPage = std::clamp(CurrentPage + delta, 1, MaxPage); }

    int MaxShowPageNum = 1;
    int CurrentPage = 1;
    int MaxPage = 1;
};

/// The pager under the lists of scenes and of comics.
class ScenarioAreaView final : public Kestrel::ViewBase<> {
public:
    /// Goes back to the first page, and reports that.
    void SetScenarioAreaData(int entryCount, int entriesPerPage);
    /// The index of the first entry on the page.
    int FirstIndex() const { return (_model.CurrentPage - 1) * _model.MaxShowPageNum; }
    Stream<> OnChangePage() const { return _onChangePage; }

private:
    void OnCreate() override;
    void Turn(int pages);
    void ShowPage();

    Ref<Text> _currentPageText;
    Ref<Text> _maxPageText;
    Ref<Button> _leftButton;
    Ref<Button> _rightButton;
    FIELDS(_currentPageText, _maxPageText, _leftButton, _rightButton)

    ScenarioAreaModel _model;
    Subject<> _onChangePage;
};

} // namespace Quor
