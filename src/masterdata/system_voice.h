#pragma once

#include "engine/math/color.h"

#include <map>
#include <string>
#include <vector>

namespace Quor::SystemVoiceConstants {

constexpr int DefaultSystemVoiceId = 0;
constexpr Color LockedButtonColor{0.7F, 0.7F, 0.7F, 1.0F};

/// The occasions on which a menu speaks.
enum class SystemVoiceType {
    ShopVoice,
    MailVoice,
    AchieveVoice,
    LoginVoice,
    SeasonPassVoice,
    SettingVoice,
    ComicVoice,
    ScenarioVoice,
    NewsVoice,
    QuestStartVoice,
    QuestSelectVoice,
    DeckSelectVoice,
    TimeBonusVoice,
    AbilityVoice,
    EventSelectVoice,
    RecoveryActionPointVoice,
    EventLoginVoice,
    VeyraGetVoice,
};

} // namespace Quor::SystemVoiceConstants

namespace Quor::MasterData::Wrapper {

/// The menu voice lines of one agent.
class SystemVoiceWrapperData {
public:
    /// A voice id, or 0 when the agent has no line for the occasion.
    int GetRandomVoice(SystemVoiceConstants::SystemVoiceType voiceType) const;

    int Id = 0;
    int VeyraId = 0;
    std::string VoiceVeyraName;
    std::map<SystemVoiceConstants::SystemVoiceType, std::vector<int>> Voices;
};

} // namespace Quor::MasterData::Wrapper
