#pragma once

#include "engine/engine.h"
#include "outgame/equipment/equip_content_list.h"

#include <unordered_map>

namespace Quor {

class EquipIconView;
class ScrollView;
class WindowedGrid;

/// The owned gear as the workshop's tabs list it, with marks on what is chosen and what no longer can be.
class WorkshopGrid final : public Component {
public:
    using Piece = EquipContent::Piece;
    using Pieces = EquipContentList::Pieces;
    using Test = std::function<bool(const Piece&)>;

    // These list the store's pieces anew, from the top and with nothing chosen.

    /// Those that have a next rarity, and first the ones of which there are enough.
    void ListForSynthesis(EquipSortType sortType);
    /// All, the commonest first.
    void ListForDisassembly();
    void ListWeapons(EquipSortType sortType);

    /// Shows a piece's new record at the place of its old one.
    void Renew(const Piece& piece);
    /// `isLocked` is asked about the pieces that are not chosen.
    void RefreshEquipIconCheck(Pieces chosen, Test isLocked);

    Subject<int> OnClickEquipIcon;

private:
    static constexpr int DefaultMaxViewIcon = 50;
    static constexpr int AddMaxViewIcon = 30;
    static constexpr float DefaultEquipUpdateDelay = 0.5F;

    void Update() override;
    void StartOver();
    void ShowFromTop();
    void SetActiveEquipContent(int maxViewIcon);
    void Fill(EquipIconView& icon, const EquipContent& entry);
    bool CanSynthesize(const EquipContent& entry) const;

    Ref<ScrollView> _equipContentScrollRect;
    Ref<WindowedGrid> _pieces;
    Ref<Node> _noPieceNote;
    FIELDS(_equipContentScrollRect, _pieces, _noPieceNote)

    EquipContentList _equipContentList;
    std::vector<EquipContent> _shown;
    /// By equipment id; empty outside the list for synthesis.
    std::unordered_map<std::int64_t, int> _ownedCounts;
    Pieces _chosen;
    Test _isLocked;
    int _maxViewIcon = DefaultMaxViewIcon;
    float _equipUpdateDelay = DefaultEquipUpdateDelay;
    bool _isEquipIconActiveAll = true;
};

} // namespace Quor
