#include "display/SlideDraggableSprite.h"

#include "device/Log.h"
#include "stage/Stage.h"

#include <algorithm>
#include <cmath>

namespace {

// How far a gesture goes one way before the other is barred.
constexpr double turningPixels = 40;
constexpr double slidingUnits = 20;

// A strip that is let go of at this speed, in units for each frame, has been flicked.
constexpr double flickSpeed = 100;
constexpr double flickImpulse = 5;

// A slower one goes on to the next option when the pointer has come this far.
constexpr double nextOptionPixels = 100;

constexpr double settlingShare = 0.125; // of the way that is left, in each frame
constexpr double settlingFriction = 0.25;
constexpr double settledWithin = 3;

constexpr double glideSeconds = 0.125;

} // namespace

SlideDraggableSprite::SlideDraggableSprite(std::shared_ptr<Slide> slide, double scrollSnap)
    : container(std::make_shared<Node>())
    , shownSlide(std::move(slide))
    , scrollSnap(scrollSnap) {
    for (const Option& option : shownSlide->options) container->add(option.content());
    container->childrenTakePointer = false;
    add(container);
    setEnabled(false);

    if (const NodeRef border = container->children().front()->child("border"))
        width = std::floor(border->width());
    else
        debugLog("Slide " + shownSlide->id + " has no border to tell its width");

    listeners = {pressed.listen([this](const PointerEvent&) { press(); }),
                 moved.listen([this](const PointerEvent&) { move(); }),
                 left.listen([this](const PointerEvent&) {
                     if (gesture && gesture->moved) release();
                 }),
                 hidden.listen([this] { letGo(); })};
}

int SlideDraggableSprite::posX() const {
    const SlotRecord* own = slot();
    return own ? own->x : 0;
}

void SlideDraggableSprite::setPosX(int x) {
    if (SlotRecord* own = slot()) own->x = x;
}

void SlideDraggableSprite::setEnabled(bool enabled) {
    openToPointer(enabled);
    if (!enabled) letGo();
}

void SlideDraggableSprite::updateSelection() {
    settling.reset();
    placeFirstOption(0);
    container->y = -shownSlide->optionSelectedIndex * scrollSnap;
}

void SlideDraggableSprite::changeOptionWithIncrement(int increment) {
    if (!canTurn()) return;
    if (!settling) settling = Settling{container->y};
    settling->target -= increment * scrollSnap;
    select(shownSlide->optionSelectedIndex + increment);
}

void SlideDraggableSprite::changePositionWithIncrement(int increment) {
    if (!canSlide()) return;
    SlotRecord& next = slotNear(x + increment * width);
    if (&next == slot()) return;
    swapWith(next);
    if (onPositionChange) onPositionChange(false, nullptr);
}

void SlideDraggableSprite::advance() {
    if (settling) settle();
    if (gesture && gesture->moved) dragStep();
    Node::advance();
}

void SlideDraggableSprite::press() {
    settling.reset();
    stage()->tweens.killOf(this);
    if (!canTurn() && !canSlide()) return;

    const double pointerY = stage()->pointerAt().y;
    gesture = Gesture{stage(), pointerY, pointerY, x, container->y, canTurn(), canSlide()};
    gesture->release = stage()->released.listen([this](const PointerEvent&) { release(); });
    if (canSlide()) {
        parent()->add(shared_from_this()); // so that it stays under the pointer, above the others
        const auto [first, last] =
            std::minmax_element(slots->begin(), slots->end(),
                                [](const SlotRecord& a, const SlotRecord& b) { return a.x < b.x; });
        stage()->drag(*this, {double(first->x), 0, double(last->x - first->x), 0});
    }
}

void SlideDraggableSprite::move() {
    if (!gesture || gesture->moved) return;
    gesture->moved = true;
    dragStep();
}

void SlideDraggableSprite::release() {
    const Gesture done = *gesture;
    letGo();
    if (done.turns) chooseOption(done);
    if (!done.slides) return;

    SlotRecord& reached = slotNear(x);
    if (&reached == slot()) {
        glideToSlot();
    } else {
        swapWith(reached);
        if (onPositionChange) onPositionChange(false, nullptr);
    }
    if (onPositionChangeEnd) onPositionChangeEnd();
}

void SlideDraggableSprite::letGo() {
    if (gesture && gesture->slides) gesture->stage->stopDragging();
    gesture.reset();
}

void SlideDraggableSprite::dragStep() {
    if (gesture->turns) turnOptions();
    if (gesture->slides) slideSideways();
}

void SlideDraggableSprite::turnOptions() {
    const double pointerY = stage()->pointerAt().y;
    gesture->speed = (pointerY - gesture->pointerY) / scaledY;
    gesture->pointerY = pointerY;
    container->y += gesture->speed;
    closeRing(gesture->pressedStripY);

    if (gesture->slides && std::abs(pointerY - gesture->pressedAtY) > turningPixels) {
        gesture->slides = false;
        stage()->stopDragging();
        glideToSlot();
    }
}

void SlideDraggableSprite::slideSideways() {
    if (gesture->turns && std::abs(x - gesture->pressedAtX) > slidingUnits) {
        gesture->turns = false;
        // The wheel may have been stopped on its way: it goes on to the option that is selected.
        const double ring = scrollSnap * container->children().size();
        const double selected = -shownSlide->optionSelectedIndex * scrollSnap;
        settling = Settling{selected + ring * nearest((container->y - selected) / ring)};
    }
    if (!beyondNeighbour()) return;
    SlotRecord& reached = slotNear(x);
    if (&reached == slot()) return;
    swapWith(reached);
    if (onPositionChange) onPositionChange(false, this);
}

// One option further at most, however far or fast the strip was dragged.
void SlideDraggableSprite::chooseOption(const Gesture& gesture) {
    const double before = gesture.pressedStripY;
    const double travel = stage()->pointerAt().y - gesture.pressedAtY;
    const int direction = travel > 0 ? 1 : -1;
    int place = nearest(before / scrollSnap); // of the strip, in options
    double speed = direction;
    if (std::abs(gesture.speed) >= flickSpeed) {
        speed = flickImpulse * gesture.speed;
        place = nearest(std::clamp(container->y + speed, before - scrollSnap, before + scrollSnap) /
                        scrollSnap);
    } else if (std::abs(travel) > nextOptionPixels) {
        place += direction;
    }
    settling = Settling{place * scrollSnap, speed};
    select(-place);
}

void SlideDraggableSprite::select(int option) {
    const int options = container->children().size();
    shownSlide->optionSelectedIndex = (option % options + options) % options;
    if (onChange) onChange();
}

void SlideDraggableSprite::settle() {
    container->y += (settling->target - container->y + settling->speed) * settlingShare;
    settling->speed *= settlingFriction;
    const bool settled = std::abs(settling->target - container->y) < settledWithin;
    if (settled) container->y = settling->target;
    closeRing(settling->target);
    if (settled) settling.reset();
}

// Makes a wheel of the strip: where its end would show, the first option stands below the last one.
// The companion is another place on the strip, which stays where it is to the player's eye.
void SlideDraggableSprite::closeRing(double& companion) {
    const double ring = scrollSnap * container->children().size();
    const double before = container->y;
    container->y = std::fmod(container->y, ring);
    if (container->y >= 0) container->y -= ring;
    companion += container->y - before;
    placeFirstOption(container->y <= -scrollSnap ? ring : 0);
}

void SlideDraggableSprite::placeFirstOption(double y) {
    container->children().front()->y = y;
}

SlotRecord* SlideDraggableSprite::slot() const {
    if (!slots) return nullptr;
    const auto own = [this](const SlotRecord& record) { return record.slide == shownSlide; };
    const auto found = std::find_if(slots->begin(), slots->end(), own);
    return found == slots->end() ? nullptr : &*found;
}

SlotRecord& SlideDraggableSprite::slotNear(double x) const {
    const auto distance = [x](const SlotRecord& record) {
        return std::pair(std::abs(record.x - x), record.x);
    };
    return *std::min_element(
        slots->begin(), slots->end(),
        [&](const SlotRecord& a, const SlotRecord& b) { return distance(a) < distance(b); });
}

// Whether the slide has come about half of its width over into a neighbour's slot.
bool SlideDraggableSprite::beyondNeighbour() const {
    const double half = std::floor(width / 2) - 1;
    const int own = posX();
    return std::any_of(slots->begin(), slots->end(), [&](const SlotRecord& other) {
        return other.x < own ? x < other.x + half : other.x > own && x > other.x - half;
    });
}

void SlideDraggableSprite::swapWith(SlotRecord& other) {
    std::swap(slot()->x, other.x);
    std::swap(shownSlide->position, other.slide->position);
    parent()->add(other.slide->draggableSprite->shared_from_this());
    parent()->add(shared_from_this());
}

void SlideDraggableSprite::glideToSlot() {
    stage()->tweens.move(property(shared_from_this(), &Node::x), posX(), glideSeconds,
                         {.ease = cubicOut});
}
