#pragma once

#include "app/network/network_model_base.h"

namespace Quor {

/// Tells the server that the tutorial is over.
class TutorialModel final : public NetworkModelBase {
public:
    Task<bool> SetUserTutorial();
};

} // namespace Quor
