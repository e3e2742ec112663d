#include "data/Amf3.h"
#include "data/DataError.h"
#include "data/Zlib.h"
#include "device/Sound.h"
#include "stage/Package.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <sstream>

namespace {

constexpr int longestClip = 1'000'000;
constexpr int largestSide = 16'384; // of a picture, in pixels

int within(double number, int least, int most, const char* what) {
    if (number >= least && number <= most && number == std::floor(number)) return int(number);
    std::ostringstream error;
    error << what << " can't be " << number;
    throw DataError(error.str());
}

std::string text(const Value& value) {
    return value.text() ? *value.text() : "";
}

template <class Item, class Pack>
Value list(const std::vector<Item>& items, Pack pack) {
    std::vector<Value> values;
    for (const Item& item : items) values.push_back(pack(item));
    return Value::list(std::move(values));
}

// All that can change from pose to pose, in whole numbers: 4096 of them make a pixel, a degree, or
// the full size or opacity.
using Measures = std::array<std::int32_t, 7>;
constexpr float unit = 4096;

Measures measuresOf(const Pose& pose) {
    const auto whole = [](float measure) {
        const float number = std::round(measure * unit);
        if (!(std::abs(number) < 0x1p31f)) throw DataError("a part is too far away or too large");
        return std::int32_t(number);
    };
    return {whole(pose.x),        whole(pose.y),     whole(pose.scaleX), whole(pose.scaleY),
            whole(pose.rotation), whole(pose.alpha), pose.shows};
}

// The poses of a part are one run of numbers: how many there are, and then for each its frame, its
// glide together with a mark for every measure that is not as in the pose before, and those
// measures.
constexpr int firstMark = 1 << 8;

Value packPoses(const std::vector<Pose>& poses) {
    Value::Integers numbers{std::int32_t(poses.size())};
    Measures before = measuresOf(Pose());
    for (const Pose& pose : poses) {
        numbers.push_back(pose.frame);
        numbers.push_back(std::int32_t(pose.glide));
        const std::size_t marks = numbers.size() - 1;
        const Measures now = measuresOf(pose);
        for (std::size_t i = 0; i < now.size(); ++i) {
            if (now[i] == before[i]) continue;
            numbers[marks] |= firstMark << i;
            numbers.push_back(now[i]);
        }
        before = now;
    }
    return numbers;
}

std::vector<Pose> unpackPoses(const Value& packed, int frames) {
    static const Value::Integers none{0};
    const Value::Integers& numbers = packed.integers() ? *packed.integers() : none;
    std::size_t read = 0;
    const auto next = [&] {
        if (read == numbers.size()) throw DataError("the poses of a part end too early");
        return numbers[read++];
    };

    std::vector<Pose> poses(within(next(), 1, int(numbers.size() / 2), "the number of poses"));
    Measures measures = measuresOf(Pose());
    int earliest = 1;
    for (Pose& pose : poses) {
        pose.frame = within(next(), earliest, frames, "the frame of a pose");
        earliest = pose.frame + 1;

        const int marks = next();
        pose.glide = Glide(within(marks % firstMark, 0, int(Glide::Jump), "the glide of a pose"));
        for (std::size_t i = 0; i < measures.size(); ++i)
            if (marks & firstMark << i) measures[i] = next();
        pose.x = measures[0] / unit;
        pose.y = measures[1] / unit;
        pose.scaleX = measures[2] / unit;
        pose.scaleY = measures[3] / unit;
        pose.rotation = measures[4] / unit;
        pose.alpha = measures[5] / unit;
        pose.shows = within(measures[6], 0, longestClip, "the frame that a part shows");
    }
    return poses;
}

Value packLabel(const Label& label) {
    return Value::object({{"name", label.name}, {"frame", label.frame}});
}

Value packCommand(const Command& command) {
    return Value::object({{"name", command.name}, {"arguments", Value::list(command.arguments)}});
}

Value packCue(const Cue& cue) {
    return Value::object({{"frame", cue.frame}, {"commands", list(cue.commands, packCommand)}});
}

Value packPart(const Part& part) {
    return Value::object({{"name", part.name},
                          {"symbol", part.symbol},
                          {"from", part.from},
                          {"to", part.to},
                          {"poses", packPoses(part.poses)}});
}

Value packTimeline(const Timeline& timeline) {
    return Value::object({{"frames", timeline.frames},
                          {"labels", list(timeline.labels, packLabel)},
                          {"cues", list(timeline.cues, packCue)},
                          {"parts", list(timeline.parts, packPart)},
                          {"marks", list(timeline.marks, [](auto& mark) { return Value(mark); })}});
}

Timeline unpackTimeline(const Value& value) {
    Timeline timeline;
    const int frames = within(value["frames"].number(), 1, longestClip, "the length of a clip");
    timeline.frames = frames;

    int earliest = 1;
    for (const Value& label : value["labels"].items()) {
        earliest = within(label["frame"].number(), earliest, frames, "the frame of a label");
        timeline.labels.push_back({text(label["name"]), earliest});
    }
    earliest = 1;
    for (const Value& cue : value["cues"].items()) {
        const int frame = within(cue["frame"].number(), earliest, frames, "the frame of a cue");
        earliest = frame + 1;
        timeline.cues.push_back({frame, {}});
        for (const Value& command : cue["commands"].items())
            timeline.cues.back().commands.push_back(
                {text(command["name"]), command["arguments"].items()});
    }
    for (const Value& part : value["parts"].items()) {
        const int from = within(part["from"].number(), 1, frames, "the first frame of a part");
        const int to = within(part["to"].number(), from, frames, "the last frame of a part");
        timeline.parts.push_back({text(part["name"]), text(part["symbol"]), from, to,
                                  unpackPoses(part["poses"], frames)});
    }
    for (const Value& mark : value["marks"].items()) timeline.marks.push_back(text(mark));
    return timeline;
}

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
        return {"clip", packTimeline(*timeline)};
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
        return std::make_shared<const Timeline>(unpackTimeline(clip));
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
        content.root = text(package["root"]);
        for (const Value& definition : package["definitions"].items()) {
            std::string className = text(definition["name"]);
            place = name + ": " + className;
            content.definitions.emplace_back(std::move(className), unpackDefinition(definition));
        }
        return content;
    } catch (const DataError& error) {
        throw DataError(place + ": " + error.what());
    }
}

Bytes writePackage(const PackageContent& content) {
    const Value definitions = list(content.definitions, [](const auto& definition) {
        return Value::object(
            {{"name", definition.first}, std::visit(PackDefinition(), definition.second)});
    });
    return compress(
        writeAmf3(Value::object({{"root", content.root}, {"definitions", definitions}})));
}
