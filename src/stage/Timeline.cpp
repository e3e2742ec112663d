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

Pose Timeline::poseAt(const Part& part, int frame) {
    const auto later =
        std::upper_bound(part.poses.begin(), part.poses.end(), frame,
                         [](int frame, const Pose& pose) { return frame < pose.frame; });
    if (later == part.poses.begin()) return part.poses.front();
    const Pose& from = *(later - 1);
    if (later == part.poses.end() || from.glide == Glide::Jump || from.frame == frame) return from;

    const Pose& to = *later;
    const float t = curve(from.glide, float(frame - from.frame) / float(to.frame - from.frame));
    Pose pose = from;
    pose.x = std::lerp(from.x, to.x, t);
    pose.y = std::lerp(from.y, to.y, t);
    pose.scaleX = std::lerp(from.scaleX, to.scaleX, t);
    pose.scaleY = std::lerp(from.scaleY, to.scaleY, t);
    pose.rotation = std::lerp(from.rotation, to.rotation, t);
    pose.alpha = std::lerp(from.alpha, to.alpha, t);
    if (from.shows > 0 && to.shows > 0)
        pose.shows = int(std::lround(std::lerp(float(from.shows), float(to.shows), t)));
    return pose;
}
