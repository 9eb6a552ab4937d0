#pragma once

#include "protocol/se_type.h"

#include <map>
#include <string_view>

/// The cues that code plays by name. Everything else is played by master id.
namespace Quor::SoundDefine {

enum class BGMType {
    None = 0,
    InternalTitle = 100,
    Home = 101,
    Battle001 = 1000,
    Battle002 = 1001,
};

enum class VoiceType { None = 0 };

/// The clip name of every effect cue.
const std::map<SEType, std::string_view>& SeTables();

/// The clip name of a music cue; empty for `None` and for a value that is no cue.
std::string_view GetLabel(BGMType type);

bool IsDefined(BGMType type);
bool IsDefined(SEType type);
bool IsDefined(VoiceType type);

} // namespace Quor::SoundDefine
