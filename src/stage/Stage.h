// The Stage is the world of the game: the tree of everything that can be seen, and the time that
// moves it. The whole game goes on by `frame`; whoever calls it decides what time it is.
#pragma once

#include "device/Canvas.h"
#include "device/Window.h"
#include "stage/ClassSpace.h"
#include "stage/Node.h"
#include "stage/Package.h"
#include "stage/Registry.h"
#include "stage/Tweens.h"

#include <filesystem>
#include <optional>

// A key that was pressed. Who handles it keeps it from the later listeners and from the system.
struct KeyEvent {
    Key key;
    bool handled = false;
};

class Stage {
public:
    // The size of the screen in pixels.
    Stage(double width, double height);
    ~Stage();

    const double width, height;

    Registry registry;
    ClassSpace classes;
    Tweens tweens;

    // All that is on the screen, in pixels. It holds the content's units by the scale of a child.
    Node& root() { return *top; }

    // How many frames a second the game wants; 0 while it rests.
    double frameRate = 60;

    // One frame of the game, `now` seconds after its start: what was asked for between frames,
    // delayed calls and tweens, then every clip.
    void frame(double now);
    double now() const { return time; }

    // The seconds that the player has really spent, as told by whoever runs the game; untold, they
    // are the game's own. They are the same for all the frames that a slow machine plays for one
    // picture.
    double realTime() const { return toldTime.value_or(time); }
    void setRealTime(double seconds) { toldTime = seconds; }

    void draw(Canvas& canvas) const;

    // Runs the call before the next frame.
    void later(std::function<void()> call);

    // Loads a content package between two frames, then calls one of the two functions. The package
    // defines its classes for as long as it is kept.
    using Loaded = std::function<void(std::shared_ptr<Package>)>;
    using Failed = std::function<void(const std::string& why)>;
    void load(const std::filesystem::path& path, Loaded loaded, Failed failed = {});
    void load(Bytes bytes, std::string name, Loaded loaded, Failed failed = {});

    // The player's doings, in screen pixels. While the game rests, the pointer hits nothing.
    void pointer(PointerAction action, double x, double y);
    bool key(Key key, bool pressed); // whether somebody handled it
    Point pointerAt() const { return finger; }

    Signal<const PointerEvent&> released; // the pointer was let go, anywhere
    Signal<KeyEvent&> keyPressed, keyReleased;

    // Lets a node follow the pointer from now on, kept within bounds in its parent's units.
    void drag(Node& node, Rect bounds);
    void stopDragging() { dragged.reset(); }

private:
    friend class Node;

    struct Drag {
        std::weak_ptr<Node> node;
        Point grip;
        Rect bounds;
    };

    void open(std::function<PackageContent()> read, Loaded loaded, Failed failed);
    void gather(const NodeRef& node);
    bool sitsOut(const Node& node) const;
    void follow();
    void hover(const std::vector<NodeRef>& path);
    std::vector<NodeRef> pathTo(Point at) const; // the innermost first
    static Node* hit(Node& node, const Matrix& outer, Point at);

    std::shared_ptr<Node> top;
    double time = 0;
    long frames = 0; // so far
    std::optional<double> toldTime;
    std::vector<std::function<void()>> waiting;
    std::vector<NodeRef> cast; // everybody on the stage in this frame
    Point finger;
    std::vector<std::weak_ptr<Node>> under;     // the nodes beneath the pointer
    std::vector<std::weak_ptr<Node>> pressedOn; // and those on which it was pressed
    std::optional<Drag> dragged;
};
