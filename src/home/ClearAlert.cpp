/*
 * Asks for confirmation over a darkened screen and takes the input away from that screen
 * meanwhile. On tvOS the remote's view is swapped for the alert's own and given back on closing;
 * elsewhere the screen is closed to the pointer and the back key cancels. Cancelling closes the
 * alert at once, but accepting just disables it and calls `onAccept`, so somebody has to call
 * `close` afterwards.
 */
#include "home/ClearAlert.h"

#include "audio/AudioController.h"
#include "game/Game.h"
#include "screen/BackKey.h"
#include "screen/Dimming.h"
#include "screen/TouchButton.h"

#include <algorithm>

namespace {

// The question knows a language by its first part alone. Only for Chinese does a place that follows
// at once make a difference.
std::string labelOf(const std::string& tag) {
    const std::string language = tag.substr(0, tag.find('-'));
    // A bare "zh" has to return here, since `substr(3)` would throw on so short a tag.
    if (language != "zh" || language == tag) return language;
    // "zh-TW" gives the place "tw" and the label "zhtw". "zh-Hant-HK" gives "hant", which is no
    // place known here, so the label is "zh".
    std::string place = tag.substr(3, tag.find('-', 3) - 3);
    std::ranges::transform(place, place.begin(), [](unsigned char c) { return std::tolower(c); });
    return place == "hk" || place == "tw" ? "zh" + place : "zh";
}

void showLanguage(Clip& text) {
    for (const std::string& tag : Game::languages())
        if (const std::string label = labelOf(tag); text.label(label))
            return text.gotoAndStop(label);
    text.gotoAndStop("en");
}

} // namespace

ClearAlert::ClearAlert(const GameShell& shell, Node& screen)
    : shell(shell)
    , screen(screen)
    , picture(shell.symbol("HomeClearAlert"))
    , siriClearView(makeButtonRow(shell, *picture, {"b_accept", "b_cancel"}, 1.125)) {
    add(picture);
    x = shell.baseWidth / 2;
    y = shell.baseHeight / 2;
    if (const auto text = picture->child<Clip>("txt")) showLanguage(*text);
    siriClearView->onMenuButtonPress = [this](const KeyEvent&) { close(); };
    focusCancel();
    buttons = {touchButton(shell, *picture, "b_accept", 1.2, [this] { clearAlertAcceptClick(); }),
               touchButton(shell, *picture, "b_cancel", 1.2, [this] { clearAlertCancelClick(); })};
}

void ClearAlert::open() {
    darken(shell, screen);
    if (shell.tvOS) {
        screen.add(shared_from_this());
        // Remembers the view that had the remote, for `close` to restore.
        screenView = std::exchange(shell.siriController.view, siriClearView);
    } else {
        screen.openToPointer(false); // with all that it holds, so the alert stands beside it
        screen.parent()->add(shared_from_this());
        // Needed again at each opening, because accepting closes the alert to the pointer.
        openToPointer(true);
        back = listenToBackKey(shell.stage, [this] { clearAlertCancelClick(); });
    }
    shell.audioController.playSFXSound("homeClear");
}

void ClearAlert::clearAlertAcceptClick() {
    openToPointer(false);
    back = nullptr;
    // Until `close` restores the screen's view, the remote has none, so the answer can't be given
    // twice.
    shell.siriController.view.reset();
    if (onAccept) onAccept();
    shell.audioController.playSFXSound("homeClearConfirm");
    shell.trackEvent("clearGameState");
}

void ClearAlert::clearAlertCancelClick() {
    close();
    shell.audioController.playSFXSound("homeClearCancel");
}

void ClearAlert::close(bool now) {
    // An alert that isn't open has nothing to give back. Going on would hand the remote to an
    // outdated view.
    if (!parent()) return;
    leave();
    back = nullptr;
    if (shell.tvOS)
        shell.siriController.view = screenView;
    else
        screen.openToPointer(true);
    // Makes the next opening begin at the harmless answer again.
    focusCancel();
    brighten(shell, now);
}

void ClearAlert::focusCancel() {
    if (shell.tvOS) siriClearView->setSelected(picture->child("b_cancel"));
}
