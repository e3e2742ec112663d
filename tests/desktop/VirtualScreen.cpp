#include "desktop/VirtualScreen.h"

#include "desktop/WaitUntil.h"

#include <regex>
#include <stdexcept>

#include <X11/Xlib.h>
#include <X11/Xutil.h>
#include <X11/extensions/XTest.h>

namespace {

// With -displayfd the server looks for a free display itself and tells its number when it is ready.
// It listens on no socket file, which it would leave behind.
std::vector<std::string> serverCommand() {
    const std::string size =
        std::to_string(VirtualScreen::width) + "x" + std::to_string(VirtualScreen::height) + "x24";
    return {"Xvfb", "-displayfd", "1", "-nolisten", "unix", "-screen", "0", size};
}

// Empty until the server has told it, in a line of its own among its complaints.
std::string displayNumber(const std::string& output) {
    std::smatch line;
    return std::regex_search(output, line, std::regex("(^|\n)([0-9]+)\n")) ? line.str(2) : "";
}

} // namespace

VirtualScreen::VirtualScreen()
    : server(serverCommand()) {
    waitUntil([&] { return server.exitCode() || !displayNumber(server.output()).empty(); });
    Display* const opened = XOpenDisplay(name().c_str());
    if (!opened) throw std::runtime_error("There is no virtual screen: " + server.output());
    display = {opened, XCloseDisplay};
    XSynchronize(opened, True); // whatever is asked of the server is done when the call returns
}

std::string VirtualScreen::name() const {
    return ":" + displayNumber(server.output());
}

Bytes VirtualScreen::look() const {
    XImage* const image = XGetImage(display.get(), XDefaultRootWindow(display.get()), 0, 0, width,
                                    height, AllPlanes, ZPixmap);
    std::vector<std::uint8_t> pixels(image->data, image->data + width * height * 4);
    XDestroyImage(image);
    // The server has blue first.
    for (std::size_t at = 0; at < pixels.size(); at += 4) std::swap(pixels[at], pixels[at + 2]);
    return Bytes(std::move(pixels));
}

void VirtualScreen::drag(Point from, Point to) const {
    XTestFakeMotionEvent(display.get(), 0, from.x, from.y, CurrentTime);
    XTestFakeButtonEvent(display.get(), Button1, True, CurrentTime);
    XTestFakeMotionEvent(display.get(), 0, to.x, to.y, CurrentTime);
    XTestFakeButtonEvent(display.get(), Button1, False, CurrentTime);
}

void VirtualScreen::pressReturn() const {
    const KeyCode key = XKeysymToKeycode(display.get(), XK_Return);
    for (const bool down : {true, false}) XTestFakeKeyEvent(display.get(), key, down, CurrentTime);
}

void VirtualScreen::switchAway() {
    leftWindow = focusedWindow();
    XSetInputFocus(display.get(), None, RevertToNone, CurrentTime);
}

void VirtualScreen::switchBack() const {
    XSetInputFocus(display.get(), leftWindow, RevertToNone, CurrentTime);
}

void VirtualScreen::closeWindow() const {
    XEvent event{.xclient = {.type = ClientMessage,
                             .window = focusedWindow(),
                             .message_type = XInternAtom(display.get(), "WM_PROTOCOLS", False),
                             .format = 32}};
    event.xclient.data.l[0] = XInternAtom(display.get(), "WM_DELETE_WINDOW", False);
    XSendEvent(display.get(), event.xclient.window, False, NoEventMask, &event);
}

unsigned long VirtualScreen::focusedWindow() const {
    Window window;
    int revertTo;
    XGetInputFocus(display.get(), &window, &revertTo);
    return window;
}
