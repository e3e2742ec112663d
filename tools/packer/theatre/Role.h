// A Role is one figure or thing on its way through a clip. It is worked out frame by frame; only
// the frames in which something turns are written into the clip.
#pragma once

#include "stage/Timeline.h"
#include "tools/packer/art/Move.h"

#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

// What there is to see of a role in one frame.
struct Moment {
    bool there = false;
    double x = 0, y = 0;
    double scaleX = 1, scaleY = 1;
    double rotation = 0;
    double alpha = 1;
    int shows = 0; // the figure's own frame
};

class Role {
public:
    // The higher ones stand in front.
    enum Layer {
        backdrops = -1,
        things,
        portals,
        figures,
        foremost,
        children = 100,
        bubbles = 1000
    };

    // `moves` are those of the symbol, which the role can play.
    Role(std::string name, std::string symbol, int layer, int frames,
         const std::vector<Move>& moves);

    const std::string name;
    const std::string symbol;
    int layer;
    int settled = 0;               // since when it stands where it stands
    std::vector<int> steps;        // the frames in which it can be heard walking
    std::set<std::string> visited; // the places that it was told to visit

    int frames() const { return static_cast<int>(moments.size()); }

    // The move of that name, if it has one.
    const Move* move(std::string_view name) const;

    // Frames are counted from 1 and held within the clip.
    Moment& at(int frame);
    const Moment& at(int frame) const;

    // Changes every moment from a frame on.
    void from(int frame, const std::function<void(Moment&)>& change);

    // Changes the moments of a stretch; `way` goes from 0 before its first frame to 1 in its last.
    void during(int from, int to, const std::function<void(Moment&, double way)>& change);

    // The role's parts in the clip: one for each time that it is there.
    std::vector<Part> parts() const;

private:
    Part part(int from, int to) const;

    const std::vector<Move>& moves;
    std::vector<Moment> moments;
};
