#include "story/Expert.h"

#include "app/LevelTableFile.h"
#include "device/Files.h"
#include "story/Answer.h"

#include <algorithm>

namespace {

constexpr Point playButton{1200, 655};

void gather(const Node& node, std::vector<std::shared_ptr<SlideDraggableSprite>>& slides) {
    for (const NodeRef& child : node.children()) {
        if (auto slide = std::dynamic_pointer_cast<SlideDraggableSprite>(child))
            slides.push_back(std::move(slide));
        else
            gather(*child, slides);
    }
}

} // namespace

Expert::Expert(Rehearsal& rehearsal)
    : rehearsal(rehearsal)
    , levels(readLevelTableFile(installDirectory() / "cfg.qnt")) {}

bool Expert::winLevel(std::uint32_t lastState) {
    if (!waitForSlides()) return false;
    const GameLevelPlayer& player = *flow().levelPlayer;
    const std::int32_t index = player.levelIndex();
    Slides slides;
    for (const SpriteRef& sprite : slidesOnScreen()) slides.push_back(sprite->slide());
    for (const auto& arrangement : findAnswer(levels[index], slides, lastState)) {
        if (!waitForSlides()) return false;
        arrange(arrangement);
        rehearsal.tap(playButton.x, playButton.y);
    }
    return rehearsal.waitUntil([&] { return player.levelIndex() != index; });
}

bool Expert::waitForSlides() {
    return rehearsal.waitUntil(
        [&] { return flow().levelPlayer->playMode() == LevelRun::PLAY_MODE_SELECT; });
}

std::vector<Expert::SpriteRef> Expert::slidesOnScreen() const {
    std::vector<SpriteRef> slides;
    gather(*flow().levelPlayer, slides);
    std::ranges::sort(slides, {}, [](const SpriteRef& sprite) { return sprite->slide()->index; });
    return slides;
}

// From left to right: what is brought to its slot pushes those that are still to come on.
void Expert::arrange(const LevelScene::Arrangement& wanted) {
    const auto slides = slidesOnScreen();
    const auto standingIn = [&](std::uint32_t slot) {
        return *std::ranges::find(
            slides, slot, [](const SpriteRef& sprite) { return sprite->slide()->position; });
    };
    for (std::uint32_t slot = 0; slot < slides.size(); ++slot) {
        const auto place = std::ranges::find(wanted, slot, &LevelScene::Place::slot);
        const SpriteRef slide = slides[place - wanted.begin()];
        if (slide->slide()->position != slot) {
            rehearsal.drag(middleOf(*slide), middleOf(*standingIn(slot)), 0.4);
            rehearsal.wait(0.5);
        }
        const int options = slide->slide()->options.size();
        int turns = (place->option - slide->slide()->optionSelectedIndex + options) % options;
        for (; turns > 0; --turns) {
            const Point from = middleOf(*slide);
            rehearsal.drag(from, {from.x, from.y - 200}, 0.2);
            rehearsal.wait(0.5);
        }
    }
}

Point Expert::middleOf(const SlideDraggableSprite& slide) const {
    return slide.toScreen() * Point{slide.slideWidth() / 2, 640};
}
