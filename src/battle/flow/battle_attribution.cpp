/*
 * Uses a chapter's mode as an index into a row of three event tokens, one row for starts and one
 * for wins, and sends the chosen token to Adjust.
 */
#include "battle/flow/battle_attribution.h"

#include "app/services/adjust_manager.h"
#include "app/tutorial_manager.h"
#include "protocol/schema/chapters.h"

#include <array>

namespace Quor::BattleAttribution {

namespace {

using namespace EventConstants;
using TokensByMode = std::array<const char*, 3>;

void Track(const MasterData::Chapter& chapter, const TokensByMode& tokens) {
    const auto mode = static_cast<std::size_t>(chapter.Mode());
    // The order of each row has to follow the mode's numbers. A mode of 3 or more has no token and
    // is dropped, as is a negative one, which the cast turns into a huge index.
    if (mode < tokens.size() && !TutorialManager::Instance()->IsPlayTutorial()) {
        AdjustManager::Instance()->TrackEvent(tokens.at(mode));
    }
}

} // namespace

void TrackStart(const MasterData::Chapter& chapter) {
    Track(chapter, {NormalQuestStart, HardQuestStart, EventQuestStart});
}

void TrackWin(const MasterData::Chapter& chapter) {
    Track(chapter, {NormalQuestClear, HardQuestClear, EventQuestClear});
}

} // namespace Quor::BattleAttribution
