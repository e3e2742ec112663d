/*
 * Keeps a role's state for each frame of a clip and boils it down to parts with key poses. Callers
 * change moments through `at`, `from` and `during`. At the end `parts` cuts the frames into
 * stretches with `inOnePart`, asks the caller for each stretch's symbol, and has `poses` thin out
 * its frames.
 */
#include "tools/packer/theatre/Role.h"

#include "tools/packer/art/KeyPoses.h"

#include <algorithm>
#include <cmath>

namespace {

Pose poseOf(const Moment& moment, int frame) {
    return {frame,
            static_cast<float>(moment.x),
            static_cast<float>(moment.y),
            static_cast<float>(moment.scaleX),
            static_cast<float>(moment.scaleY),
            static_cast<float>(moment.rotation),
            static_cast<float>(moment.alpha),
            moment.shows};
}

// Serves `keyPoses` as its measure of sameness. An x of 100 and one of 100.75 are alike, 100 and
// 101 aren't. `shows` has no leeway, since each number is another picture.
bool alike(const Pose& one, const Pose& other) {
    const auto near = [](float a, float b, float most) { return std::abs(a - b) <= most; };
    return near(one.x, other.x, 0.75f) && near(one.y, other.y, 0.75f) &&
           near(one.scaleX, other.scaleX, 0.01f) && near(one.scaleY, other.scaleY, 0.01f) &&
           near(one.rotation, other.rotation, 0.5f) && near(one.alpha, other.alpha, 0.004f) &&
           one.shows == other.shows;
}

} // namespace

Role::Role(std::string name, std::string symbol, int layer, int number, int frames,
           const std::vector<Move>& moves)
    : name(std::move(name))
    , symbol(std::move(symbol))
    , layer(layer)
    , number(number)
    , moves(moves)
    , moments(frames) {}

const Move* Role::move(std::string_view name) const {
    const auto found = std::ranges::find(moves, name, &Move::name);
    return found == moves.end() ? nullptr : &*found;
}

const Move* Role::moveAt(int shows) const {
    const auto found = std::ranges::find_if(
        moves, [&](const Move& move) { return shows >= move.from && shows <= move.to; });
    return found == moves.end() ? nullptr : &*found;
}

// A face of 0 means that the move's own face shows, so there is no need to tell the moves apart.
const Move* Role::moveWithOwnFace(const Moment& moment) const {
    return moment.face ? moveAt(moment.shows) : nullptr;
}

Moment& Role::at(int frame) {
    // Needs a clip of at least one frame. Frame 0 gives the first moment, and one past the end
    // gives the last.
    return moments[std::clamp(frame, 1, frames()) - 1];
}
const Moment& Role::at(int frame) const {
    return moments[std::clamp(frame, 1, frames()) - 1];
}

void Role::from(int frame, const std::function<void(Moment&)>& change) {
    // A start past the end changes nothing, whereas `at` alone would hold it to the last frame.
    for (frame = std::max(frame, 1); frame <= frames(); ++frame) change(at(frame));
}

void Role::during(int from, int to, const std::function<void(Moment&, double way)>& change) {
    // From 10 to 13, `way` is 0.25, 0.5, 0.75 and 1. It is reckoned on the whole stretch even
    // where the clip cuts it: from -1 to 2, frame 1 already has 0.75.
    for (int frame = std::max(from, 1); frame <= std::min(to, frames()); ++frame)
        change(at(frame), double(frame - from + 1) / (to - from + 1));
}

double Role::depthOf(const Moment& moment) const {
    constexpr double betweenRoles = 1e-3;
    // Number 5 in layer 2 stands at 2.005.
    return moment.depth.value_or(layer + number * betweenRoles);
}

std::multimap<double, Part> Role::parts(const SymbolOf& symbolOf) const {
    std::multimap<double, Part> parts;
    for (int from = 1; from <= frames(); ++from) {
        if (!at(from).there) continue;
        int to = from;
        while (to < frames() && inOnePart(at(from), at(to + 1))) ++to;
        parts.emplace(depthOf(at(from)),
                      Part{name, symbolOf(*this, at(from)), from, to, poses(from, to)});
        // The loop's own step then leads to the first frame after this part.
        from = to;
    }
    return parts;
}

bool Role::inOnePart(const Moment& one, const Moment& other) const {
    return one.there == other.there && one.depth == other.depth && one.face == other.face &&
           moveWithOwnFace(one) == moveWithOwnFace(other);
}

std::vector<Pose> Role::poses(int from, int to) const {
    std::vector<Pose> poses;
    for (int frame = from; frame <= to; ++frame) poses.push_back(poseOf(at(frame), frame));
    return keyPoses(poses, alike);
}
