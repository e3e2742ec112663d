/*
 * Tries the file functions, the folder lock and the asset pack on a real temporary folder, which
 * each test gets new and empty. Most tests write with replaceFile, then check what can be read
 * back or how many entries the folder has, so that a leftover file is noticed.
 */
#include "device/Files.h"
#include "data/DataError.h"
#include "device/AssetPack.h"
#include "device/FolderLock.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <string>

namespace fs = std::filesystem;

namespace {

class Files : public testing::Test {
protected:
    void SetUp() override {
        // mkdtemp writes the name it finds over the six X, so it needs a string of its own that it
        // may change.
        std::string pattern = (fs::temp_directory_path() / "tovarin-XXXXXX").string();
        folder = mkdtemp(pattern.data());
    }
    void TearDown() override { fs::remove_all(folder); }

    static Bytes bytes(std::string_view text) { return Bytes({text.begin(), text.end()}); }
    static std::string text(const Bytes& bytes) { return {bytes.begin(), bytes.end()}; }
    // Counts only what lies directly in the folder; a folder with things in it is one entry.
    std::size_t filesThere() const {
        return std::distance(fs::directory_iterator(folder), fs::directory_iterator());
    }

    fs::path folder;
};

} // namespace

TEST_F(Files, ReplacesAFileWhole) {
    const fs::path file = folder / "state";
    replaceFile(file, bytes("a long first version"));
    // The second text is shorter, so any rest of the first would show behind it.
    replaceFile(file, bytes("second"));
    EXPECT_EQ(text(readFile(file)), "second");
    // Empty bytes make an empty file; they don't remove it, or reading would throw.
    replaceFile(file, Bytes());
    EXPECT_TRUE(readFile(file).empty());
    EXPECT_EQ(filesThere(), 1u);
}

TEST_F(Files, AFailedReplacementLeavesNothingBehind) {
    // A folder with something in it stands where the file should go. The other path fails because
    // its parent folder doesn't exist.
    fs::create_directories(folder / "occupied" / "by others");
    EXPECT_THROW(replaceFile(folder / "occupied", bytes("new")), DataError);
    EXPECT_THROW(replaceFile(folder / "missing" / "state", bytes("new")), DataError);
    EXPECT_EQ(filesThere(), 1u);
}

TEST_F(Files, AFolderIsHeldByOneGameAtATime) {
    {
        // The lock is held until the block ends. A second one in the same process must find it
        // taken too, and making that one doesn't throw.
        const FolderLock first(folder);
        EXPECT_FALSE(first.heldByAnother());
        EXPECT_TRUE(FolderLock(folder).heldByAnother());
        EXPECT_EQ(filesThere(), 0u) << "there is nothing that a killed game could leave behind";
    }
    EXPECT_FALSE(FolderLock(folder).heldByAnother());
    // A folder that doesn't exist counts as free, not as held.
    EXPECT_FALSE(FolderLock(folder / "missing").heldByAnother());
}

TEST_F(Files, AStorageFolderThatCannotBeMadeIsNone) {
    // A plain file can't have a folder below it, so making the storage folder must fail.
    replaceFile(folder / "file", Bytes());
    setenv("TOVARIN_STORAGE", (folder / "file" / "below").c_str(), true);
    EXPECT_EQ(storageDirectory(), "");
    // The variable belongs to the whole process and would reach later tests. The check above is an
    // EXPECT, so this is done even when it fails.
    unsetenv("TOVARIN_STORAGE");
}

TEST_F(Files, NamesTheFileThatItCannotRead) {
    // One path doesn't exist, the other does but is a folder.
    for (const fs::path& path : {folder / "absent", folder}) {
        try {
            readFile(path);
            FAIL() << path;
        } catch (const DataError& error) {
            EXPECT_NE(std::string(error.what()).find(path.string()), std::string::npos);
        }
    }
}

TEST_F(Files, AnAssetPackGivesOnlyWhatItHolds) {
    fs::create_directories(folder / "pack/levels");
    replaceFile(folder / "pack/levels/house", bytes("a key"));
    replaceFile(folder / "state", bytes("private"));
    const AssetPack pack(folder / "pack");
    EXPECT_EQ(text(pack.read("levels/house").value()), "a key");
    // In turn: an absolute path, a way up out of the pack, a folder instead of a file, and a name
    // that isn't there. Each gives an empty result, not an exception.
    for (const fs::path& other : {folder / "state", {"../state"}, {"levels"}, {"levels/mine"}})
        EXPECT_FALSE(pack.read(other)) << other;
    EXPECT_FALSE(AssetPack(folder / "nowhere").read("levels/house"));
}
