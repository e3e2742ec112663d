// A Node is anything that can stand on the stage. It holds other nodes, which move with it and are
// drawn in their order, the last one on top.
#pragma once

#include "stage/Geometry.h"
#include "stage/Signal.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Node;
class Painter;
class Stage;

using NodeRef = std::shared_ptr<Node>;

// A touch or a click, in screen pixels.
struct PointerEvent {
    Point at;
    Node* target = nullptr; // the node that was hit; the nodes around it are told too
};

class Node : public std::enable_shared_from_this<Node> {
public:
    Node() = default;
    virtual ~Node();
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;

    std::string name;
    double x = 0, y = 0;
    double scaleX = 1, scaleY = 1;
    double rotation = 0; // degrees, clockwise
    double alpha = 1;
    double brightness = 1; // 0 is black
    bool visible = true;

    // The frames a second for which the node and all that it holds were made. Where the stage is
    // faster, they sit frames out. With 0 they take part in every one.
    double frameRate = 0;

    // How far behind its parent the node stands. That shows only within a node with a perspective.
    double z = 0;
    std::optional<Perspective> perspective;

    // Whether presses reach the node itself, and whether they reach what it holds. A node that
    // takes presses while its children don't is hit as a whole.
    bool takesPointer = true;
    bool childrenTakePointer = true;
    void openToPointer(bool open) { takesPointer = childrenTakePointer = open; }

    // Puts a node on top, or at a place counted from the lowest; it leaves its old parent.
    void add(NodeRef node);
    void add(NodeRef node, std::size_t place);
    void remove(Node& node); // nothing when it is no child
    void removeAll();
    void leave(); // its parent, if it has one

    const std::vector<NodeRef>& children() const { return held; }
    std::size_t placeOf(const Node& child) const;
    Node* parent() const { return above; }
    bool holds(const Node& node) const { return node.above == this; }

    // The child of that name; a null pointer when there is none.
    NodeRef child(std::string_view name) const;
    template <class Kind>
    std::shared_ptr<Kind> child(std::string_view name) const {
        return std::dynamic_pointer_cast<Kind>(child(name));
    }

    // The stage that the node stands on, if any.
    Stage* stage() const { return world; }

    Matrix toParent() const;
    Matrix toScreen() const;

    // The rectangle around all that the node shows, in its parent's units; hidden children count.
    Rect bounds() const;
    double width() const { return bounds().width; }
    double height() const { return bounds().height; }
    void setWidth(double width);
    void setHeight(double height);

    Signal<> shown;  // has come onto the stage
    Signal<> hidden; // has left it
    Signal<> frameEntered;
    Signal<> frameLeft;
    Signal<const PointerEvent&> pressed, moved, released, left, clicked;

    // Told by the stage in every frame, before the nodes that this one holds.
    virtual void advance();

    // Draws what the node itself shows, below its children.
    virtual void paint(Painter& painter) const;

    // What the node itself shows, in its own units.
    virtual Rect ownBounds() const { return {}; }

private:
    friend class Stage;
    void enter(Stage* stage);
    Matrix foreshortening() const;

    std::vector<NodeRef> held;
    Node* above = nullptr;
    Stage* world = nullptr;
};
