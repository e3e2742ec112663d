/*
 * Finds the lesson for a level's codename and shows its hints step by step. begin sets the current
 * play and hooks teach to the slides' callbacks; each change then leads through teach to nextStep,
 * which works out the step from the scene, and to show, which swaps the clip. With a focus, its
 * signals call teach too; without one, a touch on a slide hides the hint. playPressed ends a
 * lesson that is learnt, and leaveOff suspends it until the next begin.
 */
#include "player/Tutorial.h"

#include <utility>

namespace {

// What can be taught other than to choose an option.
constexpr std::int32_t swapSlides = -1, moveFocus = -2;

} // namespace

struct Tutorial::Lesson {
    std::string codename;
    std::uint32_t play; // in which it is taught; 0 for every one
    std::int32_t goal;  // the option that slide 1 is to show, or one of the above

    std::size_t slides() const { return goal == swapSlides ? 2 : 1; }
};

// The bridge lesson, for instance, is taught only in play 2 and is learnt when slide(0) shows
// option 0; the house lesson holds for every play and needs two slides.
const Tutorial::Lesson Tutorial::lessons[] = {
    {"village", 1, 1}, {"house", 0, swapSlides}, {"bridge", 2, 0}, {"forest", 0, moveFocus}};

std::unique_ptr<Tutorial> Tutorial::of(const std::string& codename, const LevelScene& scene,
                                       SlideFocus* focus, LevelBoard& board,
                                       const GameShell& shell) {
    for (const Lesson& lesson : lessons)
        if (lesson.codename == codename && lesson.slides() <= scene.sprites().size() &&
            (focus || lesson.goal != moveFocus))
            return std::unique_ptr<Tutorial>(new Tutorial(lesson, scene, focus, board, shell));
    return nullptr;
}

Tutorial::Tutorial(const Lesson& lesson, const LevelScene& scene, SlideFocus* focus,
                   LevelBoard& board, const GameShell& shell)
    : lesson(lesson)
    , scene(scene)
    , focus(focus)
    , board(board)
    , shell(shell) {
    if (!focus) return;
    // These listeners stay for the Tutorial's whole life, since awaitTouch, which clears the list,
    // is called only without a focus.
    watched = {focus->gripped.listen([this] { teach(); }), focus->moved.listen([this] {
                   focusMoved = true;
                   teach();
               })};
}

Tutorial::~Tutorial() {
    // The sprites belong to the scene and would otherwise keep callbacks that capture this.
    listenToSlides({});
}

void Tutorial::listenToSlides(const std::function<void()>& moved) const {
    for (std::size_t i = 0; i < lesson.slides(); ++i) {
        SlideDraggableSprite& sprite = *scene.sprites()[i];
        (lesson.goal == swapSlides ? sprite.onPositionChangeEnd : sprite.onChange) = moved;
    }
}

bool Tutorial::taughtNow() const {
    return currentPlay > 0 && (lesson.play == 0 || lesson.play == currentPlay);
}

bool Tutorial::learnt() const {
    if (lesson.goal == moveFocus) return focusMoved;
    if (lesson.goal == swapSlides)
        return scene.slide(0).position == 1 && scene.slide(1).position == 0;
    return scene.slide(0).optionSelectedIndex == lesson.goal;
}

// Names the hint that helps the player on; empty when he needs none.
std::string Tutorial::nextStep() const {
    if (lesson.goal == moveFocus) return learnt() ? "" : "1";
    // Without a remote, a chosen option leads on to the hint at the play button, while a finished
    // swap needs no further hint.
    if (!focus) return !learnt() ? "1" : lesson.goal == swapSlides ? "" : "2";
    if (learnt()) return "3";
    const Slide* held = focus->held();
    // Holding a slide other than the one with index 0 gives 2B.
    return !held ? "1" : held->index == 0 ? "2" : "2B";
}

void Tutorial::begin(std::uint32_t play) {
    currentPlay = play;
    listenToSlides([this] { teach(); });
    teach();
}

void Tutorial::leaveOff() {
    currentPlay = 0;
    tutorialAnimation = nullptr;
}

void Tutorial::teach() {
    if (!taughtNow() || tutorialEnded) return;
    show(nextStep());
    if (!focus && !learnt()) awaitTouch();
}

void Tutorial::show(const std::string& step) {
    // A hint that is already up keeps running; one that a touch took away starts anew, even for
    // the same step.
    if (tutorialAnimation && step == shownStep) return;
    tutorialAnimation = nullptr;
    shownStep = step;
    if (step.empty()) return;
    const std::string name = (focus ? "Tut_tvOS_" : "Tut_") + lesson.codename + "_" + step;
    const auto clip = shell.stage.classes.makeClip(name);
    if (!clip) return;
    clip->name = "tut_" + step;
    if (!focus && step == "2") {
        const Point at = board.buttons->playFace();
        clip->x = at.x;
        clip->y = at.y;
    }
    tutorialAnimation = std::make_unique<LoopedClip>(clip, board, shell.stage.tweens);
}

void Tutorial::awaitTouch() {
    // teach can come here after every change, so the old listeners go first and don't pile up.
    watched.clear();
    for (std::size_t i = 0; i < lesson.slides(); ++i)
        watched.push_back(scene.sprites()[i]->pressed.listen(
            [this](const PointerEvent&) { hideTutorialAnimationHandler(); }));
}

void Tutorial::hideTutorialAnimationHandler() {
    watched.clear();
    tutorialAnimation = nullptr;
}

void Tutorial::playPressed() {
    // Has to come before leaveOff, which sets currentPlay to 0 and so makes taughtNow false.
    if (taughtNow() && learnt()) tutorialEnded = true;
}

void Tutorial::rewound() {
    // Goes on only if the lesson had ended, and clears the flag first, because teach returns while
    // it is set.
    if (!taughtNow() || !std::exchange(tutorialEnded, false)) return;
    teach();
    // teach leaves this out when the move is already made, and then a touch wouldn't hide the
    // hint.
    if (!focus) awaitTouch();
}

void Tutorial::pause() {
    if (tutorialAnimation) tutorialAnimation->pause();
}

void Tutorial::resume() {
    if (tutorialAnimation) tutorialAnimation->resume();
}
