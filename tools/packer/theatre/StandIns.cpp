/*
 * Chooses the symbol that a clip shows for a role: its own picture, or a copy without the shadow,
 * with another face, or both. A copy is made once and found again by its name, which therefore has
 * to tell apart all that differs between copies.
 */
#include "tools/packer/theatre/StandIns.h"

#include "tools/packer/theatre/Faces.h"
#include "tools/packer/theatre/Shadows.h"

#include <algorithm>

namespace {

// A figure with all its moves is too large to be copied for each face.
Timeline cutTo(const Move& move, Timeline figure) {
    for (Part& part : figure.parts) {
        // Both are taken before the poses around them are erased, as they may derive from those.
        const Pose first = part.poseAt(move.from), last = part.poseAt(move.to);
        std::erase_if(part.poses, [&](const Pose& pose) {
            return pose.frame <= move.from || pose.frame >= move.to;
        });
        // For a move from 10 to 20, poses 11 to 19 stay and new ones stand at 10 and 20. The
        // frames keep their numbers, so a moment's `shows` still fits.
        part.poses.insert(part.poses.begin(), first)->frame = move.from;
        // A move of a single frame already has its one pose.
        if (move.to > move.from) part.poses.emplace_back(last).frame = move.to;
    }
    return figure;
}

} // namespace

std::string addStandIn(PackageContent& package, const Role& role, const Moment& moment,
                       const Wardrobe& wardrobe) {
    wardrobe.art.addTo(package, role.symbol);
    const Move* const move = role.moveWithOwnFace(moment);
    if (!role.shadowApart && !move) return role.symbol;

    std::string symbol = wardrobe.codename + "/stand-in/" + role.symbol;
    if (move) symbol += "/" + move->name + "/" + std::to_string(moment.face);
    const auto isThere = [&](const auto& definition) { return definition.first == symbol; };
    if (std::ranges::any_of(package.definitions, isThere)) return symbol;

    Timeline figure = withoutShadow(*wardrobe.art.timeline(role.symbol));
    if (move) figure = withFace(cutTo(*move, std::move(figure)), moment.face);
    package.definitions.emplace_back(symbol, std::make_shared<const Timeline>(std::move(figure)));
    return symbol;
}
