#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class Button;
class Image;
class Text;
struct EventContent;

struct EventCountRecoveryDialogParameter : DialogParameterBase {
    Shared<Quor::EventContent> EventContent;
};

/// Offers another try at an event quest for an item or an advertisement. Its opener acts on the answer.
class EventCountRecoveryDialogView final : public QuorDialogViewBase<EventCountRecoveryDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/events/event_count_recovery_dialog";

    enum class Choice { Close, Advertisement, Item };

    /// The advertisement's button.
    Stream<> OnPositiveClickButton() const;
    /// The item's button.
    Stream<> OnClickRecoveryButton() const;
    Stream<Choice> OnChoice() const;

private:
    void SetParameters(Shared<Parameter> param) override;
    void ShowAdvertisement(const EventContent& event);
    void SetCountRecovery(const EventContent& event);

    Ref<Text> _titleText;
    Ref<Text> _messageText;
    Ref<Button> _adRecoveryButton;
    Ref<Node> _adIcon;
    Ref<Text> _adText;
    Ref<Text> _adCounttext;
    Ref<Button> _eventCountRecoveryButton;
    Ref<Image> _itemImage;
    Ref<Text> _countRecoveryText;
    Ref<Text> _crystalCounttext;
    FIELDS(_titleText, _messageText, _adRecoveryButton, _adIcon, _adText, _adCounttext, _eventCountRecoveryButton,
           _itemImage, _countRecoveryText, _crystalCounttext)
};

} // namespace Quor
