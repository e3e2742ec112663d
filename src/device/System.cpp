#include "device/System.h"

#include "device/Log.h"

#include <SDL.h>

#include <memory>

std::vector<std::string> preferredLanguages() {
    const std::unique_ptr<SDL_Locale, decltype(&SDL_free)> locales(SDL_GetPreferredLocales(),
                                                                   SDL_free);
    std::vector<std::string> languages;
    for (const SDL_Locale* locale = locales.get(); locale && locale->language; ++locale) {
        languages.emplace_back(locale->language);
        if (locale->country) languages.back().append("-").append(locale->country);
    }
    return languages;
}

void openAddress(const std::string& address) {
    if (SDL_OpenURL(address.c_str()) != 0)
        debugLog("Can't open " + address + ": " + SDL_GetError());
}

void showMessage(const std::string& text) {
    debugLog(text);
    // It belongs to the game's window, if there is one: else a click on the game would hide it, and
    // the game waits for its answer.
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, "Tovarin", text.c_str(),
                             SDL_GetKeyboardFocus());
}

void keepAwake(bool awake) {
    awake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

double screenDPI() {
    float dpi = 0;
    return SDL_GetDisplayDPI(0, &dpi, nullptr, nullptr) == 0 ? dpi : 0;
}
