// A Role is one figure or thing on its way through a clip. It is worked out frame by frame; only
// the frames in which something turns are written into the clip.
#pragma once

#include "stage/Geometry.h"
#include "stage/Timeline.h"
#include "tools/packer/art/Move.h"

#include <functional>
#include <map>
#include <optional>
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
    int shows = 0;               // the figure's own frame
    int face = 0;                // the frame of its head, where that isn't as its move says
    std::optional<double> depth; // where it doesn't stand as its layer says; higher is in front
    bool aloft = false;          // nothing is known of the ground below it
    double lift = 0;             // how far it has hopped off the ground
    bool rolls = false;

    Matrix placing() const { return Matrix::placing(x, y, scaleX, scaleY, rotation); }
    bool operator==(const Moment&) const = default;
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

    // The depth between two roles that stand right behind each other.
    static constexpr double hair = 1e-6;

    // In its layer the role stands in front of those with a lower `number`. `moves` are those of
    // the symbol, which it can play.
    Role(std::string name, std::string symbol, int layer, int number, int frames,
         const std::vector<Move>& moves);

    const std::string name;
    const std::string symbol;
    int layer;
    int settled = 0;               // since when it stands where it stands
    std::vector<int> steps;        // the frames in which it can be heard walking
    std::set<std::string> visited; // the places that it was told to visit
    bool shadowApart = false;      // another role shows its shadow

    int frames() const { return static_cast<int>(moments.size()); }

    // The move of that name, if it has one.
    const Move* move(std::string_view name) const;
    const Move* moveAt(int shows) const; // the one that a frame of its picture belongs to
    const Move* moveWithOwnFace(const Moment& moment) const; // none where the move's face shows

    // Frames are counted from 1 and held within the clip.
    Moment& at(int frame);
    const Moment& at(int frame) const;

    // Changes every moment from a frame on.
    void from(int frame, const std::function<void(Moment&)>& change);

    // Changes the moments of a stretch; `way` goes from 0 before its first frame to 1 in its last.
    void during(int from, int to, const std::function<void(Moment&, double way)>& change);

    double depthOf(const Moment& moment) const;

    // The role's parts in the clip by their depths: one for each time that it is there, or there at
    // another depth, or with another face.
    using SymbolOf = std::function<std::string(const Role&, const Moment&)>;
    std::multimap<double, Part> parts(const SymbolOf& symbolOf) const;

private:
    bool inOnePart(const Moment& one, const Moment& other) const;
    std::vector<Pose> poses(int from, int to) const;

    const int number;
    const std::vector<Move>& moves;
    std::vector<Moment> moments;
};
