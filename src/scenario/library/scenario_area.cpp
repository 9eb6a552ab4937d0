#include "scenario/library/scenario_area.h"

#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"

namespace Quor {

REGISTER_COMPONENT(ScenarioAreaView);

void ScenarioAreaView::OnCreate() {
    ViewBase::OnCreate();
    _leftButton->OnClick().Subscribe(this, [this] { Turn(-1); });
    _rightButton->OnClick().Subscribe(this, [this] { Turn(1); });
}

void ScenarioAreaView::SetScenarioAreaData(int entryCount, int entriesPerPage) {
    _model = {.MaxShowPageNum = std::max(entriesPerPage, 1)};
    _model.SetMaxPage(entryCount);
    ShowPage();
}

void ScenarioAreaView::Turn(int pages) {
    _model.SetPage(pages);
    ShowPage();
}

void ScenarioAreaView::ShowPage() {
    _currentPageText->SetText(std::to_string(_model.CurrentPage));
    _maxPageText->SetText(std::to_string(_model.MaxPage));
    _leftButton->GetNode()->SetActive(_model.CurrentPage > 1);
    _rightButton->GetNode()->SetActive(_model.CurrentPage < _model.MaxPage);
    _onChangePage.Send();
}

} // namespace Quor
