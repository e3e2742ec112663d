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

constexpr std::uint32_t numLevels = 47;

struct ProgressTest : testing::Test {
    ProgressTest() { progress.load(numLevels); }
    ~ProgressTest() override { fs::remove_all(folder); }

    ProgressRecord load(const Bytes& file) {
        std::ofstream(path, std::ios::binary)
            .write(reinterpret_cast<const char*>(file.data()), file.size());
        endings.reset();
        Progress again(folder, endings);
        again.load(numLevels);
        return again.record();
    }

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
        progress.save(expected.change);
        EXPECT_EQ(progress.record(), expected.after);
        EXPECT_EQ(ProgressFile(folder).read(), expected.after);
    }
    endings.setEnding(1, EndingStateManager::ENDING_VIEWED);
    progress.save({});
    EXPECT_EQ(progress.record().ending, 6u);
}

TEST_F(ProgressTest, RecordsOfEveryShapeAreRead) {
    struct Case {
        const char* what;
        Value record;
        ProgressRecord read;
    };
    const auto object = [](std::vector<Value::Entry> entries) { return Value::object(entries); };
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
    std::mt19937 random(1);
    std::vector<std::uint8_t> noise(200);
    for (auto& byte : noise) byte = random();
    noise[0] = 0xff; // which begins no value

    int kept = 0;
    for (const Bytes& damaged : {whole.slice(0, whole.size() / 2), Bytes(), Bytes(noise)}) {
        EXPECT_EQ(load(damaged), ProgressRecord());
        EXPECT_FALSE(fs::exists(path));
        const fs::path other = path.string() + ".damaged" + std::to_string(++kept);
        const Bytes there = readFile(other);
        EXPECT_TRUE(std::ranges::equal(there, damaged));
    }
    for (int round = 0; round < 500; ++round) {
        std::vector<std::uint8_t> bytes(whole.begin(), whole.end());
        bytes[random() % bytes.size()] = random();
        EXPECT_LT(load(Bytes(bytes)).level, numLevels);
    }
}

// A process saves one record after the other, each of which says the same number three times, and
// is killed at any moment.
TEST_F(ProgressTest, AKilledSaveLeavesTheOldRecordOrTheNewOne) {
    using Clock = std::chrono::steady_clock;
    const auto begin = Clock::now();
    for (int count = 0; count < 20; ++count) progress.save({});
    const auto oneSave =
        std::chrono::duration_cast<std::chrono::microseconds>(Clock::now() - begin) / 20;

    std::mt19937 random(1);
    int unchanged = 0;
    for (int round = 0; round < 1000; ++round) {
        const std::uint32_t before = progress.record().extra;
        int begun[2];
        ASSERT_EQ(pipe(begun), 0);
        const pid_t saving = fork();
        if (saving == 0) {
            close(begun[1]);
            for (std::int32_t number = before + 1;; ++number)
                progress.save({.end = number, .extra = number, .extraViewed = number});
        }
        close(begun[1]);
        char nothing;
        EXPECT_EQ(read(begun[0], &nothing, 1), 0); // until the process has begun
        close(begun[0]);
        usleep(random() % (2 * oneSave.count() + 1));
        kill(saving, SIGKILL);
        waitpid(saving, nullptr, 0);

        progress.load(numLevels);
        const ProgressRecord& record = progress.record();
        ASSERT_GE(record.extra, before);
        ASSERT_EQ(record.extra, record.extraViewed);
        ASSERT_EQ(record.extra, record.end);
        unchanged += record.extra == before;
    }
    EXPECT_GT(unchanged, 10) << "some are to be killed before they are through";
    EXPECT_LT(unchanged, 990) << "and some after it";
    EXPECT_LE(std::distance(fs::directory_iterator(folder), fs::directory_iterator()), 2);
}

TEST_F(ProgressTest, AFullDiskKeepsTheOldRecord) {
    progress.save({.level = 3});
    fs::create_directory(path.string() + ".new"); // in the way of what is to be written
    progress.save({.level = 4});
    EXPECT_EQ(progress.record().level, 4u);
    EXPECT_EQ(ProgressFile(folder).read()->level, 3u);
}
