/*
 * Moves the credits and the title in an endless loop while they are open. Each entered frame takes
 * one of three ways: following the finger, coasting on `vscroll`, or rising steadily. A press on
 * the dark overlay starts a drag and a release anywhere on the stage ends it, leaving the last
 * drag speed to coast on. Every way ends in the same correction, which wraps the roll and places
 * the title.
 */
#include "home/CreditsRoll.h"

#include "home/CreditsVersion.h"
#include "home/Figures.h"
#include "screen/Dimming.h"
#include "screen/PartOf.h"

#include <cmath>
#include <utility>

namespace {

constexpr double riseSpeed = 0.05; // units a millisecond
constexpr double kept = 0.9;       // of the speed, from one frame to the next
constexpr double dragSpeed = 20;
// At the stage's own pace the steps 25, 22.5, 20.25 and so on add up to about 240 units before
// they fall below 1, after 31 frames.
constexpr double pushSpeed = 25; // units a frame, from which it coasts a fifth of the screen

NodeRef makeRoll(const GameShell& shell, const std::string& version) {
    const NodeRef roll = shell.symbol("HomeCredits");
    // The roll takes no presses itself; those that drag it are heard on the dark overlay.
    roll->openToPointer(false);
    roll->frameRate = figuresFrameRate;
    const auto creditsVersion = std::make_shared<CreditsVersion>(shell.stage.classes);
    creditsVersion->version = version;
    partOf(*roll, "version")->add(creditsVersion);
    return roll;
}

} // namespace

// Members are initialised in the order of their declaration, so `creditsTitleBottomDist` has to
// stay declared after the height and the lower edge that it adds up.
CreditsRoll::CreditsRoll(const GameShell& shell, NodeRef title, const std::string& version)
    : shell(shell)
    , title(std::move(title))
    , roll(makeRoll(shell, version))
    , titleIniY(this->title->y)
    , creditsHeight(roll->bounds().bottom())
    , creditsMaxY(shell.baseHeight)
    , creditsTitleBottomDist(creditsHeight + creditsMaxY) {
    roll->x = this->title->x;
}

void CreditsRoll::open(Node& screen) {
    darken(shell, screen);
    screen.add(title);
    screen.add(roll);
    roll->y = titleIniY;
    vscroll = 0;
    // Called just to reset the clock. Otherwise the first step would count all the time since the
    // credits last ran and the roll would leap.
    sinceLastStep();
    listeners = {screen.frameEntered.listen([this] { advance(); }),
                 shell.darkOverlay->pressed.listen([this](const PointerEvent&) { press(); }),
                 shell.stage.released.listen([this](const PointerEvent&) { stageY.reset(); })};
}

void CreditsRoll::close() {
    listeners.clear();
    stageY.reset();
    title->y = titleIniY;
    roll->leave();
    shell.darkOverlay->openToPointer(false); // the buttons work while it still fades
    brighten(shell);
}

void CreditsRoll::press() {
    stageY = fingerY();
    // A touch stops the coasting at once.
    vscroll = 0;
}

void CreditsRoll::push(int direction) {
    // Adds to the present speed, so quick swipes in one direction build up and an opposite one
    // brakes.
    vscroll += direction * pushSpeed;
}

double CreditsRoll::sinceLastStep() {
    const double now = shell.stage.now();
    return 1000 * (now - std::exchange(lastGetTimer, now));
}

void CreditsRoll::advance() {
    const double deltaTime = sinceLastStep();
    // Without time passed there is nothing to move, and both `drag` and `inertiaHandler` divide by
    // this value.
    if (deltaTime <= 0) return;
    if (stageY)
        drag(deltaTime);
    else if (vscroll != 0)
        inertiaHandler(deltaTime);
    else
        creditsEnterFrameHandler(deltaTime);
}

void CreditsRoll::inertiaHandler(double deltaTime) {
    roll->y += vscroll;
    creditsEnterFrameHandler(deltaTime);
    // At 60 frames a second a frame of 16.7 ms leaves 0.9 of the speed.
    vscroll *= kept * 1000 / shell.stage.frameRate / deltaTime;
    if (std::abs(vscroll) < 1) vscroll = 0;
}

void CreditsRoll::drag(double deltaTime) {
    const double scrollIncY = fingerY() - *stageY;
    *stageY += scrollIncY;
    roll->y += scrollIncY;
    // Turns the latest movement into a coasting speed: 10 units in 20 ms give 10 units a frame. A
    // finger that rests before it lifts leaves 0, so the roll doesn't coast.
    vscroll = scrollIncY * dragSpeed / deltaTime;
    creditsPostionCorrection();
}

void CreditsRoll::creditsEnterFrameHandler(double deltaTime) {
    roll->y -= riseSpeed * deltaTime;
    creditsPostionCorrection();
}

// What has left the screen above comes back from below, after a gap as high as the screen.
void CreditsRoll::creditsPostionCorrection() {
    if (roll->y > creditsMaxY) {
        roll->y -= creditsTitleBottomDist;
        return;
    }
    // With credits 3000 high and a screen edge at 600, one round is 3600. A roll at -3000 has its
    // title at 600 already; just beyond that the roll itself jumps there, and the title goes on
    // without a break.
    if (roll->y < -creditsHeight) roll->y += creditsTitleBottomDist;
    title->y = roll->y < 0 ? roll->y + creditsTitleBottomDist : roll->y;
}
