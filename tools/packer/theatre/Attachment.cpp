#include "tools/packer/theatre/Attachment.h"

#include "tools/packer/Stage.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

// A bubble that would go over the stage's upper edge hangs lower, beside who speaks; one that would
// go over its right edge opens to the left. Who has left the stage can still be heard at its edge.
void keepInSight(Moment& bubble, const Rect& area) {
    constexpr double edge = 10; // where no bubble goes
    if (const double missing = edge - area.y - bubble.y; missing > 0) {
        bubble.x += missing / 2;
        bubble.y += missing;
    }
    bubble.y = std::min(bubble.y, stageHeight - edge - area.bottom());
    bubble.x = std::clamp(bubble.x, edge - area.x, stageWidth - edge + area.x);
    if (bubble.x + area.right() > stageWidth) bubble.scaleX *= -1;
}

} // namespace

void Attachment::keep(Art& art) const {
    for (int frame = from; frame <= std::min(to, follower->frames()); ++frame) {
        const Moment& leading = leader->at(frame);
        Moment& moment = follower->at(frame);
        const bool there = moment.there && leading.there;
        if (alike)
            copy(moment, leading);
        else
            hold(moment, leading, art);
        moment.there = there;
    }
}

void Attachment::copy(Moment& moment, const Moment& leading) const {
    moment = leading;
    moment.x += dx;
    moment.y += dy;
}

void Attachment::hold(Moment& moment, const Moment& leading, Art& art) const {
    const Pose held =
        mark.empty() ? Pose{} : art.mark(leader->symbol, mark, std::max(1, leading.shows));
    const double x = (held.x + dx) * leading.scaleX, y = (held.y + dy) * leading.scaleY;
    const double turned = leading.rotation * std::numbers::pi / 180;
    moment.x = leading.x + x * std::cos(turned) - y * std::sin(turned);
    moment.y = leading.y + x * std::sin(turned) + y * std::cos(turned);
    if (follower->layer == Role::bubbles)
        keepInSight(moment, art.bounds(follower->symbol));
    else
        moment.rotation += leading.rotation;
}
