/*
 * Sends each child fx_i to the frame at index i and plays it from there; where a child is missing,
 * its number is skipped and the others keep theirs.
 */
#include "levels/StaggeredEffects.h"

StaggeredEffects::StaggeredEffects(std::shared_ptr<const Timeline> timeline,
                                   const ClassSpace& classes, const std::vector<int>& fxFrames)
    : Clip(std::move(timeline), classes) {
    for (std::size_t i = 0; i < fxFrames.size(); ++i)
        if (const auto effect = child<Clip>("fx_" + std::to_string(i)))
            effect->gotoAndPlay(fxFrames[i]);
}
