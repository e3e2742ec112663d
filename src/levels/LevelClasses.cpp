#include "levels/LevelClasses.h"

#include "levels/FrameFollower.h"
#include "levels/LevelShapesAdditionalAnimation.h"
#include "levels/StaggeredEffects.h"
#include "stage/Arguments.h"

namespace {

template <class Kind>
ClassSpace::Maker make(const ClassSpace& classes) {
    return [&classes](std::shared_ptr<const Timeline> timeline) {
        return std::make_shared<Kind>(std::move(timeline), classes);
    };
}

} // namespace

void addLevelClasses(ClassSpace& classes) {
    classes.makers["jackpot/addAnimPosition_302"] = make<FrameFollower>(classes);

    const auto stagger = [&classes](std::vector<int> frames) -> ClassSpace::Maker {
        return [&classes, frames](std::shared_ptr<const Timeline> timeline) {
            return std::make_shared<StaggeredEffects>(std::move(timeline), classes, frames);
        };
    };
    classes.makers["shapes/Shape1_143"] = stagger({33, 21, 40, 8, 12, 33});
    classes.makers["shapes/Shape2_103"] = stagger({31, 12, 24, 6});
    classes.makers["shapes/Shape3_64"] = stagger({35, 13, 3, 19, 41});
    classes.commands["addAnimation"] = [](Clip& clip, const std::vector<Value>& values) {
        LevelShapesAdditionalAnimation::addAnimation(clip, Arguments(values).text(0));
    };
}
