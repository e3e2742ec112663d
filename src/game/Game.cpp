/*
 * Passes the wishes of clips on to the current controller and drops them when there is none. It
 * also picks the frame label for the player's language: each preferred tag is reduced to a short
 * label, and the first one that the clip has wins. The order of the list therefore decides, not
 * how exactly a tag matches.
 */
#include "game/Game.h"

#include "device/System.h"
#include "stage/Clip.h"

#include <algorithm>
#include <cctype>

namespace {

// Starts with one empty part, so the result has at least one element even for an empty tag, and
// `labelOf` can read `parts[0]` unchecked.
std::vector<std::string> partsOf(const std::string& tag) {
    std::vector<std::string> parts(1);
    for (const char letter : tag)
        if (letter == '-')
            parts.emplace_back();
        else
            parts.back() += letter;
    return parts;
}

std::string lowerCase(std::string text) {
    std::transform(text.begin(), text.end(), text.begin(),
                   [](unsigned char letter) { return std::tolower(letter); });
    return text;
}

// Chinese is written in two scripts, and the traditional one is set differently in Hong Kong.
std::string labelOf(const std::string& tag) {
    const std::vector<std::string> parts = partsOf(tag);
    // Outside Chinese the region is dropped: "pt-BR" becomes "pt".
    if (parts[0] != "zh" || parts.size() < 2) return parts[0];
    const std::string form = lowerCase(parts[1]);
    // "zh-Hant-HK" gives "zhhk", while "zh-Hant" and "zh-Hant-TW" give "zhtw". Without a script,
    // the region decides below; "zh-Hans-CN" falls through to "zh".
    if (form == "hant") return parts.size() > 2 && lowerCase(parts[2]) == "hk" ? "zhhk" : "zhtw";
    if (form == "tw") return "zhtw";
    if (form == "hk") return "zhhk";
    return "zh";
}

} // namespace

IGameController* Game::controller = nullptr;
std::function<std::vector<std::string>()> Game::languages = preferredLanguages;

void Game::goOn(std::uint32_t state) {
    if (controller) controller->goOn(state);
}

void Game::end(std::uint32_t endState) {
    if (controller) controller->endGame(endState);
}

void Game::setSlideOptionState(std::uint32_t slide, std::uint32_t option, std::uint32_t state) {
    if (controller) controller->setSlideOptionState(slide, option, state);
}

void Game::extra() {
    if (controller) controller->collectExtra();
}

void Game::shake(double seconds, double intensityX, double intensityY) {
    if (controller) controller->shake(seconds, intensityX, intensityY);
}

void Game::achievement(const std::string& achievementId) {
    if (controller) controller->achievement(achievementId);
}

std::string Game::getLanguageLabel(const Clip& clip) {
    for (const std::string& tag : languages())
        if (const std::string label = labelOf(tag); clip.label(label)) return label;
    // Returned without asking the clip, so a clip in several languages needs an "en" label.
    return "en";
}
