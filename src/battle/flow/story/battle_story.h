#pragma once

#include "engine/engine.h"
#include "protocol/models/fwd.h"
#include "protocol/schema/fwd.h"

namespace Quor {

class AdvDialogPresenter;
class BattleScene;

/// Plays the story scenes around a chapter: one before its first attempt, and one after its first win.
class BattleStory final : public Object {
public:
    BattleStory(Ref<BattleScene> scene, Ref<Node> battleLight, int chapterId);

    /// Uncovers the screen: on the stage's story if that is due, and otherwise on the field.
    Task<> PlayAdvPreBattle(MasterData::Stage stage);
    /// Does nothing unless the story is due.
    Task<> PlayAdvAfterBattle(MasterData::Stage stage);

    /// The player's records from before this battle. At most one is set.
    Shared<Server::Models::UserChapter> CurrentChapter;
    Shared<Server::Models::UserEventChapter> CurrentEventChapter;

private:
    /// Empty when the story's scene cannot be loaded.
    Task<Ref<AdvDialogPresenter>> LoadAdvPresenter();
    Task<> UnLoadAdvPresenter();

    Ref<BattleScene> _battleScene;
    Ref<Node> _battleLight;
};

} // namespace Quor
