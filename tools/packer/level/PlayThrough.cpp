/*
 * Finds the plays of a level by search. A Player takes one Situation at a time from `ahead`, fills
 * the slots recursively with slides and options, and hands each full play to the outcome. A clip
 * that leads on to another initial state yields a new Situation, which joins `ahead` unless it was
 * reached before.
 */
#include "tools/packer/level/PlayThrough.h"

#include <set>

namespace {

// What the plays that were won have made of a level.
struct Situation {
    std::uint32_t initialState = 1;
    std::vector<std::vector<std::uint32_t>> states; // of each slide's options

    // std::set needs this order to recognise a situation that was reached already.
    auto operator<=>(const Situation&) const = default;
};

Situation startOf(const Scene& scene) {
    Situation start;
    for (const SceneSlide& slide : scene.slides) start.states.emplace_back(slide.options.size(), 1);
    return start;
}

Situation situationAfter(const ClipSheet& clip, Situation situation) {
    // 0 stands for no way on, and it remains unless the last cue has a goOn with a number. A last
    // cue of setSlideOptionState(2, 1, 3) and goOn(2) puts 3 into states[1][0] and starts again
    // from initial state 2.
    situation.initialState = 0;
    for (const Command& command : clip.cues.back().commands) {
        const auto number = [&](std::size_t index) {
            return static_cast<std::uint32_t>(command.arguments.at(index).number());
        };
        if (command.name == "setSlideOptionState")
            situation.states.at(number(0) - 1).at(number(1) - 1) = number(2);
        if (command.name == "goOn" && !command.arguments.empty())
            situation.initialState = number(0);
    }
    return situation;
}

class Player {
public:
    Player(const Scene& scene, const Outcome& outcome)
        : scene(scene)
        , outcome(outcome)
        , reached{startOf(scene)}
        , ahead{startOf(scene)} {}

    void playAll() {
        while (!ahead.empty()) {
            situation = std::move(ahead.back());
            ahead.pop_back();
            play = Play(situation.initialState, scene.slides.size());
            placed.assign(scene.slides.size(), false);
            fill(0);
        }
    }

private:
    // Puts every slide that may stand there into the slot, with each of its options in turn.
    void fill(std::size_t slot) {
        if (slot == scene.slides.size()) return submit();
        for (std::size_t slide = 0; slide < scene.slides.size(); ++slide) {
            // A slide leaves its own slot only if neither it nor the slide that belongs to the
            // other slot is fixed. Of three slides with the second fixed, only the orders 1 2 3
            // and 3 2 1 remain.
            if (placed[slide] || (slide != slot && staysPut(slide, slot))) continue;
            placed[slide] = true;
            for (std::size_t option = 0; option < scene.slides[slide].options.size(); ++option) {
                // The play isn't cleared between attempts, so each call has to replace what stood
                // in the slot.
                play.addPlayableOptionAt({std::to_string(slide + 1), std::to_string(option + 1),
                                          situation.states[slide][option]},
                                         slot);
                fill(slot + 1);
            }
            placed[slide] = false;
        }
    }

    bool staysPut(std::size_t slide, std::size_t slot) const {
        return scene.slides[slide].fixed || scene.slides[slot].fixed;
    }

    void submit() {
        const ClipSheet* const clip = outcome(play);
        if (!clip) return;
        const Situation next = situationAfter(*clip, situation);
        const bool another =
            next.initialState > 0 && next.initialState <= scene.initialStates.size();
        // Each situation is queued once, which ends the search even when clips lead back to
        // earlier states.
        if (another && reached.insert(next).second) ahead.push_back(next);
    }

    const Scene& scene;
    const Outcome& outcome;
    std::set<Situation> reached;
    std::vector<Situation> ahead;
    Situation situation;
    Play play;
    std::vector<bool> placed;
};

} // namespace

void playThrough(const Scene& scene, const Outcome& outcome) {
    // Without slides, `fill` would submit an empty play at once.
    if (!scene.slides.empty()) Player(scene, outcome).playAll();
}
