#include "tools/packer/art/ClipRecipe.h"

#include "tools/packer/art/Phrase.h"

#include <algorithm>
#include <optional>

namespace {

using Sources = ClipRecipe::Sources;

// Reads a part of a clip, with the poses on the lines below it.
class PartReader {
public:
    // The part is there from one frame to another, unless it says otherwise.
    PartReader(const DataNode& line, int from, int to, double panel, const Sources& sources)
        : line(line)
        , panel(panel)
        , sources(sources)
        , part{.from = from, .to = to} {}

    // None when the part is left out of panels of this width.
    std::optional<Part> read(std::size_t first) {
        Phrase phrase(line, first, panel);
        part.symbol = sources.symbol(phrase.word("a picture or a clip"), line);
        readPlace(phrase);
        while (!phrase.ended())
            if (!readOption(phrase) && !readPose(phrase))
                phrase.fail("as, in, scale, turn, flip, alpha, show or a way to change");
        if (leftOut) return std::nullopt;

        pose.frame = part.from;
        part.poses.push_back(pose);
        for (const DataNode& key : line.children()) readKey(key);
        if (!moves.empty()) play();
        return part;
    }

private:
    void readPlace(Phrase& phrase) {
        if (!phrase.atNumber()) return;
        const Point place = phrase.point();
        pose.x = place.x;
        pose.y = place.y;
    }

    // What holds for the part as long as it is there.
    bool readOption(Phrase& phrase) {
        if (phrase.take("as"))
            part.name = phrase.word("a name");
        else if (phrase.take("over"))
            leftOut |= panel < phrase.number("the least width of the panel");
        else if (phrase.take("under"))
            leftOut |= panel >= phrase.number("a width of the panel");
        else if (phrase.take("wide"))
            pose.scaleX = phrase.number("how wide") / sources.width(part.symbol);
        else if (phrase.take("in"))
            readFrames(phrase);
        else
            return false;
        return true;
    }

    void readFrames(Phrase& phrase) {
        const int frames = part.to;
        part.from = phrase.number("its first frame");
        part.to = phrase.numberOr(part.from);
        if (part.from < 1 || part.to < part.from || part.to > frames)
            phrase.fail("frames of the clip, the first and the last");
    }

    void readKey(const DataNode& key) {
        Phrase phrase(key, 0, panel);
        const int frame = phrase.number("the frame of a pose");
        if (frame <= pose.frame || frame > part.to)
            phrase.fail("a later frame in which the part is there");
        pose.frame = frame;
        pose.glide = Glide::Steady;
        readPlace(phrase);
        while (!phrase.ended())
            if (!readPose(phrase))
                phrase.fail("scale, turn, flip, alpha, show, plays or a way to change");
        part.poses.push_back(pose);
    }

    bool readPose(Phrase& phrase) {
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
            const int first =
                phrase.atNumber() ? 1 : sources.frame(part.symbol, phrase.word("a label"), line);
            pose.shows = first - 1 + phrase.numberOr(1);
        } else if (phrase.take("plays")) {
            const int from = part.poses.empty() ? 0 : pose.frame;
            moves[from] = sources.move(part.symbol, phrase.word("a move"), line);
        } else {
            return readGlide(phrase);
        }
        return true;
    }

    bool readGlide(Phrase& phrase) {
        static const std::pair<const char*, Glide> glides[] = {{"soft", Glide::Soft},
                                                               {"speeding", Glide::Speeding},
                                                               {"slowing", Glide::Slowing},
                                                               {"jump", Glide::Jump}};
        for (const auto& [word, glide] : glides) {
            if (!phrase.take(word)) continue;
            pose.glide = glide;
            return true;
        }
        return false;
    }

    // Has the part play each of the moves from its frame on until the next one.
    void play() {
        const Part way = part;
        const int first = std::max(part.from, moves.begin()->first);
        std::erase_if(part.poses, [&](const Pose& pose) { return pose.frame >= first; });
        for (int frame = first; frame <= part.to; ++frame) {
            const auto& [from, move] = *std::prev(moves.upper_bound(frame));
            Pose pose = way.poseAt(frame);
            pose.frame = frame;
            pose.shows = move.frameAfter(frame - std::max(part.from, from));
            part.poses.push_back(pose);
        }
    }

    const DataNode& line;
    const double panel;
    const Sources& sources;
    Part part;
    Pose pose;                 // the latest
    std::map<int, Move> moves; // by the frames in which they begin; 0 stands for the part's first
    bool leftOut = false;
};

bool isFrame(const DataNode& line) {
    return line.word(0) == "frame";
}

} // namespace

ClipRecipe::ClipRecipe(const DataNode& recipe, double panel, const Sources& sources) {
    const auto& lines = recipe.children();
    timeline.frames = recipe.has(2) ? int(recipe.number(2, "how many frames the clip has"))
                                    : std::max<int>(1, std::ranges::count_if(lines, isFrame));
    int frame = 0;
    const auto addPart = [&](const DataNode& line, std::size_t first, int from, int to) {
        if (auto part = PartReader(line, from, to, panel, sources).read(first))
            timeline.parts.push_back(std::move(*part));
    };
    for (const DataNode& line : lines) {
        if (isFrame(line)) {
            timeline.labels.push_back({line.word(1, "the frame's label"), ++frame});
            if (line.has(2)) addPart(line, 2, frame, frame);
        } else if (!readSetting(line)) {
            addPart(line, 0, 1, timeline.frames);
        }
    }
    if (frame > 0 || !moves.empty()) stop(1);
    std::ranges::stable_sort(timeline.labels, {}, &Label::frame);
}

// A line that speaks of the whole clip.
bool ClipRecipe::readSetting(const DataNode& line) {
    Phrase phrase(line);
    if (phrase.take("once")) {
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
        marks[name] = phrase.point();
    } else {
        return false;
    }
    return true;
}

void ClipRecipe::stop(int frame) {
    timeline.cues.push_back({frame, {{"stop", {}}}});
}
