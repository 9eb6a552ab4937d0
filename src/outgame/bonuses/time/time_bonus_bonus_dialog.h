#pragma once

#include "app/dialogs/quor_dialog_view.h"

#include <string>
#include <vector>

namespace Quor {

class Text;
struct TimeBonusRates;

struct TimeBonusBuffPanel {
    std::string BuffTitle;
    std::vector<std::string> Quests;
    std::vector<std::string> Buffs;
};

struct TimeBonusBonusDialogParameter : DialogParameterBase {
    /// The total, and then the shares of the level, the chapters, the pass, the agents and the ability.
    static Shared<TimeBonusBonusDialogParameter> From(const TimeBonusRates& rates);

    std::vector<TimeBonusBuffPanel> BuffPanelList;
};

/// A title and its lines.
class TimeBonusSkillPanelContainer final : public Component {
public:
    void Refresh(const TimeBonusBuffPanel& panel);

private:
    Ref<Text> _skillTitle;
    OptionalRef<Text> _questText;
    Ref<Text> _skillInfoText;
    FIELDS(_skillTitle, _questText, _skillInfoText)
};

/// Lists what the time bonus is made up of.
class TimeBonusBonusDialogView final : public QuorDialogViewBase<TimeBonusBonusDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/bonuses/time_bonus_breakdown_dialog";

private:
    void SetParameters(Shared<Parameter> param) override;

    std::vector<Ref<TimeBonusSkillPanelContainer>> _orizin;
    Ref<ScrollView> _scrollRect;
    FIELDS(_orizin, _scrollRect)
};

} // namespace Quor
