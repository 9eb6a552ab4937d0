#include "masterdata/buff_data.h"

#include "base/text.h"
#include "protocol/schema/buffs.h"

namespace Quor::MasterData::Wrapper {
namespace {

int AsNumber(std::string_view value) {
    return TryParseInt(value).value_or(0);
}

} // namespace

BuffData::BuffData(const Buff& row)
    : Id(row.Id()), Description(row.Description()), Category(row.Category()), Priority(row.Priority()),
      StackCount(row.StackCount()), BuffEffectId(row.BuffEffectId()), CloseAttack(row.CloseAttack()),
      EnchantType(row.EnchantType()), ValueA(row.ValueA()), ValueB(row.ValueB()), ValueC(row.ValueC()),
      ValueD(row.ValueD()), ValueE(row.ValueE()), ValueF(row.ValueF()), ValueG(row.ValueG()), ValueH(row.ValueH()),
      ValueAInt(AsNumber(ValueA)), ValueBInt(AsNumber(ValueB)), ValueCInt(AsNumber(ValueC)),
      ValueDInt(AsNumber(ValueD)), ValueEInt(AsNumber(ValueE)), ValueFInt(AsNumber(ValueF)),
      ValueGInt(AsNumber(ValueG)), ValueHInt(AsNumber(ValueH)), Time(row.Time()), ViewTimer(row.ViewTimer()),
      Icon(row.Icon()), ViewEffectId(row.ViewEffectId()), EffectLanding(row.EffectLanding()),
      ValueAGrowthGroupId(row.ValueAGrowthGroupId()), ValueBGrowthGroupId(row.ValueBGrowthGroupId()),
      ValueCGrowthGroupId(row.ValueCGrowthGroupId()), ValueDGrowthGroupId(row.ValueDGrowthGroupId()),
      ValueEGrowthGroupId(row.ValueEGrowthGroupId()), ValueFGrowthGroupId(row.ValueFGrowthGroupId()),
      ValueGGrowthGroupId(row.ValueGGrowthGroupId()), ValueHGrowthGroupId(row.ValueHGrowthGroupId()),
      ValueATextType(row.ValueATextType()), ValueBTextType(row.ValueBTextType()), ValueCTextType(row.ValueCTextType()),
      ValueDTextType(row.ValueDTextType()), ValueETextType(row.ValueETextType()), ValueFTextType(row.ValueFTextType()),
      ValueGTextType(row.ValueGTextType()), ValueHTextType(row.ValueHTextType()) {}

const Shared<const BuffData>& BuffData::Empty() {
    static const Shared<const BuffData> empty = MakeShared<BuffData>(Buff());
    return empty;
}

} // namespace Quor::MasterData::Wrapper
