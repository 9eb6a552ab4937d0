#pragma once

#include "protocol/schema/fwd.h"

#include <string>

namespace Quor::BulletModels {

/// The template in the bullet-model pool that a weapon fires. Empty for a weapon that makes its bullets otherwise.
std::string GetBulletModeName(const MasterData::Weapon& weapon);

/// How wide the weapon's warning line is. The pool of its model has to be loaded.
float GetBulletWidth(const MasterData::Weapon& weapon);

} // namespace Quor::BulletModels
