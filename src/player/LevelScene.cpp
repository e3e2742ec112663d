#include "player/LevelScene.h"

#include "device/Log.h"

#include <algorithm>

namespace {

constexpr double glideSeconds = 0.25;

std::shared_ptr<Clip> initialStateOf(const Clip& root) {
    if (auto clip = root.child<Clip>("initial_state")) return clip;
    debugLog("Warning - 'initial_state' doesn't exist");
    return std::make_shared<Clip>();
}

} // namespace

LevelScene::LevelScene(std::shared_ptr<Clip> scene, const GameShell& shell)
    : root(std::move(scene))
    , initialState(initialStateOf(*root))
    , shell(shell) {
    const auto slides = readSlides();
    const auto slots = std::make_shared<std::vector<SlotRecord>>();
    for (const auto& slide : slides) {
        slotX.push_back(nearest(slide->content->x));
        if (!slide->fixedPosition) slots->push_back({slide, slotX.back()});
    }
    for (const auto& slide : slides) putSprite(slide, slots);
}

LevelScene::~LevelScene() {
    for (const SpriteRef& sprite : slideSprites) shell.stage.tweens.killOf(sprite.get());
}

std::vector<std::shared_ptr<Slide>> LevelScene::readSlides() const {
    std::vector<std::shared_ptr<Slide>> slides;
    for (int n = 1;; ++n) {
        const auto clip = root->child<Clip>("slide_" + std::to_string(n));
        if (!clip) break;
        const auto slide =
            std::make_shared<Slide>(slides.size(), std::to_string(n), clip, clip->hasMark("fixed"));
        for (int m = 1;; ++m) {
            const auto option = clip->child<Clip>("opt_" + std::to_string(m));
            if (!option) break;
            slide->options.emplace_back(m - 1, std::to_string(m), option);
        }
        if (!slide->options.empty()) slides.push_back(slide);
    }

    // A slide that has nothing to swap places with stays where it is.
    const auto movable = [](const auto& slide) { return !slide->fixedPosition; };
    if (std::count_if(slides.begin(), slides.end(), movable) == 1)
        for (const auto& slide : slides) slide->fixedPosition = true;
    return slides;
}

void LevelScene::putSprite(const std::shared_ptr<Slide>& slide, const SlotRecords& slots) {
    // The scene shows a slide's later options first by holding it higher.
    const int option = nearest(std::max(0., -slide->content->y) / shell.baseHeight);
    slide->firstOptionSelectedIndex = std::min<int>(option, slide->options.size() - 1);

    const auto sprite = std::make_shared<SlideDraggableSprite>(slide, shell.baseHeight);
    sprite->name = slide->content->name;
    sprite->scaledY = shell.container->scaleY;
    sprite->setXPositions(slots);
    sprite->onPositionChange = [this](bool now, const SlideDraggableSprite* except) {
        updateSlidesPositions(now, except);
    };
    sprite->x = slotX[slide->index];
    slide->draggableSprite = sprite.get();
    slide->content->leave();
    root->add(sprite);
    slideSprites.push_back(sprite);
}

void LevelScene::reset() {
    for (const SpriteRef& sprite : slideSprites) {
        sprite->slide()->reset();
        sprite->updateSelection();
    }
}

LevelScene::Arrangement LevelScene::arrangement() const {
    Arrangement places;
    for (const SpriteRef& sprite : slideSprites)
        places.push_back({sprite->slide()->optionSelectedIndex, sprite->slide()->position});
    return places;
}

void LevelScene::arrange(const Arrangement& arrangement) {
    for (std::size_t i = 0; i < arrangement.size(); ++i) {
        slide(i).reset();
        slide(i).optionSelectedIndex = arrangement[i].option;
        slide(i).position = arrangement[i].slot;
        slideSprites[i]->updateSelection();
    }
}

Play LevelScene::play(std::uint32_t initialState) const {
    Play play(initialState, slideSprites.size());
    for (const SpriteRef& sprite : slideSprites) {
        const Slide& slide = *sprite->slide();
        if (const Option* option = slide.selectedOption())
            play.addPlayableOptionAt({slide.id, option->id, option->state()}, slide.position);
    }
    return play;
}

void LevelScene::setSlideOptionState(std::uint32_t slide, std::uint32_t option,
                                     std::uint32_t state) {
    if (slideSprites.empty()) return;
    const auto within = [](std::uint32_t number, const auto& list) {
        return std::clamp<std::size_t>(number, 1, list.size()) - 1;
    };
    auto& options = this->slide(within(slide, slideSprites)).options;
    options[within(option, options)].setState(state);
}

void LevelScene::setArranging(bool arranging) {
    initialState->visible = arranging;
    for (const SpriteRef& sprite : slideSprites) {
        sprite->setEnabled(arranging);
        if (arranging) {
            sprite->slide()->showOptionsElements();
        } else {
            sprite->updateSelection();
            sprite->slide()->hideOptionsElements();
        }
    }
}

void LevelScene::showExtra(bool visible) {
    if (const NodeRef extra = initialState->child("extra")) extra->visible = visible;
    for (const SpriteRef& sprite : slideSprites)
        visible ? sprite->slide()->showExtra() : sprite->slide()->hideExtra();
}

void LevelScene::updateSlidesPositions(bool now, const SlideDraggableSprite* except) {
    Tweens& tweens = shell.stage.tweens;
    for (const SpriteRef& sprite : slideSprites) {
        if (sprite.get() == except) continue;
        const int x = slotX.at(sprite->slide()->position);
        sprite->setPosX(x);
        tweens.killOf(sprite.get());
        if (now)
            sprite->x = x;
        else if (sprite->x != x)
            tweens.move(property(sprite, &Node::x), x, glideSeconds,
                        {.ease = cubicOut, .onComplete = [sprite] {
                             if (const auto arrived = sprite->onPositionChangeEnd) arrived();
                         }});
    }
}
