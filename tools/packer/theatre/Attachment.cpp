#include "tools/packer/theatre/Attachment.h"

#include "tools/packer/theatre/Act.h"
#include "tools/packer/theatre/Motions.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

// Moves a picture so that one of its marks is where its origin was.
void holdAt(Moment& moment, const Role& role, std::string_view mark, Art& art) {
    const Pose held = art.mark(role.symbol, mark, std::max(1, moment.shows));
    const Point origin = moment.placing() * Point{-held.x, -held.y};
    moment.x = origin.x;
    moment.y = origin.y;
}

} // namespace

Moment Attachment::placed(Moment own, int frame, const Act& act) const {
    const Moment leading = act.seen(*leader(), frame - lag);
    Moment moment = own;
    if (kind == Kind::Alike) {
        moment = leading;
        moment.x += spot.offset.x;
        moment.y += spot.offset.y;
        moment.alpha *= own.alpha;
        moment.depth = own.depth;
    } else if (kind == Kind::Spanning) {
        stretch(moment, frame, act);
    } else {
        putBeside(moment, leading, frame, act);
    }
    moment.there = own.there && leading.there;
    return moment;
}

void Attachment::putBeside(Moment& moment, const Moment& leading, int frame, const Act& act) const {
    const Point place = act.placeOf(spot, frame);
    moment.x = place.x;
    moment.y = place.y;
    moment.aloft = true;
    if (leading.depth && !moment.depth) moment.depth = *leading.depth + Role::hair;
    if (inHand()) return takeInHand(moment, leading, act);
    moment.rotation += leading.rotation;
    if (kind == Kind::Hanging) holdAt(moment, *follower, "hand", act.wardrobe.art);
}

// A thing with a grip or a hilt points the way that its bearer looks, and his hand closes over it.
// At a hilt it also turns as the hand does.
void Attachment::takeInHand(Moment& moment, const Moment& leading, const Act& act) const {
    Art& art = act.wardrobe.art;
    const bool hilt = art.hasMark(follower->symbol, "hilt");
    if (!hilt && !art.hasMark(follower->symbol, "grip")) {
        moment.rotation += leading.rotation;
        return;
    }
    if (const Move* holding = leader()->move("stand-holding"); holding && hilt)
        moment.rotation += art.mark(leader()->symbol, "hand", leading.shows).rotation -
                           art.mark(leader()->symbol, "hand", holding->from).rotation;
    const double facing = std::copysign(1, leading.scaleX);
    face(moment, facing);
    moment.rotation = moment.rotation * facing + leading.rotation;
    moment.depth = leader()->depthOf(leading) - Role::hair;
    holdAt(moment, *follower, hilt ? "hilt" : "grip", art);
}

// The picture is drawn from its origin to the right.
void Attachment::stretch(Moment& moment, int frame, const Act& act) const {
    const Point from = act.placeOf(spot, frame), to = act.placeOf(farSpot, frame);
    const double drawn = act.wardrobe.art.bounds(follower->symbol).right();
    moment.x = from.x;
    moment.y = from.y;
    moment.scaleX = std::hypot(to.x - from.x, to.y - from.y) / drawn;
    moment.rotation = std::atan2(to.y - from.y, to.x - from.x) * 180 / std::numbers::pi;
}
