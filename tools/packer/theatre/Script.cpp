/*
 * Gathers the directions for one clip by frame, all within the constructor. `read` goes through
 * the clip's paragraphs and, by way of `readLine`, through those of the clips that it plays out,
 * each with its shift. `schedule` expands routines until only plain directions are left. `listen`
 * then matches the cues against the gestures, which therefore have to be complete by then.
 * Directions for the same frame stay in the order in which they were added.
 */
#include "tools/packer/theatre/Script.h"

#include "tools/packer/level/ClipKey.h"
#include "tools/packer/level/Numbers.h"

#include <algorithm>

namespace {

void replaceAll(std::string& word, const std::string& old, const std::string& fresh) {
    // Goes on behind what it has put in, or a value that contains the blank, such as "aa" for "a",
    // would be replaced without end.
    for (std::size_t at = 0; (at = word.find(old, at)) != word.npos; at += fresh.size())
        word.replace(at, old.size(), fresh);
}

// A blank is filled in wherever its letters occur, even inside a longer word, so its name has to
// be one that turns up nowhere else in the routine.
void fillIn(Direction& direction, const std::string& blank, const std::string& value) {
    replaceAll(direction.role, blank, value);
    replaceAll(direction.verb, blank, value);
    for (std::string& word : direction.words) replaceAll(word, blank, value);
    for (Condition& condition : direction.conditions)
        for (std::string& word : condition.words) replaceAll(word, blank, value);
}

// What "do cross floe" stands for.
std::vector<Direction> routineOf(const Direction& call, const Scene& scene) {
    const auto routine = std::ranges::find_if(scene.directions, [&](const DataNode& paragraph) {
        return paragraph.word(0) == "routine" && paragraph.word(1, "its name") == call.verb;
    });
    if (routine == scene.directions.end()) call.fail("a routine instead of " + call.verb);
    // The head is "routine", the name and the blanks. "routine cross what" has 3 words, and "do
    // cross floe" fits it with 2 + 1.
    const std::size_t head = routine->tokens().size();
    if (head != 2 + call.words.size()) call.fail("a word for each blank of " + call.verb);

    std::vector<Direction> directions = readDirections(*routine, head);
    for (Direction& direction : directions) {
        // The blanks are filled in one after the other, so a value that contains the name of a
        // later blank is changed again.
        for (std::size_t blank = 0; blank < call.words.size(); ++blank)
            fillIn(direction, routine->word(2 + blank), call.words[blank]);
        // A call with a delay of 5 makes a direction with a delay of 10 come after 15. The
        // conditions move along with it, and those of the call are put before the routine's own.
        direction.delay += call.delay;
        for (Condition& condition : direction.conditions) condition.delay += call.delay;
        direction.conditions.insert(direction.conditions.begin(), call.conditions.begin(),
                                    call.conditions.end());
    }
    return directions;
}

} // namespace

// The first gesture that fits an effect serves: the clip's own, then that of a clip which it plays
// out, then the level's, then those of all.
Script::Script(const ClipSheet& clip, const Scene& scene, const Storyboard& storyboard,
               const DataNode& shared)
    : scene(scene)
    , storyboard(storyboard)
    , begun{clip.key} {
    read(clip.key, 0);
    // Held back until now, so that the clip's own gestures come first even where their lines stand
    // below the clip that is played out.
    for (const auto& [line, shift] : borrowed) gestures.add(*line, shift);
    for (const DataNode& paragraph : scene.directions)
        if (paragraph.word(0) == "stage")
            for (const DataNode& line : paragraph.children()) gestures.add(line);
    for (const DataNode& line : shared.children()) gestures.add(line);
    listen(clip); // what is said of a frame comes before what can be heard in it
}

// The directions under `clip` lines that mean the key. Those of another clip come later by `shift`
// frames.
void Script::read(const std::string& key, int shift) {
    if (storyboard.knows(key)) walkThrough(key, shift);
    for (const DataNode& paragraph : scene.directions) {
        const auto& words = paragraph.tokens();
        const auto means = [&](const std::string& word) { return fits(word, key); };
        // One paragraph can serve several clips. Its first word is "clip" itself and is skipped.
        if (words[0] == "clip" && std::any_of(words.begin() + 1, words.end(), means))
            for (const DataNode& line : paragraph.children()) readLine(line, shift);
    }
}

void Script::readLine(const DataNode& line, int shift) {
    if (line.tokens().size() == 2 && line.word(1).starts_with('+')) {
        const std::string& other = line.word(0);
        // `begun` holds just the chain of clips that are open at the moment. The name is taken out
        // again afterwards, so a clip can be played out twice in a row, but not within itself.
        if (!begun.insert(other).second) line.fail("clips that aren't told each other in a circle");
        // Shifts add up: "+43" in a clip that itself comes 10 frames later gives 53.
        read(other, shift + readWhole(line, 1, 0, mostFrames, "frames such as +43"));
        begun.erase(other);
    } else if (line.isNumber(0)) {
        for (const Direction& direction : readDirections(line, 1))
            schedule(int(line.number(0)) + shift, direction);
    } else if (shift == 0) {
        gestures.add(line);
    } else {
        borrowed.emplace_back(&line, shift);
    }
}

void Script::schedule(int frame, const Direction& direction, int depth) {
    constexpr int deepest = 20;
    if (direction.role != "do") {
        // The delay is added only here, at the end of all routines.
        directions.emplace(frame + direction.delay, direction);
        return;
    }
    if (depth > deepest) direction.fail("routines that don't do each other in a circle");
    // Passes on the bare `frame`, because `routineOf` has already added the call's delay to each
    // direction. To add it here too would count it twice.
    for (const Direction& each : routineOf(direction, scene)) schedule(frame, each, depth + 1);
}

void Script::walkThrough(const std::string& key, int shift) {
    constexpr double besideThings = 150; // how far from a thing the hero stops
    const auto still = [](const DataNode& paragraph) {
        return paragraph.word(0) == "stage" && paragraph.has(1);
    };
    // A "stage" paragraph with a second word turns the whole walk off, for every clip of the
    // scene.
    if (std::ranges::any_of(scene.directions, still)) return;
    // A clip that is played out continues in the same clip, so the hero is placed only once.
    if (shift == 0) directions.emplace(1, Direction{"hero", "at", {}});
    const std::vector<int> arrivals = storyboard.arrivals(key);
    const Arrangement arrangement(scene, key);
    // The first arrival of 0 ends the walk, and later slots aren't looked at.
    for (std::size_t slot = 0; slot < arrivals.size() && arrivals[slot]; ++slot) {
        const auto& things = arrangement.thingsIn(slot);
        const SceneSlide& panel = scene.slides[slot];
        // In a panel at 600 that is 500 wide, the hero stops at 600 + 250 - 150 = 700 if it is
        // empty, and at 850 if its first thing is at 400.
        const double x =
            panel.x + (things.empty() ? panel.width / 2 : things.front().x) - besideThings;
        directions.emplace(arrivals[slot] + shift, Direction{"hero", "reach", {std::to_string(x)}});
    }
}

void Script::listen(const ClipSheet& clip) {
    std::map<std::string, std::vector<int>> heard; // in which frames
    for (const Cue& cue : clip.cues)
        for (const Command& command : cue.commands) {
            const std::string* const effect = effectOf(command);
            const std::string& name = effect ? *effect : command.name;
            // Noted before the gesture is looked up, so the list that `of` gets ends with the
            // present frame.
            heard[name].push_back(cue.frame);
            // A command that is no effect and has no gesture is passed over. Only effects are
            // listed as unexplained.
            if (const auto* gesture = gestures.of(name, heard[name]))
                for (const Direction& direction : *gesture) schedule(cue.frame, direction);
            else if (effect)
                unexplained.emplace_back(cue.frame, *effect);
        }
}
