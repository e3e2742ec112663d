/*
 * Works out how each joint stands in one frame of a move and strings these frames into a timeline.
 * Stances are in the plan's own units, with turns counted from the drawing as it is and not from
 * the parent; only pose() and moves() apply the scale. Keys are blended into stances, limbs with a
 * placed end are bent to reach it, and the remaining joints then follow their parents. Frames
 * count from 1 in a move as in the timeline, and moveAt() leads from one to the other.
 */
#include "tools/packer/art/Puppet.h"

#include "tools/packer/art/KeyPoses.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numbers>
#include <optional>
#include <utility>

namespace {

using Stance = PuppetPlan::Stance;

constexpr double degree = std::numbers::pi / 180;

// A point that is pinned to a part, as the part is turned.
Point turned(const Point& point, double degrees) {
    return Matrix::placing(0, 0, 1, 1, degrees) * point;
}

double angleOf(const Point& way) {
    return std::atan2(way.y, way.x) / degree;
}

// The slope in a key between two others: none where the movement turns back, and never so steep
// that it would overshoot. What stands still between two keys so stands quite still.
double slope(double before, double after) {
    // The harmonic mean leans towards the gentler side: 2 and 6 give 3, not 4. The test also rules
    // out a sum of zero, as slopes of the same sign can't cancel out.
    return before * after <= 0 ? 0 : 2 * before * after / (before + after);
}

// A cubic through both values with the given slopes. They are changes per frame, so the span turns
// them into changes per t. With both at 0, the way from 0 to 10 is at about 1.6 for t = 0.25 and
// at 5 halfway.
double between(double from, double to, double slopeFrom, double slopeTo, double span, double t) {
    const double u = 1 - t;
    return from * u * u * (1 + 2 * t) + to * t * t * (1 + 2 * u) + slopeFrom * span * t * u * u -
           slopeTo * span * t * t * u;
}

// How two parts must be turned so that the end of the second comes to a place, seen from where the
// first is pinned. A place too far away is reached for with both of them straight.
std::pair<double, double> bend(const Point& first, const Point& second, const Point& place,
                               int direction) {
    const double a = std::hypot(first.x, first.y), b = std::hypot(second.x, second.y);
    // Staying 0.01 inside both limits keeps the three lengths a triangle, so that neither acos
    // below gets a number beyond 1 or -1, and c isn't 0 when both parts are equally long.
    const double c = std::clamp(std::hypot(place.x, place.y), std::abs(a - b) + 0.01, a + b - 0.01);
    const double way = angleOf(place);
    const double atFirst = std::acos((a * a + c * c - b * b) / (2 * a * c)) / degree;
    const double atPlace = std::acos((b * b + c * c - a * a) / (2 * b * c)) / degree;
    // Both turns are absolute; the second isn't counted from the first. For two parts 100 long
    // that hang straight down and a place 100 below, both angles are 60 degrees, and direction 1
    // gives -60 and 60.
    return {way - direction * atFirst - angleOf(first),
            way + direction * atPlace - angleOf(second)};
}

bool near(const Pose& a, const Pose& b) {
    return std::abs(a.x - b.x) < 0.3 && std::abs(a.y - b.y) < 0.3 &&
           std::abs(a.rotation - b.rotation) < 0.2 && a.shows == b.shows;
}

// How a track has a part stand in a frame. Places on the ground fall back behind a figure that is
// carried on by so much in a round of the move.
Stance along(const PuppetPlan::Track& track, const Move& move, double carries, int frame) {
    std::vector<PuppetPlan::Key> keys;
    // A loop gets copies of its keys a round earlier and a round later, so that its frames have
    // keys on both sides and the movement runs on across the seam.
    for (int round = move.loops ? -1 : 0; round <= (move.loops ? 1 : 0); ++round)
        for (PuppetPlan::Key key : track.keys) {
            key.frame += round * move.to;
            key.stance.x += round * carries;
            keys.push_back(key);
        }
    const auto later = std::ranges::upper_bound(keys, frame, {}, &PuppetPlan::Key::frame);
    // The last key at or before the frame. Ahead of the first key both iterators are the same and
    // its stance holds, as the last one's does after the end. The track needs at least one key.
    const auto from = later == keys.begin() ? later : later - 1;
    Stance stance = from->stance;
    if (from != later && later != keys.end()) {
        const double span = later->frame - from->frame, t = (frame - from->frame) / span;
        for (double Stance::*number : {&Stance::x, &Stance::y, &Stance::turn}) {
            const auto steepness = [&](auto a, auto b) {
                return (b->stance.*number - a->stance.*number) / (b->frame - a->frame);
            };
            const double here = steepness(from, later);
            // Without a neighbour beyond, the movement starts or ends with slope 0.
            const double start = from == keys.begin() ? 0 : slope(steepness(from - 1, from), here);
            const double end =
                later + 1 == keys.end() ? 0 : slope(here, steepness(later, later + 1));
            stance.*number =
                between(from->stance.*number, later->stance.*number, start, end, span, t);
        }
    }
    // With carries 220 in 24 frames, frame 13 is shifted by 110: a foot with x 60 in frames 1 and
    // 13 stays put on the ground, yet goes from 60 to -50 as seen from the figure.
    stance.x -= carries * (frame - 1) / move.to;
    return stance;
}

} // namespace

std::vector<Move> Puppet::moves() const {
    std::vector<Move> moves;
    int before = 0;
    for (const MovePlan& movePlan : drawn.movePlans) {
        moves.push_back(movePlan.move);
        // A plan counts each move from 1, so the frames of the moves before it are added: 10
        // frames after a move of 24 end at 34.
        moves.back().from += before;
        moves.back().to += before;
        moves.back().carries *= drawn.scale;
        before += movePlan.move.to;
    }
    return moves;
}

// The tracks of a limb belong together: when a move turns its upper parts, the place that the rest
// gives to its end no longer counts.
const Puppet::Track* Puppet::trackOf(const MovePlan& movePlan, int joint) const {
    // A track that only chooses pictures has no keys and leaves the stance to the rest.
    if (const auto own = movePlan.tracks.find(joint);
        own != movePlan.tracks.end() && !own->second.keys.empty())
        return &own->second;
    const auto usual = drawn.rest.find(joint);
    if (usual == drawn.rest.end()) return nullptr;
    const int parent = drawn.joints[joint].parent;
    const bool moved =
        usual->second.placed && parent >= 0 &&
        (movePlan.tracks.contains(parent) || movePlan.tracks.contains(drawn.joints[parent].parent));
    return moved ? nullptr : &usual->second;
}

std::vector<Puppet::Stance> Puppet::stances(const MovePlan& movePlan, int frame) const {
    const auto& joints = drawn.joints;
    const int count = int(joints.size());
    std::vector<std::optional<double>> facing(count); // turned by where its limb has to reach
    std::vector<Stance> all(count);
    std::vector<bool> done(count);

    // Works out a joint after its parent and remembers it, so joints may come in any order. The
    // references it returns hold because the vector never grows.
    const std::function<const Stance&(int)> stance = [&](int joint) -> const Stance& {
        if (done[joint]) return all[joint];
        done[joint] = true;
        const Track* track = trackOf(movePlan, joint);
        const int parent = joints[joint].parent;
        if (parent < 0)
            return all[joint] = track ? along(*track, movePlan.move, 0, frame) : Stance{};
        const Stance& above = stance(parent);
        const Point pin = turned(joints[joint].at, above.turn);
        all[joint] = {above.x + pin.x, above.y + pin.y, above.turn};
        // The turn of a reaching limb is absolute and replaces the parent's, while a key's degrees
        // are added to it.
        if (facing[joint])
            all[joint].turn = *facing[joint];
        else if (track)
            all[joint].turn += along(*track, movePlan.move, 0, frame).turn;
        return all[joint];
    };

    for (int end = 0; end < count; ++end) {
        const Track* track = trackOf(movePlan, end);
        if (!track || !track->placed || joints[end].parent < 0) continue;
        const int lower = joints[end].parent, upper = joints[lower].parent;
        const Stance target = along(*track, movePlan.move, movePlan.move.carries, frame);
        // This settles where the limb is pinned; only then is the upper turn overwritten. The
        // lower part and the end must be worked out later, as that is when their facing is read.
        const Stance& top = stance(upper);
        const auto [first, second] =
            bend(joints[lower].at, joints[end].at, {target.x - top.x, target.y - top.y},
                 joints[lower].bends);
        all[upper].turn = first;
        facing[lower] = second;
        facing[end] = target.turn;
    }
    for (int joint = 0; joint < count; ++joint) stance(joint);
    return all;
}

// The frame of its picture that a part shows.
int Puppet::shows(const MovePlan& movePlan, int joint, int frame) const {
    int shown = 1;
    // The move's pictures come second and so override those of the rest, from their first frame
    // on.
    for (const PuppetPlan::Tracks* tracks : {&drawn.rest, &movePlan.tracks})
        if (const auto track = tracks->find(joint); track != tracks->end())
            for (const auto& [from, picture] : track->second.shows)
                if (from <= frame) shown = picture;
    return shown;
}

std::pair<const Puppet::MovePlan&, int> Puppet::moveAt(int frame) const {
    auto movePlan = drawn.movePlans.begin();
    // After moves of 24 and 10 frames, 30 is frame 6 of the second. Frames past the end stay with
    // the last move; there must be at least one.
    while (frame > movePlan->move.to && movePlan + 1 != drawn.movePlans.end())
        frame -= movePlan++->move.to;
    return {*movePlan, frame};
}

Timeline Puppet::timeline() const {
    Timeline timeline;
    const auto& joints = drawn.joints;
    for (const PuppetPlan::Joint& joint : joints)
        timeline.parts.push_back({joint.name, joint.symbol});
    std::vector<std::vector<Pose>> poses(joints.size());
    int frame = 0;
    for (const MovePlan& movePlan : drawn.movePlans) {
        timeline.labels.push_back({movePlan.move.name, frame + 1});
        for (int at = 1; at <= movePlan.move.to; ++at) {
            ++frame;
            const std::vector<Stance> all = stances(movePlan, at);
            for (int joint = 0; joint < int(joints.size()); ++joint)
                poses[joint].push_back(pose(all[joint], frame, shows(movePlan, joint, at)));
        }
    }
    timeline.frames = frame;
    for (std::size_t joint = 0; joint < joints.size(); ++joint) {
        timeline.parts[joint].to = frame;
        timeline.parts[joint].poses = keyPoses(poses[joint], near);
    }
    return timeline;
}

Pose Puppet::pose(const Stance& stance, int frame, int shows) const {
    Pose pose;
    pose.frame = frame;
    pose.x = drawn.scale * stance.x;
    pose.y = drawn.scale * stance.y;
    pose.scaleX = pose.scaleY = drawn.scale;
    pose.rotation = stance.turn;
    pose.shows = shows;
    return pose;
}

Pose Puppet::mark(std::string_view name, int frame) const {
    const auto found = drawn.marks.find(name);
    if (found == drawn.marks.end()) return {};
    const auto [movePlan, at] = moveAt(frame);
    Stance stance = stances(movePlan, at)[found->second.joint];
    const Point place = turned(found->second.at, stance.turn);
    stance.x += place.x;
    stance.y += place.y;
    return pose(stance, frame, 0);
}
