/*
 * Turns package content into compressed AMF3 and back. Each definition is an object with its name
 * and one more entry, whose key tells the kind: clip, picture or sound. Clips go through the
 * packed timeline, while pictures and sounds keep their bytes. Reading checks each definition as
 * it is unpacked, and the first error gives up the whole package.
 */
#include "stage/PackageFile.h"

#include "data/Amf3.h"
#include "data/DataError.h"
#include "data/Zlib.h"
#include "device/Sound.h"
#include "stage/PackedTimeline.h"

#include <algorithm>
#include <cmath>

namespace {

// Four bytes for each pixel of the largest picture come to 1 GiB, too much for an int times 4, so
// sizes are multiplied as std::size_t.
constexpr int largestSide = 16'384; // of a picture, in pixels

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
    // A place that is infinite or not a number would spoil the bounds of every node around the
    // picture.
    const auto usable = [](double number) { return std::isfinite(number); };
    if (!place || place->size() != 4 || !std::ranges::all_of(*place, usable))
        throw DataError("the picture has no place");
    return std::make_shared<Image>(width, height, *pixels,
                                   Rect{place->at(0), place->at(1), place->at(2), place->at(3)});
}

// Gives the entry that tells the kind. A new kind of Definition needs an overload here and a
// branch in unpackDefinition().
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

// The first key with a value of the right type decides, in the order clip, picture, sound.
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
        content.root = package["root"].textOr("");
        for (const Value& definition : package["definitions"].items()) {
            std::string className = definition["name"].textOr("");
            // Set before unpacking, so that an error names the class too, as in "village.pack:
            // Tree: the picture has no place".
            place = name + ": " + className;
            content.definitions.emplace_back(std::move(className), unpackDefinition(definition));
        }
        return content;
    } catch (const DataError& error) {
        throw DataError(place + ": " + error.what());
    }
}

// The definitions keep their order, which is also the order in which a Package defines them.
Bytes writePackage(const PackageContent& content) {
    std::vector<Value> definitions;
    for (const auto& [name, definition] : content.definitions)
        definitions.push_back(
            Value::object({{"name", name}, std::visit(PackDefinition(), definition)}));
    return compress(writeAmf3(Value::object(
        {{"root", content.root}, {"definitions", Value::list(std::move(definitions))}})));
}
