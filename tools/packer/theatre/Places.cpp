/*
 * Reads the words of a direction as places on the stage in the task's frame. findSpot splits a
 * word into role and mark, readPlace adds a number or an offset along one axis, and targetOf puts
 * places, duration and height together. Words that can't be read end in the direction's own error.
 */
#include "tools/packer/theatre/Places.h"

namespace {

// Without a role when there is none of that name.
Spot findSpot(const std::string& word, const Task& task) {
    const std::size_t dot = std::min(word.find('.'), word.size());
    Spot spot{task.act.find(word.substr(0, dot), task.frame)};
    if (!spot.role || dot == word.size()) return spot;
    spot.mark = word.substr(dot + 1);
    // An unknown mark gives the same empty spot as an unknown role, so callers need only look at
    // the role.
    return task.act.wardrobe.art.hasMark(spot.role->symbol, spot.mark) ? spot : Spot{};
}

// Along one axis, which takes the offset.
struct Place {
    Point point;
    bool marked = false;
};

Place readPlace(const std::string& word, double Point::*axis, const Task& task) {
    Place place;
    // The whole word is tried first, so a role with a sign in its name is found before the word is
    // cut.
    Spot spot = findSpot(word, task);
    std::optional<double> number = 0;
    if (!spot.role) {
        // "ladder.top+40" is cut at its last sign into the spot and 40. A sign at the very
        // beginning belongs to a number, and without a role the whole word must be one.
        const std::size_t sign = std::min(word.find_last_of("+-"), word.size());
        if (sign > 0) spot = findSpot(word.substr(0, sign), task);
        number = toNumber(spot.role ? word.substr(sign) : word);
    }
    if (!number) task.direction.fail("a place instead of \"" + word + "\"");
    if (spot.role) place = {task.act.placeOf(spot, task.frame), !spot.mark.empty()};
    place.point.*axis += *number;
    return place;
}

} // namespace

Target targetOf(const Task& task, std::size_t first) {
    const auto& words = task.direction.words;
    std::size_t next = first;
    const auto atPlace = [&] {
        return next < words.size() && words[next] != "in" && words[next] != "high";
    };
    const auto take = [&](const char* word) {
        if (next + 1 >= words.size() || words[next] != word) return false;
        // Steps over the word and its value, which is then at next - 1: in "900 in 20", 20 has
        // index 2.
        next += 2;
        return true;
    };

    const Moment& start = task.role.at(task.frame);
    Target target{{start.x, start.y}};
    if (atPlace()) {
        const Place place = readPlace(words[next++], &Point::x, task);
        target.x = place.point.x;
        // A role without a mark gives only the x, and who is sent there keeps his own height.
        if (place.marked) target.y = place.point.y;
    }
    if (atPlace()) target.y = readHeight(words[next++], task);
    // At least 1, as 0 stands for a direction that names no duration.
    if (take("in")) target.frames = std::max(1, int(task.direction.number(next - 1, 0)));
    if (take("high")) target.high = task.direction.number(next - 1, 0);
    // The order is fixed: "high 200 in 12" leaves words over and fails.
    if (next < words.size()) task.direction.fail("in and a number of frames");
    return target;
}

double readHeight(const std::string& word, const Task& task) {
    return readPlace(word, &Point::y, task).point.y;
}

Spot readSpot(const std::string& word, const Task& task) {
    const Spot spot = findSpot(word, task);
    if (!spot.role) task.direction.fail("a role or one of its marks instead of " + word);
    return spot;
}
