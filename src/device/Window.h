// The Window is the game's screen and its player's hands: it shows a picture of a fixed size,
// scaled in its own proportions to whatever size the player gives it, and passes on touches and
// keys.
#pragma once

#include "device/Canvas.h"

#include <functional>
#include <memory>
#include <string>

struct SDL_Window;

enum class PointerAction { Press, Move, Release, Leave };

enum class Key { Back, Menu, PlayPause, Select, Left, Right, Up, Down, FullScreen, Other };

class Window {
public:
    // Throws a std::runtime_error that says in plain words why there can be no window.
    Window(const std::string& title, int width, int height);
    ~Window();

    // The player's doings, in the picture's own pixels. Any of them may be left empty.
    std::function<void(PointerAction, double x, double y)> onPointer;
    std::function<void(Key, bool pressed)> onKey;
    std::function<void()> onHidden; // minimised or sent to the background
    std::function<void()> onShown;  // and back again
    std::function<void()> onClose;

    // Passes on all that has happened since the last call.
    void readEvents();

    Canvas& canvas();

    // Shows the picture that has been drawn and waits for the screen to take it.
    void present();

    void toggleFullScreen();

private:
    struct Handles;
    std::unique_ptr<Handles> handles;
};
