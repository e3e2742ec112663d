/*
 * Brings slides into a wanted arrangement by dragging them as a finger would, and taps play.
 * waitForSlides comes first, since slides can be moved only in the select mode. The sprites are
 * collected from the level player's tree at each call, and a pause after each drag lets them
 * settle, because the next drag starts from where they then stand.
 */
#include "rehearsal/SlideArranger.h"

#include <algorithm>

namespace {

constexpr Point playButton{1200, 655};

void gather(const Node& node, std::vector<std::shared_ptr<SlideDraggableSprite>>& sprites) {
    for (const NodeRef& child : node.children()) {
        if (auto sprite = std::dynamic_pointer_cast<SlideDraggableSprite>(child))
            sprites.push_back(std::move(sprite));
        else
            gather(*child, sprites);
    }
}

Point middleOf(const SlideDraggableSprite& sprite) {
    return sprite.toScreen() * Point{sprite.slideWidth() / 2, 640};
}

} // namespace

bool SlideArranger::waitForSlides() {
    return rehearsal.waitUntil(
        [&] { return rehearsal.levelPlayer().playMode() == GameLevelPlayer::PLAY_MODE_SELECT; });
}

SlideArranger::Slides SlideArranger::slides() const {
    Slides slides;
    for (const SpriteRef& sprite : sprites()) slides.push_back(sprite->slide());
    return slides;
}

std::vector<SlideArranger::SpriteRef> SlideArranger::sprites() const {
    std::vector<SpriteRef> sprites;
    gather(rehearsal.levelPlayer(), sprites);
    // Sorted by the slide's own index and not by where it stands, so that sprite n belongs to
    // entry n of a wanted arrangement.
    std::ranges::sort(sprites, {}, [](const SpriteRef& sprite) { return sprite->slide()->index; });
    return sprites;
}

// From left to right: what is brought to its slot pushes those that are still to come on.
void SlideArranger::arrange(const LevelScene::Arrangement& wanted) {
    const auto all = sprites();
    const auto standingIn = [&](std::uint32_t slot) {
        return *std::ranges::find(
            all, slot, [](const SpriteRef& sprite) { return sprite->slide()->position; });
    };
    // To get 3 1 2 from 1 2 3, slot 0 takes slide 3 and pushes 1 and 2 on, so the later slots need
    // no drag. The wanted arrangement has to name every slot, as the search result is used
    // directly.
    for (std::uint32_t slot = 0; slot < all.size(); ++slot) {
        const auto place = std::ranges::find(wanted, slot, &LevelScene::Place::slot);
        const SpriteRef sprite = all[place - wanted.begin()];
        const Slide& slide = *sprite->slide();
        if (slide.position != slot) {
            rehearsal.drag(middleOf(*sprite), middleOf(*standingIn(slot)), 0.4);
            rehearsal.wait(0.5);
        }
        const int options = slide.options.size();
        // Each drag upwards turns one option on, and the last leads to the first. With three
        // options, from 2 to 0 is (0 - 2 + 3) % 3 = 1 turn; adding the count keeps the difference
        // from going below zero.
        int turns = (place->option - slide.optionSelectedIndex + options) % options;
        for (; turns > 0; --turns) {
            const Point from = middleOf(*sprite);
            rehearsal.drag(from, {from.x, from.y - 200}, 0.2);
            rehearsal.wait(0.5);
        }
    }
}

void SlideArranger::pressPlay() {
    rehearsal.tap(playButton.x, playButton.y);
}
