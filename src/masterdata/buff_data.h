#pragma once

#include "base/shared.h"
#include "protocol/schema/fwd.h"

#include <string>

namespace Quor::MasterData::Wrapper {

/// A buff row with its values parsed once, shared by everyone who holds the buff.
struct BuffData {
    explicit BuffData(const Buff& row);

    /// The buff of the empty row.
    static const Shared<const BuffData>& Empty();

    int Id;
    std::string Description;
    int Category;
    int Priority;
    int StackCount;
    int BuffEffectId;
    int CloseAttack;
    int EnchantType;

    std::string ValueA;
    std::string ValueB;
    std::string ValueC;
    std::string ValueD;
    std::string ValueE;
    std::string ValueF;
    std::string ValueG;
    std::string ValueH;

    /// Each value as a number; 0 when it is not one.
    int ValueAInt;
    int ValueBInt;
    int ValueCInt;
    int ValueDInt;
    int ValueEInt;
    int ValueFInt;
    int ValueGInt;
    int ValueHInt;

    int Time;
    int ViewTimer;
    std::string Icon;
    int ViewEffectId;
    int EffectLanding;

    int ValueAGrowthGroupId;
    int ValueBGrowthGroupId;
    int ValueCGrowthGroupId;
    int ValueDGrowthGroupId;
    int ValueEGrowthGroupId;
    int ValueFGrowthGroupId;
    int ValueGGrowthGroupId;
    int ValueHGrowthGroupId;

    int ValueATextType;
    int ValueBTextType;
    int ValueCTextType;
    int ValueDTextType;
    int ValueETextType;
    int ValueFTextType;
    int ValueGTextType;
    int ValueHTextType;
};

} // namespace Quor::MasterData::Wrapper

namespace Quor {
using MasterData::Wrapper::BuffData;
}
