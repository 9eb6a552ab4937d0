#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "base/date_time.h"

namespace Quor {

class BirthDataScrollPoint;
class Button;

struct ShopAgeVerificationDialogParameter : DialogParameterBase {};

/// Asks for the date of birth, and offers none that is impossible or yet to come.
class ShopAgeVerificationDialogView final : public QuorDialogViewBase<ShopAgeVerificationDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/purchases/age_verification_dialog";

    /// True once a valid date has been confirmed; false when the dialog is closed.
    Task<bool> Answer();

    /// -1 for a column without a selection.
    int Year() const;
    int Month() const;
    int Day() const;
    bool IsBirthTryParse() const;

private:
    void SetParameters(Shared<ShopAgeVerificationDialogParameter> param) override;
    void InitMaxMonth();
    void InitMaxDay();

    Ref<Button> _positiveButton;
    Ref<BirthDataScrollPoint> _yearScrollPoint;
    Ref<BirthDataScrollPoint> _monthScrollPoint;
    Ref<BirthDataScrollPoint> _dayScrollPoint;
    FIELDS(_positiveButton, _yearScrollPoint, _monthScrollPoint, _dayScrollPoint)

    DateTime _now;
};

} // namespace Quor
