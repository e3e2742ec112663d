/*
 * Works out how a part stands in a frame: it finds the poses on both sides, bends the share of the
 * way by the earlier one's glide and mixes their measures.
 */
#include "stage/Timeline.h"

#include <algorithm>
#include <cmath>

namespace {

float curve(Glide glide, float t) {
    switch (glide) {
    case Glide::Steady:
        return t;
    case Glide::Soft:
        return t * t * (3 - 2 * t);
    case Glide::Speeding:
        return t * t;
    case Glide::Slowing:
        return t * (2 - t);
    case Glide::Jump:
        return 0;
    }
    return t;
}

} // namespace

Pose Part::poseAt(int frame) const {
    // The first pose after the frame. With poses at 1 and 11, frame 6 is halfway, and Speeding
    // makes 0.25 of that 0.5.
    const auto later = std::ranges::upper_bound(poses, frame, {}, &Pose::frame);
    if (later == poses.begin()) return poses.front();
    const Pose& from = *(later - 1);
    if (later == poses.end() || from.glide == Glide::Jump || from.frame == frame) return from;

    const Pose& to = *later;
    const float t = curve(from.glide, float(frame - from.frame) / float(to.frame - from.frame));
    Pose pose = from;
    const auto move = [t](float& measure, float end) { measure = std::lerp(measure, end, t); };
    move(pose.x, to.x);
    move(pose.y, to.y);
    move(pose.z, to.z);
    move(pose.scaleX, to.scaleX);
    move(pose.scaleY, to.scaleY);
    move(pose.rotation, to.rotation);
    move(pose.alpha, to.alpha);
    // A 0 is no frame number to glide from or to, so the earlier pose's value stays.
    if (from.shows > 0 && to.shows > 0)
        pose.shows = int(std::lround(std::lerp(float(from.shows), float(to.shows), t)));
    return pose;
}
