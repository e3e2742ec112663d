#include "tools/packer/theatre/Storyboard.h"

#include <algorithm>

namespace {

constexpr int never = 1 << 30;

// One step sounds like another, and so does one splash.
std::string withoutNumber(std::string name) {
    while (!name.empty() && std::isdigit(static_cast<unsigned char>(name.back()))) name.pop_back();
    return name;
}

} // namespace

Storyboard::Storyboard(const Scene& scene, const std::vector<ClipSheet>& clips) {
    for (const ClipSheet& clip : clips) {
        if (!clip.isOutcome()) continue;
        Outcome outcome{Arrangement(scene, clip.key), {}};
        for (const Cue& cue : clip.cues)
            for (const Command& command : cue.commands)
                // What plays on and on, or from the first frame, is the weather of the place.
                if (command.name == "playFX" && cue.frame > 1)
                    outcome.sounds.emplace_back(cue.frame,
                                                withoutNumber(*command.arguments.at(0).text()));
        outcomes.emplace(clip.key, std::move(outcome));
    }
}

std::vector<int> Storyboard::arrivals(const std::string& key) const {
    const Outcome& outcome = outcomes.at(key);
    const auto& slots = outcome.arrangement.slots;
    std::vector<int> frames(slots.size(), never);
    for (const auto& [name, other] : outcomes) {
        if (other.arrangement.initialState != outcome.arrangement.initialState) continue;
        const auto [here, there] =
            std::mismatch(slots.begin(), slots.end(), other.arrangement.slots.begin());
        if (here == slots.end()) continue;
        int& frame = frames[here - slots.begin()];
        frame = std::min(frame, parting(outcome, other));
    }
    // Who never got to a slot didn't get to those behind it.
    bool onward = true;
    for (int& frame : frames) {
        onward = onward && frame != never;
        if (!onward) frame = 0;
    }
    return frames;
}

// The first frame in which the two sound different.
int Storyboard::parting(const Outcome& one, const Outcome& other) {
    const auto [here, there] = std::mismatch(one.sounds.begin(), one.sounds.end(),
                                             other.sounds.begin(), other.sounds.end());
    const int first = here == one.sounds.end() ? never : here->first;
    const int second = there == other.sounds.end() ? never : there->first;
    return std::min(first, second);
}
