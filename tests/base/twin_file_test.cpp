/*
 * Damages a file and its twin on disk and checks that a read still yields the content, that it
 * repairs both, and that setting them aside works across file systems.
 */
#include "base/twin_file.h"

#include "base/files.h"
#include "tests/support/full_disk.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace Quor {
namespace {

Bytes Stored(std::string_view content) {
    return AddDigest(AsBytes(content), DigestPlace::Front);
}

/// Changes a byte, which is counted from the end.
void Spoil(const std::string& path, std::size_t place) {
    Bytes content = Files::ReadBytes(path);
    content.at(content.size() - place) ^= 1;
    Files::Write(path, content);
}

TEST(TwinFile, WrongBytesInBothFilesLoseNothingWhileTheyLieInDifferentPlaces) {
    const TemporaryFolder folder;
    const TwinFile twins(folder.Path() + "/account", ".copy", folder.Path() + "/damaged");
    std::string content;
    const auto read = [&](ByteView stored) {
        content = AsText(CheckDigest(stored, DigestPlace::Front));
        return true;
    };

    twins.Write(Stored("the player"));
    // The ten characters lie at the end, so places 1, 7 and 2 hit the r, the space and the e. At
    // each of them the other file is still right.
    Spoil(twins.Path(), 1);
    Spoil(twins.Path(), 7);
    Spoil(twins.TwinPath(), 2);
    {
        const FullDisk disk(0);
        EXPECT_TRUE(twins.Read(read));
        EXPECT_EQ(content, "the player");
    }
    EXPECT_TRUE(twins.Read(read));
    EXPECT_EQ(content, "the player");
    EXPECT_EQ(Files::ReadBytes(twins.Path()), Stored("the player"));
    EXPECT_EQ(Files::ReadBytes(twins.TwinPath()), Stored("the player"));

    // Now both files carry the same wrong byte, so comparing them shows no difference to try.
    Spoil(twins.Path(), 1);
    Spoil(twins.TwinPath(), 1);
    EXPECT_FALSE(twins.Read(read));
}

TEST(TwinFile, DamagedFilesAreSetAsideOnAnotherDiskToo) {
    const TemporaryFolder folder;
    // /dev/shm is usually a file system of its own, and a file cannot be renamed from one file
    // system to another.
    const std::string otherDisk = "/dev/shm/" + Files::NameOf(folder.Path());
    const TwinFile twins(folder.Path() + "/account", ".copy", otherDisk);
    std::filesystem::create_symlink("/dev/zero", twins.TwinPath());
    twins.Write(Stored("the player"));
    twins.SetAside();
    EXPECT_FALSE(twins.Exists());
    EXPECT_EQ(Files::List(otherDisk).size(), 2);
    std::filesystem::remove_all(otherDisk);
}

} // namespace
} // namespace Quor
