/*
 * Finds the arrangements that win a level by trying them all, without playing the game. `Search`
 * reads the level's clips from its package and goes from situation to situation: an arrangement
 * picks a clip, and the commands in the clip's cues say what comes of it. The situations are taken
 * in the order in which they were found, so the first end that turns up is reached with the fewest
 * plays. The way there is then read backwards from step to step.
 */
#include "story/Answer.h"

#include "device/Files.h"

#include <algorithm>
#include <numeric>

namespace {

using Arrangement = LevelScene::Arrangement;

// How far a player has come in a level.
struct Situation {
    std::uint32_t playsWon = 0;
    std::uint32_t state = 1; // in which the next play begins
    bool extraFound = false;
    std::vector<std::vector<std::uint32_t>> optionStates; // of each slide

    // Lets `tryOut` see that a situation has been reached before.
    bool operator==(const Situation&) const = default;
};

// One of the situations that a player can get into, and how.
struct Step {
    Situation situation;
    // An index and not a pointer, because `steps` grows and may move.
    std::size_t before; // the step that led to it
    Arrangement arrangement;
};

class Search {
public:
    Search(const Level& level, const Slides& slides, std::uint32_t lastState)
        : level(level)
        , slides(slides)
        , lastState(lastState) {
        const auto file = installDirectory() / "assets/levels" / (level.codename + ".pack");
        for (auto& [name, definition] : readPackage(readFile(file), level.codename).definitions)
            if (const auto* clip = std::get_if<std::shared_ptr<const Timeline>>(&definition))
                clips.emplace(name, *clip);
        // Every option of every slide begins in state 1.
        for (const auto& slide : slides) start.optionStates.emplace_back(slide->options.size(), 1);
    }

    std::vector<Arrangement> answer() {
        steps.push_back({start});
        // `steps` is both the queue and the record of the way; `tryEverything` appends to it while
        // this loop runs, so its size is read anew each time.
        for (std::size_t step = 0; step < steps.size(); ++step) {
            if (isEnd(steps[step].situation)) return wayTo(step);
            if (steps[step].situation.playsWon < level.numPlays) tryEverything(step);
        }
        // Empty when no arrangement leads to an end.
        return {};
    }

private:
    // An extra has to be found only if the level has one, and a `lastState` of 0 accepts any
    // state.
    bool isEnd(const Situation& situation) const {
        return situation.playsWon == level.numPlays && (situation.extraFound || level.extra == 0) &&
               (situation.state == lastState || lastState == 0);
    }

    std::vector<Arrangement> wayTo(std::size_t step) const {
        std::vector<Arrangement> way;
        // Step 0 is the beginning and has no arrangement, so the walk stops before it.
        for (; step > 0; step = steps[step].before) way.push_back(steps[step].arrangement);
        std::ranges::reverse(way);
        return way;
    }

    // Every order of the slides with every choice of their options.
    void tryEverything(std::size_t step) {
        std::vector<std::uint32_t> slots(slides.size());
        // The slots must begin in ascending order, or `next_permutation` would miss some orders.
        std::iota(slots.begin(), slots.end(), 0);
        do {
            Arrangement arrangement;
            for (const std::uint32_t slot : slots) arrangement.push_back({0, slot});
            // In this kind of loop `continue` still goes through the condition, so the next order
            // is taken.
            if (!isAllowed(arrangement)) continue;
            do tryOut(arrangement, step);
            while (turnOn(arrangement));
        } while (std::ranges::next_permutation(slots).found);
    }

    bool isAllowed(const Arrangement& arrangement) const {
        return std::ranges::all_of(slides, [&](const auto& slide) {
            return !slide->fixedPosition || arrangement[slide->index].slot == slide->index;
        });
    }

    // To the next choice of options, as a counter goes on; false after the last one.
    bool turnOn(Arrangement& arrangement) const {
        // With 2 and 3 options the choices run 00, 10, 01, 11, 02, 12. After the last all are back
        // at 0.
        for (std::size_t i = 0; i < slides.size(); ++i) {
            if (++arrangement[i].option < std::int32_t(slides[i]->options.size())) return true;
            arrangement[i].option = 0;
        }
        return false;
    }

    void tryOut(const Arrangement& arrangement, std::size_t step) {
        const Timeline* const clip = clipOf(arrangement, steps[step].situation);
        // An arrangement that has no clip can't be played and leads nowhere.
        if (!clip) return;
        Situation next = situationAfter(*clip, steps[step].situation);
        // A situation found again is dropped, as the earlier way to it is no longer than this one.
        // This also keeps lost plays from going round in circles.
        if (std::ranges::find(steps, next, &Step::situation) == steps.end())
            steps.push_back({std::move(next), step, arrangement});
    }

    const Timeline* clipOf(const Arrangement& arrangement, const Situation& situation) const {
        Play play(situation.state, slides.size());
        for (std::size_t i = 0; i < slides.size(); ++i) {
            const auto [option, slot] = arrangement[i];
            play.addPlayableOptionAt(
                {slides[i]->id, slides[i]->options[option].id, situation.optionStates[i][option]},
                slot);
        }
        // The forms of the name are tried in the order of the list, and the first that has a clip
        // counts.
        for (const unsigned form : Play::CLIP_STRICT_MODES) {
            const auto clip = clips.find("Anm_" + level.codename + "_" + play.toStringStrict(form));
            if (clip != clips.end()) return clip->second.get();
        }
        return nullptr;
    }

    Situation situationAfter(const Timeline& clip, Situation situation) const {
        bool won = false;
        for (const Cue& cue : clip.cues) {
            for (const auto& [name, arguments] : cue.commands) {
                const auto number = [&](std::size_t index) {
                    return index < arguments.size() ? std::uint32_t(arguments[index].number()) : 0;
                };
                // Slides and options are counted from 1 in the clip: 2, 1, 3 puts the first option
                // of the second slide into state 3. `at` throws for one that doesn't exist.
                if (name == "setSlideOptionState")
                    situation.optionStates.at(number(0) - 1).at(number(1) - 1) = number(2);
                if (name == "extra") situation.extraFound = true;
                if (name != "goOn") continue;
                won = true;
                situation.state = number(0);
            }
        }
        if (won) {
            ++situation.playsWon;
            return situation;
        }
        // A lost play throws the player back to the start, with the plays won and the states of
        // the options undone; just the extra stays found.
        Situation again = start;
        again.extraFound = situation.extraFound;
        return again;
    }

    // Level and slides are held by reference and must outlive the search, as they do in
    // `findAnswer`.
    const Level& level;
    const Slides& slides;
    const std::uint32_t lastState;
    std::map<std::string, std::shared_ptr<const Timeline>> clips;
    Situation start;
    std::vector<Step> steps;
};

} // namespace

std::vector<Arrangement> findAnswer(const Level& level, const Slides& slides,
                                    std::uint32_t lastState) {
    return Search(level, slides, lastState).answer();
}
