// What the tape effect costs: the frames of a level that is wound back, with new bands in each of
// them, measured against the same frames without any of it. Without any graphics hardware, as on
// the slowest machine that plays the game.
#include "Measure.h"
#include "display/PlayheadRewindEffect.h"
#include "rehearsal/Rehearsal.h"

#include <cstdio>

namespace {

NodeRef find(const Node& in, const std::function<bool(const Node&)>& wanted) {
    for (const NodeRef& node : in.children()) {
        if (wanted(*node)) return node;
        if (const NodeRef found = find(*node, wanted)) return found;
    }
    return nullptr;
}

double drawing(const Stage& stage, Canvas& canvas, Texture& elsewhere) {
    const double spent = milliseconds([&] {
        stage.draw(canvas);
        canvas.drawOn(&elsewhere); // which waits until everything is drawn
    });
    canvas.drawOn(nullptr);
    return spent;
}

} // namespace

int main() {
    Rehearsal rehearsal;
    rehearsal.beginInLevel("forest");
    Stage& stage = rehearsal.stage;
    const auto arranging = [&] {
        return rehearsal.game->gameFlow().levelPlayer->playMode() == LevelRun::PLAY_MODE_SELECT;
    };
    rehearsal.waitUntil(arranging);
    const auto bands =
        std::dynamic_pointer_cast<PlayheadRewindEffect>(find(stage.root(), [](const Node& node) {
            return dynamic_cast<const PlayheadRewindEffect*>(&node) != nullptr;
        }));
    rehearsal.tap(1200, 655); // plays what fails

    OffscreenCanvas offscreen(1280, 720);
    const auto elsewhere = offscreen.canvas().target(1, 1);
    std::vector<double> whole, torn;
    for (; !arranging(); rehearsal.wait(1 / stage.frameRate)) {
        const NodeRef sign =
            find(stage.root(), [](const Node& node) { return node.name == "sign"; });
        if (!sign) continue;
        // Turn by turn, so that whatever else the machine does meanwhile weighs on both alike.
        for (int round = 0; round < 20; ++round) {
            sign->parent()->visible = true;
            bands->tick();
            torn.push_back(drawing(stage, offscreen.canvas(), *elsewhere));
            sign->parent()->visible = false;
            bands->hideBands();
            whole.push_back(drawing(stage, offscreen.canvas(), *elsewhere));
        }
    }
    std::printf("Drawing a frame of the tape effect in software costs %.2f times the same frame "
                "without it (%.2f ms against %.2f ms)\n",
                median(torn) / median(whole), median(torn), median(whole));
}
