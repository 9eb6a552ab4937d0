#pragma once

#include "battle/hud/battle_ui_view.h"
#include "engine/ui/graphics/image.h"
#include "masterdata/queries/stages.h"
#include "protocol/schema/stages.h"
#include "tests/support/battle_test.h"

namespace Quor {

/// A battle seen through its display and dialogs.
class HudTest : public BattleTest {
protected:
    static Ref<BattleUIView> Hud() { return FindComponent<BattleUIView>(); }
    static bool IsShown(std::string_view name) { return Inspection::Find(name).has_value(); }

    static float FillOf(std::string_view name) {
        return Inspection::Find(name).value().Target->GetComponent<Image>()->FillAmount();
    }

    static void RunFor(double seconds) {
        RunWithin(seconds, [] { return false; });
    }

    /// Cuts the first chapter down to its first stage, with these columns changed.
    static void UseOneStage(TestTables::RowCells cells = {}) {
        const MasterData::Stage first = MasterUtility::GetStageByStageNumber(FirstChapter, 1);
        cells.insert({{"Id", first.Id()},
                      {"ChapterId", FirstChapter},
                      {"StageNumber", 1},
                      {"EnemyGrade", first.EnemyGrade()},
                      {"WaveTimes", 1},
                      {"FloorGroupId", first.FloorGroupId()},
                      {"WaveGroupId", first.WaveGroupId()},
                      {"BgmId", first.BgmId()}});
        TestTables::Use<MasterData::Stages>({cells});
    }

    /// Defeats every enemy that appears and takes the first skill of every offer.
    static bool FightUntil(const std::function<bool()>& condition) {
        constexpr double LongestFight = 40;
        return RunWithin(LongestFight, [&] {
            if (condition()) {
                return true;
            }
            Heal();
            for (const Ref<EnemyUnit>& enemy : Enemies()) {
                Defeat(enemy);
            }
            TapIfPossible("skill1");
            return false;
        });
    }

    /// As a player does who takes a thing for a part of what is to be tapped.
    static void TapMiddleOf(std::string_view name) {
        const Vector2 point = Inspection::Find(name).value().Area.Center();
        Input::InjectPointerDown(point);
        Input::InjectPointerUp(point);
        Loop::RunFrames(2);
    }

    static void TapIfPossible(std::string_view name) {
        if (const auto object = Inspection::Find(name); object && object->TapPoint) {
            Tap(name);
        }
    }
};

} // namespace Quor
