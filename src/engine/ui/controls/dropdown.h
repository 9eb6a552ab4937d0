#pragma once

#include "engine/reactive/stream.h"
#include "engine/ui/controls/selectable.h"

#include <string>

namespace Quor {

class Button;
class PointerTrigger;
class Text;

/// One choice out of a list that opens under it.
class Dropdown : public Selectable, public IPointerClickHandler {
public:
    const std::vector<std::string>& Options() const { return _options; }
    /// Keeps the index if the new list is long enough, and tells nobody.
    void SetOptions(std::vector<std::string> options);
    int Index() const { return _index; }
    void SetIndex(int index);
    void SetIndexSilently(int index);
    /// The present index at subscription, and then every change.
    Stream<int> Value() const;
    Stream<int> OnValueChanged() const { return _changed; }

    void OnPointerClick(PointerEvent& event) override;

protected:
    void OnCreate() override;
    void OnDisable() override;

private:
    void Open();
    void Close();
    void AddRow(int index);

    std::vector<std::string> _options;
    int _index = 0;
    Ref<Text> _captionText;
    Ref<Node> _optionList;
    Ref<PointerTrigger> _optionBackdrop;
    Ref<Button> _optionOrigin;
    FIELDS(_options, _index, _captionText, _optionList, _optionBackdrop, _optionOrigin)

    std::vector<Ref<Node>> _rows;
    Subject<int> _changed;
};

} // namespace Quor
