// What it costs to load the package of a large level, measured against reading and inflating the
// same file. Takes the package of a real level instead when it is given one.
#include "Measure.h"
#include "data/Zlib.h"
#include "device/Files.h"
#include "device/Sound.h"
#include "stage/Package.h"

#include <cstdio>
#include <filesystem>

namespace {

// Flat discs on a flat ground, which is much like the game's pictures.
std::shared_ptr<const Image> picture() {
    constexpr int width = 1700, height = 960;
    std::vector<std::uint8_t> pixels(width * height * 4, 255);
    for (int disc = 0; disc < 60; ++disc) {
        const std::uint8_t colour[] = {std::uint8_t(roll(256)), std::uint8_t(roll(256)),
                                       std::uint8_t(roll(256)), 255};
        const int x = roll(width), y = roll(height), radius = 10 + roll(150);
        for (int row = std::max(0, y - radius); row < std::min(height, y + radius); ++row)
            for (int column = std::max(0, x - radius); column < std::min(width, x + radius);
                 ++column)
                if ((row - y) * (row - y) + (column - x) * (column - x) < radius * radius)
                    std::copy_n(colour, 4, &pixels[4 * (row * width + column)]);
    }
    return std::make_shared<Image>(width, height, Bytes(std::move(pixels)),
                                   Rect{0, 0, width, height});
}

std::shared_ptr<const Timeline> clip() {
    Timeline clip;
    clip.frames = 300;
    for (int frame = 10; frame < clip.frames; frame += 10)
        clip.cues.push_back({frame, {{"playFX", {"heroStepNormal" + std::to_string(roll(9))}}}});
    for (int i = 0; i < 15; ++i) {
        Part part{"", "figure" + std::to_string(roll(99)), 1, clip.frames, {}};
        for (int frame = 1; frame < clip.frames; frame += 15) {
            Pose pose{frame, float(roll(1136 * 8)) / 8, 480};
            if (roll(4) == 0) pose.rotation = float(roll(360));
            part.poses.push_back(pose);
        }
        clip.parts.push_back(std::move(part));
    }
    return std::make_shared<Timeline>(std::move(clip));
}

// Noise behind the beginning of a recording: loading a sound reads no further.
std::shared_ptr<const Sound> sound() {
    std::string file(40'000, ' ');
    std::ranges::generate(file, [] { return char(roll(256)); });
    file.replace(0, 14, std::string("OggS\0\0\0\1\0\0\0\0\0\0", 14));
    file.replace(28, 16, std::string("\1vorbis\0\0\0\0\2\x44\xac\0\0", 16));
    return std::make_shared<Sound>(Bytes({file.begin(), file.end()}));
}

Bytes largeLevel() {
    PackageContent content;
    const auto add = [&](const std::string& name, int count, auto make) {
        for (int i = 0; i < count; ++i)
            content.definitions.emplace_back(name + std::to_string(i), make());
    };
    add("clip", 600, clip);
    add("picture", 12, picture);
    add("sound", 30, sound);
    return writePackage(content);
}

} // namespace

int main(int count, char** arguments) {
    std::filesystem::path path = std::filesystem::temp_directory_path() / "LoadBench.pack";
    if (count > 1)
        path = arguments[1];
    else
        replaceFile(path, largeLevel());

    const auto load = [&] { readPackage(readFile(path), path.string()); };
    const auto inflate = [&] { decompress(readFile(path)); };
    const auto [loading, inflating] = shortest(
        25, [&] { return milliseconds(load); }, [&] { return milliseconds(inflate); });
    std::printf("%.2f times the cost of reading and inflating the file (%.0f ms, %.0f ms)\n",
                loading / inflating, loading, inflating);
    if (count == 1) std::filesystem::remove(path);
}
