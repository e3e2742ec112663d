#include "home/CreditsRoll.h"

#include "home/CreditsVersion.h"
#include "screen/Dimming.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double riseSpeed = 0.05; // units a millisecond
constexpr double kept = 0.9;       // of the speed, from one frame to the next
constexpr double dragSpeed = 20, pushSpeed = 50;

NodeRef makeRoll(const GameShell& shell, const std::string& version) {
    const NodeRef roll = shell.symbol("HomeCredits");
    roll->openToPointer(false);
    if (const NodeRef line = roll->child("version"))
        line->add(std::make_shared<CreditsVersion>(shell.stage.classes, version));
    return roll;
}

} // namespace

CreditsRoll::CreditsRoll(const GameShell& shell, NodeRef title, const std::string& version)
    : shell(shell)
    , title(std::move(title))
    , roll(makeRoll(shell, version))
    , titleIniY(this->title->y)
    , height(roll->bounds().bottom()) {
    roll->x = this->title->x;
}

void CreditsRoll::open(Node& screen) {
    darken(shell, screen);
    screen.add(title);
    screen.add(roll);
    roll->y = titleIniY;
    vscroll = 0;
    sinceLastStep();
    listeners = {
        roll->frameEntered.listen([this] { advance(); }),
        shell.darkOverlay->pressed.listen([this](const PointerEvent&) { finger = fingerY(); }),
        shell.stage.released.listen([this](const PointerEvent&) { finger.reset(); })};
}

void CreditsRoll::close() {
    listeners.clear();
    finger.reset();
    title->y = titleIniY;
    roll->leave();
    brighten(shell);
}

void CreditsRoll::push(int direction) {
    vscroll = direction * pushSpeed / std::max(1., sinceLastStep());
}

double CreditsRoll::sinceLastStep() {
    const double now = shell.stage.now();
    return 1000 * (now - std::exchange(lastStep, now));
}

void CreditsRoll::advance() {
    const double milliseconds = sinceLastStep();
    if (milliseconds <= 0) return;
    if (finger) return drag(milliseconds);

    roll->y += vscroll;
    rise(milliseconds);
    vscroll *= kept * 1000 / shell.stage.frameRate / milliseconds;
    if (std::abs(vscroll) < 1) vscroll = 0;
}

void CreditsRoll::drag(double milliseconds) {
    const double way = fingerY() - *finger;
    *finger += way;
    roll->y += way;
    vscroll = way * dragSpeed / milliseconds;
    wrap();
}

void CreditsRoll::rise(double milliseconds) {
    roll->y -= riseSpeed * milliseconds;
    wrap();
}

// What has left the screen above comes back from below, after a gap as high as the screen.
void CreditsRoll::wrap() {
    const double period = height + shell.baseHeight;
    if (roll->y > shell.baseHeight) {
        roll->y -= period;
        return;
    }
    if (roll->y < -height) roll->y += period;
    title->y = roll->y < 0 ? roll->y + period : roll->y;
}
