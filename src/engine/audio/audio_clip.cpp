#include "engine/audio/audio_clip.h"

#include "base/files.h"
#include "base/log.h"
#include "engine/assets/content.h"
#include "engine/assets/shared_content.h"

#include <algorithm>
#include <bit>
#include <cstdio>
#include <sndfile.h>
#include <vector>

namespace Quor {
namespace {

/// Over ten minutes at the mixer's rate. A header that claims more is taken for damage, not allocated for.
constexpr sf_count_t MostFrames = 30'000'000;

/// Lets libsndfile read from memory.
struct MemoryFile {
    std::string_view Bytes;
    sf_count_t Position = 0;

    static MemoryFile& From(void* self) { return *static_cast<MemoryFile*>(self); }
    static sf_count_t Length(void* self) { return std::ssize(From(self).Bytes); }
    static sf_count_t Tell(void* self) { return From(self).Position; }

    static sf_count_t Seek(sf_count_t offset, int origin, void* self) {
        const sf_count_t start = origin == SEEK_SET ? 0 : origin == SEEK_CUR ? Tell(self) : Length(self);
        return From(self).Position = start + std::clamp(offset, -start, Length(self) - start);
    }

    static sf_count_t Read(void* target, sf_count_t count, void* self) {
        MemoryFile& file = From(self);
        const auto copied = static_cast<sf_count_t>(file.Bytes.copy(static_cast<char*>(target), count, file.Position));
        file.Position += copied;
        return copied;
    }
};

/// The only format in use. Damaged files of others are too much for some of the library's readers.
bool IsWav(std::string_view bytes) {
    return bytes.starts_with("RIFF");
}

bool IsPlayable(const SF_INFO& info) {
    return info.channels >= 1 && info.channels <= 2 && info.samplerate > 0 && info.frames > 0 &&
           info.frames <= MostFrames;
}

bool HoldsPlainSamples(const SF_INFO& info) {
    return info.format == (SF_FORMAT_WAV | SF_FORMAT_PCM_16) && std::endian::native == std::endian::little;
}

/// Shorter than the header says when the file is cut off.
std::string ConvertSamples(SNDFILE& file, const SF_INFO& info) {
    std::vector<std::int16_t> samples(info.frames * info.channels);
    const sf_count_t frames = sf_readf_short(&file, samples.data(), info.frames);
    return {reinterpret_cast<const char*>(samples.data()), frames * info.channels * sizeof(std::int16_t)};
}

Shared<AudioClip> Damaged(const std::string& name) {
    Log::Error("The sound \"" + name + "\" is damaged");
    return nullptr;
}

} // namespace

Shared<AudioClip> AudioClip::Load(const std::string& path) {
    if (!Content::Exists(path)) {
        Log::Error("There is no sound \"" + path + "\"");
        return nullptr;
    }
    const std::string file = Files::NameOf(path);
    return Decode(Content::Map(path), file.substr(0, file.rfind('.')));
}

Shared<AudioClip> AudioClip::Decode(std::string bytes, std::string name) {
    return Decode(SharedBytes(std::move(bytes)), std::move(name));
}

Shared<AudioClip> AudioClip::Decode(const SharedBytes& bytes, std::string name) {
    if (!IsWav(bytes.View())) {
        return Damaged(name);
    }
    MemoryFile source{bytes.View()};
    SF_VIRTUAL_IO access{MemoryFile::Length, MemoryFile::Seek, MemoryFile::Read, nullptr, MemoryFile::Tell};
    SF_INFO info{};
    const std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> file(sf_open_virtual(&access, SFM_READ, &info, &source),
                                                           sf_close);
    if (!file || !IsPlayable(info)) {
        return Damaged(name);
    }

    auto clip = MakeShared<AudioClip>();
    const std::size_t size = info.frames * info.channels * sizeof(std::int16_t);
    if (HoldsPlainSamples(info) && sf_seek(file.get(), 0, SEEK_SET) == 0) {
        clip->_samples = bytes.Part(source.Position);
    } else {
        clip->_samples = SharedBytes(ConvertSamples(*file, info));
    }
    if (clip->_samples.View().size() < size) {
        return Damaged(name);
    }
    clip->_frameCount = info.frames;
    clip->_name = std::move(name);
    clip->_sampleRate = info.samplerate;
    clip->_isStereo = info.channels == 2;
    return clip;
}

} // namespace Quor
