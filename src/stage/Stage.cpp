/*
 * Moves the tree of nodes through time and brings the player's pointer and keys to it. A frame
 * runs the waiting calls, then the tweens, then advances the nodes that are due; packages are
 * loaded from the same queue of waiting calls. A pointer action is turned into a path from the
 * innermost node hit up to the root, and the signals go along that path. Nodes under the pointer,
 * pressed or dragged are remembered by weak references, so that remembering them doesn't keep them
 * alive.
 */
#include "stage/Stage.h"

#include "data/DataError.h"
#include "device/Files.h"
#include "device/Log.h"
#include "stage/Painter.h"

#include <algorithm>
#include <cmath>

namespace {

bool isAmong(const std::vector<std::weak_ptr<Node>>& nodes, const NodeRef& node) {
    return std::ranges::any_of(nodes, [&](const auto& each) { return each.lock() == node; });
}

} // namespace

Stage::Stage(double width, double height)
    : width(width)
    , height(height)
    , top(std::make_shared<Node>()) {
    top->enter(this);
}

Stage::~Stage() {
    top->enter(nullptr);
}

void Stage::frame(double now) {
    const double passed = now - time;
    time = now;
    ++frames;
    // The queue is emptied before the calls run, so a call that asks for another with `later` puts
    // it off to the next frame and doesn't disturb this loop.
    for (const auto& call : std::exchange(waiting, {})) call();
    tweens.advance(passed);

    cast.clear();
    gather(top);
    // The list was complete before anybody advanced, because advancing may change the tree. Its
    // references keep the nodes alive, and those that have left the stage meanwhile are passed
    // over.
    for (const NodeRef& node : cast)
        if (node->stage() == this) node->advance();
    cast.clear();
}

void Stage::gather(const NodeRef& node) {
    // A node that sits out keeps all its descendants out of this frame too.
    if (sitsOut(*node)) return;
    cast.push_back(node);
    for (const NodeRef& child : node->children()) gather(child);
}

bool Stage::sitsOut(const Node& node) const {
    if (node.frameRate <= 0 || node.frameRate >= frameRate) return false;
    // With the stage at 60 and the node at 24, 2.5 rounds to 3, so the node moves in every third
    // frame. The check above keeps the quotient above 1, so the divisor is never 0.
    return frames % std::lround(frameRate / node.frameRate) != 0;
}

void Stage::draw(Canvas& canvas) const {
    Painter(canvas).draw(*top, {});
}

void Stage::later(std::function<void()> call) {
    waiting.push_back(std::move(call));
}

void Stage::load(const std::filesystem::path& path, Loaded loaded, Failed failed) {
    open([path] { return readPackage(readFile(path), path.filename().string()); },
         std::move(loaded), std::move(failed));
}

void Stage::load(Bytes bytes, std::string name, Loaded loaded, Failed failed) {
    open([bytes, name] { return readPackage(bytes, name); }, std::move(loaded), std::move(failed));
}

void Stage::open(std::function<PackageContent()> read, Loaded loaded, Failed failed) {
    later([this, read = std::move(read), loaded = std::move(loaded), failed = std::move(failed)] {
        std::shared_ptr<Package> package;
        try {
            package = std::make_shared<Package>(read(), classes);
        } catch (const DataError& error) {
            debugLog(error.what());
            if (failed) failed(error.what());
            return;
        }
        // Stands outside the try block, so that a DataError from `loaded` itself isn't reported as
        // a failed load.
        loaded(std::move(package));
    });
}

void Stage::pointer(PointerAction action, double x, double y) {
    finger = {x, y};
    // A dragged node moves first, so that the search below finds it at its new place.
    follow();
    std::vector<NodeRef> path;
    // Leaving, or a resting game, keeps the path empty, and `hover` then tells all the nodes that
    // were under the pointer that it has left.
    if (action != PointerAction::Leave && frameRate > 0) path = pathTo(finger);
    hover(path);
    const PointerEvent event{finger, path.empty() ? nullptr : path.front().get()};
    const auto tell = [&](Signal<const PointerEvent&> Node::*signal) {
        for (const NodeRef& node : path) (node.get()->*signal)(event);
    };

    if (action == PointerAction::Move) tell(&Node::moved);
    if (action == PointerAction::Press) {
        pressedOn.assign(path.begin(), path.end());
        tell(&Node::pressed);
    }
    if (action == PointerAction::Release) {
        tell(&Node::released);
        released(event);
        // A click needs press and release on the same node. Pressing one button and releasing over
        // its neighbour clicks only the ancestors that they share.
        std::erase_if(path, [&](const NodeRef& node) { return !isAmong(pressedOn, node); });
        pressedOn.clear();
        tell(&Node::clicked);
    }
}

bool Stage::key(Key key, bool pressed) {
    KeyEvent event{key};
    (pressed ? keyPressed : keyReleased)(event);
    return event.handled;
}

void Stage::drag(Node& node, Rect bounds) {
    // The grip is the distance from pointer to node in the parent's units, so the node must have a
    // parent. With the node at 50 and the pointer at 30 it is 20; moving the pointer to 35 puts
    // the node at 55, within the bounds.
    const Point at = node.parent()->toScreen().inverse() * finger;
    dragged = Drag{node.weak_from_this(), {node.x - at.x, node.y - at.y}, bounds};
}

void Stage::follow() {
    const NodeRef node = dragged ? dragged->node.lock() : nullptr;
    if (!node || !node->parent()) return;
    const Point at = node->parent()->toScreen().inverse() * finger;
    const Rect& bounds = dragged->bounds;
    node->x = std::clamp(at.x + dragged->grip.x, bounds.x, bounds.right());
    node->y = std::clamp(at.y + dragged->grip.y, bounds.y, bounds.bottom());
}

void Stage::hover(const std::vector<NodeRef>& path) {
    std::vector<NodeRef> before;
    // The new path is stored before anybody is told, and the old one is locked so that its nodes
    // last through the signals.
    for (const auto& node : std::exchange(under, {path.begin(), path.end()}))
        if (const NodeRef there = node.lock()) before.push_back(there);
    const PointerEvent event{finger, before.empty() ? nullptr : before.front().get()};
    for (const NodeRef& node : before)
        if (!isAmong(under, node)) node->left(event);
}

std::vector<NodeRef> Stage::pathTo(Point at) const {
    std::vector<NodeRef> path;
    for (Node* node = hit(*top, {}, at); node; node = node->parent())
        path.push_back(node->shared_from_this());
    return path;
}

// The topmost node that shows something at the point and takes presses there.
Node* Stage::hit(Node& node, const Matrix& outer, Point at) {
    if (!node.visible) return nullptr;
    const Matrix toScreen = outer * node.toParent();
    const auto& children = node.children();
    // Children are painted from first to last, so the last one lies on top and is asked first.
    for (auto child = children.rbegin(); child != children.rend(); ++child)
        if (Node* found = hit(**child, toScreen, at)) {
            // A node whose children don't take the pointer takes the hit in their place, even
            // outside its own bounds. If it takes none either, the search goes on with the
            // children below.
            if (node.childrenTakePointer) return found;
            if (node.takesPointer) return &node;
        }
    const bool shows = node.takesPointer && node.ownBounds().contains(toScreen.inverse() * at);
    return shows ? &node : nullptr;
}
