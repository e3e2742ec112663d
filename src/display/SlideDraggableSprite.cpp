#include "display/SlideDraggableSprite.h"

#include "device/Log.h"
#include "stage/Stage.h"

#include <algorithm>
#include <cmath>

namespace {

// How far a gesture goes one way before the other is barred.
constexpr double lock_h_margin = 40;
constexpr double lock_v_margin = 20;

// A strip that is let go of at this speed, in units for each frame, has been flicked.
constexpr double vscrollMin = 100;
constexpr double vscrollImpulse = 5;

// A slower one goes on to the next option when the pointer has come this far.
constexpr double vscrollAutoDragMargin = 100;

constexpr double inertiaFrict = 0.125; // of the way that is left, in each frame
constexpr double vscrollFrict = 0.25;
constexpr double settledWithin = 3;

constexpr double glideSeconds = 0.125;

} // namespace

SlideDraggableSprite::SlideDraggableSprite(std::shared_ptr<Slide> slide, double scrollSnap)
    : container(std::make_shared<Node>())
    , scrollSnap(scrollSnap) {
    container->childrenTakePointer = false;
    add(container);
    setEnabled(false);
    setSlide(std::move(slide));

    listeners = {pressed.listen([this](const PointerEvent&) { press(); }),
                 moved.listen([this](const PointerEvent&) { move(); }),
                 left.listen([this](const PointerEvent&) {
                     if (gesture && gesture->moved) release();
                 }),
                 hidden.listen([this] { letGo(); })};
}

void SlideDraggableSprite::setSlide(std::shared_ptr<Slide> slide) {
    reset();
    shownSlide = std::move(slide);
    for (const Option& option : shownSlide->options) container->add(option.content());

    const NodeRef border = containerFirstChild().child("border");
    width = border ? std::floor(border->width()) : 0;
    if (!border) debugLog("Slide " + shownSlide->id + " has no border to tell its width");
    container->takesPointer = !border;
}

void SlideDraggableSprite::resetContent() {
    container->removeAll();
}

void SlideDraggableSprite::reset() {
    letGo();
    settling.reset();
    container->y = 0;
    resetContent();
}

int SlideDraggableSprite::posX() const {
    const SlotRecord* own = posXObj();
    return own ? own->x : 0;
}

void SlideDraggableSprite::setPosX(int x) {
    if (SlotRecord* own = posXObj()) own->x = x;
}

void SlideDraggableSprite::setEnabled(bool enabled) {
    openToPointer(enabled);
    if (!enabled) letGo();
}

void SlideDraggableSprite::updateSelection() {
    settling.reset();
    containerFirstChild().y = 0;
    container->y = -shownSlide->optionSelectedIndex * scrollSnap;
}

void SlideDraggableSprite::changeOptionWithIncrement(int inc) {
    if (!v_enabled()) return;
    if (!settling) settling = Settling{container->y};
    settling->inertiaY -= inc * scrollSnap;
    select(shownSlide->optionSelectedIndex + inc);
}

void SlideDraggableSprite::changePositionWithIncrement(int inc) {
    if (!h_enabled()) return;
    // Counted from its slot: the sprite itself may still be on its way there.
    SlotRecord& next = nearestPosX(posX() + inc * width);
    if (&next == posXObj()) return;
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
    if (!v_enabled() && !h_enabled()) return;

    const double pointerY = stage()->pointerAt().y;
    gesture = Gesture{stage(), pointerY, pointerY, x, container->y, v_enabled(), h_enabled()};
    gesture->release = stage()->released.listen([this](const PointerEvent&) { release(); });
    if (h_enabled()) {
        parent()->add(shared_from_this()); // so that it stays under the pointer, above the others
        const auto [first, last] =
            std::minmax_element(positionsX->begin(), positionsX->end(),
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

    SlotRecord& reached = nearestPosX(x);
    if (&reached == posXObj()) {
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
    gesture->vscroll = (pointerY - gesture->stageY) / scaledY;
    gesture->stageY = pointerY;
    container->y += gesture->vscroll;
    closeRing(gesture->containerDragY);

    if (gesture->slides && std::abs(pointerY - gesture->dragY) > lock_h_margin) {
        gesture->slides = false;
        stage()->stopDragging();
        glideToSlot();
    }
}

void SlideDraggableSprite::slideSideways() {
    if (gesture->turns && std::abs(x - gesture->dragX) > lock_v_margin) {
        gesture->turns = false;
        // The wheel may have been stopped on its way: it goes on to the option that is selected.
        const double ring = virtualHeight();
        const double selected = -shownSlide->optionSelectedIndex * scrollSnap;
        settling = Settling{selected + ring * nearest((container->y - selected) / ring)};
    }
    if (!beyondNeighbour()) return;
    SlotRecord& reached = nearestPosX(x);
    if (&reached == posXObj()) return;
    swapWith(reached);
    if (onPositionChange) onPositionChange(false, this);
}

// One option further at most, however far or fast the strip was dragged.
void SlideDraggableSprite::chooseOption(const Gesture& gesture) {
    const double before = gesture.containerDragY;
    const double travel = stage()->pointerAt().y - gesture.dragY;
    const int direction = travel > 0 ? 1 : -1;
    int place = nearest(before / scrollSnap); // of the strip, in options
    double speed = direction;
    if (std::abs(gesture.vscroll) >= vscrollMin) {
        speed = vscrollImpulse * gesture.vscroll;
        place = nearest(std::clamp(container->y + speed, before - scrollSnap, before + scrollSnap) /
                        scrollSnap);
    } else if (std::abs(travel) > vscrollAutoDragMargin) {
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
    container->y += (settling->inertiaY - container->y + settling->vscroll) * inertiaFrict;
    settling->vscroll *= vscrollFrict;
    const bool settled = std::abs(settling->inertiaY - container->y) < settledWithin;
    if (settled) container->y = settling->inertiaY;
    closeRing(settling->inertiaY);
    if (settled) settling.reset();
}

// Makes a wheel of the strip: where its end would show, the first option stands below the last one.
// The companion is another place on the strip, which stays where it is to the player's eye.
void SlideDraggableSprite::closeRing(double& companion) {
    const double ring = virtualHeight();
    const double before = container->y;
    container->y = std::fmod(container->y, ring);
    if (container->y >= 0) container->y -= ring;
    companion += container->y - before;
    containerFirstChild().y = container->y <= -scrollSnap ? ring : 0;
}

SlotRecord* SlideDraggableSprite::posXObj() const {
    if (!positionsX) return nullptr;
    const auto own = [this](const SlotRecord& record) { return record.slide == shownSlide; };
    const auto found = std::find_if(positionsX->begin(), positionsX->end(), own);
    return found == positionsX->end() ? nullptr : &*found;
}

SlotRecord& SlideDraggableSprite::nearestPosX(double x) const {
    const auto distance = [x](const SlotRecord& record) {
        return std::pair(std::abs(record.x - x), record.x);
    };
    return *std::min_element(
        positionsX->begin(), positionsX->end(),
        [&](const SlotRecord& a, const SlotRecord& b) { return distance(a) < distance(b); });
}

// Whether the slide has come about half of its width over into a neighbour's slot.
bool SlideDraggableSprite::beyondNeighbour() const {
    const double half = std::floor(width / 2) - 1;
    const int own = posX();
    return std::any_of(positionsX->begin(), positionsX->end(), [&](const SlotRecord& other) {
        return other.x < own ? x < other.x + half : other.x > own && x > other.x - half;
    });
}

void SlideDraggableSprite::swapWith(SlotRecord& other) {
    std::swap(posXObj()->x, other.x);
    std::swap(shownSlide->position, other.slide->position);
    parent()->add(other.slide->draggableSprite->shared_from_this());
    parent()->add(shared_from_this());
}

void SlideDraggableSprite::glideToSlot() {
    stage()->tweens.move(property(shared_from_this(), &Node::x), posX(), glideSeconds,
                         {.ease = cubicOut});
}
