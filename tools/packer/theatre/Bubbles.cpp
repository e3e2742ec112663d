#include "tools/packer/theatre/Bubbles.h"

#include "tools/packer/theatre/Faces.h"
#include "tools/packer/theatre/Motions.h"
#include "tools/packer/theatre/Sight.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr double degree = std::numbers::pi / 180;
constexpr double radius = 125;     // of a balloon, with a little room around it
constexpr double faceSize = 165;   // of whatever it shows
constexpr double leastReach = 255; // from the mouth to its middle
constexpr int glance = 5;          // frames from one look at the stage to the next

// Where a bubble may be: so many degrees from straight above towards where the speaker looks.
constexpr double sides[] = {12, -20, 45, -50, 80, -85, 120, -125, 160, -160};

// How bad it is to cover a square unit of something.
constexpr double ofTheSpeaker = 6, ofWhatActs = 3, ofWhatRests = 0.6, ofScenery = 0.3;
constexpr double ofHangingSideways = 9000, perUnitOfReach = 50;
constexpr double misleading = 4; // times as bad under the tail, which would seem to point at it

struct Obstacle {
    Rect box;
    double weight;
    bool speaks = false;
};

// The stage in one of the frames of a speech.
struct View {
    Point mouth;
    std::vector<Obstacle> obstacles;
};

Rect balloonAt(Point middle) {
    return {middle.x - radius, middle.y - radius, 2 * radius, 2 * radius};
}

Rect tailBetween(Point middle, Point mouth) {
    constexpr double side = 80, way = 0.6;
    return {std::lerp(middle.x, mouth.x, way) - side / 2,
            std::lerp(middle.y, mouth.y, way) - side / 2, side, side};
}

// One that would be hidden stays as near as it can.
Point middleOf(Point mouth, Point way) {
    const Point wanted{mouth.x + way.x, mouth.y + way.y};
    const Point nudge = wayIntoSight(balloonAt(wanted));
    return {wanted.x + nudge.x, wanted.y + nudge.y};
}

// A mouth that nobody has marked is taken to be high up.
Point mouthOf(const Act& act, const Role& speaker, int frame) {
    if (act.wardrobe.art.hasMark(speaker.symbol, "mouth")) {
        const Moment& moment = speaker.at(frame);
        const Pose mouth =
            act.wardrobe.art.mark(speaker.symbol, "mouth", std::max(1, moment.shows));
        return moment.placing() * Point{mouth.x, mouth.y};
    }
    const Rect box = act.boxOf(speaker, frame);
    return {box.x + box.width / 2, box.y + box.height * 0.3};
}

// How far it reaches from the mouth.
double headOf(const Act& act, const Role& speaker, int frame) {
    constexpr double ofTheHero = 90;
    const double drawn = act.wardrobe.art.mark(speaker.symbol, "mouth", 1).scaleY;
    return ofTheHero * drawn * std::abs(speaker.at(frame).scaleY);
}

bool acts(const Role& role, const Speech& speech) {
    const Moment& first = role.at(speech.from - glance);
    for (int frame = speech.from; frame <= speech.to; frame += glance)
        if (role.at(frame) != first) return true;
    return role.layer >= Role::portals;
}

// To cover a small thing is no better than to cover one as large as the balloon.
double smallness(const Rect& box) {
    return box.empty() ? 0 : std::max(1., 4 * radius * radius / (box.width * box.height));
}

std::vector<View> viewsOf(const Act& act, const Speech& speech) {
    std::vector<View> views;
    for (int frame = speech.from; frame <= speech.to; frame += glance) {
        if (!speech.speaker->at(frame).there) continue;
        View& view = views.emplace_back(mouthOf(act, *speech.speaker, frame));
        for (const Rect& box : act.scenery) view.obstacles.push_back({box, ofScenery});
        for (const Role& role : act.roles) {
            if (!role.at(frame).there) continue;
            const Rect box = act.boxOf(role, frame);
            if (box.width > stageWidth / 2) continue; // a landscape
            const double weight = &role == speech.speaker ? ofTheSpeaker
                                  : acts(role, speech)    ? ofWhatActs
                                                          : ofWhatRests;
            view.obstacles.push_back({box, weight * smallness(box), &role == speech.speaker});
        }
    }
    return views;
}

double harmOf(Point way, const std::vector<View>& views) {
    double harm = 0;
    for (const View& view : views) {
        const Point middle = middleOf(view.mouth, way);
        const Rect balloon = balloonAt(middle), tail = tailBetween(middle, view.mouth);
        for (const auto& [box, weight, speaks] : view.obstacles)
            harm +=
                weight * (overlap(balloon, box) + (speaks ? 0 : misleading * overlap(tail, box)));
    }
    return harm / std::max<std::size_t>(1, views.size());
}

// From the mouth to the middle of the balloon, for as long as it is there.
Point bestWay(const Act& act, const Speech& speech) {
    const std::vector<View> views = viewsOf(act, speech);
    const double facing = std::copysign(1, speech.speaker->at(speech.from).scaleX);
    Point best;
    double least = INFINITY;
    for (const double further : {0, 70, 140})
        for (const double side : sides) {
            const double reach = leastReach + further;
            const Point way{facing * reach * std::sin(side * degree),
                            -reach * std::cos(side * degree)};
            const double harm = harmOf(way, views) +
                                ofHangingSideways * std::pow(std::abs(side) / 90, 3) +
                                perUnitOfReach * further;
            if (harm >= least) continue;
            least = harm;
            best = way;
        }
    return best;
}

// It swells where it is going to stay, and its tail reaches for the mouth.
void show(Act& act, const Speech& speech, Point way) {
    constexpr double swelling = 5, shrinking = 4; // frames
    const double shortestTail = act.wardrobe.art.bounds(tailSymbol).bottom();
    const Rect drawn = act.wardrobe.art.bounds(speech.picture);
    const double fitting = faceSize / std::max(drawn.width, drawn.height);
    Role& tail = act.add("", tailSymbol, Role::bubbles);
    Role& balloon = act.add("", balloonSymbol, Role::bubbles);
    Role& face = act.add("", speech.picture, Role::bubbles);
    for (int frame = std::max(1, speech.from); frame <= std::min(speech.to, act.frames); ++frame) {
        if (!speech.speaker->at(frame).there) continue;
        const Point mouth = mouthOf(act, *speech.speaker, frame), middle = middleOf(mouth, way);
        const double size = std::min(
            {1., (frame - speech.from + 1) / swelling, (speech.to - frame + 1) / shrinking});
        Moment moment{.there = true, .x = middle.x, .y = middle.y, .shows = 1};
        scale(moment, size);
        balloon.at(frame) = moment;
        const double reach = std::hypot(middle.x - mouth.x, middle.y - mouth.y) -
                             headOf(act, *speech.speaker, frame);
        tail.at(frame) = moment;
        tail.at(frame).rotation = std::atan2(middle.x - mouth.x, mouth.y - middle.y) / degree;
        tail.at(frame).scaleY *= std::max(1., reach / shortestTail);
        scale(moment, fitting);
        moment.x -= (drawn.x + drawn.width / 2) * moment.scaleX;
        moment.y -= (drawn.y + drawn.height / 2) * moment.scaleY;
        face.at(frame) = moment;
    }
}

// Nothing is said where the tape comes to rest: the longer part of the speech stays.
Speech clearOf(int rewindPoint, Speech speech) {
    if (rewindPoint < speech.from || rewindPoint > speech.to) return speech;
    if (rewindPoint - speech.from > speech.to - rewindPoint)
        speech.to = rewindPoint - 1;
    else
        speech.from = rewindPoint + 1;
    return speech;
}

// It ends when the speaker begins to fade or has left the stage.
Speech whileInSight(const Act& act, Speech speech) {
    const Role& speaker = *speech.speaker;
    const auto onStage = [&](int frame) {
        return speaker.at(frame).there && wholeStage.contains(mouthOf(act, speaker, frame));
    };
    for (int frame = speech.from + 1; frame <= speech.to; ++frame) {
        const bool fades = speaker.at(frame).alpha < speaker.at(frame - 1).alpha;
        if (fades || (onStage(frame - 1) && !onStage(frame))) speech.to = frame - 1;
    }
    return speech;
}

} // namespace

void placeBubbles(Act& act) {
    for (const Speech& told : act.speeches) {
        const Speech speech = whileInSight(act, clearOf(act.rewindPoint, told));
        show(act, speech, bestWay(act, speech));
        feel(*speech.speaker, speech.mood, speech.from, speech.to, act.wardrobe.art);
    }
}
