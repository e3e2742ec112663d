/*
 * Turns a Back key event that nobody has handled into one call of press, marking it handled first.
 */
#include "screen/BackKey.h"

Listener listenToBackKey(Stage& stage, std::function<void()> press) {
    return stage.keyPressed.listen([press = std::move(press)](KeyEvent& event) {
        if (event.handled || event.key != Key::Back) return;
        event.handled = true;
        press();
    });
}
