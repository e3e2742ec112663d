/*
 * Loading fetches a package, lets the derived screen read its picture and only then puts that
 * picture on the stage. From then on two listeners, for being shown and being hidden, drive
 * appear() and vanish() and the life of the back key. Unloading undoes all of this and also serves
 * to clean up after a picture that could not be read.
 */
#include "menu/MenuScreen.h"

#include "audio/AudioController.h"
#include "screen/BackKey.h"
#include "screen/TouchButton.h"

MenuScreen::MenuScreen(const GameShell& shell, std::string packageName)
    : shell(shell)
    , packageName(std::move(packageName)) {}

void MenuScreen::loadContent() {
    // The report is taken by value, so it stays alive even if it replaces or clears the member it
    // came from.
    const auto tell = [](const std::function<void()> report) {
        if (report) report();
    };
    const auto loaded = [this, tell](std::shared_ptr<Package> package) {
        // The former content goes only now that the new package is here; a load that fails before
        // this point leaves it in place.
        unloadContent();
        content = std::move(package);
        // The derived screen may have kept parts of the picture before it gave up. Unloading drops
        // them and makes contentLoaded() false, which picks the report below.
        if (!readPackage()) unloadContent();
        tell(contentLoaded() ? onContentLoaded : onContentFailed);
    };
    const auto failed = [this, tell](const std::string&) { tell(onContentFailed); };
    shell.stage.load(shell.installDirectory / "assets" / packageName, loaded, failed);
}

void MenuScreen::unloadContent() {
    quit();
    backKey = nullptr;
    listeners.clear();
    forgetContent();
    removeAll();
    content = nullptr;
}

bool MenuScreen::readPackage() {
    const auto picture = content->root();
    if (!picture || !readContent(*picture)) return false;
    add(picture, 0);
    listeners.push_back(shown.listen([this] {
        openToPointer(true);
        if (!shell.tvOS)
            backKey = listenToBackKey(shell.stage, [this] {
                if (childrenTakePointer) back(); // else the player is on his way already
            });
        appear();
    }));
    listeners.push_back(hidden.listen([this] {
        backKey = nullptr;
        quit();
        vanish();
    }));
    return true;
}

void MenuScreen::setUpButton(Clip& button, double x, std::function<void()> press) {
    button.x = x;
    button.childrenTakePointer = false;
    listeners.push_back(touchButton(shell, button, 1.1, std::move(press)));
}

void MenuScreen::leaveBy(const char* sound, const std::function<void()>& report) {
    shell.audioController.playSFXSound(sound);
    openToPointer(false);
    shell.siriController.view = {};
    if (report) report();
}
