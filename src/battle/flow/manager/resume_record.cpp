/*
 * Keeps the local record from which an interrupted battle can be resumed. RecordStageStart either
 * restores the player from the record or writes the player into it, then saves and starts a timer
 * that notes lost hit points. Falls, revivals and the end of the battle save at once, as they
 * can't wait for the timer. All of this works on the one shared _localData, so fields that a
 * method leaves alone keep what was saved earlier.
 */
#include "battle/flow/battle_manager.h"

#include "battle/buffs/buff_manager.h"
#include "battle/flow/story/battle_notices.h"
#include "battle/hud/battle_ui_view.h"
#include "battle/map/spawn_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_unit.h"
#include "engine/reactive/streams.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/stores/user_data_store.h"

namespace Quor {

namespace {

// In seconds. A crash between two ticks can lose the damage taken since the last one.
constexpr double PlayerHpSaveInterval = 10;

/// The skills that an agent picked up in this battle, as against those it brought along.
std::vector<int> ChosenSkills(const std::vector<Ref<PlayerUnit>>& party, std::size_t place) {
    std::vector<int> skillIds;
    // A party may have a single agent; asking for the second then gives an empty list.
    if (place >= party.size()) {
        return skillIds;
    }
    for (const auto& skill : party.at(place)->BuffManager->SkillInfoList) {
        // A skill that came from a character or from equipment carries that id, so both being zero
        // marks one picked up in battle.
        if (skill->CharacterId == 0 && skill->EquipmentId == 0) {
            skillIds.push_back(skill->Id);
        }
    }
    return skillIds;
}

std::vector<int> UsedExtraLives(const std::vector<Ref<PlayerUnit>>& party) {
    std::vector<int> counts;
    for (const Ref<PlayerUnit>& agent : party) {
        counts.push_back(agent->BuffManager->GetUsedExtraLifeCount());
    }
    return counts;
}

} // namespace

void BattleManager::RecordStageStart(bool isResumed) {
    // Brings the view into line with the player's rage state, which may have carried over from the
    // stage before.
    if (PlayerInstance->IsRageMode) {
        StartRageMode();
    } else {
        FinishRageMode();
    }
    _localUserData = LocalBattleUserSaveData::Load();
    // The player part is either read from the record or written to it. The stage fields below are
    // written in both cases, so a resumed battle saves a current record too.
    if (isResumed) {
        RestorePlayer();
    } else {
        RecordPlayer();
    }
    _localData->CurrentStage = CurrentStage;
    _localData->UseFloorId = _useFloorId;
    _localData->HitCount = HitCount;
    _localData->ViewUserId = GetDataStore<UserDataStore>()->ViewId.Value();
    _localData->SaveResumeData();

    // The timer of the stage before is ended first, or each new stage would add another one.
    _playerHPSaveDispose.Dispose();
    _playerHPSaveDispose = Streams::Interval(PlayerHpSaveInterval).Subscribe(this, [this] { RecordLostHp(); });
}

void BattleManager::RestorePlayer() {
    PlayerInstance->SetResumePlayerData(*_localData);
    // PlayerLevel is read after the resume data has been handed to the player, so the order of
    // these calls matters.
    PlayerInstance->SetUnitLevel(PlayerInstance->PlayerLevel);
    PlayerInstance->ResetMaxHp(false);

    _battleUIView->SetGoldValue(_localData->GoldValue);
    ChangeCharacter(_localData->PlayerIndex == 0);
    _battleUIView->ResumeLimitGaugeValue();
    _battleUIView->ResumeRageGaugeValue();
    // RecordStageStart settled the rage state before the saved data was back, so a saved gauge
    // above zero starts rage mode again here.
    if (_localData->RageGaugeValue > 0) {
        StartRageMode();
        PlayerInstance->PlayRageModeEffect();
    }
}

void BattleManager::RecordPlayer() {
    Player& player = *PlayerInstance;
    LocalBattleSaveData& record = *_localData;
    // The view holds the current rage value. It has to reach the player before CurrentRage is
    // copied into the record below.
    player.SetRageValue(_battleUIView->RageValue());

    record.PlayerLevel = player.PlayerLevel;
    record.PlayerExp = player.CurrentExp;
    record.PlayerHp = player.HitPoint;
    record.PlayerDecreasedHp = player.DecreasedHitPoint;
    record.PlayerSpecial = player.RemainSpecialSkillCount;
    record.Player1stSkillList = ChosenSkills(player.UnitList(), 0);
    record.Player2ndSkillList = ChosenSkills(player.UnitList(), 1);
    record.PlayerIndex = player.PlayerIndex;
    record.GoldValue = GetAcquiredGoldValue();
    record.LimitGaugeValue = player.CurrentLimit;
    record.RageGaugeValue = player.CurrentRage;
    record.UsedExtraLifeCount = UsedExtraLives(player.UnitList());
}

void BattleManager::RecordLostHp() {
    // Only losses are saved. With 80 recorded, 65 is written but 90 is not, and a zero from
    // RecordFall is not raised again by the timer.
    if (PlayerInstance->HitPoint < _localData->PlayerHp) {
        _localData->PlayerHp = PlayerInstance->HitPoint;
        _localData->SaveResumeData();
    }
}

void BattleManager::RecordFall() {
    // A record that already holds zero is not saved again, so repeated falls cost no further
    // writes.
    if (_localData->PlayerHp != 0) {
        _localData->PlayerHp = 0;
        _localData->HitCount = HitCount;
        _localData->SaveResumeData();
    }
}

// The enemies are saved along with the player, so a resume after a revival meets the fight as it
// stood then. The count of revivals left is saved too, so resuming doesn't give them back.
void BattleManager::RecordRevival() {
    LocalBattleSaveData& record = *_localData;
    record.EnemyDataList = SpawnManager->GetEnemyRecords();
    record.ResurrectionTimes = ResurrectionTimes;
    record.UsedExtraLifeCount = UsedExtraLives(PlayerInstance->UnitList());
    record.HitCount = HitCount;
    record.PlayerHp = PlayerInstance->HitPoint;
    record.PlayerSpecial = PlayerInstance->RemainSpecialSkillCount;
    record.SaveResumeData();
}

Shared<Models::BattleLog> BattleManager::RecordEnd(bool isRetreat) {
    // The log is kept in the record and the same object is returned, so what is saved and what the
    // caller sends are equal.
    _localData->EndLog = CreateBattleLog();
    _localData->IsRetreat = isRetreat;
    const auto user = GetDataStore<UserDataStore>();
    _localData->UserLevel = user->Level.Value();
    _localData->OpenedChapterIds = _notices->ChaptersOpenedByWin();
    _localData->SaveResumeData();
    return _localData->EndLog;
}

void BattleManager::DeleteResumeData() {
    // The timer is stopped before the record is deleted, since a later tick could save it again.
    _playerHPSaveDispose.Dispose();
    LocalBattleSaveData::DeleteResumeData();
}

} // namespace Quor
