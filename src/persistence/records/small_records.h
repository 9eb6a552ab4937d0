#pragma once

#include "persistence/quor_save_utility.h"

namespace Quor {

namespace LocalGameConstants {

/// How many of the dropped coins a battle shows.
enum class CoinDisplayStates { None, All, Half, Minimum };

constexpr const char* StoredAs(CoinDisplayStates) {
    return "Quor.LocalGameConstants.CoinDisplayStates";
}

} // namespace LocalGameConstants

/// Gives a record its three operations. `Self::SaveKey` names its file.
template <class Self>
struct KeyedRecord {
    /// A fresh record when none is stored.
    static Shared<Self> LoadResumeData() { return Share(QuorSaveUtility::LoadOrDefault<Self>(Self::SaveKey)); }
    void SaveResumeData() const { QuorSaveUtility::Save(Self::SaveKey, static_cast<const Self&>(*this)); }
    static void DeleteResumeData() { QuorSaveUtility::Delete(Self::SaveKey); }
};

/// The options of the battle's pause dialog.
struct LocalSettingData : KeyedRecord<LocalSettingData> {
    static constexpr const char* SaveKey = SaveKeys::LocalSetting;

    LocalGameConstants::CoinDisplayStates CoinDisplayStates = LocalGameConstants::CoinDisplayStates::All;
    RECORD(CoinDisplayStates)
};

/// When the beginner missions last opened by themselves at a login.
struct LocalLoginData : KeyedRecord<LocalLoginData> {
    static constexpr const char* SaveKey = SaveKeys::FirstLogin;

    std::optional<DateTime> SaveDay;
    RECORD(SaveDay)
};

/// Where to go after an event battle.
struct LocalRetryChapterData : KeyedRecord<LocalRetryChapterData> {
    static constexpr const char* SaveKey = SaveKeys::RetryChapter;

    /// The chapter to start again at once, or 0.
    int EventChapter = 0;
    /// The home screen is to open on the event tab.
    bool IsEvent = false;
    RECORD(EventChapter, IsEvent)
};

/// The "not again today" box of the action point recovery dialog.
struct LocalActionPointData : KeyedRecord<LocalActionPointData> {
    static constexpr const char* SaveKey = SaveKeys::ActionPoint;

    bool IsAlertCheckBox = false;
    std::optional<DateTime> SaveDay;
    RECORD(IsAlertCheckBox, SaveDay)
};

/// The news and mails that the home screen has already opened by itself, oldest first.
struct LocalOfferData : KeyedRecord<LocalOfferData> {
    static constexpr const char* SaveKey = SaveKeys::OfferWall;

    /// Adds the ids, forgetting the oldest beyond "offerwall_limit_count".
    void SetOfferData(const std::vector<int>& newsIds, const std::vector<int>& mailIds, DateTime time);

    std::vector<int> NewsOffewallIdList;
    std::vector<int> MailOffewallIdList;
    DateTime OffewallTime;
    RECORD(NewsOffewallIdList, MailOffewallIdList, OffewallTime)
};

} // namespace Quor
