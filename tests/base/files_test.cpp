/*
 * Checks writing, copying, listing and locking in temporary folders, with symbolic links laid in
 * the way. Writing and copying have to replace a link and leave the file behind it alone, and a
 * lock refuses a link altogether.
 */
#include "base/files.h"

#include <gtest/gtest.h>

#include <filesystem>

#include <unistd.h>

namespace Quor {
namespace {

TEST(Files, WritesListsAndReportsMissingFiles) {
    const TemporaryFolder folder;
    const std::string top = folder.Path() + "/top";
    // The folders in between do not exist yet, so Write has to create them.
    const std::string nested = folder.Path() + "/a/b/nested";
    const std::string large(200'000, 'x');
    Files::Write(top, "old");
    Files::Write(top, large);
    Files::Write(nested, "");

    EXPECT_EQ(Files::ReadText(top), large);
    EXPECT_EQ(Files::List(folder.Path()), std::vector{top});
    EXPECT_EQ(Files::List(folder.Path(), Files::Depth::Recursive), (std::vector{nested, top}));
    EXPECT_THROW(Files::ReadBytes(top + "2"), FileNotFoundError);
    // A file stands where a folder would be needed.
    EXPECT_THROW(Files::Write(top + "/below", "x"), FileError);
}

TEST(Files, ReplacesLinksRatherThanWhatTheyLeadTo) {
    const TemporaryFolder folder;
    const std::string mine = folder.Path() + "/mine";
    const std::string target = folder.Path() + "/target";
    // Spells out the name that a half-finished write to the target uses. If that naming changes,
    // this has to follow, or the link no longer lies in the way.
    const std::string unfinished = target + "." + std::to_string(gettid()) + ".partial";
    Files::Write(mine, "mine");
    std::filesystem::create_symlink(mine, unfinished);
    Files::Write(target, "written");
    EXPECT_EQ(Files::ReadText(target), "written");

    Files::Delete(target);
    std::filesystem::create_symlink(mine, target);
    Files::Write(unfinished, "copied");
    Files::Copy(unfinished, target);
    EXPECT_EQ(Files::ReadText(target), "copied");
    // Covers both halves: neither the write nor the copy went through a link.
    EXPECT_EQ(Files::ReadText(mine), "mine");
}

TEST(Files, TellsPathsThatLeaveTheirFolder) {
    EXPECT_TRUE(Files::IsSafeRelativePath("Maps/stage_1.txt"));
    for (const char* path : {"", "/etc", "a/../b", "..", "a\\b", "a/", "a\nb"}) {
        EXPECT_FALSE(Files::IsSafeRelativePath(path)) << path;
    }
}

TEST(LockFile, HasOneHolderAtATimeAndIsNoLink) {
    const TemporaryFolder folder;
    const std::string path = folder.Path() + "/lock";
    {
        // The lock is held until the end of this block; a second attempt meanwhile reports that it
        // is not held instead of throwing.
        const LockFile first(path);
        EXPECT_TRUE(first.IsHeld());
        EXPECT_FALSE(LockFile(path).IsHeld());
    }
    EXPECT_TRUE(LockFile(path).IsHeld());

    // The link leads to nothing, so opening it carelessly would create the file it names.
    std::filesystem::create_symlink("elsewhere", folder.Path() + "/link");
    EXPECT_THROW(LockFile(folder.Path() + "/link"), FileError);
    EXPECT_FALSE(Files::Exists(folder.Path() + "/elsewhere"));
}

} // namespace
} // namespace Quor
