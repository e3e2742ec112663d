/*
 * Reads the recipe of a clip into a timeline, with its moves and marks beside it. The constructor
 * settles the number of frames first, since parts last until the end unless they say otherwise,
 * and then takes line after line: a labelled frame, a setting of the whole clip, or else a part.
 * PartReader keeps one running pose, which the words of a line change and which is then copied
 * into the part. Whatever it has to know of other symbols it asks of Sources.
 */
#include "tools/packer/art/ClipRecipe.h"

#include "tools/packer/art/WordReader.h"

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
        WordReader words(line, first, panel);
        // The symbol has to be settled before the options, because "wide", "show" and "plays" ask
        // the sources about it.
        part.symbol = sources.symbol(words.word("a picture or a clip"), line);
        readPlace(words);
        while (!words.ended())
            if (!readOption(words) && !readPose(words))
                words.fail("as, in, scale, turn, flip, alpha, show or a way to change");
        // Checked only once the whole line is read, so a mistake in it is noticed at any width.
        // The lines below it are not read for a part left out.
        if (leftOut) return std::nullopt;

        // "in" can stand anywhere among the options, so the first frame is known only now.
        pose.frame = part.from;
        part.poses.push_back(pose);
        for (const DataNode& key : line.children()) readKey(key);
        if (!moves.empty()) play();
        return part;
    }

private:
    void readPlace(WordReader& words) {
        // The place can be left out; the pose then stays where the one before it was, or where a
        // new Pose stands.
        if (!words.atNumber()) return;
        const Point place = words.point();
        pose.x = place.x;
        pose.y = place.y;
    }

    // What holds for the part as long as it is there.
    bool readOption(WordReader& words) {
        // "over 600" keeps the part at width 600 and "under 600" leaves it out, so two parts
        // marked this way take turns without both showing. "wide 300" stretches a symbol 100 wide
        // by a scaleX of 3.
        if (words.take("as"))
            part.name = words.word("a name");
        else if (words.take("over"))
            leftOut |= panel < words.number("the least width of the panel");
        else if (words.take("under"))
            leftOut |= panel >= words.number("a width of the panel");
        else if (words.take("wide"))
            pose.scaleX = words.number("how wide") / sources.width(part.symbol);
        else if (words.take("in"))
            readFrames(words);
        else
            return false;
        return true;
    }

    void readFrames(WordReader& words) {
        // Until now part.to is the last frame allowed, so it serves as the limit. "in 3 8" means
        // frames 3 to 8, and "in 5" that one frame alone.
        const int frames = part.to;
        part.from = words.number("its first frame");
        part.to = words.numberOr(part.from);
        if (part.from < 1 || part.to < part.from || part.to > frames)
            words.fail("frames of the clip, the first and the last");
    }

    void readKey(const DataNode& key) {
        WordReader words(key, 0, panel);
        const int frame = words.number("the frame of a pose");
        // Each pose has to come later than the one before, and the first line below the part later
        // than its first frame. This keeps the poses in order without sorting.
        if (frame <= pose.frame || frame > part.to)
            words.fail("a later frame in which the part is there");
        pose.frame = frame;
        // A pose takes over all that it doesn't change from the one before, except the way to
        // change, which goes back to steady.
        pose.glide = Glide::Steady;
        readPlace(words);
        while (!words.ended())
            if (!readPose(words))
                words.fail("scale, turn, flip, alpha, show, plays or a way to change");
        part.poses.push_back(pose);
    }

    bool readPose(WordReader& words) {
        if (words.take("scale")) {
            // One number scales both ways, two scale width and height apart. Both are set anew, so
            // "flip" has to come after "scale" to have an effect; a flip taken over from an
            // earlier pose is undone by the next "flip".
            const double scale = words.number("how many times as large");
            pose.scaleX = scale;
            pose.scaleY = words.numberOr(scale);
        } else if (words.take("turn")) {
            pose.rotation = words.number("degrees");
        } else if (words.take("flip")) {
            pose.scaleX = -pose.scaleX;
        } else if (words.take("alpha")) {
            pose.alpha = words.number("how opaque, from 0 to 1");
        } else if (words.take("show")) {
            const int first =
                words.atNumber() ? 1 : sources.frame(part.symbol, words.word("a label"), line);
            // Numbers count from the label, or from frame 1 without one. With a label at frame 5,
            // "show" and the label give 5, and a 3 after it gives 5 - 1 + 3 = 7; "show 4" gives 4.
            pose.shows = first - 1 + words.numberOr(1);
        } else if (words.take("plays")) {
            // On the part's own line there are no poses yet, and "in" may still change its first
            // frame, so 0 is noted instead; play puts in the real frame.
            const int from = part.poses.empty() ? 0 : pose.frame;
            moves[from] = sources.move(part.symbol, words.word("a move"), line);
        } else {
            return readGlide(words);
        }
        return true;
    }

    bool readGlide(WordReader& words) {
        static const std::pair<const char*, Glide> glides[] = {{"soft", Glide::Soft},
                                                               {"speeding", Glide::Speeding},
                                                               {"slowing", Glide::Slowing},
                                                               {"jump", Glide::Jump}};
        for (const auto& [word, glide] : glides) {
            if (!words.take(word)) continue;
            pose.glide = glide;
            return true;
        }
        return false;
    }

    // Has the part play each of the moves from its frame on until the next one.
    void play() {
        // The poses are replaced below, so the way as it was written is kept in a copy to read
        // places from.
        const Part way = part;
        const int first = std::max(part.from, moves.begin()->first);
        // Poses before the first move stay as they are. From there on each frame gets a pose of
        // its own, because the frame shown can change with each step.
        std::erase_if(part.poses, [&](const Pose& pose) { return pose.frame >= first; });
        for (int frame = first; frame <= part.to; ++frame) {
            // upper_bound finds the first move that begins after this frame, so the one before it
            // is playing; there is one, as first is no earlier than the first move. In a part from
            // frame 5, with moves at 0 and 20, frame 12 is 7 frames into the first move, and frame
            // 25 is 5 into the second.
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
    // Without a number there are as many frames as "frame" lines, and at least one.
    timeline.frames = recipe.has(2) ? int(recipe.number(2, "how many frames the clip has"))
                                    : std::max<int>(1, std::ranges::count_if(lines, isFrame));
    int frame = 0;
    const auto addPart = [&](const DataNode& line, std::size_t first, int from, int to) {
        if (auto part = PartReader(line, from, to, panel, sources).read(first))
            timeline.parts.push_back(std::move(*part));
    };
    for (const DataNode& line : lines) {
        if (isFrame(line)) {
            // The "frame" lines are numbered from 1 as they come, and what else stands on such a
            // line is there in that frame alone.
            timeline.labels.push_back({line.word(1, "the frame's label"), ++frame});
            if (line.has(2)) addPart(line, 2, frame, frame);
        } else if (!readSetting(line)) {
            // Settings are tried first, so a symbol called "once", "label", "move" or "mark" can't
            // stand at the start of a line as a part.
            addPart(line, 0, 1, timeline.frames);
        }
    }
    // Labelled frames and moves are there to be picked one at a time, so such a clip gets a stop
    // in its first frame.
    if (frame > 0 || !moves.empty()) stop(1);
    // "label" lines can name frames in any order. Labels of the same frame stay in the order of
    // the text.
    std::ranges::stable_sort(timeline.labels, {}, &Label::frame);
}

// A line that speaks of the whole clip.
bool ClipRecipe::readSetting(const DataNode& line) {
    WordReader words(line);
    if (words.take("once")) {
        stop(timeline.frames);
    } else if (words.take("label")) {
        const std::string& name = words.word("the label");
        timeline.labels.push_back({name, int(words.number("its frame"))});
    } else if (words.take("move")) {
        Move move{words.word("the move's name")};
        move.from = words.number("its first frame");
        move.to = words.number("its last frame");
        move.loops = words.take("loops");
        moves.push_back(std::move(move));
    } else if (words.take("mark")) {
        const std::string& name = words.word("the mark's name");
        // A mark named twice keeps its last place.
        marks[name] = words.point();
    } else {
        return false;
    }
    return true;
}

void ClipRecipe::stop(int frame) {
    timeline.cues.push_back({frame, {{"stop", {}}}});
}
