#pragma once

#include "app/dialogs/custom_dialog_view.h"

#include <functional>

namespace Quor {

class CanvasGroup;
class Text;

/// What the caller of `SpecialMoveStage::Play` does along the way. Neither is called unless the move has loaded.
struct SpecialMoveCues {
    /// Awaited before the move starts, while the caller's screen still shows.
    std::function<Task<>()> OnLoaded;
    /// With false once the stage covers the screen, and with true when it has gone.
    std::function<void(bool isVisible)> SetScreenVisible;
};

/// Shows the special move of an agent that the player has just won, over whatever is open.
class SpecialMoveStage final : public CustomDialogViewBase<> {
public:
    static constexpr std::string_view PrefabPath = "ui/dialogs/special_move_stage";

    /// Loads, plays and releases the move, taking all taps and the back key meanwhile. False, with nothing shown, when
    /// the agent has no move or it does not load.
    static Task<bool> Play(int veyraId, SpecialMoveCues cues = {});

    Ref<Canvas> RootCanvas() const override;

private:
    Task<> OnOpen() override;
    Task<> Perform(Ref<Node> original, std::string agentName, SpecialMoveCues cues);
    void SetVisible(bool isVisible);

    Ref<Canvas> _rootCanvas;
    Ref<CanvasGroup> _rootCanvasGroup;
    Ref<Node> _set;
    Ref<Node> _trimmings;
    Ref<Text> _agentName;
    FIELDS(_rootCanvas, _rootCanvasGroup, _set, _trimmings, _agentName)
};

} // namespace Quor
