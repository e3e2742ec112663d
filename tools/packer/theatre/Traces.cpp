/*
 * Follows the middle of the maker's box from frame to frame and adds a nameless role to the act
 * for each picture on the way. The maker is held by reference meanwhile, so adding roles must not
 * move those that exist.
 */
#include "tools/packer/theatre/Traces.h"

#include <cmath>

void lay(Act& act, const Trace& trace) {
    constexpr double apart = 50; // units
    const Role& maker = *trace.maker;
    double ahead = apart; // how far it still is to the next picture
    for (int frame = trace.from; frame <= act.frames; ++frame) {
        const Rect before = act.boxOf(maker, frame - 1), now = act.boxOf(maker, frame);
        if (before.empty() || now.empty()) continue;
        const Point from{before.x + before.width / 2, before.y + before.height / 2};
        const Point to{now.x + now.width / 2, now.y + now.height / 2};
        const double length = std::hypot(to.x - from.x, to.y - from.y);
        // What is left of a stretch carries over: after 120 units with pictures at 50 and 100, the
        // next one comes 30 units into the following frame's way. The rest stays above 0, so a
        // maker that stands still never leads to a division by 0.
        for (; ahead <= length; ahead += apart) {
            const Moment lying{.there = true,
                               .x = std::lerp(from.x, to.x, ahead / length),
                               .y = std::lerp(from.y, to.y, ahead / length),
                               .depth = maker.depthOf(maker.at(frame)) - 20 * Role::hair};
            Role& picture = act.add("", trace.picture, maker.layer);
            picture.from(frame, [&](Moment& moment) { moment = lying; });
            // With 0 frames to last, the picture stays.
            if (!trace.lasts) continue;
            picture.during(frame, frame + trace.lasts - 1,
                           [](Moment& moment, double way) { moment.alpha = 1 - way * way; });
            picture.from(frame + trace.lasts, [](Moment& moment) { moment.there = false; });
        }
        ahead -= length;
    }
}
