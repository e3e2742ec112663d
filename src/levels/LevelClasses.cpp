#include "levels/LevelClasses.h"

#include "levels/FrameFollower.h"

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
}
