/*
 * Builds the line that tells how an agent gains from a chapter buff. The first buff in the list
 * alone decides the wording and the number; an empty list or another buff type gives an empty
 * string.
 */
#include "outgame/characters/agent_texts.h"

#include "base/date_time.h"
#include "framework/extensions/number_extensions.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/chapter_buffs.h"
#include "rules/queries/terms.h"
#include "rules/text/text_manager.h"

namespace Quor::AgentTexts {

std::string ChapterBuff(int veyraId) {
    const auto buffs = MasterUtility::GetChapterBuffList(veyraId, DateTime());
    if (buffs.empty()) {
        return {};
    }
    // The value is a bonus in thousandths on top of 1, so 500 becomes a factor of 1.5.
    const float factor = 1 + ThousandthRateToFloat(buffs.front().BuffValue());
    switch (buffs.front().BuffType()) {
    case LocalAppConst::ChapterBuffType::Rate:
        return TextManager::Format("chapter_buffs_chara_drop_up1", factor);
    case LocalAppConst::ChapterBuffType::Amount:
        return TextManager::Format("chapter_buffs_chara_amount_up1", factor);
    }
    return {};
}

} // namespace Quor::AgentTexts
