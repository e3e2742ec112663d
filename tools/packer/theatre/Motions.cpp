/*
 * Writes the places and pictures of roles into their moments, frame by frame. Most motions read
 * where the role is, then change everything from there to the end of the clip, so they have to be
 * called in the order of time: a later one overwrites what an earlier one left behind. walk and
 * glide note in `settled` when the way ends, and arrive looks for steps after that frame. arrive
 * rests on walk, and glideThrough and fly bend the straight way of glide.
 */
#include "tools/packer/theatre/Motions.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr double stride = 160;  // how far a walk carries whose recipe doesn't say
constexpr double strolling = 9; // units a frame, for who is only told where to go
constexpr double running = 15;  // units a frame from which a figure runs
constexpr int soundOfAStep = 7; // frames before and after a step in which the feet move

// A step in frame 50 is heard from 43 to 57.
bool isHeard(const Role& role, int frame) {
    return std::ranges::any_of(role.steps,
                               [&](int step) { return std::abs(step - frame) <= soundOfAStep; });
}

// Climbs when the way is more upright than level. Whoever lacks the gait walks, and a thing
// without a walk gets null and moves without changing its picture.
const Move* gaitFor(const Role& role, const Point& way, double pace) {
    const bool upright = std::abs(way.y) > std::abs(way.x);
    const Move* const gait = role.move(upright ? "climb" : pace > running ? "run" : "walk");
    return gait ? gait : role.move("walk");
}

} // namespace

// Fills the clip to its end, then lets the following move overwrite the rest. A move of 20 frames
// from frame 10 on shows until 29, and standing begins in 30. This goes on until a move loops or
// the clip is over.
void play(Role& role, int frame, const Move& move) {
    for (int next = frame; next <= role.frames(); ++next)
        role.at(next).shows = move.frameAfter(next - frame);
    const int end = frame + move.length();
    if (move.loops || end > role.frames()) return;
    if (const Move* then = role.move(move.name == "fall" ? "lie" : "stand")) play(role, end, *then);
}

void rest(Role& role, int frame) {
    if (const Move* stand = role.move("stand")) play(role, frame, *stand);
}

void walk(Role& role, const std::vector<int>& when, const Point& target) {
    if (when.empty()) return;
    // Who has just been put somewhere starts from there.
    const bool justPut = role.settled == when.front();
    // The first step already moves the role, so the way starts a frame earlier. For who was put
    // there in that very frame, the one before still has the old place.
    const Moment start = role.at(justPut ? when.front() : when.front() - 1);
    const Point way{target.x - start.x, target.y - start.y};
    // The same way is longer for who has shorter legs.
    const double length = std::hypot(way.x, way.y) / std::max(0.1, std::abs(start.scaleY));
    const Move* const gait = gaitFor(role, way, length / when.size());
    const double round = gait && gait->carries > 0 ? gait->carries : stride;

    role.from(when.front(), [&](Moment& moment) { face(moment, way.x); });
    for (std::size_t step = 0; step < when.size(); ++step) {
        // Four frames lie at 1/4, 1/2, 3/4 and 1 of the way, so the last one is exactly at the
        // target.
        const double part = double(step + 1) / when.size();
        // The place holds until the next step, and after the last one to the end of the clip.
        const int next = step + 1 < when.size() ? when[step + 1] : role.frames() + 1;
        role.during(when[step], next - 1, [&](Moment& moment, double) {
            moment.x = start.x + way.x * part;
            moment.y = start.y + way.y * part;
            moment.aloft = false;
        });
        // Only where there is a gap. The rest runs on to the end, and later steps overwrite it.
        if (next > when[step] + 1) rest(role, when[step] + 1);
        if (!gait) continue;
        // The picture follows the way made, not the time, so that the feet don't slide. After 200
        // units with 160 a round the phase is 0.25, which is the sixth picture of a gait of 20.
        const double phase = std::fmod(length * part / round, 1);
        role.at(when[step]).shows = gait->from + int(phase * gait->length());
    }
    role.settled = when.back();
}

void arrive(Role& role, int frame, const Point& target) {
    constexpr int silently = 15; // frames that the way takes who can't be heard
    std::vector<int> when;
    for (int each = role.settled + 1; each <= frame; ++each)
        if (isHeard(role, each)) when.push_back(each);
    // Without a step to be heard the role sets out at frame - 15, or later if it has only just
    // settled. If it settled in this frame or after it, the list stays empty and walk does
    // nothing.
    if (when.empty())
        for (int each = std::max(role.settled + 1, frame - silently); each <= frame; ++each)
            when.push_back(each);
    walk(role, when, target);
}

void glide(Role& role, int frame, int length, const Point& target) {
    // A copy, because the next lines overwrite this very moment.
    const Moment start = role.at(frame);
    role.from(frame, [&](Moment& moment) {
        moment.x = target.x;
        moment.y = target.y;
    });
    role.during(frame, frame + length - 1, [&](Moment& moment, double way) {
        moment.x = std::lerp(start.x, target.x, way);
        moment.y = std::lerp(start.y, target.y, way);
        // Only a way that changes height leaves the ground, and it ends on it.
        moment.aloft = way < 1 && start.y != target.y;
    });
    role.settled = frame + length - 1;
}

// `places` must have at least one entry. The corners are read before glide changes the first
// frame.
void glideThrough(Role& role, int frame, int length, const std::vector<Point>& places) {
    std::vector<Point> corners{{role.at(frame).x, role.at(frame).y}};
    std::vector<double> gone{0}; // up to each corner
    for (const Point& place : places) {
        const Point last = corners.back();
        gone.push_back(gone.back() + std::hypot(place.x - last.x, place.y - last.y));
        corners.push_back(place);
    }
    // Sets the end, what follows it and `settled`; the straight way is then replaced.
    glide(role, frame, length, places.back());
    role.during(frame, frame + length - 1, [&](Moment& moment, double way) {
        const double far = way * gone.back();
        // Finds the first corner farther than the way made. With corners at 0, 300 and 400, 320
        // lies a fifth into the second leg. Two corners in one place are skipped, so the division
        // below never meets a leg of length 0. At the end no corner is left, and what glide has
        // set stays.
        const std::size_t next = std::ranges::upper_bound(gone, far) - gone.begin();
        if (next == gone.size()) return;
        const double part = (far - gone[next - 1]) / (gone[next] - gone[next - 1]);
        moment.x = std::lerp(corners[next - 1].x, corners[next].x, part);
        moment.y = std::lerp(corners[next - 1].y, corners[next].y, part);
        moment.aloft = true;
    });
}

void fall(Role& role, int frame, int length, double to) {
    const double from = role.at(frame).y;
    role.from(frame, [&](Moment& moment) { moment.y = to; });
    role.during(frame, frame + length - 1, [&](Moment& moment, double way) {
        // The square lets the fall gather speed: after half the time it has made a quarter of the
        // way.
        moment.y = std::lerp(from, to, way * way);
        moment.aloft = way < 1;
    });
}

void fly(Role& role, int frame, int length, const Point& target, std::optional<double> height) {
    // Must come before glide, which changes the place in `frame`. A flight over 400 units rises by
    // 160.
    const double rise = height.value_or(60 + std::abs(target.x - role.at(frame).x) / 4);
    role.from(frame, [](Moment& moment) { moment.there = true; });
    glide(role, frame, length, target);
    role.during(frame, frame + length - 1, [&](Moment& moment, double way) {
        // Heights count from the top, so rising is subtracting.
        moment.y -= rise * arc(way);
        moment.aloft = way < 1;
    });
}

// Call it once, when the places are final, since it adds to rotation and place. A thing drawn 100
// wide has a round of about 314 units, so 157 to the right turn it by 180 degrees. While it
// doesn't roll it keeps the angle that it has.
void roll(Role& role, const Rect& drawn) {
    const Point middle{drawn.x + drawn.width / 2, drawn.y + drawn.height / 2};
    double turned = 0, lastX = role.at(1).x;
    role.from(1, [&](Moment& moment) {
        const double round = std::numbers::pi * drawn.width * std::abs(moment.scaleX);
        if (moment.rolls && round > 0) turned += 360 * (moment.x - lastX) / round;
        // Taken before the shift below, which would otherwise count as way.
        lastX = moment.x;
        const Point before = moment.placing() * middle;
        moment.rotation += turned;
        const Point after = moment.placing() * middle;
        // Rotation goes round the picture's origin; the shift puts the middle back where it was.
        moment.x += before.x - after.x;
        moment.y += before.y - after.y;
    });
}

void holdOut(const Role& role, Moment& moment) {
    const Move* const move = role.moveAt(moment.shows);
    // Keeps the step within the move: the fifth picture of the one becomes the fifth of the other.
    // Without such a move nothing changes.
    if (const Move* holding = move ? role.move(move->name + "-holding") : nullptr)
        moment.shows = holding->frameAfter(moment.shows - move->from);
}

int framesFor(const Role& role, int frame, const Point& target) {
    const Moment& start = role.at(frame);
    // 450 units take 50 frames, and even no way at all takes one.
    return std::max(1, int(std::hypot(target.x - start.x, target.y - start.y) / strolling));
}

void scale(Moment& moment, double size) {
    moment.scaleX *= size;
    moment.scaleY *= size;
}

void face(Moment& moment, double direction) {
    // Changes the sign alone, so the size stays.
    if (direction != 0) moment.scaleX = std::copysign(moment.scaleX, direction);
}

double arc(double way) {
    return std::sin(way * std::numbers::pi);
}
