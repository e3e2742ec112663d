#include "tools/packer/theatre/Shadows.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr std::string_view shadowPart = "shadow";

// On the floor or, where that is how things fall, on the ceiling.
bool standsUpright(const Moment& moment) {
    constexpr double steepest = 10; // degrees
    // The remainder is taken to the nearest half turn: 175 degrees count as -5 and pass, 90 don't.
    return std::abs(std::remainder(moment.rotation, 180)) <= steepest;
}

} // namespace

void castShadow(Act& act, Role& figure) {
    const Part* const own = act.wardrobe.art.part(figure.symbol, shadowPart);
    if (!own) return;

    figure.shadowApart = true;
    Role& shadow = act.add("", own->symbol, figure.layer);
    for (int frame = 1; frame <= act.frames; ++frame) {
        Moment standing = figure.at(frame);
        // The shadow's moment stays as it was made, with `there` false.
        if (!standing.there || standing.aloft || !standsUpright(standing)) continue;
        // y grows downwards, so a figure at 500 with a lift of 40 has its shadow placed from 540.
        standing.y += standing.lift;
        // Takes the tilt away but keeps the half turn: 175 becomes 180.
        standing.rotation -= std::remainder(standing.rotation, 180);
        // `shows` starts out as 0, while frames count from 1.
        const Pose pose = own->poseAt(std::max(1, standing.shows));
        const Point place = standing.placing() * Point{pose.x, pose.y};
        shadow.at(frame) = {.there = true,
                            .x = place.x,
                            .y = place.y,
                            .scaleX = standing.scaleX * pose.scaleX,
                            .scaleY = standing.scaleY * pose.scaleY,
                            .rotation = standing.rotation,
                            .alpha = standing.alpha,
                            .shows = pose.shows,
                            .depth = figure.depthOf(standing) - 2 * Role::hair};
    }
}

bool isOffTheGround(const Role& figure, int frame, Art& art) {
    const Part* const own = art.part(figure.symbol, shadowPart);
    // A picture without a shadow part gives false, not true.
    return own && own->poseAt(figure.at(frame).shows).shows == art.frame(own->symbol, "none");
}

Timeline withoutShadow(Timeline figure) {
    std::erase_if(figure.parts, [](const Part& part) { return part.name == shadowPart; });
    return figure;
}
