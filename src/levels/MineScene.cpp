#include "levels/MineScene.h"

namespace {

constexpr double sceneWidth = 2272, sceneHeight = 1280;
constexpr Perspective view{.fieldOfView = 130.120647, .width = sceneWidth, .centre = {275, 200}};

} // namespace

MineScene::MineScene(std::shared_ptr<const Timeline> timeline, const ClassSpace& classes)
    : Clip(std::move(timeline), classes)
    , addedToStage(shown.listen([this] { perspective = view; })) {
    // Its motion has a single frame, in the middle of the bottom edge.
    if (const NodeRef inDepth = child("")) {
        inDepth->x = sceneWidth / 2;
        inDepth->y = sceneHeight;
    }
}
