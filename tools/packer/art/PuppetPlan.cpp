#include "tools/packer/art/PuppetPlan.h"

#include "tools/packer/art/Phrase.h"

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
        Phrase phrase(recipe, first);
        if (phrase.take("scale")) plan.scale *= phrase.number("how many times as large");
        if (!phrase.ended()) phrase.fail("like FIGURE or scale");

        // A part may hang on one that lies above it and so comes later.
        for (const DataNode& line : recipe.children())
            if (line.word(0) == "part") addPart(line);
        for (const DataNode& line : recipe.children())
            if (line.word(0) == "part") pin(line);
        for (const DataNode& line : recipe.children()) addOther(line);
        if (plan.joints.empty() || plan.dances.empty())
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
        if (joint == joints.end()) joint = joints.insert(joints.end(), {name});
        joint->symbol = sources.symbol(line.word(2, "a picture"), line);
    }

    void pin(const DataNode& line) {
        PuppetPlan::Joint& joint = plan.joints[find(line.word(1), line)];
        Phrase phrase(line, 3);
        if (phrase.take("on")) {
            joint.parent = find(phrase.word("the part that it hangs on"), line);
            joint.at = phrase.point();
        }
        if (phrase.take("bends"))
            joint.bends = phrase.take("back") ? 1 : phrase.take("forward") ? -1 : 0;
        if (!phrase.ended()) phrase.fail("on PART X Y, or bends back or forward");
    }

    void addOther(const DataNode& line) {
        Phrase phrase(line);
        if (phrase.take("mark"))
            addMark(phrase, line);
        else if (phrase.take("rest"))
            addKeys(phrase, 1, line, plan.rest);
        else if (phrase.take("move"))
            addDance(phrase, line);
        else if (!phrase.take("part"))
            phrase.fail("part, mark, rest or move");
    }

    void addMark(Phrase& phrase, const DataNode& line) {
        PuppetPlan::Mark& mark = plan.marks[phrase.word("the mark's name")];
        if (!phrase.take("on")) phrase.fail("on and a part");
        mark.joint = find(phrase.word("a part"), line);
        mark.at = phrase.point();
    }

    void addDance(Phrase& phrase, const DataNode& line) {
        const std::string& name = phrase.word("the move's name");
        PuppetPlan::Dance dance;
        if (phrase.take("like")) {
            dance = dances(phrase.word("another move"), line);
        } else {
            dance.move.to = phrase.number("how many frames it has");
            dance.move.loops = phrase.take("loops");
        }
        dance.move.name = name;
        if (phrase.take("carries")) dance.move.carries = phrase.number("how far");

        Tracks told;
        for (const DataNode& key : line.children()) {
            Phrase words(key);
            if (words.take("follow")) {
                follow(words, key, dance.move, told);
                continue;
            }
            const int frame = words.number("a frame of the move");
            if (frame < 1 || frame > dance.move.to) words.fail("a frame of the move");
            addKeys(words, frame, key, told);
        }
        told.merge(dance.tracks);
        dance.tracks = std::move(told);
        std::erase_if(plan.dances, [&](const auto& old) { return old.move.name == name; });
        plan.dances.push_back(std::move(dance));
    }

    const PuppetPlan::Dance& dances(const std::string& name, const DataNode& line) const {
        for (const PuppetPlan::Dance& dance : plan.dances)
            if (dance.move.name == name) return dance;
        line.fail("a move that has come before instead of " + name);
    }

    void addKeys(Phrase& phrase, int frame, const DataNode& line, Tracks& tracks) const {
        while (!phrase.ended()) {
            const int joint = find(phrase.word("a part of the figure"), line);
            Track& track = tracks[joint];
            if (phrase.atNumber()) addKey(phrase, frame, joint, track);
            if (phrase.take("show"))
                track.shows.emplace_back(
                    frame, sources.frame(plan.joints[joint].symbol, phrase.word("a label"), line));
        }
    }

    void addKey(Phrase& phrase, int frame, int joint, Track& track) const {
        const double first = phrase.number("degrees");
        const bool placed = phrase.atNumber();
        if (placed && !canBePlaced(joint)) phrase.fail("degrees alone: this part can't be placed");
        if (!placed && plan.joints[joint].parent < 0) phrase.fail("X Y and degrees");
        if (!track.keys.empty() && track.placed != placed)
            phrase.fail("this part placed or turned in the whole move");
        if (!track.keys.empty() && track.keys.back().frame >= frame)
            phrase.fail("the frames in their order");

        track.placed = placed;
        PuppetPlan::Stance stance{0, 0, first};
        if (placed) {
            const double y = phrase.number("how far down");
            stance = {first, y, phrase.numberOr(0)};
        }
        track.keys.push_back({frame, stance});
    }

    // What carries all others can, and the end of a limb of three.
    bool canBePlaced(int joint) const {
        const int parent = plan.joints[joint].parent;
        return parent < 0 || (plan.joints[parent].bends != 0 && plan.joints[parent].parent >= 0);
    }

    // The other leg does what this one does, some frames later.
    void follow(Phrase& phrase, const DataNode& line, const Move& move, Tracks& tracks) const {
        const int later = phrase.number("how many frames later");
        if (!move.loops || later < 0 || later >= move.to) phrase.fail("frames of a loop");
        while (!phrase.ended()) {
            const int follower = find(phrase.word("who follows"), line);
            const auto leader = tracks.find(find(phrase.word("whom it follows"), line));
            if (leader == tracks.end()) phrase.fail("a part that the move has told what to do");
            Track track = leader->second;
            for (PuppetPlan::Key& key : track.keys) {
                key.frame += later;
                key.stance.x += move.carries * later / move.to;
                if (key.frame <= move.to) continue;
                key.frame -= move.to;
                key.stance.x -= move.carries;
            }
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
    Reader(plan, sources).read(recipe, like ? 4 : 2);
    return plan;
}
