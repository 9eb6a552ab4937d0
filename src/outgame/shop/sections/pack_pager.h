#pragma once

#include "engine/engine.h"

namespace Quor {

class Button;
class Text;

/// The two arrows and the page number of a panel that shows one pack at a time. It hides for a single pack.
class PackPager final : public Component {
public:
    /// Sends nothing. An index beyond the pages becomes 0.
    void SetPages(int count, int index);
    int Index() const { return _index; }

    /// An arrow has turned the page, going round at the ends.
    Subject<> OnTurn;

private:
    void OnCreate() override;
    void Turn(bool isLeft);

    Ref<Button> _leftButton;
    Ref<Button> _rightButton;
    Ref<Text> _pageText;
    FIELDS(_leftButton, _rightButton, _pageText)

    int _count = 1;
    int _index = 0;
};

} // namespace Quor
