#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"
#include "outgame/equipment/equip_model.h"

namespace Quor {

class CharaIconView;
class ScrollView;

/// The icons of the agents that the player owns, and then of those on sale. Its template is "ui/characters/roster".
class CharaRosterView final : public Kestrel::ViewBase<> {
public:
    /// Replaces the icons with those of the stores as they are now.
    void CreateVeyraIcons();
    void ClearContents();
    /// Reads the owned agents' records again.
    void RefreshIcons(bool isInteractableOnLock);
    void RefreshMarks(const EquipModel::Deck& party, const std::vector<int>& focusIds);

    /// Empty for an agent that is not listed.
    Ref<CharaIconView> IconOf(int veyraId) const;
    void Reveal(int veyraId);

    Subject<int> OnClickIcon;

private:
    Ref<ScrollView> _scrollRect;
    Ref<Node> _charaContentArea;
    Ref<CharaIconView> _charaIconOrigin;
    FIELDS(_scrollRect, _charaContentArea, _charaIconOrigin)

    std::vector<Ref<CharaIconView>> _charaContentList;
};

} // namespace Quor
