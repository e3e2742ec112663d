#include "tools/packer/theatre/Script.h"

#include "tools/packer/level/ClipKey.h"
#include "tools/packer/level/Numbers.h"

#include <algorithm>

// The first gesture that fits an effect serves: the clip's own, then the level's, then those of
// all.
Script::Script(const ClipSheet& clip, const Scene& scene, const Storyboard& storyboard,
               const DataNode& shared)
    : scene(scene)
    , storyboard(storyboard)
    , begun{clip.key} {
    read(clip.key, 0);
    for (const DataNode& paragraph : scene.directions)
        if (paragraph.word(0) == "stage")
            for (const DataNode& line : paragraph.children()) gestures.add(line);
    for (const DataNode& line : shared.children()) gestures.add(line);
    listen(clip); // what is said of a frame comes before what can be heard in it
}

// The directions under `clip` lines that mean the key. Those of another clip come later by `shift`
// frames, and its gestures are left to it.
void Script::read(const std::string& key, int shift) {
    if (storyboard.knows(key)) walkThrough(key, shift);
    for (const DataNode& paragraph : scene.directions) {
        const auto& words = paragraph.tokens();
        const auto means = [&](const std::string& word) { return fits(word, key); };
        if (words[0] == "clip" && std::any_of(words.begin() + 1, words.end(), means))
            for (const DataNode& line : paragraph.children()) readLine(line, shift);
    }
}

void Script::readLine(const DataNode& line, int shift) {
    if (line.has(1) && line.word(1).starts_with('+')) {
        const std::string& other = line.word(0);
        if (!begun.insert(other).second) line.fail("clips that aren't told each other in a circle");
        read(other, shift + readWhole(line, 1, 0, mostFrames, "frames such as +43"));
        begun.erase(other);
    } else if (line.isNumber(0)) {
        for (Direction& direction : readDirections(line, 1)) {
            const int frame = int(line.number(0)) + shift + direction.delay;
            directions.emplace(frame, std::move(direction));
        }
    } else if (shift == 0) {
        gestures.add(line);
    }
}

void Script::walkThrough(const std::string& key, int shift) {
    constexpr double besideThings = 150; // how far from a thing the hero stops
    const auto still = [](const DataNode& paragraph) {
        return paragraph.word(0) == "stage" && paragraph.has(1);
    };
    if (std::ranges::any_of(scene.directions, still)) return;
    if (shift == 0) directions.emplace(1, Direction{"hero", "at", {}});
    const std::vector<int> arrivals = storyboard.arrivals(key);
    const Arrangement arrangement(scene, key);
    for (std::size_t slot = 0; slot < arrivals.size() && arrivals[slot]; ++slot) {
        const auto& things = arrangement.thingsIn(slot);
        const SceneSlide& panel = scene.slides[slot];
        const double x =
            panel.x + (things.empty() ? panel.width / 2 : things.front().x) - besideThings;
        directions.emplace(arrivals[slot] + shift, Direction{"hero", "reach", {std::to_string(x)}});
    }
}

void Script::listen(const ClipSheet& clip) {
    for (const Cue& cue : clip.cues)
        for (const Command& command : cue.commands) {
            const std::string* const effect = effectOf(command);
            if (const auto* gesture = gestures.of(effect ? *effect : command.name))
                for (const Direction& direction : *gesture)
                    directions.emplace(cue.frame + direction.delay, direction);
            else if (effect)
                unexplained.emplace_back(cue.frame, *effect);
        }
}
