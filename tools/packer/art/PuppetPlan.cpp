/*
 * Turns a figure's recipe into joints, marks and tracks, beginning with a copy of another figure
 * if one is given. Reader goes over the lines three times: it adds the parts, pins them together,
 * and then takes marks, rest and moves in their order. Tracks and marks know a joint by its index,
 * so new parts are only appended. Puppet relies on what is checked here, such as keys in order,
 * placed ends only on limbs that can bend, and at least one move.
 */
#include "tools/packer/art/PuppetPlan.h"

#include "tools/packer/art/WordReader.h"

#include <algorithm>

namespace {

using Track = PuppetPlan::Track;
using Tracks = PuppetPlan::Tracks;

class Reader {
public:
    Reader(PuppetPlan& plan, const ClipRecipe::Sources& sources)
        : plan(plan)
        , sources(sources) {}

    void read(const DataNode& recipe, std::size_t first) {
        WordReader words(recipe, first);
        // Multiplies what was copied: 1.2 on a figure of scale 1.5 makes 1.8.
        if (words.take("scale")) plan.scale *= words.number("how many times as large");
        if (!words.ended()) words.fail("like FIGURE or scale");

        // A part may hang on one that lies above it and so comes later.
        for (const DataNode& line : recipe.children())
            if (line.word(0) == "part") addPart(line);
        for (const DataNode& line : recipe.children())
            if (line.word(0) == "part") pin(line);
        for (const DataNode& line : recipe.children()) addOther(line);
        if (plan.joints.empty() || plan.movePlans.empty())
            recipe.fail("parts and moves below the figure");
    }

private:
    int find(const std::string& name, const DataNode& line) const {
        const auto found = std::ranges::find(plan.joints, name, &PuppetPlan::Joint::name);
        if (found == plan.joints.end()) line.fail("a part of the figure instead of " + name);
        return int(found - plan.joints.begin());
    }

    void addPart(const DataNode& line) {
        const std::string& name = line.word(1, "the part's name");
        auto& joints = plan.joints;
        auto joint = std::ranges::find(joints, name, &PuppetPlan::Joint::name);
        // A part that is there already, say from the copied figure, keeps its index, its pin and
        // its tracks; only the picture changes.
        if (joint == joints.end()) joint = joints.insert(joints.end(), {name});
        joint->symbol = sources.symbol(line.word(2, "a picture"), line);
    }

    void pin(const DataNode& line) {
        PuppetPlan::Joint& joint = plan.joints[find(line.word(1), line)];
        WordReader words(line, 3);
        if (words.take("on")) {
            joint.parent = find(words.word("the part that it hangs on"), line);
            joint.at = words.point();
        }
        // A word that is neither of these leaves 0 and stays unread, so the check below refuses
        // it.
        if (words.take("bends"))
            joint.bends = words.take("back") ? 1 : words.take("forward") ? -1 : 0;
        if (!words.ended()) words.fail("on PART X Y, or bends back or forward");
    }

    void addOther(const DataNode& line) {
        WordReader words(line);
        if (words.take("mark"))
            addMark(words, line);
        else if (words.take("rest"))
            addKeys(words, 1, line, plan.rest);
        else if (words.take("move"))
            addMove(words, line);
        else if (!words.take("part"))
            words.fail("part, mark, rest or move");
    }

    void addMark(WordReader& words, const DataNode& line) {
        PuppetPlan::Mark& mark = plan.marks[words.word("the mark's name")];
        if (!words.take("on")) words.fail("on and a part");
        mark.joint = find(words.word("a part"), line);
        mark.at = words.point();
    }

    void addMove(WordReader& words, const DataNode& line) {
        const std::string& name = words.word("the move's name");
        PuppetPlan::MovePlan movePlan;
        if (words.take("like")) {
            // A copy, tracks and all, which stays whole even if the move it came from is erased
            // below.
            movePlan = findMove(words.word("another move"), line);
        } else {
            movePlan.move.to = words.number("how many frames it has");
            movePlan.move.loops = words.take("loops");
        }
        movePlan.move.name = name;
        if (words.take("carries")) movePlan.move.carries = words.number("how far");

        Tracks told;
        for (const DataNode& key : line.children()) {
            WordReader words(key);
            if (words.take("follow")) {
                follow(words, key, movePlan.move, told);
                continue;
            }
            const int frame = words.number("a frame of the move");
            if (frame < 1 || frame > movePlan.move.to) words.fail("a frame of the move");
            addKeys(words, frame, key, told);
        }
        // merge adds just the parts that are lacking here. A part that this move mentions so loses
        // its whole track from the other move, not single keys.
        told.merge(movePlan.tracks);
        movePlan.tracks = std::move(told);
        // A move that is told again replaces the old one but goes to the end, which changes the
        // order of the timeline.
        std::erase_if(plan.movePlans, [&](const auto& old) { return old.move.name == name; });
        plan.movePlans.push_back(std::move(movePlan));
    }

    const PuppetPlan::MovePlan& findMove(const std::string& name, const DataNode& line) const {
        for (const PuppetPlan::MovePlan& movePlan : plan.movePlans)
            if (movePlan.move.name == name) return movePlan;
        // Nothing is returned after this, so fail must not come back.
        line.fail("a move that has come before instead of " + name);
    }

    void addKeys(WordReader& words, int frame, const DataNode& line, Tracks& tracks) const {
        // Each round takes a part with its numbers, its picture or both: "foot 60 0 -15 arm 30"
        // makes two rounds.
        while (!words.ended()) {
            const int joint = find(words.word("a part of the figure"), line);
            Track& track = tracks[joint];
            if (words.atNumber()) addKey(words, frame, joint, track);
            if (words.take("show"))
                track.shows.emplace_back(
                    frame, sources.frame(plan.joints[joint].symbol, words.word("a label"), line));
        }
    }

    void addKey(WordReader& words, int frame, int joint, Track& track) const {
        const double first = words.number("degrees");
        // A second number tells placed from turned: 30 alone is degrees, while 60 0 is X and Y
        // with a turn of 0.
        const bool placed = words.atNumber();
        if (placed && !canBePlaced(joint)) words.fail("degrees alone: this part can't be placed");
        if (!placed && plan.joints[joint].parent < 0) words.fail("X Y and degrees");
        if (!track.keys.empty() && track.placed != placed)
            words.fail("this part placed or turned in the whole move");
        // Puppet searches the keys by frame and divides by the gaps between them, so two keys
        // can't share a frame.
        if (!track.keys.empty() && track.keys.back().frame >= frame)
            words.fail("the frames in their order");

        track.placed = placed;
        PuppetPlan::Stance stance{0, 0, first};
        if (placed) {
            const double y = words.number("how far down");
            stance = {first, y, words.numberOr(0)};
        }
        track.keys.push_back({frame, stance});
    }

    // What carries all others can, and the end of a limb of three.
    bool canBePlaced(int joint) const {
        const int parent = plan.joints[joint].parent;
        // Puppet takes the direction of the bend from the parent and pins the limb at the parent's
        // parent, so both are needed.
        return parent < 0 || (plan.joints[parent].bends != 0 && plan.joints[parent].parent >= 0);
    }

    // The other leg does what this one does, some frames later.
    void follow(WordReader& words, const DataNode& line, const Move& move, Tracks& tracks) const {
        const int later = words.number("how many frames later");
        // As the delay is shorter than the move, a key runs over the end at most once.
        if (!move.loops || later < 0 || later >= move.to) words.fail("frames of a loop");
        while (!words.ended()) {
            const int follower = find(words.word("who follows"), line);
            const auto leader = tracks.find(find(words.word("whom it follows"), line));
            // Only what this move has told further up counts, not the tracks of a move that it is
            // like.
            if (leader == tracks.end()) words.fail("a part that the move has told what to do");
            Track track = leader->second;
            // In a walk of 24 frames that carries 220, 12 frames later takes a key from frame 1
            // with x 60 to frame 13 with 170. One from frame 13 with x 60 would land in 25, so it
            // wraps to frame 1 and its 170 becomes -50.
            for (PuppetPlan::Key& key : track.keys) {
                key.frame += later;
                key.stance.x += move.carries * later / move.to;
                if (key.frame <= move.to) continue;
                key.frame -= move.to;
                key.stance.x -= move.carries;
            }
            // Wrapped keys now have the lowest frames but still stand last.
            std::ranges::sort(track.keys, {}, &PuppetPlan::Key::frame);
            tracks[follower] = std::move(track);
        }
    }

    PuppetPlan& plan;
    const ClipRecipe::Sources& sources;
};

} // namespace

PuppetPlan PuppetPlan::read(const DataNode& recipe, const PuppetPlan* like,
                            const ClipRecipe::Sources& sources) {
    PuppetPlan plan = like ? *like : PuppetPlan();
    // The options start after "figure NAME", or after "figure NAME like OTHER".
    Reader(plan, sources).read(recipe, like ? 4 : 2);
    return plan;
}
