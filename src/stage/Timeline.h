// A Timeline says what a clip shows in each of its frames and what it does there. It is the form in
// which levels, buttons and figures come out of a content package; a Clip plays it.
//
// What a frame shows depends on the frame alone, so that a clip can be wound to any frame,
// backwards too, and looks there just as it did when it was played.
#pragma once

#include "data/Value.h"

#include <string>
#include <vector>

// How a part gets from one pose to the next.
enum class Glide : std::uint8_t { Steady, Soft, Speeding, Slowing, Jump };

// Where and how a part stands in a frame.
struct Pose {
    int frame = 1;
    float x = 0, y = 0;
    float scaleX = 1, scaleY = 1;
    float rotation = 0; // degrees, clockwise
    float alpha = 1;
    int shows = 0; // the frame that the part itself shows, gliding too; 0 lets it play by itself
    Glide glide = Glide::Steady;
    float z = 0; // how far behind the clip
};

// One thing on the clip's stage, from frame `from` to frame `to`.
struct Part {
    std::string name;   // by which the clip's child can be asked for; may be empty
    std::string symbol; // the class that it is an instance of
    int from = 1, to = 1;
    std::vector<Pose> poses; // in the order of their frames, at least one

    // Between two poses it is on its way, by the glide of the earlier one.
    Pose poseAt(int frame) const;
};

// One command of a cue, such as playFX("birds").
struct Command {
    std::string name;
    std::vector<Value> arguments;
};

struct Cue {
    int frame = 1;
    std::vector<Command> commands;
};

struct Label {
    std::string name;
    int frame = 1;
};

struct Timeline {
    int frames = 1;
    std::vector<Label> labels;      // in the order of their frames
    std::vector<Cue> cues;          // in the order of their frames, one for each
    std::vector<Part> parts;        // the lowest first
    std::vector<std::string> marks; // such as "fixed", for whoever looks at the clip
};
