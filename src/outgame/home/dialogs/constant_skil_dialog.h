#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class Graphic;
class Text;

/// A group of lasting effects that end together.
struct BuffPanel {
    std::string LimitTime;
    std::vector<std::string> Buffs;
    /// Of an event or a campaign.
    bool IsSpecial = false;
};

struct ConstantSkilDialogParameter : DialogParameterBase {
    std::vector<BuffPanel> BuffPanelList;
};

/// Shows one group: a plate with its remaining time, and a row for each effect.
class BuffPanelContainer final : public Component {
public:
    void Refresh(const BuffPanel& panel);
    void SetBGImage(bool isEnabled);

private:
    Ref<Text> _limitTime;
    Ref<Node> _origin;
    Ref<Graphic> _buffPanelAreaImage;
    Ref<Graphic> _remainingObject;
    FIELDS(_limitTime, _origin, _buffPanelAreaImage, _remainingObject)
};

/// Lists the lasting effects that are in force.
class ConstantSkilDialogView final : public QuorDialogViewBase<ConstantSkilDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/home/constant_skil_dialog";

private:
    void SetParameters(Shared<Parameter> param) override;

    Ref<Node> _parent;
    Ref<BuffPanelContainer> _orizin;
    Ref<ScrollView> _scrollRect;
    Ref<Node> _noSkillText;
    FIELDS(_parent, _orizin, _scrollRect, _noSkillText)
};

} // namespace Quor
