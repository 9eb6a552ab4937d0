#pragma once

#include "protocol/schema/chapters.h"

namespace Quor {

/// A chapter that must be won before another opens.
struct ReleaseChapterContent {
    MasterData::Chapter Chapter;
    bool IsEvent = false;
};

} // namespace Quor
