/*
 * Checks saved values on their way through the disk, from single keys to the local account and the
 * records of a battle. QuorSaveUtility answers from memory at once and writes a file and its twin
 * in the background, so tests call FinishWrites before they look at files. StartAnew also drops
 * what memory holds, so that the next load has to come from disk. Kestrel::SaveUtility writes
 * without that queue and lays out files of an older form or with unfit content.
 */
#include "framework/save/save_utility.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/records/local_watched_news_data.h"
#include "persistence/records/small_records.h"
#include "persistence/stores/local_user_data_store.h"
#include "protocol/models/battle.h"
#include "protocol/schema/game_constants.h"
#include "protocol/wire/formatter.h"
#include "tests/persistence/persistence_test.h"
#include "tests/support/wrong_bytes.h"

namespace Quor {
namespace {

using Saves = PersistenceTest;
using Records = PersistenceTest;
using Kestrel::SaveUtility::GetEncryptSavePath;

LocalUserData::Values Account(std::string language) {
    return {.UserId = 7, .Uuid = "u", .Language = language, .CameraPosition = LocalUserData::CameraPositionType::TypeA};
}

class LocalUser : public PersistenceTest {
protected:
    /// As a new run of the game finds it.
    static Shared<LocalUserData> StoredUser() {
        // The restart comes first, so the store asked for next is a new one that has to read the
        // file. The result is null when there is no account.
        StartAnew();
        return GetDataStore<LocalUserDataStore>()->LocalUserData.Value();
    }
};

TEST_F(Saves, ADamagedFileFallsBackOnItsTwinAndThenCountsAsAbsent) {
    QuorSaveUtility::Save("key", 1);
    StartAnew();
    Files::Write(GetEncryptSavePath("key"), "garbage");
    EXPECT_EQ(QuorSaveUtility::TryLoad<int>("key"), 1);
    // A second start must succeed too, so falling back on the twin may not leave the files worse
    // than before.
    StartAnew();
    EXPECT_EQ(QuorSaveUtility::TryLoad<int>("key"), 1);

    StartAnew();
    // These bytes are sealed properly, so only decoding the payload tells that they are unfit. The
    // emptied twin leaves nothing to fall back on.
    Kestrel::SaveUtility::SaveBinary("key", AsBytes("sealed, but no payload"));
    Files::Write(GetEncryptSavePath("key") + Kestrel::SaveUtility::BackupSuffix, "");
    EXPECT_EQ(QuorSaveUtility::LoadOrDefault("key", 9), 9);
    EXPECT_FALSE(Kestrel::SaveUtility::Exists("key"));
}

using Saved = std::pair<const char*, Bytes>;

/// One of each kind of value.
std::vector<Saved> EachKindOfSave() {
    // gtest builds this list when it registers the tests, before a fixture exists, so nothing here
    // may need the save folder or the tables.
    return {
        {SaveKeys::LocalUser,
         Payload::Encode(LocalUserData({.UserId = 7, .Uuid = "0123456789abcdef0123456789abcdef"}))},
        {SaveKeys::PushNotification, Payload::Encode(false)},
        {SaveKeys::BattleChapterId, Payload::Encode(101)},
        {SaveKeys::TermsOfUseUpdateAt, Payload::Encode(std::string("2031-03-31T00:00:00Z"))},
        {SaveKeys::LastLoginDateTime, Payload::Encode(DateTime(2031, 3, 31))},
        {SaveKeys::UnlockChapter, Payload::Encode(std::vector{102, 2011})},
        {SaveKeys::EquipSort, Payload::Encode(LocalGameConstants::CoinDisplayStates::Half)},
        {SaveKeys::BattleResume,
         Payload::Encode(LocalBattleSaveData{.TransactionId = "t", .DropItemList = {LocalStageDropItem()}})},
        {SaveKeys::BattleResumeNpc, Payload::Encode(LocalBattleNpcSaveData{{MakeShared<LocalNpcSaveData>()}})},
        {SaveKeys::OfferWall, Payload::Encode(LocalOfferData{.NewsOffewallIdList = {1, 2}})},
    };
}

/// The payload, as a new run of the game finds it.
class WrongByte : public PersistenceTest, public testing::WithParamInterface<Saved> {
protected:
    // Copies the bytes inside the callback, since a view does not own them. If the callback is not
    // run, the result is empty and differs from the expected payload.
    static Bytes Load() {
        StartAnew();
        Bytes payload;
        QuorSaveUtility::Detail::Read(GetParam().first,
                                      [&](ByteView read) { payload.assign(read.begin(), read.end()); });
        return payload;
    }

    // The base class has set the data folder before these members are made. Twin is built from
    // Path and so has to be declared after it.
    const std::string Path = GetEncryptSavePath(GetParam().first);
    const std::string Twin = Path + Kestrel::SaveUtility::BackupSuffix;
};

TEST_P(WrongByte, IsNoticedAndMended) {
    QuorSaveUtility::Detail::Write(GetParam().first, GetParam().second);
    FinishWrites();
    // Both copies must hold the same bytes, as this content of the main file is also what a mended
    // twin is compared with.
    const Bytes sound = Files::ReadBytes(Path);
    for (const std::string& file : {Path, Twin}) {
        for (const std::size_t place : WrongBytes::PlacesIn(sound)) {
            // Only one file is spoiled at a time, so the other can supply the value. The file is
            // compared right after the load, without FinishWrites, so the mending has to be done
            // when the read returns.
            Files::Write(file, WrongBytes::Spoil(sound, place));
            EXPECT_EQ(Load(), GetParam().second) << place;
            EXPECT_EQ(Files::ReadBytes(file), sound) << place;
        }
    }
}

TEST_P(WrongByte, IsToldFromTheTwinInAFileOfAnEarlierVersion) {
    Kestrel::SaveUtility::SaveBinary(GetParam().first, GetParam().second);
    const Bytes sound = Files::ReadBytes(Path);
    for (const std::string& file : {Path, Twin}) {
        for (const std::size_t place : WrongBytes::PlacesIn(sound)) {
            // Each round lays down both old files again, because the load of the round before has
            // rewritten them in the newer, longer form. That rewriting is queued, hence
            // FinishWrites after the load.
            Files::Write(Path, sound);
            Files::Write(Twin, sound);
            Files::Write(file, WrongBytes::Spoil(sound, place));
            EXPECT_EQ(Load(), GetParam().second) << place;
            FinishWrites();
            EXPECT_GT(Files::Size(Path), sound.size()) << place;
            EXPECT_EQ(Files::ReadBytes(Path), Files::ReadBytes(Twin)) << place;
        }
    }
}

// The key becomes part of the test's name, so it may appear only once in the list and must consist
// of letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Saves, WrongByte, testing::ValuesIn(EachKindOfSave()),
                         [](const auto& info) { return info.param.first; });

TEST_F(Saves, AFileWithoutADigestKeepsATwinFromAnotherTime) {
    const std::string path = GetEncryptSavePath("key");
    Kestrel::SaveUtility::SaveBinary("key", Payload::Encode(1));
    // The second save leaves the first file as the twin, so the two hold different values and
    // neither is broken.
    Kestrel::SaveUtility::Save("key", Payload::Encode(2));
    const Bytes former = Files::ReadBytes(path + Kestrel::SaveUtility::BackupSuffix);
    EXPECT_EQ(QuorSaveUtility::TryLoad<int>("key"), 2);
    FinishWrites();
    // A difference alone is no damage, so loading 2 must not overwrite the older value in the
    // twin.
    EXPECT_EQ(Files::ReadBytes(path + Kestrel::SaveUtility::BackupSuffix), former);
}

TEST_F(Saves, WhatTheDiskRefusesIsRememberedAndWrittenLater) {
    const std::string blocker = Folder.Path() + "/cache";
    Files::Write(blocker, "a file in the folder's place");
    for (const int value : {1, 2}) {
        QuorSaveUtility::Save("key", value);
        EXPECT_EQ(QuorSaveUtility::TryLoad<int>("key"), value);
        FinishWrites();
    }
    // Both writes failed, yet the failure is reported once for the key, not once for each attempt.
    EXPECT_EQ(TakeErrors().size(), 1);
    EXPECT_EQ(QuorSaveUtility::TryLoad<int>("key"), 2);

    Files::Delete(blocker);
    // Saving another key, now that the folder can be made, also brings the refused one to disk.
    QuorSaveUtility::Save("other", 3);
    FinishWrites();
    EXPECT_TRUE(Kestrel::SaveUtility::Exists("key"));
}

TEST_F(Saves, AWipeForgetsWhatTheDiskHadRefused) {
    const std::string blocker = Folder.Path() + "/cache";
    Files::Write(blocker, "a file in the folder's place");
    QuorSaveUtility::Save("kept", 1);
    QuorSaveUtility::Save("wiped", 2);
    FinishWrites();
    EXPECT_EQ(TakeErrors().size(), 2);
    // The wipe spares the keys it is given. It also has to drop the refused write of "wiped", or
    // the next successful save would bring that value back.
    QuorSaveUtility::DeleteAll({"kept"});

    Files::Delete(blocker);
    QuorSaveUtility::Save("other", 3);
    FinishWrites();
    EXPECT_EQ(QuorSaveUtility::TryLoad<int>("kept"), 1);
    EXPECT_FALSE(QuorSaveUtility::TryLoad<int>("wiped"));
}

TEST_F(Saves, AValueIsReadFromTheDiskOnce) {
    QuorSaveUtility::Save("key", 1);
    StartAnew();
    // Absence is remembered as well: a file that turns up after the first look at a key is not
    // read.
    for (const char* key : {"key", "absent"}) {
        const auto first = QuorSaveUtility::TryLoad<int>(key);
        Files::Write(GetEncryptSavePath(key), "garbage");
        EXPECT_EQ(QuorSaveUtility::TryLoad<int>(key), first);
    }
}

TEST_F(Saves, OperationsTakeEffectInCallOrder) {
    for (int value = 1; value <= 20; ++value) {
        QuorSaveUtility::Save("kept", value);
        QuorSaveUtility::Save("wiped", value);
    }
    QuorSaveUtility::DeleteAll({"kept"});
    // The first round asks while writes may still be queued, the second after they are done. A
    // save that ran after the wipe would bring "wiped" back, and one out of order would leave
    // "kept" below 20.
    for (int stillPending = 0; stillPending < 2; ++stillPending) {
        EXPECT_EQ(QuorSaveUtility::TryLoad<int>("kept"), 20);
        EXPECT_FALSE(QuorSaveUtility::TryLoad<int>("wiped"));
        FinishWrites();
    }
}

TEST_F(LocalUser, IsPublishedAfterTheWriteAndOnlyWhenItDiffers) {
    const auto store = GetDataStore<LocalUserDataStore>();
    int published = 0;
    // Skip(1) passes over the value that a new subscriber receives at once, so only later changes
    // are counted.
    store->LocalUserData.Skip(1).Subscribe(store, [&] { ++published; });
    store->Save(Account("en"));
    EXPECT_EQ(published, 0);
    FinishWrites();

    auto nearlySame = Account("en");
    // This is the next float above 1. So small a difference does not count as a change, and
    // published stays at 1.
    nearlySame.PlayerBulletAlpha = 1.0000001f;
    store->Save(nearlySame);
    FinishWrites();
    EXPECT_EQ(published, 1);

    nearlySame.Uuid = "taken over";
    store->Save(nearlySame);
    FinishWrites();
    EXPECT_EQ(published, 2);
    EXPECT_EQ(StoredUser()->UUID(), "taken over");
}

TEST_F(LocalUser, TheLastOfOverlappingChangesWins) {
    const auto store = GetDataStore<LocalUserDataStore>();
    store->Save(Account("en"));
    FinishWrites();
    store->Save(Account("es"));
    // The published account is still the first "en" while "es" waits. A store that compared with
    // it alone would take this save for no change, and "es" would win.
    store->Save(Account("en"));
    FinishWrites();
    EXPECT_EQ(store->LocalUserData.Value()->Language(), "en");

    store->Save(Account("es"));
    // The deletion must win in memory and on disk, even though the save before it may not be
    // written yet.
    store->Delete();
    FinishWrites();
    EXPECT_FALSE(store->LocalUserData.Value());
    EXPECT_FALSE(StoredUser());
}

TEST_F(LocalUser, EachServerHasItsOwnAndEffectsAreKeptBeforeACameraIsChosen) {
    // The key ends in the server's number, so this account stays unseen until server 3 is chosen
    // below.
    QuorSaveUtility::Save("LocalUserData3", LocalUserData({.UserId = 3, .PlayerBulletAlpha = 0.5f}));
    EXPECT_FALSE(StoredUser());

    QuorSaveUtility::Save(SaveKeys::DebugServerSettings, 3);
    EXPECT_EQ(StoredUser()->UserID(), 3);
    FinishWrites();
    // The account was saved without a camera position, and its alpha of 0.5 still has to survive
    // another start.
    EXPECT_EQ(StoredUser()->PlayerBulletAlpha(), 0.5f);
}

TEST_F(LocalUser, TheBackupFollowsATakeOverAndGoesWithADeletion) {
    const auto store = GetDataStore<LocalUserDataStore>();
    auto takenOver = Account("en");
    takenOver.Uuid = "taken over";
    store->Save(Account("en"));
    store->Save(takenOver);
    FinishWrites();
    // With the main file gone the twin has to answer. If it were one save behind, it would give
    // the Uuid "u".
    Files::Delete(GetEncryptSavePath(SaveKeys::LocalUser));
    EXPECT_EQ(StoredUser()->UUID(), "taken over");

    store->Delete();
    // The twin must go too, or the next start would bring the deleted account back from it.
    EXPECT_FALSE(StoredUser());
}

TEST_F(LocalUser, AnAccountThatOnlyItsReaderTellsToBeDamagedCountsAsAbsent) {
    const std::string path = GetEncryptSavePath(SaveKeys::LocalUser);
    Kestrel::SaveUtility::SaveBinary(SaveKeys::LocalUser, Payload::Encode(1));
    Files::Copy(path, path + Kestrel::SaveUtility::BackupSuffix);
    // This reader accepts the bytes without decoding them, so the store has to find out by itself
    // that they hold an int and no account.
    QuorSaveUtility::Account::Read(SaveKeys::LocalUser, [](ByteView) {});
    EXPECT_FALSE(GetDataStore<LocalUserDataStore>()->LocalUserData.Value());
}

TEST_F(LocalUser, ADamagedAccountStaysUntilAnotherTakesItsPlace) {
    const std::string damagedFolder = Folder.Path() + "/damaged";
    Files::Write(GetEncryptSavePath(SaveKeys::LocalUser), "garbage");
    // Two starts show that looking at a damaged account neither moves it away nor clears the mark.
    for (int start = 0; start < 2; ++start) {
        EXPECT_FALSE(StoredUser());
        EXPECT_TRUE(GetDataStore<LocalUserDataStore>()->IsDamaged);
        EXPECT_FALSE(Files::FolderExists(damagedFolder));
    }
    GetDataStore<LocalUserDataStore>()->Save(Account("en"));
    FinishWrites();
    // The damaged bytes are set aside in a folder of their own when the new account is saved, not
    // overwritten.
    EXPECT_EQ(Files::ReadText(Files::List(damagedFolder).at(0)), "garbage");
    EXPECT_TRUE(StoredUser());
    EXPECT_FALSE(GetDataStore<LocalUserDataStore>()->IsDamaged);
}

TEST_F(Records, AStagesPlanIsResumedWhole) {
    const Server::Models::StageWave plan{.StageNumber = 2,
                                         .WaveIds = {1},
                                         .WaveRouletteIds = {3},
                                         .NpcFlag = 1,
                                         .StageRouletteIds = {4},
                                         .StageEnemyCount = 5};
    LocalBattleSaveData record;
    record.SetWaveData({Share(plan)});
    // Comparing the serialised text covers the model in one go, so a member that the record
    // dropped on the way would show.
    EXPECT_EQ(Json::Serialize(*record.GetWaveData().at(0)), Json::Serialize(plan));
}

TEST_F(Records, SurviveARestart) {
    const DateTime day(2031, 3, 31);
    LocalBattleSaveData{.TransactionId = "t", .PlayerLevel = 1, .CurrentStage = 1, .UseFloorId = 1}.SaveResumeData();
    LocalBattleUserSaveData{.RejectRevive = true}.Save();
    LocalSettingData{.CoinDisplayStates = LocalGameConstants::CoinDisplayStates::Half}.SaveResumeData();
    LocalLoginData{.SaveDay = day}.SaveResumeData();
    LocalRetryChapterData{.EventChapter = 4}.SaveResumeData();
    LocalActionPointData{.IsAlertCheckBox = true}.SaveResumeData();
    LocalOfferData{.OffewallTime = day}.SaveResumeData();
    LocalUserData::LocalFailureData{.FailureID = 5}.SaveResumeData();

    EXPECT_TRUE(LocalBattleSaveData::LoadResumeData()->HasSaveData());
    EXPECT_TRUE(LocalBattleUserSaveData::Load()->RejectRevive);
    EXPECT_EQ(LocalSettingData::LoadResumeData()->CoinDisplayStates, LocalGameConstants::CoinDisplayStates::Half);
    EXPECT_EQ(LocalLoginData::LoadResumeData()->SaveDay, day);
    EXPECT_EQ(LocalRetryChapterData::LoadResumeData()->EventChapter, 4);
    EXPECT_TRUE(LocalActionPointData::LoadResumeData()->IsAlertCheckBox);
    // A day that was not set comes back absent, not as some default date.
    EXPECT_FALSE(LocalActionPointData::LoadResumeData()->SaveDay);
    EXPECT_EQ(LocalOfferData::LoadResumeData()->OffewallTime, day);
    EXPECT_EQ(LocalUserData::LocalFailureData::LoadResumeData()->FailureID, 5);
}

TEST_F(Records, NpcsAreToldApartByHowTheyAppeared) {
    const auto npcs = LocalBattleNpcSaveData::Load();
    npcs->CreateIfNoData(3, NpcAppearType::Wave);
    // The same id with the same way of appearing adds no second entry; with Stage below that makes
    // two in all.
    npcs->CreateIfNoData(3, NpcAppearType::Wave);
    npcs->CreateIfNoData(3, NpcAppearType::Stage);
    npcs->AddValue(3, NpcAppearType::Stage, 11);
    npcs->Leave(3, NpcAppearType::Stage);
    npcs->Save();

    const auto resumed = LocalBattleNpcSaveData::Load();
    EXPECT_EQ(resumed->NpcDatas.size(), 2u);
    EXPECT_TRUE(resumed->IsLeave(3, NpcAppearType::Stage) && resumed->ExistValue(3, NpcAppearType::Stage, 11));
    EXPECT_FALSE(resumed->IsLeave(3, NpcAppearType::Wave) || resumed->ExistValue(3, NpcAppearType::Wave, 11));
}

TEST_F(Records, TheNpcsOfAnEarlierProcessCanBeDeletedUnread) {
    QuorSaveUtility::Save(SaveKeys::BattleResumeNpc, LocalBattleNpcSaveData{{MakeShared<LocalNpcSaveData>()}});
    // No load comes before this, so the deletion has to reach the saved data without records in
    // memory.
    LocalBattleNpcSaveData::Delete();
    EXPECT_TRUE(LocalBattleNpcSaveData::Load()->NpcDatas.empty());
}

TEST_F(Records, TheSecondDefeatInARowArmsTheTips) {
    LocalUserData::LocalFailureData failure;
    failure.SetFailureData(5, false);
    // 5 and then 7 are two defeats with different ids, so the tips stay off until 7 comes again.
    failure.SetFailureData(7, false);
    EXPECT_FALSE(failure.IsShowTips);
    failure.SetFailureData(7, false);
    EXPECT_TRUE(failure.IsShowTips);
    failure.SetFailureData(0, true);
    EXPECT_FALSE(failure.IsShowTips);
    // Passing true disarms the tips but keeps the last id, so the 0 is not taken over.
    EXPECT_EQ(failure.FailureID, 7);
}

TEST_F(Records, OffersForgetTheOldest) {
    TestTables::Use<MasterData::GameConstants>({{{"TextKey", "offerwall_limit_count"}, {"Value", "3"}}});
    LocalOfferData offers{.NewsOffewallIdList = {1, 2, 3}};
    // 1, 2, 3 followed by 4 and 5 makes five ids; the limit of 3 drops the two at the front.
    offers.SetOfferData({4, 5}, {6}, DateTime());
    EXPECT_EQ(offers.NewsOffewallIdList, (std::vector{3, 4, 5}));
    EXPECT_EQ(offers.MailOffewallIdList, std::vector{6});
}

TEST_F(Records, NewsAreNewUntilTheListIsOpened) {
    auto first = LocalWatchedNewsData::LoadWatchedNewsData();
    first.ReadNewsPage(R"(<a href="/news/12">)");
    EXPECT_FALSE(first.IsWatchedAllNews());
    first.SaveWatchedNewsData();

    // 12 is watched by now. The first page names it again, and the 13 behind it does not count.
    // The second has a number outside a link, one too big for an int and a tag that is never
    // closed. The last shows that single quotes, other attributes and a missing leading slash are
    // accepted.
    const std::pair<const char*, bool> pages[] = {
        {R"(<a href="/news/12/13"> <a href="/top">)", false},
        {R"(<article id="/13"> <a href="/99999999999"> <a href="/14")", false},
        {"", false},
        {R"(<a href="/news/12"><a class=x href='news/13'>)", true},
    };
    for (const auto& [page, hasNews] : pages) {
        auto news = LocalWatchedNewsData::LoadWatchedNewsData();
        news.ReadNewsPage(page);
        EXPECT_EQ(news.IsWatchedAllNews(), !hasNews) << page;
    }

    LocalWatchedNewsData::DeleteResumeData();
    auto forgetful = LocalWatchedNewsData::LoadWatchedNewsData();
    forgetful.ReadNewsPage(pages[0].first);
    EXPECT_FALSE(forgetful.IsWatchedAllNews());
}

} // namespace
} // namespace Quor
