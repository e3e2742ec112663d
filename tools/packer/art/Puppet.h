// A Puppet is a paper figure with joints: pictures that turn around the points where they are
// pinned together. It works out how they stand in every frame of all its moves.
#pragma once

#include "tools/packer/art/PuppetPlan.h"

#include <string_view>
#include <utility>
#include <vector>

class Puppet {
public:
    explicit Puppet(PuppetPlan plan)
        : drawn(std::move(plan)) {}

    const PuppetPlan& plan() const { return drawn; }

    // All moves one after the other, each under a label of its name.
    Timeline timeline() const;
    std::vector<Move> moves() const;

    // Where a mark is in a frame of the timeline; the origin when there is no such mark.
    Pose mark(std::string_view name, int frame) const;

private:
    using Stance = PuppetPlan::Stance;
    using Track = PuppetPlan::Track;
    using MovePlan = PuppetPlan::MovePlan;

    // The move that a frame of the timeline belongs to, and the frame within it.
    std::pair<const MovePlan&, int> moveAt(int frame) const;

    // How every part stands in a frame of a move.
    std::vector<Stance> stances(const MovePlan& movePlan, int frame) const;
    const Track* trackOf(const MovePlan& movePlan, int joint) const;
    int shows(const MovePlan& movePlan, int joint, int frame) const;
    Pose pose(const Stance& stance, int frame, int shows) const;

    PuppetPlan drawn;
};
