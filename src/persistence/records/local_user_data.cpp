/*
 * Turns plain option values into a fixed record and back, and keeps a run of defeats in one saved
 * slot. To change an option, take ToValues, alter a field and construct a new record from the
 * result. Both directions copy the fields as they are; a stored Default is replaced only when
 * GraphicQuality or MaxFps is read. SetFailureData works in memory, so its result lasts only after
 * SaveResumeData.
 */
#include "persistence/records/local_user_data.h"

#include "persistence/quor_save_utility.h"

namespace Quor {

// Values has no field for _isSetUpEffectSetting. A record built here has it true, so a trip
// through ToValues and back turns an old false into true.
LocalUserData::LocalUserData(const Values& values)
    : _userId(values.UserId), _uuid(values.Uuid), _viewUserId(values.ViewUserId), _language(values.Language),
      _graphicQuality(values.GraphicQuality), _maxFps(values.MaxFps),
      _specialAttackButtonPosition(values.SpecialAttackButtonPosition), _cameraPosition(values.CameraPosition),
      _playerBulletAlpha(values.PlayerBulletAlpha), _playerSkillAlpha(values.PlayerSkillAlpha),
      _isShowDamageEffect(values.IsShowDamageEffect), _isSetUpEffectSetting(true), _systemVoiceId(values.SystemVoiceId),
      _isSkipSpecialAttack(values.IsSkipSpecialAttack) {}

LocalUserData::Values LocalUserData::ToValues() const {
    return {
        .UserId = _userId,
        .Uuid = _uuid,
        .ViewUserId = _viewUserId,
        .Language = _language,
        .GraphicQuality = _graphicQuality,
        .MaxFps = _maxFps,
        .SpecialAttackButtonPosition = _specialAttackButtonPosition,
        .PlayerBulletAlpha = _playerBulletAlpha,
        .PlayerSkillAlpha = _playerSkillAlpha,
        .IsShowDamageEffect = _isShowDamageEffect,
        .SystemVoiceId = _systemVoiceId,
        .IsSkipSpecialAttack = _isSkipSpecialAttack,
        .CameraPosition = _cameraPosition,
    };
}

LocalUserData::GraphicQualityType LocalUserData::GraphicQuality() const {
    return isGrapheicQualitySelected() ? _graphicQuality : GetDefaultGraphicQuality();
}

LocalUserData::MaxFpsType LocalUserData::MaxFps() const {
    return _maxFps != MaxFpsType::Default ? _maxFps : GetDefaultMaxFps();
}

Shared<LocalUserData::LocalFailureData> LocalUserData::LocalFailureData::LoadResumeData() {
    return Share(QuorSaveUtility::LoadOrDefault<LocalFailureData>(SaveKeys::BattleFailure));
}

void LocalUserData::LocalFailureData::SaveResumeData() const {
    QuorSaveUtility::Save(SaveKeys::BattleFailure, *this);
}

void LocalUserData::LocalFailureData::DeleteResumeData() {
    QuorSaveUtility::Delete(SaveKeys::BattleFailure);
}

// Two defeats in chapter 7 give count 0, then count 1 with IsShowTips set. A call with showTips
// clears the flag but keeps the count, so a third defeat in 7 sets it again, at count 2.
void LocalUserData::LocalFailureData::SetFailureData(int id, bool showTips) {
    if (showTips) {
        IsShowTips = false;
    } else if (id == FailureID) {
        ++FailureCount;
        IsShowTips = true;
    } else {
        FailureID = id;
        FailureCount = 0;
    }
}

} // namespace Quor
