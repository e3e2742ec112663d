#include "tools/packer/art/KeyPoses.h"

#include <algorithm>

std::vector<Pose> keyPoses(const std::vector<Pose>& all,
                           const std::function<bool(const Pose&, const Pose&)>& alike) {
    // Whether a steady glide between the two shows what lies between them.
    const auto isStraight = [&](std::size_t from, std::size_t to) {
        const Part glide{.poses = {all[from], all[to]}};
        return std::all_of(all.begin() + from + 1, all.begin() + to,
                           [&](const Pose& pose) { return alike(glide.poseAt(pose.frame), pose); });
    };
    std::vector<Pose> keys = {all.front()};
    for (std::size_t from = 0; from + 1 < all.size();) {
        std::size_t to = from + 1;
        while (to + 1 < all.size() && isStraight(from, to + 1)) ++to;
        keys.push_back(all[to]);
        from = to;
    }
    // What rests to the end needs no last pose.
    while (keys.size() > 1 && alike(keys.back(), keys[keys.size() - 2])) keys.pop_back();
    return keys;
}
