// A VirtualScreen is a desktop that nobody sees, with the mouse, the keyboard and the eyes of a
// player. It is just as large as the game's window, so a place on the one is the same on the other.
#pragma once

#include "data/Bytes.h"
#include "desktop/Process.h"
#include "stage/Geometry.h"

#include <memory>

struct _XDisplay;

class VirtualScreen {
public:
    static constexpr int width = 1280, height = 720;

    // Takes a display that is free. Throws a std::runtime_error when there can be none.
    VirtualScreen();

    std::string name() const; // for the variable DISPLAY

    Bytes look() const; // the pixels, four bytes each as a canvas takes them

    void click(Point at) const { drag(at, at); }
    void drag(Point from, Point to) const;
    void pressReturn() const;

    // What a window manager does to the window that has the keyboard.
    void switchAway();
    void switchBack() const;
    void closeWindow() const;

private:
    unsigned long focusedWindow() const;

    Process server;
    std::shared_ptr<_XDisplay> display;
    unsigned long leftWindow = 0;
};
