// A Scene is what a level's `scene` file says: its slides with their options, the pictures that
// make them up, and the stage directions for its clips.
#pragma once

#include "data/DataNode.h"

#include <string>
#include <vector>

// One picture in a panel, in design units from the panel's top left corner.
struct Prop {
    DataNode line;      // where it stands in the text
    std::string name;   // by which stage directions speak of it; the symbol's own name without one
    std::string symbol; // what the art makes under that name
    double x = 0, y = 0;
    double depth = 0; // how far behind the stage
    double scale = 1;
    double rotation = 0;
    double turning = 0; // by how much more in each further state
    bool flipped = false;
    std::string shows; // the label of the frame that it shows, if it has several

    // Whether it fills its slide from edge to edge.
    bool isPanel() const { return x == 0 && y == 0; }
};

struct SceneOption {
    std::vector<Prop> backdrop;            // stays while clips play
    std::vector<std::vector<Prop>> states; // what clips move, in each state; at least one
    std::vector<Prop> extra;               // the level's hidden extra, where this option shows it
};

struct SceneSlide {
    bool fixed = false;
    int firstOption = 1;
    double x = 0, width = 0;
    std::vector<SceneOption> options;
};

struct Scene {
    std::string codename;
    std::vector<Prop> background;
    std::vector<Prop> inDepth; // between the background and the slides, the farthest first
    std::vector<std::vector<Prop>> initialStates; // one for each initial state; at least one
    std::vector<SceneSlide> slides;
    std::vector<DataNode> directions; // what the theatre is told beyond the cues

    // Reads levels/<codename>/scene.
    static Scene read(const DataNode& file, std::string codename);
};
