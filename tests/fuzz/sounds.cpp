// Decodes one input as a sound, as a bundle brings it. Seed it with a few short WAV files.

#include "base/log.h"
#include "engine/audio/audio_clip.h"

extern "C" int LLVMFuzzerTestOneInput(const char* bytes, std::size_t size) {
    Quor::Log::SetHandler([](Quor::Log::Level, std::string_view) {});
    Quor::AudioClip::Decode(std::string(bytes, size), "fuzzed");
    return 0;
}
