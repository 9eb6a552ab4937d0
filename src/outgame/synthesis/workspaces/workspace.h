#pragma once

#include "outgame/synthesis/equip_synthesis_dialog.h"

#include <optional>

namespace Quor {

struct EquipSynthesisResultDialogParameter;

/// One kind of work in the workshop. Its node shows while it is the current one.
class Workspace : public Component {
public:
    void Enter(Shared<EquipSynthesisDialogParameter> param);
    void Leave() { GetNode()->SetActive(false); }

    /// A tap on the grid of gear.
    virtual Task<> OnClickEquipIcon(int userEquipmentId) { return {}; }
    /// What the tips button shows. Without one there is no button.
    virtual std::optional<LocalAppConst::TriggerHelpScene> TipsScene() const { return std::nullopt; }

    std::string TitleKey;

protected:
    using Piece = EquipSynthesisDialogParameter::Piece;

    Workspace();

    /// Lists what can be chosen, with nothing chosen yet.
    virtual void StartOver() = 0;
    virtual void OnEnter() {}

    /// The owned piece, which the player first has to take off its wearer. Null when it is still worn.
    Task<Piece> RemoveEquipment(int userEquipmentId);
    /// Plays the result. `refresh` runs while the stage still hides the workshop, and returned items follow it.
    Task<> ShowResult(Shared<EquipSynthesisResultDialogParameter> result, std::function<void()> refresh);

    Ref<WorkshopGrid> _grid;
    FIELDS(TitleKey, _grid)

    Shared<EquipSynthesisDialogParameter> _param;
};

} // namespace Quor
