/*
 * Builds the lines under a workshop result and animates them. A Set method switches the panel on
 * at zero scale and clones one line per fact into the scroll view, also at zero scale. Play then
 * walks the lines in the order they were added and chains their pop-ins, with a count-up after
 * each line whose value changes. The Set methods only append lines, so Clear has to run between
 * two results or the old lines would play again with the new ones.
 */
#include "outgame/synthesis/dialogs/synthesis_status_panel.h"

#include "app/dialogs/quor_dialog_view.h"
#include "engine/tween/node_tweens.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "masterdata/queries/weapons.h"
#include "protocol/models/inventory.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/skills.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/skills.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/element_icon_view.h"
#include "widgets/icons/skill_icon_view.h"

#include <array>

namespace Quor {

REGISTER_COMPONENT(EquipSynthesisResultStatusContent);
REGISTER_COMPONENT(EquipSynthesisResultSkillContent);
REGISTER_COMPONENT(SynthesisStatusPanel);

namespace {

using Piece = SynthesisStatusPanel::Piece;
using TailPosition = BalloonTipView::TailPosition;

// One titled value of a piece. Its place in the array matters as much as its title, because
// SetSynthesis compares two pieces place by place.
struct Status {
    std::string Title;
    int Value = 0;
};

MasterData::Equipment RowOf(const Piece& piece) {
    return MasterUtility::GetEquipment(static_cast<int>(piece.EquipmentId));
}

/// These keys are readable texts themselves.
std::string TextOrKey(const std::string& key) {
    return TextManager::Has(key) ? TextManager::Get(key) : key;
}

/// Pieces of one line list the same statuses.
std::array<Status, 3> StatusesOf(const Piece& piece) {
    const MasterData::Equipment row = RowOf(piece);
    const int level = static_cast<int>(piece.Level);
    // The level limit comes first for weapons and other gear alike. Only the two places after it
    // depend on the type.
    const Status limit{TextManager::GetUiText("WorkshopMaxLevel"), row.LimitLevel()};
    if (row.Type() != LocalAppConst::EquipmentType::Weapon) {
        return {{limit,
                 {TextOrKey("攻撃力"), CharacterUtility::GetEquipAttackByEquipmentId(row.Id(), level)},
                 {TextOrKey("HPボーナス"), CharacterUtility::GetEquipHpByEquipmentId(row.Id(), level)}}};
    }
    // Both attacks of a weapon come from the same lookup and differ only in the flag for long
    // range.
    const auto attack = [&](bool isLong) {
        return CharacterUtility::GetWeaponAttackByEquipmentId(row.Id(), isLong, level);
    };
    return {{limit,
             {TextManager::Get("equip_status_short_attack"), attack(false)},
             {TextManager::Get("equip_status_long_attack"), attack(true)}}};
}

void ShowAttribute(const Piece& piece, ElementIconView& icon, Text& text) {
    const auto attribute = static_cast<LocalAppConst::AttributeType>(piece.Attribute);
    icon.Refresh(attribute);
    text.SetText(MasterUtility::GetAttributeText(attribute));
}

} // namespace

void EquipSynthesisResultStatusContent::Show(const std::string& title, int oldStatus, int newStatus) {
    OldStatus = oldStatus;
    NewStatus = newStatus;
    _titleText->SetText(title);
    _oldNumText->SetText(std::to_string(oldStatus));
    _change->SetActive(oldStatus != newStatus);
    // The new number starts out at the old value, so that CountUp can run from there. With equal
    // values it is already final, and Play adds no count-up for it.
    SetNewStatusText(oldStatus);
}

void EquipSynthesisResultStatusContent::SetNewStatusText(int status) {
    _newNumText->SetText(std::to_string(status));
}

void EquipSynthesisResultSkillContent::Show(int skillId, Ref<BalloonTipView> balloon, Vector2 offset) {
    // The balloon and the offset are captured by value because the tap comes after this method has
    // returned.
    const auto describe = [this, balloon, offset](int id, TailPosition tail) {
        balloon->Show(TextManager::Get(MasterUtility::GetSkill(id).Description()), _iconView->GetNode()->Position(),
                      offset, tail);
    };
    _iconView->Initialize();
    _iconView->RefreshIconWithAction(skillId, describe, TailPosition::Left);
    _iconView->HideName();
    _nameText->SetText(TextManager::Get(MasterUtility::GetSkill(skillId).Name()));
}

void SynthesisStatusPanel::SetSynthesis(const Piece& before, const Piece& after) {
    Prepare();
    const auto oldStatuses = StatusesOf(before);
    // Places are compared, not titles, so both pieces have to be weapons or both be other gear.
    // With old values of 40, 120, 80 and new ones of 50, 120, 95, the first and third get a line
    // and the unchanged 120 gets none.
    for (std::size_t place = 0; const Status& status : StatusesOf(after)) {
        if (const int old = oldStatuses[place++].Value; old != status.Value) {
            AddStatus(status.Title, old, status.Value);
        }
    }
    const auto oldSkills = RowOf(before).SkillList();
    // Skills are compared slot by slot: 11, 12 against 11, 13 adds only 13, while a skill that
    // moved to another slot counts as new. The old row has to list at least as many slots as the
    // new one, since the index is not checked.
    for (std::size_t slot = 0; const int skillId : RowOf(after).SkillList()) {
        if (skillId != oldSkills[slot++]) {
            AddSkill(skillId);
        }
    }
}

void SynthesisStatusPanel::SetNewPiece(const Piece& piece) {
    Prepare();
    // A weapon shows both attacks, even one that it lacks.
    const bool isWeapon = RowOf(piece).Type() == LocalAppConst::EquipmentType::Weapon;
    for (const Status& status : StatusesOf(piece)) {
        if (isWeapon || status.Value > 0) {
            // The value is passed as both old and new, which gives a single number and keeps Play
            // from counting.
            AddStatus(status.Title, status.Value, status.Value);
        }
    }
    for (const int skillId : RowOf(piece).SkillList()) {
        AddSkill(skillId);
    }
}

void SynthesisStatusPanel::SetAttributeChange(const Piece& before, const Piece& after) {
    Prepare();
    ShowAttribute(before, *_beforeElement, *_beforeChangeAttributeText);
    ShowAttribute(after, *_afterElement, *_afterChangeAttributeText);
    // The area is cloned last, after both elements are filled in, because a copy taken earlier
    // would not follow later changes to its template.
    AddLine(_changeAttributeTextArea);
}

void SynthesisStatusPanel::Prepare() {
    GetNode()->SetActive(true);
    // The node is active but scaled to nothing, so it stays unseen until Play pops it in.
    GetNode()->SetLocalScale({});
    QuorDialogView::ResetScroll(_scroll);
}

// Clones the template and leaves the original as it was. The order of calls becomes the order of
// the animation, and Clear destroys just the nodes recorded here.
Ref<Node> SynthesisStatusPanel::AddLine(Ref<Node> origin) {
    const Ref<Node> line = Clone(origin, _scroll->Content()->GetNode());
    line->SetActive(true);
    line->SetLocalScale({});
    _lines.push_back(line);
    return line;
}

void SynthesisStatusPanel::AddStatus(const std::string& title, int oldStatus, int newStatus) {
    AddLine(_statusContent)->GetComponent<EquipSynthesisResultStatusContent>()->Show(title, oldStatus, newStatus);
}

void SynthesisStatusPanel::AddSkill(int skillId) {
    // An empty slot has no positive id. This also drops a slot that held a skill before and holds
    // none now, which SetSynthesis sees as a difference.
    if (skillId > 0) {
        AddLine(_skillContent)
            ->GetComponent<EquipSynthesisResultSkillContent>()
            ->Show(skillId, _balloonTip, _balloonRelativePosition);
    }
}

// Everything runs in one sequence: first the panel, then each line. At the default times, a line
// going from 100 to 130 takes 0.25 seconds to pop in and 0.5 to count, and the next line starts
// after that.
void SynthesisStatusPanel::Play(bool isSkip) {
    _sequence = Sequence(this);
    _sequence.Append(PopIn(GetNode()));
    for (const Ref<Node>& line : _lines) {
        _sequence.Append(PopIn(line));
        const auto status = line->GetComponent<EquipSynthesisResultStatusContent>();
        // Skill lines and the element line lack this component, so they only pop in.
        if (status && status->OldStatus != status->NewStatus) {
            _sequence.Append(CountUp(status));
        }
    }
    // Skipping completes the same sequence instead of setting values separately, so it ends with
    // the same scales and numbers as a full run.
    if (isSkip) {
        _sequence.Complete();
    }
}

Tween SynthesisStatusPanel::PopIn(Ref<Node> node) {
    // Skill lines ease out plainly. The panel and the other lines overshoot their full size a
    // little before they settle.
    const bool isSkill = static_cast<bool>(node->GetComponent<EquipSynthesisResultSkillContent>());
    return Tweens::Scale(this, node, 1, _scaleTime).SetEase(isSkill ? Ease::OutQuad : Ease::OutBack);
}

Tween SynthesisStatusPanel::CountUp(Ref<EquipSynthesisResultStatusContent> line) {
    return Tweens::To(this, line->OldStatus, line->NewStatus, _statusTime,
                      [line](int shown) { line->SetNewStatusText(shown); });
}

void SynthesisStatusPanel::Clear() {
    // The sequence is killed first, since its tweens hold the lines that are destroyed next. The
    // list is emptied by the exchange before the loop starts, so a second call finds nothing to
    // destroy.
    _sequence.Kill();
    for (const Ref<Node>& line : std::exchange(_lines, {})) {
        line->Destroy();
    }
    GetNode()->SetActive(false);
}

} // namespace Quor
