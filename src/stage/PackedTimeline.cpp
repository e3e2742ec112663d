/*
 * Packs a timeline into two flat lists, one of whole numbers and one of words, and reads it back.
 * There are no keys or separators: writer and reader must walk labels, cues, parts and marks in
 * exactly the same order, each list led by its length. Poses are stored as differences from the
 * pose before, so both sides carry the last measures along. The reader checks each number against
 * its range and the order of the frames before a clip gets to use them.
 */
#include "stage/PackedTimeline.h"

#include "data/DataError.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <limits>

namespace {

// Also the highest frame that a pose may ask an inner clip to show.
constexpr int longestClip = 1'000'000; // frames

// All that can change from pose to pose, in whole numbers: 4096 of them make a pixel, a degree, or
// the full size or opacity.
using Measures = std::array<int, 8>;
constexpr float unit = 4096;
// Divided by the unit, this allows 262,144 pixels or degrees either way.
constexpr int largestMeasure = 1 << 30;

// The order of the measures is part of the format and must match the reader's take(Pose&). A scale
// of 1.5 becomes 6144; `shows` is a frame number and goes in as it is.
Measures measuresOf(const Pose& pose) {
    const auto whole = [](float measure) {
        return within(std::round(measure * unit), -largestMeasure, largestMeasure,
                      "a measure of a pose");
    };
    return {whole(pose.x),        whole(pose.y),     whole(pose.scaleX), whole(pose.scaleY),
            whole(pose.rotation), whole(pose.alpha), pose.shows,         whole(pose.z)};
}

// A pose says only what is not as in the pose before. It has a mark for each such measure, in the
// number that also holds its glide.
constexpr int firstMark = 1 << 8;

// Overloads of put() lead from the timeline down to single words and poses. What is a number goes
// to `numbers`; names and arguments go to `words`.
class TimelineWriter {
public:
    static Value write(const Timeline& timeline) {
        TimelineWriter writer;
        writer.put(timeline);
        return Value::object({{"numbers", std::move(writer.numbers)},
                              {"words", Value::list(std::move(writer.words))}});
    }

private:
    void put(const Timeline& timeline) {
        numbers.push_back(timeline.frames);
        putAll(timeline.labels);
        putAll(timeline.cues);
        putAll(timeline.parts);
        putAll(timeline.marks);
    }

    template <class Thing>
    void putAll(const std::vector<Thing>& things) {
        numbers.push_back(int(things.size()));
        for (const Thing& thing : things) put(thing);
    }

    void put(const Value& word) { words.push_back(word); }

    void put(const Label& label) {
        numbers.push_back(label.frame);
        put(label.name);
    }

    void put(const Cue& cue) {
        numbers.push_back(cue.frame);
        putAll(cue.commands);
    }

    void put(const Command& command) {
        put(command.name);
        putAll(command.arguments);
    }

    void put(const Part& part) {
        put(part.name);
        put(part.symbol);
        numbers.push_back(part.from);
        numbers.push_back(part.to);
        // Every part starts from the default pose, as in the reader, so that no part depends on
        // the one before it.
        before = measuresOf(Pose());
        putAll(part.poses);
    }

    void put(const Pose& pose) {
        numbers.push_back(pose.frame);
        numbers.push_back(int(pose.glide));
        // An index, since a reference would not survive the growing of the list.
        const std::size_t marks = numbers.size() - 1;
        const Measures measures = measuresOf(pose);
        for (std::size_t i = 0; i < measures.size(); ++i) {
            if (measures[i] == before[i]) continue;
            // With a glide of 1 and a change in the first two measures, the number becomes 1 + 256
            // + 512 = 769, and the two new measures follow it.
            numbers[marks] |= firstMark << i;
            numbers.push_back(measures[i]);
        }
        before = measures;
    }

    Value::Integers numbers;
    std::vector<Value> words;
    Measures before;
};

// Takes the two lists apart with one position in each. It refers to the lists of the packed value
// instead of copying them, so that value must outlive it.
class TimelineReader {
public:
    explicit TimelineReader(const Value& clip)
        : numbers(clip["numbers"].integers())
        , words(clip["words"].items()) {
        if (!numbers) throw DataError("the clip has no numbers");
    }

    Timeline read() {
        Timeline timeline;
        // Read first, because every later frame number is checked against it.
        timeline.frames = frames = number(1, longestClip, "the length of a clip");
        takeAll(timeline.labels);
        takeAll(timeline.cues);
        takeAll(timeline.parts);
        takeAll(timeline.marks);
        // Several labels may share a frame, but cues may not: Clip::cueOf() looks for a single one
        // by binary search.
        expectOrder<std::greater<>>(timeline.labels, "labels");
        expectOrder<std::greater_equal<>>(timeline.cues, "cues");
        return timeline;
    }

private:
    int number(int least, int most, const char* what) {
        if (nextNumber == numbers->size()) throw DataError("the clip ends too early");
        return within((*numbers)[nextNumber++], least, most, what);
    }

    int frame(const char* what) { return number(1, frames, what); }

    const Value& word() {
        if (nextWord == words.size()) throw DataError("the clip ends too early");
        return words[nextWord++];
    }

    template <class Thing>
    void takeAll(std::vector<Thing>& things) {
        // Each thing takes up at least one number or word, so no honest count is greater than what
        // is left. This keeps a damaged count from claiming a huge amount of memory.
        const std::size_t left = numbers->size() - nextNumber + words.size() - nextWord;
        things.resize(std::size_t(number(0, int(left), "how many things follow")));
        for (Thing& thing : things) take(thing);
    }

    // Fails where two neighbours are `Wrong`.
    template <class Wrong, class Thing>
    static void expectOrder(const std::vector<Thing>& things, const std::string& what) {
        // Frames 3, 7, 7 pass with std::greater and fail with std::greater_equal; 7, 3 fails with
        // both.
        if (std::ranges::adjacent_find(things, Wrong(), &Thing::frame) != things.end())
            throw DataError("the " + what + " are out of order");
    }

    void take(Value& argument) { argument = word(); }
    // A word that is no text becomes an empty name and not an error.
    void take(std::string& name) { name = word().textOr(""); }

    void take(Label& label) {
        label.frame = frame("the frame of a label");
        take(label.name);
    }

    void take(Cue& cue) {
        cue.frame = frame("the frame of a cue");
        takeAll(cue.commands);
    }

    void take(Command& command) {
        take(command.name);
        takeAll(command.arguments);
    }

    void take(Part& part) {
        take(part.name);
        take(part.symbol);
        part.from = frame("the first frame of a part");
        // Starting the range at `from` keeps a part from ending before it begins.
        part.to = number(part.from, frames, "the last frame of a part");
        measures = measuresOf(Pose());
        takeAll(part.poses);
        // Clip::pose() asks a part for its pose in every frame that holds it.
        if (part.poses.empty()) throw DataError("a part has no pose");
        expectOrder<std::greater_equal<>>(part.poses, "poses of a part");
    }

    void take(Pose& pose) {
        pose.frame = frame("the frame of a pose");
        const int marks = number(0, std::numeric_limits<int>::max(), "what changes in a pose");
        // The low eight bits are the glide, the marks lie above them: 769 gives glide 1 and marks
        // for the first two measures.
        pose.glide = Glide(within(marks % firstMark, 0, int(Glide::Jump), "the glide of a pose"));
        // Measures without a mark keep their value from the pose before, and all fields are then
        // filled from the full set.
        for (std::size_t i = 0; i < measures.size(); ++i)
            if (marks & firstMark << i)
                measures[i] = number(-largestMeasure, largestMeasure, "a measure of a pose");
        pose.x = measures[0] / unit;
        pose.y = measures[1] / unit;
        pose.scaleX = measures[2] / unit;
        pose.scaleY = measures[3] / unit;
        pose.rotation = measures[4] / unit;
        pose.alpha = measures[5] / unit;
        // The range for measures is far wider than that for frames, so this one is checked again.
        pose.shows = within(measures[6], 0, longestClip, "the frame that a part shows");
        pose.z = measures[7] / unit;
    }

    const Value::Integers* numbers;
    const std::vector<Value>& words;
    std::size_t nextNumber = 0, nextWord = 0;
    int frames = 1;
    Measures measures; // of the pose before
};

} // namespace

Value packTimeline(const Timeline& timeline) {
    return TimelineWriter::write(timeline);
}

// The reader lives only for this call, so its references into `packed` stay valid.
Timeline unpackTimeline(const Value& packed) {
    return TimelineReader(packed).read();
}
