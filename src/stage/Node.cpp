/*
 * Keeps the tree of nodes and works out where each one stands. A parent owns its children, while
 * they point back to it with plain pointers, so adding and removing must keep both sides in step.
 * enter() passes a change of stage down the tree, and transforms and bounds are worked out anew at
 * each call.
 */
#include "stage/Node.h"

#include <algorithm>

// Children may be held elsewhere and live on; they must not point to a parent that is gone.
Node::~Node() {
    for (const NodeRef& node : held) node->above = nullptr;
}

void Node::add(NodeRef node) {
    add(std::move(node), held.size());
}

void Node::add(NodeRef node, std::size_t place) {
    // Moving within the same parent sends neither hidden nor shown. The place counts without the
    // node: in A, B, C, moving A to 2 gives B, C, A.
    if (node->above == this) {
        held.erase(held.begin() + placeOf(*node));
        held.insert(held.begin() + std::min(place, held.size()), std::move(node));
        return;
    }
    node->leave();
    node->above = this;
    held.insert(held.begin() + std::min(place, held.size()), node);
    node->enter(world);
}

void Node::remove(Node& node) {
    if (!holds(node)) return;
    const auto found = held.begin() + placeOf(node);
    // Keeps the node alive until its listeners have heard that it left; by then it is already
    // detached.
    const NodeRef kept = *found;
    held.erase(found);
    kept->above = nullptr;
    kept->enter(nullptr);
}

void Node::removeAll() {
    while (!held.empty()) remove(*held.back());
}

void Node::leave() {
    if (above) above->remove(*this);
}

// For a node that is no child, the result is the number of children.
std::size_t Node::placeOf(const Node& child) const {
    const auto same = [&](const NodeRef& node) { return node.get() == &child; };
    return std::find_if(held.begin(), held.end(), same) - held.begin();
}

NodeRef Node::child(std::string_view name) const {
    for (const NodeRef& node : held)
        if (node->name == name) return node;
    return nullptr;
}

void Node::enter(Stage* stage) {
    if (world == stage) return;
    world = stage;
    (stage ? shown : hidden)();
    // Listeners may add or remove children meanwhile, so this walks a copy and passes over those
    // that are gone.
    const auto now = held;
    for (const NodeRef& node : now)
        if (holds(*node)) node->enter(world);
}

Matrix Node::toParent() const {
    const Matrix flat = Matrix::placing(x, y, scaleX, scaleY, rotation);
    return z == 0 ? flat : foreshortening() * flat;
}

// What its depth does to the node, in its parent's units.
Matrix Node::foreshortening() const {
    // Leads from the parent's units to those of the nearest outer node with a perspective. The
    // projection is done there and its result led back; without such a node, depth changes
    // nothing.
    Matrix toViewer;
    for (const Node* outer = above; outer; outer = outer->above) {
        if (outer->perspective)
            return toViewer.inverse() * outer->perspective->project(z) * toViewer;
        toViewer = outer->toParent() * toViewer;
    }
    return {};
}

Matrix Node::toScreen() const {
    return above ? above->toScreen() * toParent() : toParent();
}

Rect Node::bounds() const {
    Rect all = ownBounds();
    for (const NodeRef& node : held) all = all.unite(node->bounds());
    return all.empty() ? Rect{} : toParent().around(all);
}

void Node::setWidth(double width) {
    // Scales by the ratio: at a scale of 0.5 and a width of 50, asking for 100 gives a scale of 1.
    // What has no width can't be stretched and stays as it is.
    if (const double present = this->width(); present > 0) scaleX *= width / present;
}

void Node::setHeight(double height) {
    if (const double present = this->height(); present > 0) scaleY *= height / present;
}

void Node::advance() {
    frameEntered();
    frameLeft();
}

void Node::paint(Painter&) const {}
