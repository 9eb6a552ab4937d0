#pragma once

#include "outgame/shell/base_home_model.h"
#include "persistence/records/trigger_tips_data.h"

#include <map>

namespace Quor {

namespace LocalAppConst {
enum class TriggerHelpScene;
}
namespace MasterData {
class TriggerHelp;
}

/// Which tab the footer shows as chosen, its badges, and the tips that a screen shows when it is first reached.
class FooterModel final : public Kestrel::ModelBase {
public:
    using ObjectType = BaseHomeModel::ObjectType;

    /// The two looks of a tab's button, and its badge if it has one.
    struct FooterButton {
        Ref<Node> ButtonOff;
        Ref<Node> ButtonOn;
        Ref<Node> Badge;
    };

    void Initialize() override;
    void SetFooterButton(ObjectType type, FooterButton button);
    void SetBaseHomePresenter(Ref<BaseHomePresenter> presenter);

    /// Without `isChangeActiveBase` it only follows a pager that has moved already.
    void ChangeFooter(ObjectType type, bool isChangeActiveBase);
    // How other screens lead to a tab: it shows its top. Scroll it afterwards to lead further down.
    void SelectShop() { JumpTo(ObjectType::Shop); }
    void SelectEquip() { JumpTo(ObjectType::Equip); }
    void SelectHome() { JumpTo(ObjectType::Home); }
    void SelectAbility() { JumpTo(ObjectType::Ability); }
    void SelectEvent() { JumpTo(ObjectType::Event); }

    void SetActiveBadge(ObjectType type, bool isActive);
    void SetActiveEquipBadge(bool isActive) { SetActiveBadge(ObjectType::Equip, isActive); }

    /// Shows those of the screen's tips that are due, and remembers that.
    void TipsDisp(LocalAppConst::TriggerHelpScene scene);

    /// Each starts once the one before it has ended.
    static Task<> DisplayTipsInOrder(std::vector<std::function<Task<>()>> tipsDialogList);

    /// After every change of the footer.
    Subject<> EventAction;

private:
    void JumpTo(ObjectType type);
    /// Whether the tip is to be shown now.
    bool TakeTip(const MasterData::TriggerHelp& triggerHelp);
    void ButtonFook(const MasterData::TriggerHelp& triggerHelp, TriggerTipsData triggerTipsData);

    InitializationGuard _initializing;
    Ref<BaseHomePresenter> _baseHomePresenter;
    std::map<ObjectType, FooterButton> _footerButtonDict;
};

} // namespace Quor
