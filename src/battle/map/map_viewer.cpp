// The components of `scenes/map_viewer.xml`, in which maps are looked at without a battle.

#include "battle/map/load_lighting.h"
#include "battle/map/map_manager.h"
#include "engine/input/input.h"
#include "engine/render/world/sun.h"
#include "engine/ui/graphics/text.h"

namespace Quor {
namespace {

using TimeZone = LightingDataSO::MasterTimeZone;

/// Builds a map, and changes its ambient light with the keys 1, 2 and 3.
class MapViewerManager final : public Component {
    void Start() override {
        const Ref<MapManager> maps = MapManager::Instance();
        maps->LoadMap(_map, _walls + "_left", _walls + "_right", _walls + "_top", _walls + "_bottom");
        ChangeLighting(1, TimeZone::Noon);
    }

    void Update() override {
        for (const Keystroke& keystroke : Input::Keystrokes()) {
            if (keystroke.Text == "1") {
                ChangeLighting(1, TimeZone::Noon);
            } else if (keystroke.Text == "2") {
                ChangeLighting(1, TimeZone::Evening);
            } else if (keystroke.Text == "3") {
                ChangeLighting(2, TimeZone::Night);
            }
        }
    }

    void ChangeLighting(int mapType, TimeZone timeZone) {
        LoadLighting::GetLightingData(mapType, timeZone).value().ApplyAmbient(*_sun);
    }

    std::string _map;
    /// What the names of the four walls begin with.
    std::string _walls;
    Ref<Sun> _sun;
    FIELDS(_map, _walls, _sun)
};

/// A label that tells whether an aid of the viewer is switched on.
class ModeViewer final : public Component {
    void Update() override { _label->SetText(_caption + (_subject->IsActiveSelf() ? "\nON" : "\nOFF")); }

    std::string _caption;
    Ref<Node> _subject;
    Ref<Text> _label;
    FIELDS(_caption, _subject, _label)
};

} // namespace

REGISTER_COMPONENT(MapViewerManager);
REGISTER_COMPONENT(ModeViewer);

} // namespace Quor
