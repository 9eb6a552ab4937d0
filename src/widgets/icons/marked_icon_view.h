#pragma once

#include "protocol/local_app_const.h"
#include "widgets/balloon_tip_view.h"

#include <functional>
#include <optional>

namespace Quor {

class ElementIconView;
class Text;

/// What the icons of items and of equipment share: their optional marks, element and name.
class MarkedIconView : public Kestrel::ViewBase<> {
public:
    using TailPosition = BalloonTipView::TailPosition;
    using Attribute = std::optional<LocalAppConst::AttributeType>;
    using ClickAction = std::function<void(int id)>;
    using BalloonAction = std::function<void(int itemId, int index, TailPosition tailPosition, bool isBottom)>;

    MarkedIconView();

    void RefreshCheckIcon(bool isActive) { SetMark(_checkIcon, isActive); }
    void RefreshCanSynthesisIcon(bool isActive) { SetMark(_canSynthesisIcon, isActive); }
    bool IsEquipSynthesisIcon() const { return _canSynthesisIcon && _canSynthesisIcon->IsActiveSelf(); }

    bool IsInitialized = false;

protected:
    /// True when there is such a mark and it has changed.
    static bool SetMark(Ref<Node> mark, bool isActive);
    void HideMarks();
    /// Hides it without a value.
    void ShowElement(Attribute attribute);
    void ShowName(const std::string& key);

    OptionalRef<Node> _checkIcon;
    OptionalRef<Node> _lockIcon;
    OptionalRef<Node> _canSynthesisIcon;
    OptionalRef<ElementIconView> _elementIconView;
    OptionalRef<Text> _nameText;
    FIELDS(_checkIcon, _lockIcon, _canSynthesisIcon, _elementIconView, _nameText)
};

} // namespace Quor
