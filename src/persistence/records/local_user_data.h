#pragma once

#include "base/record.h"
#include "base/shared.h"

#include <string>

namespace Quor {

/// The device's account and the player's options. It never changes: a new option means a new record.
class LocalUserData {
public:
    /// `Default` in these means that the player has not chosen yet.
    enum class GraphicQualityType { Default, High, Middle, Low, VeryLow, Max };
    enum class MaxFpsType { Default, Fps30, Fps60 };
    enum class CameraPositionType { Default, TypeA, TypeB };
    enum class SpecialAttackButtonPositionType { Right, Left };

    /// What a record is made from. The defaults are those of a new account.
    struct Values {
        int UserId = 0;
        std::string Uuid;
        std::string ViewUserId;
        std::string Language;
        GraphicQualityType GraphicQuality = GraphicQualityType::Default;
        MaxFpsType MaxFps = MaxFpsType::Fps30;
        SpecialAttackButtonPositionType SpecialAttackButtonPosition = SpecialAttackButtonPositionType::Right;
        float PlayerBulletAlpha = 1;
        float PlayerSkillAlpha = 1;
        bool IsShowDamageEffect = true;
        int SystemVoiceId = 0;
        bool IsSkipSpecialAttack = false;
        CameraPositionType CameraPosition = CameraPositionType::Default;
    };

    /// Defeats in a row in one chapter. The second one makes the home screen offer tips.
    struct LocalFailureData {
        static Shared<LocalFailureData> LoadResumeData();
        void SaveResumeData() const;
        static void DeleteResumeData();

        /// Counts a defeat in chapter `id`; or, with `showTips`, only notes that the tips have been shown.
        void SetFailureData(int id, bool showTips);

        int FailureID = 0;
        int FailureCount = 0;
        bool IsShowTips = false;
        RECORD(FailureID, FailureCount, IsShowTips)
    };

    LocalUserData() = default;
    explicit LocalUserData(const Values& values);

    /// The starting point for a changed record. What was not chosen stays `Default`.
    Values ToValues() const;

    int UserID() const { return _userId; }
    const std::string& UUID() const { return _uuid; }
    const std::string& ViewUserId() const { return _viewUserId; }
    const std::string& Language() const { return _language; }

    /// These two never answer `Default`.
    GraphicQualityType GraphicQuality() const;
    MaxFpsType MaxFps() const;
    bool isGrapheicQualitySelected() const { return _graphicQuality != GraphicQualityType::Default; }

    CameraPositionType CameraPosition() const { return _cameraPosition; }
    bool IsCameraPositionSelected() const { return _cameraPosition != CameraPositionType::Default; }
    SpecialAttackButtonPositionType SpecialAttackButtonPosition() const { return _specialAttackButtonPosition; }
    float PlayerBulletAlpha() const { return _playerBulletAlpha; }
    float PlayerSkillAlpha() const { return _playerSkillAlpha; }
    bool isShowDamageEffect() const { return _isShowDamageEffect; }
    /// False only in a record stored before the effect options existed.
    bool IsSetUpEffectSetting() const { return _isSetUpEffectSetting; }
    int SystemVoiceId() const { return _systemVoiceId; }
    bool IsSkipSpecialAttack() const { return _isSkipSpecialAttack; }

    static GraphicQualityType GetDefaultGraphicQuality() { return GraphicQualityType::Middle; }
    static MaxFpsType GetDefaultMaxFps() { return MaxFpsType::Fps30; }
    static std::string GetGraphicQualityName(GraphicQualityType quality);
    static std::string GetMaxFpsName(MaxFpsType fps);

private:
    int _userId = 0;
    std::string _uuid;
    std::string _viewUserId;
    std::string _language;
    GraphicQualityType _graphicQuality = GraphicQualityType::Default;
    MaxFpsType _maxFps = MaxFpsType::Default;
    SpecialAttackButtonPositionType _specialAttackButtonPosition = SpecialAttackButtonPositionType::Right;
    CameraPositionType _cameraPosition = CameraPositionType::Default;
    float _playerBulletAlpha = 0;
    float _playerSkillAlpha = 0;
    bool _isShowDamageEffect = false;
    bool _isSetUpEffectSetting = false;
    int _systemVoiceId = 0;
    bool _isSkipSpecialAttack = false;

public:
    RECORD(_userId, _uuid, _viewUserId, _language, _graphicQuality, _maxFps, _specialAttackButtonPosition,
           _cameraPosition, _playerBulletAlpha, _playerSkillAlpha, _isShowDamageEffect, _isSetUpEffectSetting,
           _systemVoiceId, _isSkipSpecialAttack)
};

} // namespace Quor
