#include "stage/PackageFile.h"

#include "data/Amf3.h"
#include "data/DataError.h"
#include "data/Zlib.h"
#include "device/Sound.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <limits>
#include <sstream>

namespace {

constexpr int longestClip = 1'000'000;
constexpr int largestSide = 16'384; // of a picture, in pixels

int within(double number, int least, int most, const char* what) {
    if (number >= least && number <= most && number == int(number)) return int(number);
    std::ostringstream error;
    error << what << " can't be " << number;
    throw DataError(error.str());
}

// All that can change from pose to pose, in whole numbers: 4096 of them make a pixel, a degree, or
// the full size or opacity.
using Measures = std::array<int, 7>;
constexpr float unit = 4096;
constexpr int largestMeasure = 1 << 30;

Measures measuresOf(const Pose& pose) {
    const auto whole = [](float measure) {
        return within(std::round(measure * unit), -largestMeasure, largestMeasure,
                      "a measure of a pose");
    };
    return {whole(pose.x),        whole(pose.y),     whole(pose.scaleX), whole(pose.scaleY),
            whole(pose.rotation), whole(pose.alpha), pose.shows};
}

// A pose says only what is not as in the pose before. It has a mark for each such measure, in the
// number that also holds its glide.
constexpr int firstMark = 1 << 8;

// A level has some thousand parts and cues. With a value for each of them, it would take longer to
// load than with all its pictures, so a timeline is one run of numbers and one of words.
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
        before = measuresOf(Pose());
        putAll(part.poses);
    }

    void put(const Pose& pose) {
        numbers.push_back(pose.frame);
        numbers.push_back(int(pose.glide));
        const std::size_t marks = numbers.size() - 1;
        const Measures measures = measuresOf(pose);
        for (std::size_t i = 0; i < measures.size(); ++i) {
            if (measures[i] == before[i]) continue;
            numbers[marks] |= firstMark << i;
            numbers.push_back(measures[i]);
        }
        before = measures;
    }

    Value::Integers numbers;
    std::vector<Value> words;
    Measures before;
};

class TimelineReader {
public:
    explicit TimelineReader(const Value& clip)
        : numbers(clip["numbers"].integers())
        , words(clip["words"].items()) {
        if (!numbers) throw DataError("the clip has no numbers");
    }

    Timeline read() {
        Timeline timeline;
        timeline.frames = frames = number(1, longestClip, "the length of a clip");
        takeAll(timeline.labels);
        takeAll(timeline.cues);
        takeAll(timeline.parts);
        takeAll(timeline.marks);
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
        const std::size_t left = numbers->size() - nextNumber + words.size() - nextWord;
        things.resize(std::size_t(number(0, int(left), "how many things follow")));
        for (Thing& thing : things) take(thing);
    }

    // Fails where two neighbours are `Wrong`.
    template <class Wrong, class Thing>
    static void expectOrder(const std::vector<Thing>& things, const std::string& what) {
        if (std::ranges::adjacent_find(things, Wrong(), &Thing::frame) != things.end())
            throw DataError("the " + what + " are out of order");
    }

    void take(Value& argument) { argument = word(); }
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
        part.to = number(part.from, frames, "the last frame of a part");
        measures = measuresOf(Pose());
        takeAll(part.poses);
        if (part.poses.empty()) throw DataError("a part has no pose");
        expectOrder<std::greater_equal<>>(part.poses, "poses of a part");
    }

    void take(Pose& pose) {
        pose.frame = frame("the frame of a pose");
        const int marks = number(0, std::numeric_limits<int>::max(), "what changes in a pose");
        pose.glide = Glide(within(marks % firstMark, 0, int(Glide::Jump), "the glide of a pose"));
        for (std::size_t i = 0; i < measures.size(); ++i)
            if (marks & firstMark << i)
                measures[i] = number(-largestMeasure, largestMeasure, "a measure of a pose");
        pose.x = measures[0] / unit;
        pose.y = measures[1] / unit;
        pose.scaleX = measures[2] / unit;
        pose.scaleY = measures[3] / unit;
        pose.rotation = measures[4] / unit;
        pose.alpha = measures[5] / unit;
        pose.shows = within(measures[6], 0, longestClip, "the frame that a part shows");
    }

    const Value::Integers* numbers;
    const std::vector<Value>& words;
    std::size_t nextNumber = 0, nextWord = 0;
    int frames = 1;
    Measures measures; // of the pose before
};

Value packImage(const Image& image) {
    const Rect& place = image.place();
    return Value::object({{"width", image.width()},
                          {"height", image.height()},
                          {"place", Value::Doubles{place.x, place.y, place.width, place.height}},
                          {"pixels", image.pixels()}});
}

std::shared_ptr<const Image> unpackImage(const Value& value) {
    const int width = within(value["width"].number(), 1, largestSide, "the width of a picture");
    const int height = within(value["height"].number(), 1, largestSide, "the height of a picture");
    const Bytes* pixels = value["pixels"].bytes();
    if (!pixels || pixels->size() != std::size_t(width) * height * 4)
        throw DataError("the picture has not as many pixels as its size says");

    const Value::Doubles* place = value["place"].doubles();
    const auto usable = [](double number) { return std::isfinite(number); };
    if (!place || place->size() != 4 || !std::ranges::all_of(*place, usable))
        throw DataError("the picture has no place");
    return std::make_shared<Image>(width, height, *pixels,
                                   Rect{place->at(0), place->at(1), place->at(2), place->at(3)});
}

struct PackDefinition {
    Value::Entry operator()(const std::shared_ptr<const Timeline>& timeline) const {
        return {"clip", TimelineWriter::write(*timeline)};
    }
    Value::Entry operator()(const std::shared_ptr<const Image>& image) const {
        return {"picture", packImage(*image)};
    }
    Value::Entry operator()(const std::shared_ptr<const Sound>& sound) const {
        return {"sound", sound->encoded()};
    }
};

Definition unpackDefinition(const Value& value) {
    if (const Value& clip = value["clip"]; clip.object())
        return std::make_shared<const Timeline>(TimelineReader(clip).read());
    if (const Value& picture = value["picture"]; picture.object()) return unpackImage(picture);
    if (const Bytes* sound = value["sound"].bytes()) return std::make_shared<const Sound>(*sound);
    throw DataError("it is neither a clip nor a picture nor a sound");
}

} // namespace

PackageContent readPackage(const Bytes& file, const std::string& name) {
    std::string place = name;
    try {
        const Value package = readAmf3(decompress(file));
        if (!package["definitions"].array()) throw DataError("it is no package");
        PackageContent content;
        content.root = package["root"].textOr("");
        for (const Value& definition : package["definitions"].items()) {
            std::string className = definition["name"].textOr("");
            place = name + ": " + className;
            content.definitions.emplace_back(std::move(className), unpackDefinition(definition));
        }
        return content;
    } catch (const DataError& error) {
        throw DataError(place + ": " + error.what());
    }
}

Bytes writePackage(const PackageContent& content) {
    std::vector<Value> definitions;
    for (const auto& [name, definition] : content.definitions)
        definitions.push_back(
            Value::object({{"name", name}, std::visit(PackDefinition(), definition)}));
    return compress(writeAmf3(Value::object(
        {{"root", content.root}, {"definitions", Value::list(std::move(definitions))}})));
}
