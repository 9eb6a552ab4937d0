#pragma once

#include "engine/engine.h"
#include "engine/tween/tween.h"
#include "protocol/models/fwd.h"

namespace Quor {

class BalloonTipView;
class ElementIconView;
class ScrollView;
class SkillIconView;
class Text;

/// A value of the result, which may count up from an old one.
class EquipSynthesisResultStatusContent final : public Component {
public:
    /// It shows a single number when the two are equal.
    void Show(const std::string& title, int oldStatus, int newStatus);
    void SetNewStatusText(int status);

    int OldStatus = 0;
    int NewStatus = 0;

private:
    Ref<Text> _titleText;
    Ref<Text> _oldNumText;
    Ref<Text> _newNumText;
    Ref<Node> _change;
    FIELDS(_titleText, _oldNumText, _newNumText, _change)
};

/// A skill that the result has gained.
class EquipSynthesisResultSkillContent final : public Component {
public:
    /// A tap describes it in the balloon, at that offset.
    void Show(int skillId, Ref<BalloonTipView> balloon, Vector2 offset);

private:
    Ref<SkillIconView> _iconView;
    Ref<Text> _nameText;
    FIELDS(_iconView, _nameText)
};

/// The lines under a result of the workshop. They are set beforehand, and pop in one after another.
class SynthesisStatusPanel final : public Component {
public:
    using Piece = Server::Models::UserEquipment;

    /// The values that differ and the skills that are new.
    void SetSynthesis(const Piece& before, const Piece& after);
    void SetNewPiece(const Piece& piece);
    void SetAttributeChange(const Piece& before, const Piece& after);
    /// Shows nothing unless one of those was called.
    void Play(bool isSkip);
    void Clear();

private:
    Ref<Node> AddLine(Ref<Node> origin);
    void AddStatus(const std::string& title, int oldStatus, int newStatus);
    void AddSkill(int skillId);
    void Prepare();
    Tween PopIn(Ref<Node> node);
    Tween CountUp(Ref<EquipSynthesisResultStatusContent> line);

    Ref<ScrollView> _scroll;
    Ref<Node> _statusContent;
    Ref<Node> _skillContent;
    Ref<Node> _changeAttributeTextArea;
    Ref<Text> _beforeChangeAttributeText;
    Ref<Text> _afterChangeAttributeText;
    Ref<ElementIconView> _beforeElement;
    Ref<ElementIconView> _afterElement;
    Ref<BalloonTipView> _balloonTip;
    Vector2 _balloonRelativePosition;
    float _scaleTime = 0.25F;
    float _statusTime = 0.5F;
    FIELDS(_scroll, _statusContent, _skillContent, _changeAttributeTextArea, _beforeChangeAttributeText,
           _afterChangeAttributeText, _beforeElement, _afterElement, _balloonTip, _balloonRelativePosition, _scaleTime,
           _statusTime)

    std::vector<Ref<Node>> _lines;
    Sequence _sequence;
};

} // namespace Quor
