#pragma once

/// The keys of all typed saves. Changing one loses what players have stored under it.
namespace Quor::SaveKeys {

// The account and the device.
constexpr const char* LocalUser = "LocalUserData";
constexpr const char* DebugServerSettings = "DebugServerSettingsValue"; ///< int
constexpr const char* ServerOfAccount = "ServerOfAccountKey";           ///< text: which server made it
constexpr const char* TermsOfUseUpdateAt = "TermsOfUseUpdateAtKey";     ///< text
constexpr const char* LastLoginDateTime = "LastLoginDateTimeKey";       ///< DateTime
constexpr const char* AccountDeletionSent = "AccountDeletionSentKey";   ///< text: the account's view id

// Options.
constexpr const char* PushNotification = "LocalPushNotification"; ///< bool
constexpr const char* LocalSetting = "LocalSettingData";
constexpr const char* SoundVolumeScale = "SoundVolumeScale";
constexpr const char* EquipSort = "EquipSort";

// Battles.
constexpr const char* BattleChapterId = "BattleChapterId"; ///< int
constexpr const char* BattleResume = "BattleResumeDataKey";
constexpr const char* OwedBattles = "OwedBattlesKey";
constexpr const char* BattleResumeNpc = "BattleResumeNpcDataKey";
constexpr const char* BattleUser = "BattleUserDataKey";
constexpr const char* BattleFailure = "BattleFailureDataKey";
constexpr const char* RetryChapter = "RetryChapterDataKey";
constexpr const char* UnlockChapter = "UnLockChapterKey"; ///< list of int

// The home screen and its dialogs.
constexpr const char* ChapterId = "ChapterId";                  ///< int
constexpr const char* HardChapterId = "HardChapterId";          ///< int
constexpr const char* ChapterMode = "ChapterModeKey";           ///< int
constexpr const char* TutorialSequence = "TutorialSequenceKey"; ///< int
constexpr const char* TriggerTipsDialog = "TriggerTipsDialogKey";
constexpr const char* DailyPackShopDialog = "DailyPackShopDialogKey";
constexpr const char* AchievementDialog = "AchievementDialogKey";
constexpr const char* FirstLogin = "FirstLoginDataKey";
constexpr const char* OfferWall = "OfferWallKey";
constexpr const char* WatchedNews = "WatchedNewsDataKey";
constexpr const char* ActionPoint = "ActionPointDataKey";

} // namespace Quor::SaveKeys
