/*
 * Checks how the player's record changes, how it is read back, and what is left of it after
 * damage, a killed process or a failed write. Progress keeps the record in memory and writes it to
 * one file in the folder at each save, while the EndingStateManager it shares with the fixture
 * supplies the endings. Tests either save through Progress or put bytes in the file with load and
 * see what a second Progress makes of them.
 */
#include "app/Progress.h"

#include "InstalledGame.h"
#include "data/Amf3.h"
#include "device/Files.h"

#include <csignal>
#include <fstream>
#include <random>
#include <sys/wait.h>

namespace fs = std::filesystem;

namespace {

// The highest level index is therefore 46, and anything above is cut down to it.
constexpr std::uint32_t numLevels = 47;

struct ProgressTest : testing::Test {
    // Loading comes before any save because it tells Progress how many levels there are. The
    // folder is still empty, so the record starts with its defaults.
    ProgressTest() { progress.loadState(numLevels); }
    ~ProgressTest() override { fs::remove_all(folder); }

    ProgressRecord load(const Bytes& file) {
        // The stream is a temporary, closed at the end of this statement, so the bytes are in the
        // file before loadState reads it.
        std::ofstream(path, std::ios::binary)
            .write(reinterpret_cast<const char*>(file.data()), file.size());
        // The manager is shared by all loads, and endings from an earlier one must not show up in
        // this one.
        endings.reset();
        Progress again(folder, endings);
        again.loadState(numLevels);
        return again.record();
    }

    // The order matters: path and progress are built from the folder, and progress also needs the
    // endings.
    const fs::path folder = makeFolder();
    const fs::path path = folder / "tvn_st.dat";
    EndingStateManager endings{2};
    Progress progress{folder, endings};
};

} // namespace

TEST_F(ProgressTest, EverySaveChangesWhatItNames) {
    struct Case {
        ProgressChange change;
        ProgressRecord after;
    };
    // The cases build on one another, so each record is the sum of the changes so far. Level 5
    // after 7 leaves 7, 60 becomes 46, a field not named stays, and -1 sets a field back.
    const Case cases[] = {
        {{.level = 7, .levelIntro = 7}, {.level = 7, .levelIntro = 7}},
        {{.level = 5, .levelIntro = 3}, {.level = 7, .levelIntro = 7}},
        {{}, {.level = 7, .levelIntro = 7}},
        {{.level = 60, .levelIntro = 60}, {.level = 46, .levelIntro = 46}},
        {{.extra = 5}, {.level = 46, .levelIntro = 46, .extra = 5}},
        {{.extraViewed = 4}, {.level = 46, .levelIntro = 46, .extra = 5, .extraViewed = 4}},
        {{.extraViewed = -1}, {.level = 46, .levelIntro = 46, .extra = 5}},
        {{.end = 2}, {.level = 46, .levelIntro = 46, .end = 2, .extra = 5}},
        {{.end = 0}, {.level = 46, .levelIntro = 46, .extra = 5}},
        {{-1, -1, 0, -1, -1}, {}},
    };
    for (const Case& expected : cases) {
        progress.saveState(expected.change);
        EXPECT_EQ(progress.record(), expected.after);
        EXPECT_EQ(ProgressFile(folder).read(), expected.after);
    }
    endings.setEnding(1, EndingStateManager::ENDING_VIEWED);
    // The endings are no part of a change: a save takes them from the manager, so even an empty
    // one records them.
    progress.saveState({});
    EXPECT_EQ(progress.record().ending, 6u);
}

TEST_F(ProgressTest, RecordsOfEveryShapeAreRead) {
    struct Case {
        const char* what;
        Value record;
        ProgressRecord read;
    };
    const auto object = [](std::vector<Value::Entry> entries) { return Value::object(entries); };
    // Numbers may come as integers or doubles. 1e12 is far beyond 32 bits and still has to end at
    // 46, and an ending counts at level 46 but is dropped at level 10.
    const Case cases[] = {
        {"integers",
         object({{"level", 46}, {"levelIntro", -1}, {"end", 1}, {"extra", 3}, {"ending", 5}}),
         {.level = 46, .end = 1, .extra = 3, .ending = 5}},
        {"doubles",
         object({{"level", 12.0}, {"levelIntro", 11.0}, {"extra", 4294967295.0}}),
         {.level = 12, .levelIntro = 11, .extra = 4294967295}},
        {"nothing", object({}), {}},
        {"levels that this game doesn't have",
         object({{"level", 52}, {"levelIntro", 1e12}, {"ending", 4}}),
         {.level = 46, .levelIntro = 46, .ending = 4}},
        {"an ending too early", object({{"level", 10}, {"ending", 4}}), {.level = 10}},
        {"what is no count",
         object({{"level", -3}, {"levelIntro", -9}, {"end", "two"}, {"extra", std::nan("")}}),
         {}},
        {"no object", Value::list({1, 2}), {}},
    };
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.what);
        EXPECT_EQ(load(writeAmf3(expected.record)), expected.read);
        EXPECT_EQ(endings.encodeState(), expected.read.ending);
    }
}

TEST_F(ProgressTest, AFileThatCannotBeUnderstoodIsKept) {
    const Bytes whole = writeAmf3(ProgressRecord{.level = 9}.toObject());
    // Every possible cut, from an empty file to one that lacks only its last byte.
    for (std::size_t size = 0; size < whole.size(); ++size) {
        EXPECT_EQ(load(whole.slice(0, size)), ProgressRecord());
        EXPECT_FALSE(fs::exists(path));
        // Each unreadable file is moved aside under the next free number: the empty one becomes
        // .damaged1, the one with a single byte .damaged2.
        const Bytes kept = readFile(path.string() + ".damaged" + std::to_string(size + 1));
        EXPECT_TRUE(std::ranges::equal(kept, whole.slice(0, size)));
    }
}

TEST_F(ProgressTest, RandomBytesDoNoHarm) {
    // The fixed seed gives the same bytes in every run, so a failure can be repeated.
    std::mt19937 random(1);
    const Bytes whole = writeAmf3(ProgressRecord{.level = 9}.toObject());
    for (int round = 0; round < 500; ++round) {
        std::vector<std::uint8_t> damaged(whole.begin(), whole.end()), noise(random() % 100);
        damaged[random() % damaged.size()] = random();
        // std::ref lets the noise draw on this generator. A copy would leave it where it was.
        std::ranges::generate(noise, std::ref(random));
        for (auto& bytes : {damaged, noise}) EXPECT_LT(load(Bytes(bytes)).level, numLevels);
    }
}

// A process counts up in its record, and is killed at any moment.
TEST_F(ProgressTest, AKilledSaveLeavesTheOldRecordOrTheNewOne) {
    using Clock = std::chrono::steady_clock;
    const auto begin = Clock::now();
    // The average of 20 saves sets the range for the moment of the kill, so that it suits the
    // speed of the machine.
    for (int count = 0; count < 20; ++count) progress.saveState({});
    const auto oneSave =
        std::chrono::duration_cast<std::chrono::microseconds>(Clock::now() - begin) / 20;

    std::mt19937 random(1);
    int halfWritten = 0;
    for (int round = 0; round < 1000; ++round) {
        std::int32_t number = progress.record().extra;
        int numbers[2];
        ASSERT_EQ(pipe(numbers), 0);
        const pid_t saving = fork();
        // Only the child enters this loop, and it stays there until it is killed.
        while (saving == 0) {
            ++number;
            // Each number is announced before it is saved, so the last one in the pipe is the save
            // that was begun last.
            if (write(numbers[1], &number, sizeof number) < 0) _exit(1);
            progress.saveState({.end = number, .extra = number, .extraViewed = number});
        }
        // While the parent held this end open, reading to the end of the pipe would never finish.
        close(numbers[1]);
        EXPECT_GT(read(numbers[0], &number, sizeof number), 0) << "the first save begins";
        // Between nothing and twice the time of a save, so the kill can fall anywhere within one.
        usleep(random() % (2 * oneSave.count() + 1));
        kill(saving, SIGKILL);
        // Once the child is gone no more numbers can come, and the loop below ends with the last
        // one announced.
        waitpid(saving, nullptr, 0);
        while (read(numbers[0], &number, sizeof number) > 0) continue;
        close(numbers[0]);
        // A .new file left behind shows that the save was cut off before it was complete.
        halfWritten += fs::exists(path.string() + ".new");

        progress.loadState(numLevels);
        const ProgressRecord& record = progress.record();
        // If 12 was announced last, the record holds 12 or, when that save didn't get through, 11.
        ASSERT_TRUE(record.end == std::uint32_t(number) || record.end == number - 1u);
        // All three fields were saved with the same number, so a mixture of two records would show
        // here.
        ASSERT_EQ(record.extraViewed, record.extra);
        ASSERT_EQ(record.end, record.extra);
    }
    EXPECT_GT(halfWritten, 0) << "some are to be killed in the midst of it";
    // The record and perhaps one .new file: neither leftovers nor damaged files pile up over the
    // rounds.
    EXPECT_LE(std::distance(fs::directory_iterator(folder), fs::directory_iterator()), 2);
}

TEST_F(ProgressTest, AFullDiskKeepsTheOldRecord) {
    progress.saveState({.level = 3});
    // A directory can't be opened for writing as a file, so the save fails whatever rights the
    // test runs with.
    fs::create_directory(path.string() + ".new"); // in the way of what is to be written
    progress.saveState({.level = 4});
    EXPECT_EQ(progress.record().level, 4u);
    EXPECT_EQ(ProgressFile(folder).read()->level, 3u);
}
