#pragma once

#include <vector>

namespace Quor {

class BuffManager;
class PlayerUnit;
template <class Key, class Value>
class OrderedMap;
template <class T>
class Ref;

} // namespace Quor

namespace Quor::MasterUtility {

/// Whether the stat that the skill raises has reached its cap.
bool IsEffectBuffUpperLimitValue(int skillId, const std::vector<Ref<PlayerUnit>>& unitList);
bool IsEffectBuffUpperLimitValue(int skillId, Ref<PlayerUnit> unit);
/// Skill id to weight, for the skills that `buffManager` can still take; an empty handle takes all.
OrderedMap<int, int> GetSkillSelectList(int groupId, Ref<BuffManager> buffManager);
OrderedMap<int, int> GetSkillSelectListByChapterId(int chapterId, Ref<BuffManager> buffManager);

} // namespace Quor::MasterUtility
