/*
 * Fills the class space with makers, which build the levels' special clips by class name, and with
 * the command addAnimation, which passes its first argument on as the linkage.
 */
#include "levels/LevelClasses.h"

#include "levels/LevelShapesAdditionalAnimation.h"
#include "levels/MineScene.h"
#include "levels/StaggeredEffects.h"
#include "levels/addAnimPosition_302.h"
#include "stage/Arguments.h"

namespace {

template <class Kind, class... More>
ClassSpace::Maker make(const ClassSpace& classes, More... more) {
    // The extra arguments are copied into the maker, since every call needs them again; the class
    // space is only referred to.
    return [&classes, more...](std::shared_ptr<const Timeline> timeline) {
        return std::make_shared<Kind>(std::move(timeline), classes, more...);
    };
}

} // namespace

void addLevelClasses(ClassSpace& classes) {
    const auto add = [&](const char* name, std::vector<int> fxFrames) {
        classes.makers[name] = make<StaggeredEffects>(classes, std::move(fxFrames));
    };
    // The number at an index is for the effect of that index: in Shape2_103, fx_0 begins in frame
    // 31 and fx_3 in frame 6.
    add("Shape1_143", {33, 21, 40, 8, 12, 33});
    add("Shape2_103", {31, 12, 24, 6});
    add("Shape3_64", {35, 13, 3, 19, 41});
    classes.makers["addAnimPosition_302"] = make<addAnimPosition_302>(classes);
    classes.makers["mine/scene"] = make<MineScene>(classes);

    classes.commands["addAnimation"] = [](Clip& clip, const std::vector<Value>& values) {
        LevelShapesAdditionalAnimation::addAnimation(clip, Arguments(values).text(0));
    };
}
