/*
 * Names the graphics quality and frame rate settings with texts from TextManager.
 */
#include "base/format.h"
#include "persistence/records/local_user_data.h"
#include "rules/text/text_manager.h"

namespace Quor {

std::string LocalUserData::GetGraphicQualityName(GraphicQualityType quality) {
    switch (quality) {
    case GraphicQualityType::High:
        return TextManager::Get("game_graphics_pref_1");
    case GraphicQualityType::Low:
        return TextManager::Get("game_graphics_pref_3");
    // A value other than High or Low gets the middle text.
    default:
        return TextManager::Get("game_graphics_pref_2");
    }
}

std::string LocalUserData::GetMaxFpsName(MaxFpsType fps) {
    // A value other than Fps60 reads as 30.
    return Format(TextManager::Get("fps_text"), fps == MaxFpsType::Fps60 ? "60" : "30");
}

} // namespace Quor
