/*
 * Keeps content in a file and an identical twin, and repairs one from the other. `Read` offers the
 * file to the caller's reader, then the twin, and as a last resort `TryMend` offers mixtures of
 * both. The reader is the judge of the content, for instance by calling `CheckDigest` on what
 * `AddDigest` made. Damaged files are moved away before they are replaced, and a failed repair is
 * logged without spoiling a successful read.
 */
#include "base/twin_file.h"

#include "base/crypto.h"
#include "base/files.h"
#include "base/log.h"

#include <algorithm>
#include <filesystem>
#include <optional>

namespace Quor {
namespace {

/// In hexadecimal digits.
constexpr std::size_t DigestSize = 64;

// Nothing for a missing file. Other errors pass through, so that an unreadable file is not
// mistaken for a missing one.
std::optional<Bytes> ReadIfPresent(const std::string& path) {
    std::error_code ignored;
    if (std::filesystem::is_other(path, ignored)) {
        return std::nullopt; // A pipe, or a link to a device, could be read for ever.
    }
    try {
        return Files::ReadBytes(path);
    } catch (const FileNotFoundError&) {
        return std::nullopt;
    }
}

/// For a step without which the content is still there.
void Attempt(const std::function<void()>& step) {
    try {
        step();
    } catch (const FileError& error) {
        Log::Warning(error.what());
    }
}

// Whether `read` takes the content without throwing; its answer about proof is not looked at. The
// reader may be called many times, so a failed call must not hinder the next.
bool IsReadable(ByteView content, const TwinFile::Reader& read) {
    try {
        read(content);
        return true;
    } catch (const std::runtime_error&) {
        return false;
    }
}

} // namespace

Bytes AddDigest(ByteView content, DigestPlace place) {
    const std::string digest = Crypto::Sha256Hex(content);
    Bytes stored(content.begin(), content.end());
    stored.insert(place == DigestPlace::Front ? stored.begin() : stored.end(), digest.begin(), digest.end());
    return stored;
}

// The result points into `stored`, which must outlive it. Input shorter than a digest is compared
// whole against the digest of empty content, and fails by its length.
ByteView CheckDigest(ByteView stored, DigestPlace place) {
    const std::size_t digestSize = std::min(stored.size(), DigestSize);
    const std::size_t size = stored.size() - digestSize;
    const bool isInFront = place == DigestPlace::Front;
    const ByteView digest = isInFront ? stored.first(digestSize) : stored.last(digestSize);
    const ByteView content = isInFront ? stored.last(size) : stored.first(size);
    if (AsText(digest) != Crypto::Sha256Hex(content)) {
        throw DigestError("the content does not match its digest");
    }
    return content;
}

// `_twinPath` is built from the member, since the parameter has been moved from by then. This
// relies on `_path` being declared first.
TwinFile::TwinFile(std::string path, std::string_view twinSuffix, std::string damagedFolder)
    : _path(std::move(path)), _twinPath(_path + std::string(twinSuffix)), _damagedFolder(std::move(damagedFolder)) {}

bool TwinFile::Exists() const {
    return Files::Exists(_path) || Files::Exists(_twinPath);
}

bool TwinFile::Read(const Reader& read, IfLost ifLost) const {
    const State state = Offer(_path, read);
    // Unproven content is accepted but not copied over the twin.
    if (state == State::Proven) {
        RenewTwin();
    }
    if (state == State::Proven || state == State::Unproven) {
        return true;
    }
    const State twin = Offer(_twinPath, read);
    if (state == State::Damaged && twin == State::Damaged && TryMend(read)) {
        return true;
    }
    const bool isTwinUsable = twin == State::Proven || twin == State::Unproven;
    Attempt([&] {
        if (isTwinUsable) {
            // Should the move fail, the exception skips the write below, and the damaged file is
            // not overwritten.
            if (state == State::Damaged) {
                SetAside(_path);
            }
            Files::Write(_path, Files::ReadBytes(_twinPath));
        } else if (ifLost == IfLost::SetAside) {
            SetAside();
        }
    });
    return isTwinUsable;
}

// The file comes first: if writing it throws, the twin has not been touched.
void TwinFile::Write(ByteView content) const {
    Files::Write(_path, content);
    RenewTwin();
}

void TwinFile::RenewTwin() const {
    Attempt([&] {
        // A missing twin reads as nothing, which differs from any content, so it is created. An
        // equal twin is not written again.
        if (ReadIfPresent(_twinPath) != Files::ReadBytes(_path)) {
            Files::Copy(_path, _twinPath);
        }
    });
}

void TwinFile::Delete() const {
    // A deletion that is cut short must leave no twin to bring the file back.
    Files::Delete(_twinPath);
    Files::Delete(_path);
}

void TwinFile::SetAside() const {
    for (const std::string& path : {_twinPath, _path}) {
        if (Files::Exists(path)) {
            SetAside(path);
        }
    }
}

TwinFile::State TwinFile::Offer(const std::string& path, const Reader& read) {
    // Read outside the `try`, so that a file that cannot be opened throws to the caller instead of
    // counting as damaged.
    const std::optional<Bytes> content = ReadIfPresent(path);
    if (!content) {
        return State::Missing;
    }
    try {
        return read(*content) ? State::Proven : State::Unproven;
    } catch (const std::runtime_error& error) {
        Log::Warning(path + " is damaged: " + error.what());
        return State::Damaged;
    }
}

bool TwinFile::TryMend(const Reader& read) const {
    constexpr std::size_t MostPlaces = 4;
    const Bytes file = Files::ReadBytes(_path);
    const Bytes twin = Files::ReadBytes(_twinPath);
    std::vector<std::size_t> places;
    for (std::size_t place = 0; place < std::min(file.size(), twin.size()); ++place) {
        if (file[place] != twin[place]) {
            places.push_back(place);
        }
    }
    // Files of unequal size cannot be matched place by place, and each further place doubles the
    // number of mixtures.
    if (file.size() != twin.size() || places.size() > MostPlaces) {
        return false;
    }
    // Each bit says whose byte to take. All of one file have been tried.
    for (unsigned choice = 1; choice + 1 < 1U << places.size(); ++choice) {
        // With two places, choice 1 takes the first byte from the twin and the second from the
        // file, and choice 2 the reverse. Four places give 14 mixtures; fewer than two give none.
        Bytes mixed = file;
        for (std::size_t index = 0; index < places.size(); ++index) {
            if ((choice >> index & 1U) != 0) {
                mixed[places[index]] = twin[places[index]];
            }
        }
        if (IsReadable(mixed, read)) {
            Log::Warning(_path + " and its twin mend each other");
            // The reader already has the content, so a failed write does not change the result.
            Attempt([&] { Write(mixed); });
            return true;
        }
    }
    return false;
}

/// It may be all that is left of an account, so it goes where nothing replaces it.
void TwinFile::SetAside(const std::string& path) const {
    // A name that is taken gets a number: "a", then "a.2", then "a.3".
    const std::string first = _damagedFolder + "/" + Files::NameOf(path);
    std::string place = first;
    for (int number = 2; Files::Exists(place); ++number) {
        place = first + "." + std::to_string(number);
    }
    // Either folder may be a link to another disk, which a move cannot cross.
    Files::Write(place, Files::ReadBytes(path));
    // Comes last, so that a failed copy leaves the original in place.
    Files::Delete(path);
}

} // namespace Quor
