#include "tools/packer/art/ClipRecipe.h"

#include "tools/packer/art/Phrase.h"

#include <algorithm>

namespace {

// Reads one word or option of a pose; false when the next word is none.
bool readPose(Phrase& phrase, Pose& pose,
              const std::function<int(const std::string& label)>& frame) {
    if (phrase.take("scale")) {
        const double scale = phrase.number("how many times as large");
        pose.scaleX = scale;
        pose.scaleY = phrase.numberOr(scale);
    } else if (phrase.take("turn")) {
        pose.rotation = phrase.number("degrees");
    } else if (phrase.take("flip")) {
        pose.scaleX = -pose.scaleX;
    } else if (phrase.take("alpha")) {
        pose.alpha = phrase.number("how opaque, from 0 to 1");
    } else if (phrase.take("show")) {
        const int first = phrase.atNumber() ? 1 : frame(phrase.word("a label"));
        pose.shows = first - 1 + phrase.numberOr(1);
    } else if (phrase.take("soft")) {
        pose.glide = Glide::Soft;
    } else if (phrase.take("speeding")) {
        pose.glide = Glide::Speeding;
    } else if (phrase.take("slowing")) {
        pose.glide = Glide::Slowing;
    } else if (phrase.take("jump")) {
        pose.glide = Glide::Jump;
    } else {
        return false;
    }
    return true;
}

// Has the part play each of the moves from its frame on until the next one.
void playMoves(Part& part, const std::map<int, Move>& moves) {
    if (moves.empty()) return;
    const Part way = part;
    std::erase_if(part.poses, [&](const Pose& p) { return p.frame >= moves.begin()->first; });
    for (int frame = moves.begin()->first; frame <= part.to; ++frame) {
        const auto& [from, move] = *std::prev(moves.upper_bound(frame));
        const int length = move.to - move.from + 1, passed = frame - from;
        Pose pose = way.poseAt(frame);
        pose.frame = frame;
        pose.shows = move.from + (move.loops ? passed % length : std::min(passed, length - 1));
        part.poses.push_back(pose);
    }
}

bool isFrame(const DataNode& line) {
    return line.word(0) == "frame";
}

void readPlace(Phrase& phrase, Pose& pose) {
    if (!phrase.atNumber()) return;
    pose.x = phrase.number("how far to the right");
    pose.y = phrase.number("how far down");
}

} // namespace

ClipRecipe::ClipRecipe(const DataNode& recipe, double panel, const Sources& sources) {
    const auto& lines = recipe.children();
    timeline.frames = recipe.has(2) ? int(recipe.number(2, "how many frames the clip has"))
                                    : std::max<int>(1, std::ranges::count_if(lines, isFrame));
    int frame = 0;
    for (const DataNode& line : lines) {
        Phrase phrase(line, 0, panel);
        if (isFrame(line)) {
            timeline.labels.push_back({line.word(1, "the frame's label"), ++frame});
            if (!line.has(2)) continue; // nothing shows
            addPart(line, 2, panel, sources);
            timeline.parts.back().from = timeline.parts.back().to = frame;
            timeline.parts.back().poses.front().frame = frame;
        } else if (phrase.take("once")) {
            stop(timeline.frames);
        } else if (phrase.take("label")) {
            const std::string& name = phrase.word("the label");
            timeline.labels.push_back({name, int(phrase.number("its frame"))});
        } else if (phrase.take("move")) {
            Move move{phrase.word("the move's name")};
            move.from = phrase.number("its first frame");
            move.to = phrase.number("its last frame");
            move.loops = phrase.take("loops");
            moves.push_back(std::move(move));
        } else if (phrase.take("mark")) {
            const std::string& name = phrase.word("the mark's name");
            const double x = phrase.number("how far to the right");
            marks[name] = {x, phrase.number("how far down")};
        } else {
            addPart(line, 0, panel, sources);
        }
    }
    if (frame > 0 || !moves.empty()) stop(1);
    std::ranges::stable_sort(timeline.labels, {}, &Label::frame);
}

void ClipRecipe::stop(int frame) {
    timeline.cues.push_back({frame, {{"stop", {}}}});
}

void ClipRecipe::addPart(const DataNode& line, std::size_t first, double panel,
                         const Sources& sources) {
    Phrase phrase(line, first, panel);
    Part part;
    part.symbol = sources.symbol(phrase.word("a picture or a clip"), line);
    part.to = timeline.frames;
    const auto frame = [&](const std::string& label) {
        return sources.frame(part.symbol, label, line);
    };

    std::map<int, Move> moves; // by the frames in which they begin
    const auto readMove = [&](Phrase& phrase, int from) {
        if (!phrase.take("plays")) return false;
        moves[from] = sources.move(part.symbol, phrase.word("a move"), line);
        return true;
    };

    Pose pose;
    readPlace(phrase, pose);
    while (!phrase.ended()) {
        if (phrase.take("as")) {
            part.name = phrase.word("a name");
        } else if (phrase.take("over")) {
            if (panel < phrase.number("the least width of the panel")) return;
        } else if (phrase.take("under")) {
            if (panel >= phrase.number("a width of the panel")) return;
        } else if (phrase.take("wide")) {
            pose.scaleX = phrase.number("how wide") / sources.width(part.symbol);
        } else if (phrase.take("in")) {
            part.from = phrase.number("its first frame");
            part.to = phrase.numberOr(part.from);
            if (part.from < 1 || part.to < part.from || part.to > timeline.frames)
                phrase.fail("frames of the clip, the first and the last");
        } else if (!readMove(phrase, 0) && !readPose(phrase, pose, frame)) {
            phrase.fail("as, in, scale, turn, flip, alpha, show or a way to change");
        }
    }
    pose.frame = part.from;
    part.poses.push_back(pose);
    if (auto first = moves.extract(0)) {
        first.key() = part.from;
        moves.insert(std::move(first));
    }

    for (const DataNode& key : line.children()) {
        Phrase words(key, 0, panel);
        const int at = words.number("the frame of a pose");
        if (at <= pose.frame || at > part.to)
            words.fail("a later frame in which the part is there");
        pose.frame = at;
        pose.glide = Glide::Steady;
        readPlace(words, pose);
        while (!words.ended())
            if (!readMove(words, at) && !readPose(words, pose, frame))
                words.fail("scale, turn, flip, alpha, show or a way to change");
        part.poses.push_back(pose);
    }
    playMoves(part, moves);
    timeline.parts.push_back(std::move(part));
}
