/*
 * Sets the picture of a figure's head apart from the move that its body makes. `feel` turns a mood
 * into a label of the head's symbol and notes that frame in the moments of a role, while
 * `withFace` writes a given frame into the poses of a timeline. Both find the head by its part
 * name.
 */
#include "tools/packer/theatre/Faces.h"

#include <algorithm>

namespace {

constexpr std::string_view headPart = "head";

// A head has fewer faces than there are moods.
std::string_view labelFor(std::string_view mood) {
    static const std::map<std::string_view, std::string_view> akin = {
        {"laughing", "happy"},    {"love", "happy"},       {"relieved", "happy"},
        {"hungry", "happy"},      {"surprised", "scared"}, {"alarm", "scared"},
        {"yelling", "scared"},    {"cold", "worried"},     {"hot", "worried"},
        {"exhausted", "worried"}, {"dizzy", "hurt"},       {"sick", "hurt"},
        {"furious", "angry"},     {"crying", "sad"},       {"thinking", "puzzled"},
        {"question", "puzzled"},  {"sleepy", "asleep"},
    };
    // A mood outside the table is its own label, so "happy" stays "happy".
    const auto found = akin.find(mood);
    return found == akin.end() ? mood : found->second;
}

} // namespace

void feel(Role& figure, std::string_view mood, int from, int to, Art& art) {
    const Part* const head = art.part(figure.symbol, headPart);
    if (const auto face = head ? art.frame(head->symbol, labelFor(mood)) : std::nullopt)
        figure.during(from, to, [&](Moment& moment, double) { moment.face = *face; });
}

Timeline withFace(Timeline figure, int face) {
    // Only for a figure that has a head part, as the search result is used unchecked. The caller's
    // timeline stays as it was, since this one is a copy.
    for (Pose& pose : std::ranges::find(figure.parts, headPart, &Part::name)->poses)
        pose.shows = face;
    return figure;
}
