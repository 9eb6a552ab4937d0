/*
 * Holds a wave plan against the master data and words the first mismatch it meets. FindPlanFault
 * walks the chapter's stages in ascending order and gives each planned stage, with its master row,
 * to FindStageFault, whose fragment it completes to a full message. An empty optional means that
 * no checked stage had a fault.
 */
#include "battle/flow/battle_plan.h"

#include "base/format.h"
#include "masterdata/queries/stages.h"
#include "persistence/stores/progress_stores.h"
#include "protocol/schema/roulettes.h"
#include "protocol/schema/stages.h"
#include "protocol/schema/waves.h"

#include <algorithm>

namespace Quor {

namespace {

template <class Row>
bool AllExist(const SharedList<int>& ids, Row (*find)(int)) {
    return std::ranges::all_of(ids, [&](int id) { return find(id).IsValid(); });
}

std::optional<std::string> FindStageFault(const Shared<Models::StageWave>& plan, const MasterData::Stage& stage) {
    // Comes first because the checks below dereference the plan.
    if (!plan || !stage.IsValid()) {
        return "is missing";
    }
    // Surplus waves pass. A stage with 0 wave times still needs one, so an empty list fails with 0
    // < 1.
    if (std::ssize(plan->WaveIds) < std::max(stage.WaveTimes(), 1)) {
        return "has too few waves";
    }
    if (!AllExist(plan->WaveIds, MasterUtility::GetWave)) {
        return "names an unknown wave";
    }
    if (!AllExist(plan->WaveRouletteIds, MasterUtility::GetRoulette) ||
        !AllExist(plan->StageRouletteIds, MasterUtility::GetRoulette)) {
        return "names an unknown roulette";
    }
    return std::nullopt;
}

} // namespace

std::optional<std::string> FindPlanFault(const StageWavesDataStore& plan, int chapterId) {
    // At least stage 1 is checked, so a chapter without stages cannot pass just because the loop
    // never ran.
    const int lastStage = std::max(MasterUtility::GetMaxStage(chapterId), 1);
    for (int number = 1; number <= lastStage; ++number) {
        const MasterData::Stage stage = MasterUtility::GetStageByStageNumber(chapterId, number);
        if (const auto fault = FindStageFault(plan.GetStageWave(number), stage)) {
            return Format("stage {0} of chapter {1} {2}", number, chapterId, *fault);
        }
    }
    return std::nullopt;
}

} // namespace Quor
