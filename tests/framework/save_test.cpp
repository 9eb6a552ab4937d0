/*
 * Checks how saved values are named, encrypted, backed up and deleted, and that a value survives a
 * kill or a full disk. The fixture gives SaveUtility a temporary data folder, where tests save
 * under a key and then look at both the loaded value and the files. A first save makes one file,
 * and saving the key again keeps the earlier value beside it as a backup, which is why many checks
 * count files. For the file format, openssl reads and writes the same files from a shell script.
 */
#include "base/crypto.h"
#include "base/files.h"
#include "base/format.h"
#include "engine/loop/loop.h"
#include "framework/save/encrypt_utility.h"
#include "framework/save/save_utility.h"
#include "tests/support/full_disk.h"

#include <csignal>
#include <gmock/gmock.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace Quor::Kestrel {
namespace {

constexpr std::string_view Key = "LocalUserData";

/// Gives each test an empty data folder.
class SaveTest : public testing::Test {
protected:
    SaveTest() { SetDataFolder(Folder.Path()); }
    // Runs before the Folder member is destroyed, so the data folder no longer points there when
    // the directory goes.
    ~SaveTest() override { SetDataFolder(""); }

    static std::vector<std::string> SavedFiles() { return Files::List(SaveUtility::SavePath()); }

    /// Runs a script in which $file is the key's file and `crypt` is the documented cipher, by way of `openssl`.
    void RunScript(std::string_view script) const {
        // The file holds 16 bytes of salt, 16 bytes of initialisation vector and then the
        // ciphertext; hex prints 16 bytes from a given offset. Doubled braces are for Format. The
        // script is appended after formatting, so its own braces stay as they are.
        constexpr std::string_view Prelude = R"(set -e; cd '{0}'; file='{1}'
            hex() {{ od -An -tx1 -j$1 -N16 "$file" | tr -d ' \n'; }}
            crypt() {{
                key=$(openssl kdf -keylen 16 -kdfopt digest:SHA1 -kdfopt 'pass:Depot Store XYZ sealing.' \
                      -kdfopt hexsalt:$(hex 0) -kdfopt iter:1000 PBKDF2 | tr -d ':\n')
                openssl enc $1 -aes-128-cbc -K $key -iv $(hex 16)
            }}
        )";
        const std::string command = Format(Prelude, Folder.Path(), SaveUtility::GetEncryptSavePath(Key)).append(script);
        ASSERT_EQ(std::system(command.c_str()), 0);
    }

    TemporaryFolder Folder;
};

TEST_F(SaveTest, NamesFilesByTheStringCipher) {
    // The slash and the equals sign are escaped as %2F and %3D, so the name remains a single path
    // component. It must be the same in each run, or stored values would not be found again.
    EXPECT_EQ(SaveUtility::GetEncryptSavePath(Key),
              Folder.Path() + "/cache/5eIjHrvi5%2FGcgiZNmzOCx1%2FUPprSmprMWwdO2OmJOaY%3D");
    EXPECT_EQ(EncryptUtility::Decrypt(EncryptUtility::Encrypt("鍵 😀")), "鍵 😀");
}

TEST_F(SaveTest, FilesAreInterchangeableWithOpenSsl) {
    SaveUtility::Save(Key, AsBytes("from the game"));
    // Skips the 32 bytes of salt and vector, deciphers the rest and drops the 16 bytes that
    // precede the payload.
    RunScript(R"(tail -c +33 "$file" | crypt -d | tail -c +17 > payload)");
    EXPECT_EQ(Files::ReadText(Folder.Path() + "/payload"), "from the game");

    // The random header must be in the file before crypt runs, since crypt reads its salt and
    // vector from there.
    RunScript(R"(openssl rand 32 > "$file"; (head -c 16 /dev/zero; printf 'from outside') | crypt -e >> "$file")");
    EXPECT_EQ(SaveUtility::LoadBinary(Key), ToBytes("from outside"));
}

TEST_F(SaveTest, AWorkerReadsAndWritesTheSameFiles) {
    const auto finish = [](const auto& task) {
        // The work happens on another thread, so there is no fixed number of frames to wait;
        // yielding gives that thread time.
        while (!task.IsDone()) {
            Loop::RunFrames();
            std::this_thread::yield();
        }
        return task.Result();
    };
    finish(SaveUtility::SaveBinaryAsync(Key, ToBytes("old")));
    finish(SaveUtility::SaveAsync(Key, ToBytes("new")));
    EXPECT_EQ(SavedFiles().size(), 2U);
    EXPECT_EQ(finish(SaveUtility::LoadBinaryAsync(Key)), ToBytes("new"));
    const std::string backup = SaveUtility::GetEncryptSavePath(Key) + SaveUtility::BackupSuffix;
    // This overload takes the encrypted bytes themselves instead of a key.
    EXPECT_EQ(finish(SaveUtility::LoadBinaryAsync(Files::ReadBytes(backup))), ToBytes("old"));
}

TEST_F(SaveTest, DeletingLeavesNoCopyBehind) {
    SaveUtility::DeleteAll();
    // Saving each key twice leaves a value and a backup for both, four files in all.
    for (const std::string_view key : {Key, Key, std::string_view("Kept"), std::string_view("Kept")}) {
        SaveUtility::Save(key, AsBytes("value"));
    }
    ASSERT_EQ(SavedFiles().size(), 4U);

    SaveUtility::Delete(Key);
    EXPECT_EQ(SavedFiles().size(), 2U);
    EXPECT_THROW(SaveUtility::LoadBinary(Key), FileNotFoundError);

    SaveUtility::DeleteAll({"Kept"});
    // The kept key loses its backup but not its value.
    EXPECT_THAT(SavedFiles(), testing::ElementsAre(SaveUtility::GetEncryptSavePath("Kept")));
}

/// Caches often name their files after the content, and some such names decipher to something.
std::string DigestThatDeciphers() {
    // Tries 0, 1, 2 and so on until a digest deciphers without an error, so it finds the same name
    // in each run.
    for (int number = 0;; ++number) {
        std::string digest = Crypto::Sha256Hex(std::to_string(number));
        try {
            EncryptUtility::Decrypt(digest);
            return digest;
        } catch (const CryptoError&) {
        }
    }
}

TEST_F(SaveTest, ThePlayersOwnFilesInTheFolderStay) {
    SaveUtility::Save(Key, AsBytes("value"));
    std::vector<std::string> others;
    // The names are in sorted order, because the comparison below also checks the order of the
    // listing.
    for (const std::string& name : {std::string(".hidden"), DigestThatDeciphers(), std::string("notes.txt")}) {
        others.push_back(SaveUtility::SavePath() + name);
        Files::Write(others.back(), "mine");
    }
    SaveUtility::DeleteAll();
    EXPECT_THAT(SavedFiles(), testing::ElementsAreArray(others));
}

TEST_F(SaveTest, AKillAtAnyMomentLeavesTheOldOrTheNewValue) {
    const Bytes first(300'000, 1);
    const Bytes second(200'000, 2);
    SaveUtility::Save(Key, first);
    for (useconds_t delay = 0; delay < 20'000; delay += 500) {
        const pid_t saver = fork();
        ASSERT_GE(saver, 0);
        // Only the child enters this loop, and it never leaves it: the parent kills it after 0 to
        // 19.5 milliseconds, in 40 rounds.
        while (saver == 0) {
            SaveUtility::Save(Key, second);
            SaveUtility::Save(Key, first);
        }
        usleep(delay);
        kill(saver, SIGKILL);
        // The child must be gone before the parent reads. The two values differ in length and
        // content, so a mixture would match neither.
        waitpid(saver, nullptr, 0);

        const Bytes found = SaveUtility::LoadBinary(Key);
        ASSERT_TRUE(found == first || found == second);
    }
    SaveUtility::Delete(Key);
    EXPECT_THAT(SavedFiles(), testing::IsEmpty());
}

TEST_F(SaveTest, AFullDiskKeepsTheOldValueAndIsReported) {
    SaveUtility::Save(Key, AsBytes("old"));
    {
        const FullDisk disk(1000);
        // The disk is full only within this block, so the reads below run under normal conditions.
        // Two files remain, as after a successful second save.
        EXPECT_THROW(SaveUtility::Save(Key, Bytes(5000)), FileError);
    }
    EXPECT_EQ(SaveUtility::LoadBinary(Key), ToBytes("old"));
    EXPECT_EQ(SavedFiles().size(), 2U);
}

} // namespace
} // namespace Quor::Kestrel
