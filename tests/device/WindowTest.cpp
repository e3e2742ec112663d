/*
 * Pushes made-up events into SDL's queue, lets a Window read them and compares what it passes on.
 * The fixture's callbacks write each call as a word into one string, and after() gives the words
 * that a batch of events led to. SDL's dummy driver takes the place of a real display, except in
 * the last test, which wants a display that can't be opened.
 */
#include "device/Window.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <sstream>

namespace {

// A window on a display that nobody sees, and all that it passes on.
class WindowEvents : public testing::Test {
protected:
    WindowEvents() {
        window.onPointer = [this](PointerAction action, double x, double y) {
            // Picks the letter by the action's number, so the string must follow the order of
            // PointerAction.
            told << "PMRL"[int(action)] << x << "," << y << " ";
        };
        window.onKey = [this](Key key, bool pressed) {
            told << (pressed ? "down" : "up") << int(key) << " ";
            // The answer tells the window whether the game had a use for the key.
            return gameUsesKeys;
        };
        window.onDeactivate = [this] { told << "away "; };
        window.onActivate = [this] { told << "back "; };
        window.onUncovered = [this] { told << "uncovered "; };
        while (!SDL_GetWindowFromID(id)) ++id;
        // Reads away the events that came from opening the window.
        after({});
    }

    // The first reading deals with what is still waiting, such as a change of size made by the
    // test, and its words are dropped. Only the given events count.
    std::string after(std::vector<SDL_Event> events) {
        window.readEvents();
        told.str("");
        for (SDL_Event& event : events) SDL_PushEvent(&event);
        window.readEvents();
        return told.str();
    }

    // SDL marks a mouse event that comes from a finger by a special value of which; 0 is a mouse.
    SDL_Event button(bool pressed, int x, int y, Uint32 which = 0) const {
        SDL_Event event{};
        event.button = {
            pressed ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP,  0, id, which, SDL_BUTTON_LEFT,
            pressed ? Uint8{SDL_PRESSED} : Uint8{SDL_RELEASED}, 1, 0,  x,     y};
        return event;
    }

    SDL_Event change(Uint8 kind) const {
        SDL_Event event{};
        event.window = {SDL_WINDOWEVENT, 0, id, kind, 0, 0, 0, 0, 0};
        return event;
    }

    // Only the key code is filled in, with no scancode and no window.
    static SDL_Event key(SDL_Keycode code, Uint8 repeat = 0) {
        SDL_Event event{};
        event.key = {SDL_KEYDOWN, 0, 0, SDL_PRESSED,
                     repeat,      0, 0, {SDL_SCANCODE_UNKNOWN, code, 0, 0}};
        return event;
    }

    // Members are initialised in the order they are declared, so this must stay above the window:
    // the driver has to be chosen before SDL opens it.
    const int display = setenv("SDL_VIDEODRIVER", "dummy", 1);
    Window window{"Test", 640, 360};
    // The constructor counts up from here until SDL knows a window by the number. Pointer and
    // window events need it.
    Uint32 id = 1;
    std::ostringstream told;
    bool gameUsesKeys = true;
};

} // namespace

TEST_F(WindowEvents, FitsOnASmallScreen) {
    SDL_Rect screen;
    ASSERT_EQ(SDL_GetDisplayBounds(0, &screen), 0);
    // On a wider screen the window would have no need to shrink, and the test would show nothing.
    ASSERT_LT(screen.w, 1280);
    int width, height;
    SDL_GetWindowSize(SDL_GetWindowFromID(id), &width, &height);
    EXPECT_EQ(width, screen.w);
    EXPECT_EQ(height, screen.w * 9 / 16);
}

TEST_F(WindowEvents, PointsInPicturePixelsAtAnySize) {
    SDL_SetWindowSize(SDL_GetWindowFromID(id), 1280, 720);
    // The window is twice as large as the picture, so places are halved.
    EXPECT_EQ(after({button(true, 640, 360), button(false, 1278, 718)}), "P320,180 R639,359 ");
    SDL_SetWindowSize(SDL_GetWindowFromID(id), 320, 400);
    // At 320 by 400 the picture is 320 by 180, with bands of (400 - 180) / 2 = 110 above and
    // below. So 10, 120 is (120 - 110) * 2 = 20 down in the picture, and y = 50 lies outside it.
    EXPECT_EQ(after({button(true, 160, 200), button(false, 10, 120)}), "P320,180 R20,20 ");
    EXPECT_EQ(after({button(true, 160, 50)}), "") << "on the band above the picture";
}

TEST_F(WindowEvents, ALiftedFingerLeaves) {
    const Uint32 touch = SDL_TOUCH_MOUSEID;
    // A finger that is lifted no longer points anywhere, so a leave follows the release. A mouse
    // button gets none.
    EXPECT_EQ(after({button(true, 0, 0, touch), button(false, 0, 0, touch)}), "P0,0 R0,0 L0,0 ");
}

TEST_F(WindowEvents, TellsKeysOnce) {
    // The repeated press is dropped. Escape and the back key of a phone mean the same key.
    EXPECT_EQ(after({key(SDLK_ESCAPE), key(SDLK_ESCAPE, 1), key(SDLK_AC_BACK)}), "down0 down0 ");
}

TEST_F(WindowEvents, TheKeyboardIsARemoteControl) {
    const std::pair<SDL_Keycode, Key> keys[] = {
        {SDLK_RETURN, Key::Select}, {SDLK_KP_ENTER, Key::Select}, {SDLK_SPACE, Key::PlayPause},
        {SDLK_MENU, Key::Menu},     {SDLK_LEFT, Key::Left},       {SDLK_RIGHT, Key::Right},
        {SDLK_UP, Key::Up},         {SDLK_DOWN, Key::Down},       {SDLK_a, Key::Other}};
    for (const auto& [code, meant] : keys)
        EXPECT_EQ(after({key(code)}), "down" + std::to_string(int(meant)) + " ")
            << SDL_GetKeyName(code);
}

TEST_F(WindowEvents, IsAwayAsLongAsAnythingKeepsThePlayerFromIt) {
    const std::pair<SDL_Event, SDL_Event> ways[] = {
        {change(SDL_WINDOWEVENT_MINIMIZED), change(SDL_WINDOWEVENT_RESTORED)},
        {change(SDL_WINDOWEVENT_MINIMIZED), change(SDL_WINDOWEVENT_MAXIMIZED)},
        {change(SDL_WINDOWEVENT_FOCUS_LOST), change(SDL_WINDOWEVENT_FOCUS_GAINED)},
        {{SDL_APP_WILLENTERBACKGROUND}, {SDL_APP_DIDENTERFOREGROUND}}};
    // The first return comes when nothing was left and says nothing; the second leaving changes
    // nothing either.
    for (const auto& [leaving, returning] : ways)
        EXPECT_EQ(after({returning, leaving, leaving, returning}), "away back ");

    // Two things keep the player away and only one is undone, so there is no word of coming back
    // until the focus returns. Being uncovered is told even meanwhile.
    EXPECT_EQ(after({change(SDL_WINDOWEVENT_FOCUS_LOST), change(SDL_WINDOWEVENT_MINIMIZED),
                     change(SDL_WINDOWEVENT_RESTORED), change(SDL_WINDOWEVENT_EXPOSED)}),
              "away uncovered ");
    EXPECT_EQ(after({change(SDL_WINDOWEVENT_FOCUS_GAINED)}), "back ");
}

TEST_F(WindowEvents, TheBackKeyLeavesTheFullScreenWhenTheGameHasNoUseForIt) {
    const auto fullAfter = [&](SDL_Keycode code) {
        after({key(code)});
        // SDL sets this bit for a full screen with the desktop's size too.
        return (SDL_GetWindowFlags(SDL_GetWindowFromID(id)) & SDL_WINDOW_FULLSCREEN) != 0;
    };
    EXPECT_TRUE(fullAfter(SDLK_F11));
    EXPECT_TRUE(fullAfter(SDLK_ESCAPE));
    gameUsesKeys = false;
    EXPECT_TRUE(fullAfter(SDLK_LEFT));
    EXPECT_FALSE(fullAfter(SDLK_ESCAPE));
    // A second press doesn't bring the full screen back.
    EXPECT_FALSE(fullAfter(SDLK_ESCAPE));
}

TEST(Window, SaysThatItNeedsADisplay) {
    setenv("SDL_VIDEODRIVER", "x11", 1);
    // A display that can't be there, so opening the window must throw. The driver set here does no
    // harm to the fixture, which sets its own each time.
    setenv("DISPLAY", ":987", 1);
    try {
        Window("Tovarin", 640, 360);
        FAIL();
    } catch (const std::runtime_error& error) {
        EXPECT_TRUE(std::string(error.what()).starts_with("Tovarin needs a display"))
            << error.what();
    }
}
