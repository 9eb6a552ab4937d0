#pragma once

#include "protocol/schema/fwd.h"

#include <string>
#include <string_view>

namespace Quor::LocalAppConst {
enum class AttributeType;
}

namespace Quor::MasterUtility {

std::string GetAbilitySpecDesctiption(int abilityId, int level);
std::string GetBuffText(int buffId, int level, bool isLevelLimit);
std::string ReplaceBuffValueText(int level, bool isLevelLimit, const std::string& buffText, int value,
                                 int growthGroupId, int textType, std::string_view replaceKey);
std::string GetAttributeText(LocalAppConst::AttributeType type);

} // namespace Quor::MasterUtility

namespace Quor::ItemExtensions {

/// What the balloon on its icon says.
std::string GetDescription(int itemId);

} // namespace Quor::ItemExtensions

namespace Quor::ChapterExtensions {

/// The number and the name, as in "1.Meadow".
std::string GetChapterName(const MasterData::Chapter& chapter);

} // namespace Quor::ChapterExtensions

namespace Quor::VeyraExtensions {

std::string GetName(const MasterData::Veyra& veyra);
std::string GetProfile(const MasterData::Veyra& veyra);

} // namespace Quor::VeyraExtensions
