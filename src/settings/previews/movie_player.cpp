/*
 * Loads a clip, clones it onto a stage of its own and shows what its camera draws in an image.
 * Play first stops the clip before it, and puts the new one on stage only if no Stop came during
 * the load.
 */
#include "settings/previews/movie_player.h"

#include "engine/animation/playback.h"
#include "engine/render/pictures/sprite.h"
#include "engine/render/world/camera.h"
#include "engine/ui/graphics/image.h"
#include "framework/assets/remote_asset_utility.h"
#include "settings/previews/prop.h"
#include "widgets/characters/character_texture_manager.h"

namespace Quor {

REGISTER_COMPONENT(MoviePlayer);

Task<> MoviePlayer::Play(std::string address) {
    Stop();
    // Read after the Stop above, which raises it. If one Play remembers 1 and a second raises the
    // count to 2, the first clip is dropped when it arrives.
    const int stopCount = _stopCount;
    const Ref<Node> clip = co_await Kestrel::RemoteAssetUtility::GetAsset<Node>(address);
    if (clip && stopCount == _stopCount) {
        PutOnStage(Clone(clip));
    }
}

void MoviePlayer::PutOnStage(Ref<Node> clip) {
    const Ref<Camera> camera = clip->GetComponentInChildren<Camera>();
    camera->Target = Sprite::CreateRenderTarget(_textureSize);
    _stage = CharacterTextureManager::Instance()->SetCharacter(clip, camera);
    MakeProp(clip, _stage);
    _screen->SetSprite(camera->Target);
    // Enabled only once the new picture is set, so the old one does not reappear.
    _screen->SetEnabled(true);
}

void MoviePlayer::Stop() {
    ++_stopCount;
    _screen->SetEnabled(false);
    // Emptying _stage first lets Stop be called again without effect.
    if (const Ref<Node> stage = std::exchange(_stage, nullptr)) {
        stage->SetActive(false);
        stage->Destroy();
    }
}

void MoviePlayer::OnApplicationPause(bool isPaused) {
    if (!_stage) {
        return;
    }
    for (const Ref<Playback>& playback : _stage->GetComponentsInChildren<Playback>()) {
        playback->SetEnabled(!isPaused);
    }
}

} // namespace Quor
