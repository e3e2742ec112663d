/*
 * Fills the frames in which a figure merely stands or lies. holdOn and ponder replace the pictures
 * in the figure's own moments, while seeStars reads the figure and writes to a second role; the
 * latter two measure each pause with `lasting`. They work on moves that are already laid out, and
 * holdOn belongs before ponder, whose thinking would break up the stretches of standing that it
 * looks for.
 */
#include "tools/packer/theatre/Idling.h"

#include "tools/packer/theatre/Shadows.h"

#include <algorithm>

namespace {

constexpr int patience = 10; // frames before the figure notices that nothing happens

} // namespace

void Idling::holdOn(Role& figure) const {
    const Move* const stand = figure.move("stand");
    if (!stand) return;
    const auto off = [&](int frame) { return isOffTheGround(figure, frame, art); };
    const auto stands = [&](int frame) {
        return figure.moveAt(figure.at(frame).shows) == stand && !off(frame);
    };
    // Starts at 2 because the frame before a stretch is looked at. `next` ends as the first frame
    // that doesn't belong to the stretch, so the search can go on behind it.
    for (int from = 2, next; from <= figure.frames(); from = next + 1) {
        for (next = from; next <= figure.frames() && stands(next);) ++next;
        if (next == from || !off(from - 1) || !off(next)) continue;
        int shows = figure.at(from - 1).shows;
        const Move& move = *figure.moveAt(shows);
        figure.during(from, next - 1, [&](Moment& moment, double) {
            // Each frame takes the picture after the last one, as if the move had never stopped; a
            // climber keeps the same picture.
            if (move.name != "climb") shows = move.frameAfter(shows - move.from + 1);
            moment.shows = shows;
        });
    }
}

void Idling::ponder(Role& figure) const {
    const Move* const stand = figure.move("stand");
    const Move* const think = figure.move("think");
    if (!stand || !think) return;
    const int length = think->to - think->from + 1;
    for (int frame = 1; frame <= figure.frames();) {
        const int pause = lasting(figure, stand, frame);
        // A thought is only begun if it fits into the pause as a whole. With a pause of 80 frames
        // from frame 1 and a move of 20, thoughts begin in 11 and 61.
        for (int begin = frame + patience; begin + length <= frame + pause;
             begin += length + 3 * patience)
            for (int step = 0; step < length; ++step)
                figure.at(begin + step).shows = think->from + step;
        // A pause is 0 where the figure does something else, and the loop must still get on.
        frame += std::max(1, pause);
    }
}

void Idling::seeStars(const Role& figure, Role& stars) const {
    const Move* const lie = figure.move("lie");
    for (int frame = 1; frame <= figure.frames();) {
        const int pause = lasting(figure, lie, frame);
        for (int next = frame + patience; next < frame + pause; ++next) {
            const Moment& lying = figure.at(next);
            const Pose head = art.mark(figure.symbol, "mouth", lying.shows);
            Moment& moment = stars.at(next);
            moment.there = true;
            // The mark is in the figure's own units, so it is scaled, and a negative scaleX puts
            // it on the mirrored side. The stars take scaleY for both axes and so aren't mirrored
            // themselves.
            moment.x = lying.x + head.x * lying.scaleX;
            moment.y = lying.y + head.y * lying.scaleY;
            moment.scaleX = moment.scaleY = lying.scaleY;
        }
        frame += std::max(1, pause);
    }
}

int Idling::lasting(const Role& figure, const Move* move, int from) const {
    const Moment& first = figure.at(from);
    int frame = from;
    // Without such a move the answer is 0, so a figure that can't lie gets no stars.
    while (move && frame <= figure.frames()) {
        const Moment& moment = figure.at(frame);
        const bool idle = moment.there && moment.shows >= move->from && moment.shows <= move->to;
        if (!idle || moment.x != first.x || moment.y != first.y) break;
        ++frame;
    }
    return frame - from;
}
