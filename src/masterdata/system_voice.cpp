/*
 * Draws one of an agent's voice ids for an occasion, each list entry being one candidate.
 */
#include "masterdata/system_voice.h"

#include "engine/loop/random.h"

namespace Quor::MasterData::Wrapper {

int SystemVoiceWrapperData::GetRandomVoice(SystemVoiceConstants::SystemVoiceType voiceType) const {
    const auto entry = Voices.find(voiceType);
    // An empty list must stop here too, because `front` needs an element.
    if (entry == Voices.end() || entry->second.empty()) {
        return 0;
    }
    const std::vector<int>& voices = entry->second;
    return voices.size() == 1 ? voices.front() : voices.at(Random::Range(0, static_cast<int>(voices.size())));
}

} // namespace Quor::MasterData::Wrapper
