/*
 * Plays a timeline by holding one actor for each of its parts and posing them anew whenever the
 * frame changes. The constructor poses frame 1 at once, but its cue waits for the first advance().
 * After that, both advance() and the goto methods set the frame, pose the parts and then obey the
 * cue, so commands find the parts already in place. Commands may move the playhead again from
 * within.
 */
#include "stage/Clip.h"

#include "stage/ClassSpace.h"

#include <algorithm>

Clip::Clip()
    : timeline(std::make_shared<Timeline>()) {}

Clip::Clip(std::shared_ptr<const Timeline> timeline, const ClassSpace& classes)
    : timeline(std::move(timeline))
    , classes(&classes) {
    // Actors point into the parts of the timeline, which the clip keeps alive. The parameter of
    // the same name has been moved from, hence `this->`.
    actors.reserve(this->timeline->parts.size());
    for (const Part& part : this->timeline->parts) actors.push_back({&part, nullptr, false});
    pose();
}

void Clip::halt() {
    running = false;
    entered = true;
}

void Clip::gotoAndPlay(int frame) {
    running = true;
    moveTo(frame);
}

void Clip::gotoAndStop(int frame) {
    running = false;
    moveTo(frame);
}

void Clip::gotoAndStop(std::string_view label) {
    if (const Label* found = this->label(label)) gotoAndStop(found->frame);
}

const Label* Clip::label(std::string_view name) const {
    for (const Label& label : labels())
        if (label.name == name) return &label;
    return nullptr;
}

bool Clip::hasMark(std::string_view mark) const {
    return std::ranges::count(timeline->marks, mark) + std::ranges::count(marks, mark) > 0;
}

const Cue* Clip::cueOf(int frame) const {
    // The binary search needs the cues in ascending order of frame.
    const auto found = std::ranges::lower_bound(timeline->cues, frame, {}, &Cue::frame);
    return found != timeline->cues.end() && found->frame == frame ? &*found : nullptr;
}

void Clip::runCue(int frame) {
    cueCalled(frame);
    obey(cueOf(frame));
}

void Clip::obey(const Cue* cue) {
    if (!cue) return;
    const NodeRef alive = weak_from_this().lock(); // a command may take the clip off the stage
    for (const Command& command : cue->commands) {
        // "stop" is built in and goes before any command of that name; unknown commands are passed
        // over.
        if (command.name == "stop") {
            stop();
        } else if (const auto act = classes->commands.find(command.name);
                   act != classes->commands.end()) {
            act->second(*this, command.arguments);
        }
    }
}

void Clip::moveTo(int wanted) {
    const int next = std::clamp(wanted, 1, totalFrames());
    // Going to the present frame doesn't run its cue again. In a clip of 12 frames, 20 is held to
    // 12, so from frame 12 nothing happens.
    if (next == frame) return;
    frame = next;
    entered = true;
    pose();
    obey(cueOf(frame));
}

void Clip::advance() {
    bool arrived = !entered;
    entered = true;
    if (!arrived && running && totalFrames() > 1) {
        frame = frame < totalFrames() ? frame + 1 : 1;
        pose();
        arrived = true;
    }
    const int reached = frame;
    frameEntered();
    // A listener of frameEntered may have moved the playhead. moveTo() has then run the cue of the
    // new frame, and the old one is dropped.
    if (arrived && frame == reached) obey(cueOf(frame));
    frameLeft();
}

// `place` is the spot just above the last part on show. With A and C on the stage, a B that comes
// between them goes in at 1. A node that leaves is kept by its actor and comes back with its
// state.
void Clip::pose() {
    std::size_t place = 0;
    for (Actor& actor : actors) {
        const bool wanted = actor.part->from <= frame && frame <= actor.part->to;
        const bool there = actor.node && holds(*actor.node);
        if (actor.on && !there) continue; // somebody took it away for good
        if (wanted && !there) {
            if (!actor.node) actor.node = cast(*actor.part);
            add(actor.node, place);
        } else if (!wanted && there) {
            remove(*actor.node);
        }
        actor.on = wanted;
        if (!wanted) continue;
        strike(*actor.node, actor.part->poseAt(frame));
        place = placeOf(*actor.node) + 1;
    }
}

NodeRef Clip::cast(const Part& part) const {
    NodeRef node = classes->make(part.symbol);
    // A symbol that nobody defines still gives a node, an empty one, so that pose() has something
    // to place.
    if (!node) node = std::make_shared<Node>();
    node->name = part.name;
    return node;
}

void Clip::strike(Node& node, const Pose& pose) {
    node.x = pose.x;
    node.y = pose.y;
    node.z = pose.z;
    node.scaleX = pose.scaleX;
    node.scaleY = pose.scaleY;
    node.rotation = pose.rotation;
    node.alpha = pose.alpha;
    // 0 leaves the inner clip to play by itself.
    if (pose.shows > 0)
        if (auto* clip = dynamic_cast<Clip*>(&node)) clip->gotoAndStop(pose.shows);
}
