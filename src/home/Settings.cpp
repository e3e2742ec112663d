#include "home/Settings.h"

#include "audio/AudioController.h"
#include "game/Game.h"
#include "screen/PartOf.h"

namespace {

constexpr double titleIniX = 1111, titleIniY = 772;
constexpr double focusedScale = 1.2;

const std::vector<std::string> names = {"b_music", "b_sfx", "b_info", "b_clear"};

std::shared_ptr<Clip> makeTitle(const GameShell& shell) {
    const auto title = shell.symbol("HomeTitle");
    title->gotoAndStop(Game::getLanguageLabel(*title));
    title->x = titleIniX;
    title->y = titleIniY;
    return title;
}

} // namespace

Settings::Settings(std::shared_ptr<const Timeline> timeline, const GameShell& shell)
    : Clip(std::move(timeline), shell.stage.classes)
    , shell(shell)
    , title(makeTitle(shell))
    , music(shell, SoundSwitch::Kind::Music, partOf(*this, "b_music"))
    , effects(shell, SoundSwitch::Kind::Effects, partOf(*this, "b_sfx"))
    , clearAlert(std::make_shared<ClearAlert>(shell, *this))
    , row(makeButtonRow(shell, *this, names, focusedScale)) {
    clearAlert->onAccept = [this] {
        if (onClear) onClear();
    };
    const auto answer = [this](const char* name, std::function<void()> press) {
        listeners.push_back(
            partOf(*this, name)->clicked.listen([press](const PointerEvent&) { press(); }));
    };
    answer("b_music", [this] { music.flip(); });
    answer("b_sfx", [this] { effects.flip(); });
    answer("b_info", [this] { putCredits(); });
    answer("b_clear", [this] { clearAlert->open(); });

    row->onMenuButtonPress = [this] { quit(); };
    creditsView->onMenuButtonPress = [this] { quitCredits(); };
    creditsView->onSwipe = [this](Swipe swipe) {
        if (swipe.offsetY != 0) credits->push(swipe.offsetY);
    };
    listeners.push_back(shown.listen([this] { appear(); }));
}

void Settings::appear() {
    shell.darkOverlay->alpha = 0;
    music.refresh();
    effects.refresh();
    shell.siriController.view = row;
    row->setSelected(partOf(*this, "b_music"));
}

void Settings::quit() {
    shell.siriController.view.reset();
    row->setSelected(nullptr);
    if (onBack) onBack();
}

void Settings::putCredits() {
    showButtons(false);
    if (!credits) credits = std::make_unique<CreditsRoll>(shell, title, version);
    credits->open(*this);
    shell.siriController.view = creditsView;
    shell.audioController.playSFXSound("homeInfo");
    shell.trackEvent("lookAtCredits");
}

void Settings::quitCredits() {
    credits->close();
    title->leave();
    showButtons(true);
    shell.siriController.view = row;
}

void Settings::showButtons(bool visible) {
    for (const std::string& name : names) partOf(*this, name)->visible = visible;
}
