/*
 * Opens an SDL window with a renderer and a canvas, and translates the system's events into the
 * game's callbacks. `readEvents` waits for events and sends each through the `pass` functions,
 * which sort out pointer, keys and window. `present` shows what was drawn and blackens the ground
 * for the next picture. Callbacks that aren't set are passed over.
 */
#include "device/Window.h"

#include <SDL.h>

#include <algorithm>
#include <stdexcept>
#include <string_view>

using namespace std::string_view_literals;

namespace {

Key keyOf(SDL_Keycode code) {
    switch (code) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK:
        return Key::Back;
    case SDLK_MENU:
    case SDLK_APPLICATION:
        return Key::Menu;
    case SDLK_SPACE:
    case SDLK_PAUSE:
    case SDLK_AUDIOPLAY:
        return Key::PlayPause;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
        return Key::Select;
    case SDLK_LEFT:
        return Key::Left;
    case SDLK_RIGHT:
        return Key::Right;
    case SDLK_UP:
        return Key::Up;
    case SDLK_DOWN:
        return Key::Down;
    default:
        return Key::Other;
    }
}

bool switchesFullScreen(const SDL_Keysym& key) {
    return key.sym == SDLK_F11 || (key.sym == SDLK_RETURN && (key.mod & KMOD_ALT));
}

// Where there is no display, the library opens windows that nobody can see, asked for or not.
bool canBeSeen() {
    // A driver that was chosen by a hint is accepted as it is. The video system must already be
    // running, since without a driver there is no name to compare.
    if (SDL_GetHint(SDL_HINT_VIDEODRIVER) || SDL_GetCurrentVideoDriver() != "offscreen"sv)
        return true;
    // `require` puts this text into its exception.
    SDL_SetError("the system offers none");
    return false;
}

// Also the bands beside the picture, which nothing is drawn on.
void blacken(SDL_Renderer& renderer) {
    SDL_SetRenderDrawColor(&renderer, 0, 0, 0, 255);
    SDL_RenderClear(&renderer);
}

// No larger than the screen, or some buttons couldn't be reached.
SDL_Point firstSize() {
    constexpr double width = 1280, height = 720;
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(0, &room) != 0) return {int(width), int(height)};
    // On a usable area of 1024 by 700 the smaller ratio is 0.8, which gives 1024 by 576. The 1.0
    // keeps a large screen from enlarging the window.
    const double scale = std::min({1.0, room.w / width, room.h / height});
    return {int(width * scale), int(height * scale)};
}

void closeWindow(SDL_Window* window) {
    // The window has to go while the video system still runs.
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

} // namespace

Window::Window(const std::string& title, int width, int height) {
    // Must follow directly on the call that it checks, because SDL keeps only the latest error.
    const auto require = [&](bool opened) {
        if (!opened)
            throw std::runtime_error(title + " needs a display, and none could be opened (" +
                                     SDL_GetError() + ")");
    };
    // Android's back button then arrives as a key, which `keyOf` takes for Back, instead of
    // leaving the game.
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
    require(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0);
    require(canBeSeen());
    constexpr int middle = SDL_WINDOWPOS_CENTERED;
    const SDL_Point size = firstSize();
    window = {SDL_CreateWindow(title.c_str(), middle, middle, size.x, size.y,
                               SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI),
              closeWindow};
    require(window != nullptr);
    renderer = {SDL_CreateRenderer(window.get(), -1, SDL_RENDERER_PRESENTVSYNC),
                SDL_DestroyRenderer};
    require(renderer != nullptr);
    // From here on SDL scales the drawing and gives mouse events in the picture's coordinates, so
    // these need no conversion.
    SDL_RenderSetLogicalSize(renderer.get(), width, height);
    drawing = std::make_unique<Canvas>(renderer);
    blacken(*renderer);
}

void Window::readEvents(double seconds) {
    const double until = SDL_GetTicks64() + 1000 * seconds;
    // The rest is worked out anew for each event, so that many events don't prolong the waiting:
    // one that comes after 10 of 16 ms leaves 6. It must not fall below 0, as -1 would make SDL
    // wait without end. At 0, events that are already there are still passed on.
    const auto milliseconds = [until] { return int(std::max(0., until - SDL_GetTicks64())); };
    for (SDL_Event event; SDL_WaitEventTimeout(&event, milliseconds());) pass(event);
}

void Window::present() {
    SDL_RenderPresent(renderer.get());
    // After presenting, the renderer's old contents can't be relied on.
    blacken(*renderer);
}

void Window::point(PointerAction action, double x, double y) const {
    if (onPointer) onPointer(action, x, y);
}

void Window::pass(const SDL_Event& event) {
    switch (event.type) {
    case SDL_MOUSEMOTION:
        return point(PointerAction::Move, event.motion.x, event.motion.y);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        return pass(event.button);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        return pass(event.key);
    case SDL_WINDOWEVENT:
        return pass(event.window);
    case SDL_APP_WILLENTERBACKGROUND:
        return setAbsent(InBackground, true);
    case SDL_APP_DIDENTERFOREGROUND:
        return setAbsent(InBackground, false);
    case SDL_QUIT:
        if (onClose) onClose();
    }
}

// A touch arrives as a mouse event too, and only as such is it passed on. A press on the bands
// beside the picture must not reach what is hidden there.
void Window::pass(const SDL_MouseButtonEvent& event) const {
    if (event.button != SDL_BUTTON_LEFT) return;
    const bool pressed = event.state == SDL_PRESSED;
    SDL_Rect picture{};
    SDL_RenderGetLogicalSize(renderer.get(), &picture.w, &picture.h);
    const SDL_Point at{event.x, event.y};
    // Only presses are held back. A release on the bands is passed on, or a press that began in
    // the picture would never end.
    if (pressed && !SDL_PointInRect(&at, &picture)) return;
    point(pressed ? PointerAction::Press : PointerAction::Release, event.x, event.y);
    // A lifted finger points at nothing any more, unlike a mouse after its release.
    if (event.which == SDL_TOUCH_MOUSEID && !pressed) point(PointerAction::Leave, event.x, event.y);
}

void Window::pass(const SDL_KeyboardEvent& event) {
    if (event.repeat) return;
    const bool pressed = event.state == SDL_PRESSED;
    // Comes before `keyOf`, which would take Alt and Return for Select. The release is swallowed
    // as well, so the game hears of neither.
    if (switchesFullScreen(event.keysym)) {
        if (pressed) toggleFullScreen();
        return;
    }
    const Key key = keyOf(event.keysym.sym);
    const bool used = onKey && onKey(key, pressed);
    // Back, which includes Escape, leaves the full screen only when the game has no use for it.
    if (!used && pressed && key == Key::Back && fillsScreen()) toggleFullScreen();
}

void Window::pass(const SDL_WindowEvent& event) {
    switch (event.event) {
    case SDL_WINDOWEVENT_MINIMIZED:
        return setAbsent(Minimised, true);
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED: // which is how a window of the greatest size is restored
        return setAbsent(Minimised, false);
    case SDL_WINDOWEVENT_FOCUS_LOST:
        return setAbsent(WithoutKeyboard, true);
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        return setAbsent(WithoutKeyboard, false);
    case SDL_WINDOWEVENT_EXPOSED:
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        if (onUncovered) onUncovered();
        return;
    case SDL_WINDOWEVENT_LEAVE: {
        int mouseX, mouseY;
        float x, y;
        // The event carries no position, and the one asked for here is in window coordinates, so
        // it is converted by hand.
        SDL_GetMouseState(&mouseX, &mouseY);
        SDL_RenderWindowToLogical(renderer.get(), mouseX, mouseY, &x, &y);
        return point(PointerAction::Leave, x, y);
    }
    }
}

// Each reason is a bit of its own, and only the first to come and the last to go are told. If the
// window loses the keyboard and is then minimised, `onDeactivate` is called once; restoring it
// changes nothing until the keyboard is back too.
void Window::setAbsent(Absence why, bool absent) {
    const bool wasActive = absences == 0;
    absences = absent ? absences | why : absences & ~why;
    const bool active = absences == 0;
    if (active == wasActive) return;
    if (const auto& told = active ? onActivate : onDeactivate) told();
}

bool Window::fillsScreen() const {
    // The desktop's kind of full screen contains this bit, so the test holds for what
    // `toggleFullScreen` sets.
    return SDL_GetWindowFlags(window.get()) & SDL_WINDOW_FULLSCREEN;
}

void Window::toggleFullScreen() {
    SDL_SetWindowFullscreen(window.get(), fillsScreen() ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}
