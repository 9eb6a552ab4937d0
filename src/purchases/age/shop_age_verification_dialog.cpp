/*
 * Lets the player compose a birth date from three columns whose ranges depend on one another. The
 * year limits the months, and both limit the days, so the columns are filled in that order and
 * refilled when one before them changes. The limits use the server's time, read once when the
 * parameters are set.
 */
#include "purchases/age/shop_age_verification_dialog.h"

#include "engine/ui/controls/button.h"
#include "masterdata/queries/constants.h"
#include "persistence/stores/api_access_data_store.h"
#include "purchases/age/birth_picker.h"

namespace Quor {
namespace {

constexpr int MaxMonth = 12;

} // namespace

REGISTER_COMPONENT(ShopAgeVerificationDialogView);

void ShopAgeVerificationDialogView::SetParameters(Shared<ShopAgeVerificationDialogParameter> param) {
    _now = ServerClock().Now();
    _yearScrollPoint->Initialize(MasterUtility::GetConstInt("birth_min_year"), _now.Year());
    // Selecting the first year beforehand leaves a valid selection when the default year is not
    // offered.
    _yearScrollPoint->InitSelectCell();
    _yearScrollPoint->InitYear();
    InitMaxMonth();
    _monthScrollPoint->InitSelectCell();
    InitMaxDay();
    _dayScrollPoint->InitSelectCell();

    _whileOpen += _yearScrollPoint->OnChanged().Subscribe(this, [this] {
        InitMaxMonth();
        // A month that stays the same reports no change, so the days need their own refill: going
        // from 29 February 2024 to 2023 moves the day to 28.
        InitMaxDay();
    });
    _whileOpen += _monthScrollPoint->OnChanged().Subscribe(this, [this] { InitMaxDay(); });
}

void ShopAgeVerificationDialogView::InitMaxMonth() {
    _monthScrollPoint->Initialize(1, Year() == _now.Year() ? _now.Month() : MaxMonth);
}

void ShopAgeVerificationDialogView::InitMaxDay() {
    const bool isThisMonth = Year() == _now.Year() && Month() == _now.Month();
    _dayScrollPoint->Initialize(1, isThisMonth ? _now.Day() : DateTime::DaysInMonth(Year(), Month()));
}

Task<bool> ShopAgeVerificationDialogView::Answer() {
    // An invalid date keeps the dialog waiting for another press.
    while (co_await YesOrNo(_positiveButton->OnClick())) {
        if (IsBirthTryParse()) {
            co_return true;
        }
    }
    co_return false;
}

int ShopAgeVerificationDialogView::Year() const {
    return _yearScrollPoint->CurrentItemData().Number;
}

int ShopAgeVerificationDialogView::Month() const {
    return _monthScrollPoint->CurrentItemData().Number;
}

int ShopAgeVerificationDialogView::Day() const {
    return _dayScrollPoint->CurrentItemData().Number;
}

bool ShopAgeVerificationDialogView::IsBirthTryParse() const {
    // The month is checked before `DaysInMonth` is asked about it, since a column without a
    // selection gives -1.
    return Year() >= 1 && Month() >= 1 && Month() <= MaxMonth && Day() >= 1 &&
           Day() <= DateTime::DaysInMonth(Year(), Month());
}

} // namespace Quor
