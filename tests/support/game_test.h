#pragma once

#include "app/game_manager.h"
#include "base/files.h"
#include "engine/input/input.h"
#include "engine/ui/inspection.h"
#include "persistence/stores/data_store.h"
#include "programs/settled_start.h"
#include "rules/text/text_manager.h"
#include "tests/support/engine_test.h"
#include "tests/support/master_tables.h"

#include <fmt/format.h>

#include <source_location>

namespace Quor {

/// An engine test of game code: an empty data folder, the game manager up, and all tables and texts loaded.
class GameTest : public EngineTest {
protected:
    enum class Start { Settled, NewPlayer };

    explicit GameTest(Start start = Start::Settled) {
        SetDataFolder(_dataFolder.Path());
        GameManager::Instance()->Initialize();
        RunUntilDone(GameManager::Instance()->LoadAsync());
        if (start == Start::Settled) {
            SettleDevice();
        }
        TestTables::UsePacked();
        TextManager::LoadRemote();
        TextManager::LoadUiTextRemote();
        GameManager::IsLoadedMaster = true;
    }

    ~GameTest() override {
        DataStoreManager::Instance().DeleteAllDataStore();
        Loop::Reset(); // While the data folder is still there.
        SetDataFolder("");
    }

    /// Runs frames until the task has finished, and gives its result.
    template <class T>
    static T RunUntilDone(const Task<T>& task) {
        if (!RunUntil([&] { return task.IsDone(); })) {
            throw std::runtime_error("the task did not finish");
        }
        return task.Result();
    }

    /// False when the condition did not come to hold.
    static bool RunUntil(const std::function<bool()>& condition) {
        constexpr int MostFrames = 600;
        for (int frame = 0; frame < MostFrames && !condition(); ++frame) {
            Loop::RunFrames(1);
        }
        return condition();
    }

    /// Waits until the node of that name or path ending can be tapped, and taps it.
    static void Tap(std::string_view name, std::source_location place = std::source_location::current()) {
        const auto tapPoint = [&] { return Inspection::Find(name).value_or(Inspection::VisibleObject()).TapPoint; };
        if (!RunUntil([&] { return tapPoint().has_value(); })) {
            throw std::runtime_error(fmt::format("{}:{}: {} cannot be tapped", place.file_name(), place.line(), name));
        }
        const Vector2 point = *tapPoint();
        Input::InjectPointerDown(point);
        Input::InjectPointerUp(point);
        Loop::RunFrames(2);
    }

    static void PressBack() {
        Input::InjectKey(Key::Back);
        Loop::RunFrames(1);
    }

    /// What the frontmost node of that name shows; empty when none is visible.
    static std::string TextOf(std::string_view name) {
        return Inspection::Find(name).value_or(Inspection::VisibleObject()).Text;
    }

private:
    TemporaryFolder _dataFolder;
};

} // namespace Quor
