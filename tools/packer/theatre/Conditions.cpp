/*
 * Tests the conditions of a direction one after the other, and a single one that fails is enough
 * for a no. conditionsHold works out the frame that each condition looks at, isSo picks the test
 * by the number of words, and shows compares what the role's picture is at with its moves or
 * labels. The answer depends on how the act stands at the time of the call.
 */
#include "tools/packer/theatre/Conditions.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double nearby = 227;

// A label holds until the next one.
bool shows(const Role& role, const std::string& label, int frame, Art& art) {
    // A picture number below 1 counts as the first frame. A move of that name goes before a label.
    const int shown = std::max(1, role.at(frame).shows);
    if (const Move* move = role.move(label)) return shown >= move->from && shown <= move->to;
    const Timeline* const timeline = art.timeline(role.symbol);
    if (!timeline) return false;
    // The labels must be sorted by frame. With labels at 1, 10 and 20 and frame 14 shown, `later`
    // is the one at 20, so the one at 10 holds; before the first label none does.
    const auto later = std::ranges::upper_bound(timeline->labels, shown, {}, &Label::frame);
    return later != timeline->labels.begin() && std::prev(later)->name == label;
}

bool isSo(Act& act, const std::vector<std::string>& words, int frame, const Direction& direction) {
    const Role* const role = act.find(words[0], frame);
    // Who is missing makes the condition false rather than an error, so "unless key" holds without
    // a key.
    if (!role || !act.seen(*role, frame).there) return false;
    if (words.size() == 1) return true;
    if (words.size() == 2) return shows(*role, words[1], frame, act.wardrobe.art);
    if (words[1] == "is") return role->name == words[2];
    const Role* const other = act.find(words[2], frame);
    if (words[1] == "by") return other && act.keepsTo(*role, *other, frame);
    if (words[1] != "near") direction.fail("is, by or near instead of " + words[1]);
    return other && std::abs(act.seen(*role, frame).x - act.seen(*other, frame).x) < nearby;
}

} // namespace

bool conditionsHold(Act& act, const Direction& direction, int frame) {
    return std::ranges::all_of(direction.conditions, [&](const Condition& condition) {
        // Taking the direction's own delay away gives the frame from which all delays count. A
        // direction due in 112 with delay 12 counts from 100, so a condition with delay 5 looks at
        // frame 104.
        const int before = frame - direction.delay + condition.delay - 1;
        return isSo(act, condition.words, before, direction) == condition.wanted;
    });
}
