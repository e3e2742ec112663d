#include "player/Tutorial.h"

#include <utility>

namespace {

constexpr std::int32_t swapSlides = -1;

} // namespace

struct Tutorial::Lesson {
    std::string codename;
    std::uint32_t play;  // in which it is taught; 0 for every one
    std::int32_t option; // that slide 1 is to show, unless it is to swap places with slide 2

    std::size_t slides() const { return option == swapSlides ? 2 : 1; }
};

const Tutorial::Lesson Tutorial::lessons[] = {
    {"village", 1, 1}, {"house", 0, swapSlides}, {"bridge", 2, 0}};

std::unique_ptr<Tutorial> Tutorial::of(const std::string& codename, const LevelScene& scene,
                                       LevelBoard& board, const GameShell& shell) {
    if (shell.tvOS) return nullptr;
    for (const Lesson& lesson : lessons)
        if (lesson.codename == codename && lesson.slides() <= scene.sprites().size())
            return std::unique_ptr<Tutorial>(new Tutorial(lesson, scene, board, shell));
    return nullptr;
}

Tutorial::Tutorial(const Lesson& lesson, const LevelScene& scene, LevelBoard& board,
                   const GameShell& shell)
    : lesson(lesson)
    , scene(scene)
    , board(board)
    , shell(shell) {}

Tutorial::~Tutorial() {
    reportOfSlide1() = {};
}

std::function<void()>& Tutorial::reportOfSlide1() const {
    SlideDraggableSprite& sprite = *scene.sprites().front();
    return lesson.option == swapSlides ? sprite.onPositionChangeEnd : sprite.onChange;
}

bool Tutorial::taughtNow() const {
    return currentPlay > 0 && (lesson.play == 0 || lesson.play == currentPlay);
}

bool Tutorial::learnt() const {
    if (lesson.option == swapSlides)
        return scene.slide(0).position == 1 && scene.slide(1).position == 0;
    return scene.slide(0).optionSelectedIndex == lesson.option;
}

void Tutorial::begin(std::uint32_t play) {
    currentPlay = play;
    reportOfSlide1() = [this] { moved(); };
    if (taughtNow() && !ended) teach();
}

void Tutorial::leaveOff() {
    currentPlay = 0;
    hint = nullptr;
}

void Tutorial::moved() {
    if (!taughtNow() || ended) return;
    hint = nullptr;
    if (!learnt())
        teach();
    else if (lesson.option != swapSlides)
        show("2", board.buttons->playFace());
}

void Tutorial::teach() {
    show("1");
    awaitTouch();
}

void Tutorial::awaitTouch() {
    touches.clear();
    for (std::size_t i = 0; i < lesson.slides(); ++i)
        touches.push_back(scene.sprites()[i]->pressed.listen([this](const PointerEvent&) {
            touches.clear();
            hint = nullptr;
        }));
}

void Tutorial::playPressed() {
    if (taughtNow() && learnt()) ended = true;
}

void Tutorial::rewound() {
    if (!taughtNow() || !std::exchange(ended, false)) return;
    awaitTouch();
    moved();
}

void Tutorial::show(const std::string& step, Point at) {
    const auto clip = shell.stage.classes.makeClip("Tut_" + lesson.codename + "_" + step);
    if (!clip) return;
    clip->name = "tut_" + step;
    clip->x = at.x;
    clip->y = at.y;
    hint = std::make_unique<LoopedClip>(clip, board, shell.stage.tweens);
}

void Tutorial::pause() {
    if (hint) hint->pause();
}

void Tutorial::resume() {
    if (hint) hint->resume();
}
