/*
 * Turns the bytes of a 16-bit WAV file into a clip. Load maps a content file and hands it to
 * Decode, which looks up the format and the samples with FindChunk, checks both, and only then
 * builds the clip. Failures are logged and give an empty pointer.
 */
#include "engine/audio/audio_clip.h"

#include "base/files.h"
#include "base/log.h"
#include "engine/assets/content.h"
#include "engine/assets/shared_content.h"

namespace Quor {
namespace {

/// How the chunk "fmt " of a WAV file begins.
struct WaveFormat {
    // Decode copies the start of the chunk straight over these fields, so their order and widths
    // must match the file: 16 bytes, without padding.
    std::uint16_t Coding = 0;
    std::uint16_t Channels = 0;
    std::int32_t SampleRate = 0;
    std::int32_t BytesPerSecond = 0;
    std::uint16_t FrameSize = 0;
    std::uint16_t SampleBits = 0;

    /// The packer writes no others.
    bool HasPlainSamples() const {
        constexpr int Plain = 1;
        constexpr int Bits = 16;
        return Coding == Plain && SampleBits == Bits && (Channels == 1 || Channels == 2) && SampleRate > 0;
    }
};

/// Empty when there is none, or when it is cut off.
SharedBytes FindChunk(const SharedBytes& file, std::string_view type) {
    constexpr std::size_t FirstAt = 12;
    constexpr std::size_t HeaderSize = 8;
    const std::string_view bytes = file.View();
    std::uint32_t size = 0;
    // Chunks are padded to an even length: one of 5 bytes at 12 puts the next at 12 + 8 + 5 + 1 =
    // 26.
    for (std::size_t at = FirstAt; at + HeaderSize <= bytes.size(); at += HeaderSize + size + size % 2) {
        std::memcpy(&size, &bytes[at + type.size()], sizeof size);
        if (bytes.substr(at).starts_with(type)) {
            const SharedBytes chunk = file.Part(at + HeaderSize, size);
            return chunk.View().size() == size ? chunk : SharedBytes();
        }
    }
    return {};
}

} // namespace

Shared<AudioClip> AudioClip::Load(const std::string& path) {
    if (!Content::Exists(path)) {
        Log::Error("There is no sound \"" + path + "\"");
        return nullptr;
    }
    const std::string file = Files::NameOf(path);
    const Shared<AudioClip> clip = Decode(Content::Map(path), file.substr(0, file.rfind('.')));
    if (clip) {
        clip->_isShipped = Content::IsShipped(path);
    }
    return clip;
}

Shared<AudioClip> AudioClip::Decode(std::string bytes, std::string name) {
    return Decode(SharedBytes(std::move(bytes)), std::move(name));
}

Shared<AudioClip> AudioClip::Decode(const SharedBytes& bytes, std::string name) {
    WaveFormat format;
    // Copies 16 bytes at most. A missing chunk leaves the zeros, which HasPlainSamples refuses.
    FindChunk(bytes, "fmt ").View().copy(reinterpret_cast<char*>(&format), sizeof format);
    const SharedBytes samples = FindChunk(bytes, "data");
    const std::size_t frameSize = sizeof(std::int16_t) * format.Channels;
    // At least one whole frame is required, because the mixer wraps positions by the clip's
    // length, which must not be zero.
    if (!format.HasPlainSamples() || samples.View().size() < frameSize) {
        Log::Error("The sound \"" + name + "\" is damaged, or no WAV of 16 bits");
        return nullptr;
    }
    auto clip = MakeShared<AudioClip>();
    clip->_samples = samples;
    // A partial frame at the end is dropped: 10 bytes of stereo make 2 frames.
    clip->_frameCount = static_cast<std::int64_t>(samples.View().size() / frameSize);
    clip->_name = std::move(name);
    clip->_sampleRate = format.SampleRate;
    clip->_isStereo = format.Channels == 2;
    return clip;
}

} // namespace Quor
