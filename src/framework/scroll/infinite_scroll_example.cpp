// The least that it takes to use the recycling list.

#include "base/log.h"
#include "engine/loop/random.h"
#include "engine/ui/graphics/text.h"
#include "framework/core/model_base.h"
#include "framework/core/presenter_base.h"
#include "framework/scroll/infinite_scroll_view.h"

namespace Quor::Kestrel::Example {
namespace {

struct Entry {
    std::string Name;
};

class ExampleListModel final : public ModelBase {
public:
    // Entries are appended, so a second call would add 13 more to the list.
    void Initialize() override {
        constexpr int EntryCount = 13;
        constexpr int NameLength = 4;
        for (int i = 0; i < EntryCount; ++i) {
            Entries.push_back({Random::NewIdentifier().substr(0, NameLength)});
        }
        Log::Info("model init");
        IsInitialized = true;
    }

    std::vector<Entry> Entries;
};

// The list reuses a few of these for all entries, so Refresh must overwrite everything that the
// previous entry left on the item.
class ExampleItemView final : public ViewBase<Entry> {
    void Refresh(const Entry& entry) override {
        _nameText->SetText(entry.Name);
        MarkRefreshed();
    }

    Ref<Text> _nameText;
    FIELDS(_nameText)
};

// Fixing the data type is all that a list needs: the base class already finds the
// `ViewBase<Entry>` on each item and passes it its entry.
class ExampleListView final : public InfiniteScrollView<Entry> {};

class ExampleListPresenter final : public PresenterBase {
    void Initialize() override {
        Log::Info("Initialize");
        // The model has to be filled first. The view takes its own copy of the entries, so a later
        // change to the model shows only after another Refresh.
        _model->Initialize();
        _view->Refresh(_model->Entries);
        IsInitialized = true;
    }

    Ref<ExampleListModel> _model;
    Ref<ExampleListView> _view;
    FIELDS(_model, _view)
};

} // namespace

REGISTER_COMPONENT(ExampleListModel);
REGISTER_COMPONENT(ExampleItemView);
REGISTER_COMPONENT(ExampleListView);
REGISTER_COMPONENT(ExampleListPresenter);

} // namespace Quor::Kestrel::Example
