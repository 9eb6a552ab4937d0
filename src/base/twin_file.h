#pragma once

#include "base/bytes.h"

#include <functional>
#include <stdexcept>
#include <string>

namespace Quor {

/// The stored bytes are not those that were to be stored.
class DigestError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Where a file holds the SHA-256 of its content.
enum class DigestPlace { Front, Back };

Bytes AddDigest(ByteView content, DigestPlace place);
/// The content. Throws `DigestError` when it has another digest.
ByteView CheckDigest(ByteView stored, DigestPlace place);

/// A disk can return other bytes than it was given. What must not get lost therefore lies in two files that are the
/// same, and one stands in for the other.
class TwinFile {
public:
    /// Throws `std::runtime_error` for damaged content. False for content that no digest proves.
    using Reader = std::function<bool(ByteView content)>;

    /// What to do with two damaged files that nothing can replace.
    enum class IfLost { SetAside, Leave };

    /// A file that proves damaged is moved to `damagedFolder`.
    TwinFile(std::string path, std::string_view twinSuffix, std::string damagedFolder);

    const std::string& Path() const { return _path; }
    const std::string& TwinPath() const { return _twinPath; }
    /// Whether there is either file, sound or damaged.
    bool Exists() const;

    /// Offers the file to `read`, and the twin if need be, and restores what is damaged or missing. False when neither
    /// was taken. Throws `FileError` for a file that cannot be opened, which says nothing about what it holds.
    bool Read(const Reader& read, IfLost ifLost = IfLost::SetAside) const;
    void Write(ByteView content) const;
    /// After the file has been written in another way.
    void RenewTwin() const;
    void Delete() const;
    void SetAside() const;

private:
    enum class State { Proven, Unproven, Missing, Damaged };

    static State Offer(const std::string& path, const Reader& read);
    /// Wrong bytes in both files can be told apart as long as they are few and lie in different places.
    bool TryMend(const Reader& read) const;
    void SetAside(const std::string& path) const;

    std::string _path;
    std::string _twinPath;
    std::string _damagedFolder;
};

} // namespace Quor
