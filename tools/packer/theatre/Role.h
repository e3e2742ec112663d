// A Role is one figure or thing on its way through a clip. It is worked out frame by frame; only
// the frames in which something turns are written into the clip.
#pragma once

#include "stage/Timeline.h"

#include <functional>
#include <string>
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
    Role(std::string name, std::string symbol, int layer, int frames);

    const std::string name;
    const std::string symbol;
    int layer; // the higher ones stand in front

    int frames() const { return static_cast<int>(moments.size()); }

    // Frames are counted from 1 and held within the clip.
    Moment& at(int frame);
    const Moment& at(int frame) const;

    std::vector<Moment> since(int frame) const {
        return {moments.begin() + frame - 1, moments.end()};
    }

    // Changes every moment from a frame on.
    void from(int frame, const std::function<void(Moment&)>& change);

    // Changes the moments of a stretch; `way` goes from 0 before its first frame to 1 in its last.
    void during(int from, int to, const std::function<void(Moment&, double way)>& change);

    // The role's parts in the clip: one for each time that it is there.
    std::vector<Part> parts() const;

private:
    Part part(int from, int to) const;
    bool runsStraight(int from, int to) const;

    std::vector<Moment> moments;
};
