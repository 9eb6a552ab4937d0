#pragma once

#include "engine/engine.h"
#include "protocol/schema/fwd.h"

#include <cstdint>
#include <map>

namespace Quor {

class Player;

/// What a battle tells the player besides its result: the enemies' weak elements, comics and unlocked chapters.
class BattleNotices final : public Object {
public:
    using Attributes = std::vector<std::int64_t>;

    explicit BattleNotices(int chapterId);

    /// By stage id, the weak attributes of each stage at which they differ from the last ones named.
    static std::map<int, Attributes> StageAttributeSwitch(const std::vector<MasterData::Stage>& stages);
    /// A stage's ";" list of attributes.
    static Attributes ParseAttributes(const std::string& text);
    /// Opens the element dialog if this stage brings new weaknesses that have not been announced yet.
    void AnnounceWeakAttributes(const MasterData::Stage& stage, Ref<Player> player);

    static Task<> ShowGetComicDialog(std::vector<MasterData::Comic> comics);

    std::vector<int> ChaptersOpenedByWin() const;
    /// After a first win, saves the chapters that it opens, to be announced.
    Task<> SaveUnLockChapter();

private:
    static Task<> ShowGameElementDialog(Attributes weakAttributes, Ref<Player> player);
    bool IsOpenedByThisWin(const MasterData::Chapter& chapter) const;

    int _chapterId;
    std::map<int, Attributes> _stageChangeAttributeDic;
};

} // namespace Quor
