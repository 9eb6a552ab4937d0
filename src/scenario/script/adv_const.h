#pragma once

/// The faces and poses that scripts may ask of a model.
namespace Quor::AdvConst {

constexpr const char* AngryFace = "angry";
constexpr const char* BadFace = "bad";
constexpr const char* DamageFace = "damage";
constexpr const char* GrinFace = "grin";
constexpr const char* HappyFace = "happy";
constexpr const char* NormalFace = "normal";
constexpr const char* SadFace = "sad";
constexpr const char* SmileFace = "smile";
constexpr const char* SurprisedFace = "surprised";
constexpr const char* VoidFace = "void";
constexpr const char* WeirdFace = "weird";

constexpr const char* DefaultMotion = "default";
constexpr const char* DefaultOriginalMotion = "default_org";
constexpr const char* ConfidentMotion = "confident";
constexpr const char* DissapointMotion = "dissapoint";
constexpr const char* ConfuseMotion = "confuse";
constexpr const char* ThinkMotion = "think";
constexpr const char* ShockMotion = "shock";
constexpr const char* GutsMotion = "guts";
constexpr const char* PointingMotion = "pointing";
constexpr const char* ScaredMotion = "scared";
constexpr const char* FightMotion = "fight";
constexpr const char* AshamedMotion = "ashamed";

/// Seconds per character.
constexpr float MessageShowSpeed = 0.01F;

} // namespace Quor::AdvConst

namespace Quor {

/// How fast messages type. No setting offers it, and it is not saved.
struct AdvPrefs {
    enum class MessageSpeedType { Slow, Normal, Quick, Skip };

    static constexpr float SlowMessageSpeedRate = 0.5F;
    static constexpr float NormalMessageSpeedRate = 1;
    static constexpr float QuickMessageSpeedRate = 1.5F;
    static constexpr float SkipMessageSpeedRate = 0;

    /// The factor on the pause after each character.
    constexpr float GetMessageSpeedRate() const {
        switch (AdvMessageSpeedMode) {
        case MessageSpeedType::Slow:
            return NormalMessageSpeedRate / SlowMessageSpeedRate;
        case MessageSpeedType::Normal:
            return NormalMessageSpeedRate;
        case MessageSpeedType::Quick:
            return NormalMessageSpeedRate / QuickMessageSpeedRate;
        default:
            return SkipMessageSpeedRate;
        }
    }

    MessageSpeedType AdvMessageSpeedMode = MessageSpeedType::Slow;
};

} // namespace Quor
