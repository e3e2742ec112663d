/*
 * Turns the clips slide_1, slide_2 and so on of a level's scene into draggable sprites, and keeps
 * which option each shows and which slot it stands in. The slides hold this state and
 * updateSlidesPositions moves the sprites to match it, so a change of slots made here shows only
 * once that has run. play() reads the same state to describe the arrangement. Sprites are listed
 * by slide, not by slot, so an index stays valid however they are moved.
 */
#include "player/LevelScene.h"

#include "device/Log.h"

#include <algorithm>

namespace {

constexpr double glideSeconds = 0.25;

std::shared_ptr<Clip> initialStateOf(const Clip& levelContent) {
    if (auto clip = levelContent.child<Clip>("initial_state")) return clip;
    debugLog("Warning - 'initial_state' doesn't exist");
    // An empty clip takes its place, so the other methods needn't test for null.
    return std::make_shared<Clip>();
}

} // namespace

LevelScene::LevelScene(std::shared_ptr<Clip> scene, const GameShell& shell)
    : levelContent(std::move(scene))
    , levelInitialStateClip(initialStateOf(*levelContent))
    , shell(shell) {
    const auto slides = readSlides();
    const auto slots = std::make_shared<std::vector<SlotRecord>>();
    // The places are read before putSprite takes the slides' contents out of the scene. Fixed
    // slides have a place but no entry in the slots.
    for (const auto& slide : slides) {
        levelSlidesXPos.push_back(nearest(slide->content->x));
        if (!slide->fixedPosition) slots->push_back({slide, levelSlidesXPos.back()});
    }
    for (const auto& slide : slides) putSprite(slide, slots);
}

LevelScene::~LevelScene() {
    clearSlides();
}

void LevelScene::clearSlides() {
    for (const SpriteRef& sprite : slidesDraggable) {
        // A glide's completion holds its sprite and could otherwise keep it beyond the scene.
        shell.stage.tweens.killOf(sprite.get());
        sprite->slide()->clear();
    }
}

std::vector<std::shared_ptr<Slide>> LevelScene::readSlides() const {
    std::vector<std::shared_ptr<Slide>> slides;
    for (int n = 1;; ++n) {
        const auto clip = levelContent->child<Clip>("slide_" + std::to_string(n));
        // Counting stops at the first gap: without a slide_3, a slide_4 isn't read.
        if (!clip) break;
        const auto slide =
            std::make_shared<Slide>(slides.size(), std::to_string(n), clip, clip->hasMark("fixed"));
        for (int m = 1;; ++m) {
            const auto option = clip->child<Clip>("opt_" + std::to_string(m));
            if (!option) break;
            slide->options.emplace_back(m - 1, std::to_string(m), option);
        }
        // A slide without options is left out. If slide_2 has none, slide_3 gets index 1 but keeps
        // the id "3", so the indexes have no gaps.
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
    // With a baseHeight of 1000 and y at -1900, 1.9 rounds to 2, which a slide with two options
    // limits to index 1; a y above 0 gives 0.
    slide->firstOptionSelectedIndex = std::min<int>(option, slide->options.size() - 1);

    const auto sprite = std::make_shared<SlideDraggableSprite>(slide, shell.baseHeight);
    sprite->name = slide->content->name;
    sprite->scaledY = shell.container->scaleY;
    sprite->setXPositions(slots);
    sprite->onPositionChange = [this](bool now, const SlideDraggableSprite* slideDrgException) {
        updateSlidesPositions(now, slideDrgException);
    };
    sprite->x = levelSlidesXPos[slide->index];
    slide->draggableSprite = sprite.get();
    slide->content->leave();
    levelContent->add(sprite);
    slidesDraggable.push_back(sprite);
}

void LevelScene::reset() {
    for (const SpriteRef& sprite : slidesDraggable) {
        sprite->slide()->reset();
        sprite->updateSelection();
    }
}

LevelScene::Arrangement LevelScene::arrangement() const {
    Arrangement places;
    for (const SpriteRef& sprite : slidesDraggable)
        places.push_back({sprite->slide()->optionSelectedIndex, sprite->slide()->position});
    return places;
}

void LevelScene::arrange(const Arrangement& arrangement) {
    for (std::size_t i = 0; i < arrangement.size(); ++i) {
        // Place i belongs to sprite i. The reset comes first, as it would undo the option and slot
        // set after it. The sprites aren't moved here.
        slide(i).reset();
        slide(i).optionSelectedIndex = arrangement[i].option;
        slide(i).position = arrangement[i].slot;
        slidesDraggable[i]->updateSelection();
    }
}

Play LevelScene::play(std::uint32_t initialState) const {
    std::vector<PlayableOption> options(slidesDraggable.size());
    for (const SpriteRef& sprite : slidesDraggable) {
        const Slide& slide = *sprite->slide();
        // Entries go by slot: the slide of index 0, standing in slot 2, fills options[2], so slots
        // must be distinct and below the number of slides.
        if (const Option* option = slide.selectedOption())
            options[slide.position] = {slide.id, option->id, option->state()};
    }
    Play play(initialState, options.size());
    play.setPlayableOptions(options);
    return play;
}

void LevelScene::setSlideOptionState(std::uint32_t slide, std::uint32_t option,
                                     std::uint32_t state) {
    // The clamp below needs at least one slide; slides without options were already dropped by
    // readSlides.
    if (slidesDraggable.empty()) return;
    const auto within = [](std::uint32_t number, const auto& list) {
        // Of 3 slides, number 0 gives index 0, 2 gives 1 and 9 gives 2.
        return std::clamp<std::size_t>(number, 1, list.size()) - 1;
    };
    auto& options = this->slide(within(slide, slidesDraggable)).options;
    options[within(option, options)].setState(state);
}

void LevelScene::setArranging(bool arranging) {
    levelInitialStateClip->visible = arranging;
    enableDragSlides(arranging);
    for (const SpriteRef& sprite : slidesDraggable) {
        if (arranging) {
            sprite->slide()->showOptionsElements();
        } else {
            sprite->updateSelection();
            sprite->slide()->hideOptionsElements();
        }
    }
}

void LevelScene::enableDragSlides(bool enable) {
    for (const SpriteRef& sprite : slidesDraggable) sprite->setEnabled(enable);
}

void LevelScene::showExtra(bool visible) {
    if (const NodeRef extra = levelInitialStateClip->child("extra")) extra->visible = visible;
    for (const SpriteRef& sprite : slidesDraggable)
        visible ? sprite->slide()->showExtra() : sprite->slide()->hideExtra();
}

void LevelScene::updateSlidesPositions(bool now, const SlideDraggableSprite* slideDrgException) {
    Tweens& tweens = shell.stage.tweens;
    for (const SpriteRef& sprite : slidesDraggable) {
        if (sprite.get() == slideDrgException) continue;
        const int x = levelSlidesXPos.at(sprite->slide()->position);
        sprite->setPosX(x);
        // Ends a glide to an earlier place, which would pull against the new one.
        tweens.killOf(sprite.get());
        if (now)
            sprite->x = x;
        else if (sprite->x != x)
            tweens.move(property(sprite, &Node::x), x, glideSeconds,
                        {.ease = cubicOut, .onComplete = [sprite] {
                             // Called only after a glide, not for a jump or a sprite that is
                             // already in place.
                             if (const auto arrived = sprite->onPositionChangeEnd) arrived();
                         }});
    }
}
