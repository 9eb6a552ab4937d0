// Opens the content as the game does, and tells what the game would do without. The build runs it after the packer.

#include "base/format.h"
#include "base/log.h"
#include "base/text.h"
#include "battle/ai/enemy_unit.h"
#include "battle/hud/encounters/npc.h"
#include "battle/map/grids/map_assets.h"
#include "battle/map/load_lighting.h"
#include "engine/animation/animator.h"
#include "engine/assets/markup.h"
#include "engine/assets/templates.h"
#include "engine/loop/loop.h"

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
    } else {
        Templates::Load(file);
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
