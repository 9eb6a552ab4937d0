/*
 * Creates the managers and runs the common load step by step: local tables, texts, sound, then
 * character textures. The subject sends last, and that value is what stops LoadAsync from starting
 * another load.
 */
#include "app/game_manager.h"

#include "app/fade/fade_manager.h"
#include "app/services/adjust_manager.h"
#include "app/services/auth_manager.h"
#include "app/services/notification_manager.h"
#include "base/log.h"
#include "masterdata/master_data_manager.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"
#include "widgets/characters/character_texture_manager.h"

namespace Quor {

void GameManager::CreateManagers() {
    Kestrel::MasterDataManager::Instance();
    FadeManager::Instance();
    SoundManager::Instance();
    NotificationManager::Instance();
    AdjustManager::Instance();
    AuthManager::Instance()->Initialize();
}

Task<> GameManager::LoadCommon() {
    // An exception here ends the load with the subject unsent, so it can be tried again. A sound
    // failure is caught below and does not hold the rest up.
    co_await Kestrel::MasterDataManager::Instance()->LoadLocalAsync();
    TextManager::LoadLocal();
    TextManager::LoadUiTextLocal();
    try {
        co_await SoundManager::Instance()->Initialize();
    } catch (const std::exception& error) {
        Log::Warning(error.what()); // No dialog can open yet. The title tries again, and tells the player.
    }
    CharacterTextureManager::Instance()->Initialize();
    _loadedSubject.Send(true);
}

} // namespace Quor
