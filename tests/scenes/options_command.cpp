#include "battle/bullets/unit_bullet_base.h"
#include "engine/loop/time.h"
#include "engine/render/screen.h"
#include "engine/render/world/camera.h"
#include "engine/render/world/camera_rig.h"
#include "engine/render/world/renderer.h"
#include "engine/scene/lookup.h"
#include "platform/services/local_notifications.h"
#include "programs/driver/driver.h"
#include "sound/channel_players.h"
#include "sound/sound_manager.h"

namespace Quor {
namespace {

double FaintestShot() {
    float faintest = 1;
    for (const Ref<Tint>& tint : FindComponents<Tint>()) {
        if (tint->GetComponent<UnitBulletBase>()) {
            faintest = std::min(faintest, tint->Opacity);
        }
    }
    return faintest;
}

/// Of a clip's camera while one plays, and otherwise of the battle's.
double CameraHeight() {
    Ref<Camera> shown = Camera::Main();
    for (const Ref<CameraRig>& rig : FindComponents<CameraRig>()) {
        if (const Ref<Camera> camera = rig->GetComponent<Camera>(); camera->Target) {
            shown = camera;
        }
    }
    return shown ? shown->GetNode()->LocalPosition().y : 0;
}

/// "options" tells what the player's options come to, as far as the screen's tree does not show it.
const Driver::Command Options("options", [](const std::string&, Driver::Reply& reply) {
    reply.Add("render_scale", static_cast<double>(Screen::RenderScale()));
    reply.Add("frame_rate", Time::FrameRate());
    reply.Add("camera_height", CameraHeight());
    reply.Add("faintest_shot", FaintestShot());
    reply.Add("effects_volume", static_cast<double>(SoundManager::Instance()->SE()->Volume()));
    reply.Add("notifications", static_cast<int>(LocalNotifications::Received().Scheduled.size()));
});

} // namespace
} // namespace Quor
