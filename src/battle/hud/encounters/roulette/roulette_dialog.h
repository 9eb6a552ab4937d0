#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "battle/hud/encounters/roulette/roulette_wheel.h"
#include "protocol/schema/npcs.h"

namespace Quor {

class RectTransform;
class RoulettePresenter;
enum class NpcAppearType;

struct RouletteDialogParameter : DialogParameterBase {
    /// Takes the prizes from the server's plan of the current stage.
    RouletteDialogParameter(MasterData::Npc npc, NpcAppearType appearType);

    bool CanOpenRewardAd() const;

    MasterData::Npc Npc;
    /// The server's choice for each wheel. A wheel for which it has named no row is left out.
    std::vector<MasterData::Roulette> Prizes;
    /// The advertisement spins that the player has left.
    int RewardAdStock = 0;

    // The view writes these.
    std::vector<RouletteWheel> Wheels;
    /// The index of the wheel that is shown.
    int RouletteCount = 0;
};

/// A wheel that spins as soon as it is shown, and beside it one that waits for an advertisement.
class RouletteDialogView final : public QuorDialogViewBase<RouletteDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/battle/encounters/roulette_dialog";

    /// True when a spin has finished, and false when the player passes one up.
    Stream<bool> OnSpinAnswer() const { return _spinAnswerSubject; }
    void OpenRewardAdRoulette();

private:
    void Initialize() override;
    void SetParameters(Shared<RouletteDialogParameter> param) override;
    Task<> OnOpen() override;
    Task<> OnClose() override;

    Ref<RoulettePresenter> CurrentRoulette() const { return _roulettes.at(_param->RouletteCount); }
    void DisableAllButtons();
    void StartCurrentRoulette();
    void WatchedRewardAd();
    Routine SlideToRewardAdRoulette();

    std::vector<Ref<RoulettePresenter>> _roulettes;
    Ref<RectTransform> _rouletteParent;
    FIELDS(_roulettes, _rouletteParent)

    Subject<bool> _spinAnswerSubject;
};

} // namespace Quor
