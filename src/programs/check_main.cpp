// Opens the content as the game does, and tells what the game would do without. The build runs it after the packer.

#include "base/format.h"
#include "base/log.h"
#include "base/text.h"
#include "battle/ai/enemy_unit.h"
#include "battle/hud/encounters/npc.h"
#include "battle/hud/encounters/roulette/roulette.h"
#include "battle/map/grids/map_assets.h"
#include "battle/map/load_lighting.h"
#include "battle/units/special_moves/ougi_manager.h"
#include "engine/animation/animator.h"
#include "engine/animation/timeline_player.h"
#include "engine/assets/markup.h"
#include "engine/assets/templates.h"
#include "engine/loop/loop.h"
#include "sound/sound_define.h"

#include <algorithm>
#include <iostream>
#include <set>

namespace Quor {
namespace {

/// Records, kit parts, test scenes and templates that need a parameter are opened by whatever uses them.
bool StandsAlone(const std::string& file) {
    if (!file.ends_with(".xml") || file.starts_with("tests/") || Contains(file, "/kit/")) {
        return false;
    }
    const Markup::Element& root = Markup::Parse(file);
    return root.IsNode() && std::ranges::none_of(root.Children, [](const Markup::Element& child) {
               return child.Tag == "param" && !child.Find("default");
           });
}

/// The states that the AI plays by name. A unit would wait for ever for the end of one that its controller lacks.
std::vector<std::string> StatesOfEnemies() {
    using namespace AIUnitConst;
    std::vector<std::string> states;
    for (const std::string_view state : {StayState, MoveState, HideState, ShowState, DamageState, DeadState}) {
        states.emplace_back(state);
    }
    for (int pattern = 0; pattern < AttackAnimationMaxPattern; ++pattern) {
        for (const std::string_view format : {ChargeStateFormat, AttackStateFormat, AfterAttackStateFormat}) {
            states.push_back(Format(format, pattern));
        }
    }
    return states;
}

void CheckEnemy(const std::string& file) {
    const Ref<Node> enemy = Templates::Load<EnemyUnit>(file)->GetNode();
    const auto require = [&](bool isThere, const std::string& part) {
        if (!isThere) {
            Markup::Place{file, 1}.Fail("it has no " + part);
        }
    };
    for (const char* node : {"characterModel", "launchPoint"}) {
        require(static_cast<bool>(enemy->FindDescendant(node)), Format("node \"{0}\"", node));
    }
    const auto animator = enemy->GetComponentInChildren<Animator>(Inactive::Include);
    require(animator && animator->Controller(), "animator with a controller");
    for (const std::string& state : StatesOfEnemies()) {
        require(animator->HasState(state), Format("state \"{0}\" in its controller", state));
    }
}

/// Whether it is heard for longer than that, beyond a faint echo.
bool GoesOnAfter(double seconds, const AudioClip& clip) {
    constexpr double Faint = 0.01;
    double before = 0;
    double after = 0;
    for (std::int64_t frame = 0; frame < clip.FrameCount(); ++frame) {
        const float sample = clip.Sample(frame, 0);
        (static_cast<double>(frame) < seconds * clip.SampleRate() ? before : after) += sample * sample;
    }
    return after > Faint * (before + after);
}

/// Each act is hidden at its end, which cuts its sounds off. Only those of the wind-up ring on.
void CheckSpecialMove(const std::string& file) {
    const Ref<Node> move = Templates::Load<OugiManager>(file)->GetNode();
    for (const Ref<TimelinePlayer>& act : move->GetComponentsInChildren<TimelinePlayer>(Inactive::Include)) {
        const std::string& name = act->GetNode()->Name;
        for (const auto& [time, clip] : act->GetTimeline()->Sounds) {
            if (clip && name != "startTimeLine" && GoesOnAfter(act->Duration() - time, *clip)) {
                Markup::Place{file, 1}.Fail(Format("the sound \"{0}\" outlasts {1}", clip->Name(), name));
            }
        }
    }
}

void Check(const std::string& file) {
    if (!StandsAlone(file)) {
        return;
    }
    if (file.starts_with("models/enemies/")) {
        CheckEnemy(file);
    } else if (file.starts_with("models/familiars/")) {
        Templates::Load<AIUnitBase>(file);
    } else if (file.starts_with("models/npcs/")) {
        Templates::Load<NPC>(file);
    } else if (file.starts_with("models/ougi/")) {
        CheckSpecialMove(file);
    } else {
        Templates::Load(file);
    }
}

/// Longer than from one to the next, the wheel's ticks would be a rattle.
void CheckTick() {
    const std::string_view name = SoundDefine::SeTables().at(SoundDefine::SEType::QuorSeBatLuckeyRouletteSpin);
    const std::string file = Format("sounds/effects/{0}.wav", name);
    const Shared<AudioClip> tick = AudioClip::Load(file);
    if (tick && tick->Seconds() > RouletteModel::TickSeconds) {
        throw ContentError(Format("{0}: it lasts {1:F2} s, and the wheel ticks every {2:F2} s", file, tick->Seconds(),
                                  RouletteModel::TickSeconds));
    }
}

/// Those that code names rather than a template.
void CheckMapTables() {
    for (const char* table : {"FloorObjectSO", "SpecialFloorObjectSO", "ObstacleObjectSO"}) {
        LoadRecord<MapObjectSO>(Format("maps/SO/{0}.xml", table));
    }
    LoadRecord<MapTypeSO>("maps/SO/MapTypeSO.xml");
    LoadRecord<LightingDataSO>("maps/SO/LightingDataSO.xml");
}

/// Tells of each mistake once, though it may spoil many templates.
class Faults {
public:
    template <class Step>
    void Gather(Step step) {
        try {
            step();
        } catch (const std::exception& error) {
            const std::string cause = error.what();
            if (_told.insert(cause.substr(0, cause.find(" (as part of "))).second) {
                std::cerr << "error: content/" << cause << '\n';
            }
        }
    }

    bool HasAny() const { return !_told.empty(); }

private:
    std::set<std::string> _told;
};

} // namespace
} // namespace Quor

int main() {
    using namespace Quor;
    Faults faults;
    std::string logged;
    Log::SetHandler([&](Log::Level level, std::string_view message) {
        if (level == Log::Level::Error) {
            logged = message;
        }
    });
    faults.Gather(CheckMapTables);
    faults.Gather(CheckTick);
    for (const std::string& file : Content::List("")) {
        logged.clear();
        faults.Gather([&] {
            Check(file);
            if (!logged.empty()) {
                Markup::Place{file, 1}.Fail(logged);
            }
        });
    }
    Loop::Reset();
    return faults.HasAny() ? EXIT_FAILURE : EXIT_SUCCESS;
}
