// The Window is the game's screen and its player's hands: it shows a picture of a fixed size,
// scaled in its own proportions to whatever size the player gives it, and passes on touches and
// keys. F11, or Alt with Enter, switches between the window and the full screen, and so does the
// back key out of the full screen, where the game has no use for it.
#pragma once

#include "device/Canvas.h"

#include <functional>
#include <memory>
#include <string>

union SDL_Event;
struct SDL_KeyboardEvent;
struct SDL_MouseButtonEvent;
struct SDL_Window;
struct SDL_WindowEvent;

// Mouse and touch are one pointer. It leaves when it goes out of the window or, after a touch, when
// the finger is lifted.
enum class PointerAction { Press, Move, Release, Leave };

enum class Key { Back, Menu, PlayPause, Select, Left, Right, Up, Down, Other };

class Window {
public:
    // The size of the picture. Throws a std::runtime_error that says in plain words why there can
    // be no window.
    Window(const std::string& title, int width, int height);

    // The player's doings, in the picture's own pixels. Any of them may be left empty.
    std::function<void(PointerAction, double x, double y)> onPointer;
    std::function<bool(Key, bool pressed)> onKey; // whether the game has a use for it
    std::function<void()>
        onDeactivate;                  // minimised, behind another program, or without the keyboard
    std::function<void()> onActivate;  // none of these any more
    std::function<void()> onUncovered; // its picture has to be shown anew
    std::function<void()> onClose;

    // Passes on all that has happened since the last call and, as it comes, all that happens within
    // so many seconds.
    void readEvents(double seconds = 0);

    Canvas& canvas() { return *drawing; }

    // Shows the picture that has been drawn and waits for the screen to take it.
    void present();

private:
    enum Absence { Minimised = 1, InBackground = 2, WithoutKeyboard = 4 };

    void point(PointerAction action, double x, double y) const;
    void pass(const SDL_Event& event);
    void pass(const SDL_MouseButtonEvent& event) const;
    void pass(const SDL_KeyboardEvent& event);
    void pass(const SDL_WindowEvent& event);
    void setAbsent(Absence why, bool absent);
    bool fillsScreen() const;
    void toggleFullScreen();

    std::shared_ptr<SDL_Window> window;
    std::shared_ptr<SDL_Renderer> renderer;
    std::unique_ptr<Canvas> drawing;
    int absences = 0; // all that hold
};
