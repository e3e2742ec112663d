/*
 * Joins four buttons to the sound switches, the credits and the alert before clearing. Two views
 * take turns with the remote: the row of buttons, which gets it at every showing, and the view of
 * the credits while they are open. Opening the credits hides the buttons, and quitting them brings
 * the buttons back.
 */
#include "home/Settings.h"

#include "audio/AudioController.h"
#include "game/Game.h"
#include "home/Figures.h"
#include "screen/PartOf.h"

namespace {

constexpr double titleIniX = 1111, titleIniY = 772;
constexpr double focusedScale = 1.2;

std::shared_ptr<Clip> makeTitle(const GameShell& shell) {
    const auto title = shell.symbol("HomeTitle");
    title->gotoAndStop(Game::getLanguageLabel(*title));
    title->x = titleIniX;
    title->y = titleIniY;
    return title;
}

} // namespace

// The members are made in the order of the header, not of this list. There b_music and b_sfx stand
// before the switches that are made from them, and must stay there.
Settings::Settings(std::shared_ptr<const Timeline> timeline, const GameShell& shell)
    : Clip(std::move(timeline), shell.stage.classes)
    , b_music(partOf(*this, "b_music"))
    , b_sfx(partOf(*this, "b_sfx"))
    , b_info(partOf(*this, "b_info"))
    , b_clear(partOf(*this, "b_clear"))
    , title(makeTitle(shell))
    , clearAlert(std::make_shared<ClearAlert>(shell, *this))
    , shell(shell)
    , backdrop(partOf(*this, "backdrop"))
    , music(shell, SoundSwitch::Kind::Music, b_music)
    , effects(shell, SoundSwitch::Kind::Effects, b_sfx)
    , siriView(
          makeButtonRow(shell, *this, {"b_music", "b_sfx", "b_info", "b_clear"}, focusedScale)) {
    backdrop->frameRate = figuresFrameRate;
    // onClear is looked at only when the player accepts, so the application may set it after the
    // construction.
    clearAlert->onAccept = [this] {
        if (onClear) onClear();
    };
    const auto answer = [this](Node& button, std::function<void()> press) {
        // The vector keeps the listeners, since a click is heard only as long as its listener is
        // kept.
        listeners.push_back(button.clicked.listen([press](const PointerEvent&) { press(); }));
    };
    answer(*b_music, [this] { music.flip(); });
    answer(*b_sfx, [this] { effects.flip(); });
    answer(*b_info, [this] { infoClick(); });
    answer(*b_clear, [this] { clearAlert->open(); });

    siriView->onMenuButtonPress = [this](const KeyEvent&) { siriMenuButtonHandler(); };
    siriCreditsView->onMenuButtonPress = [this](const KeyEvent&) { quitCredits(); };
    siriCreditsView->onSwipe = [this](Swipe swipe) { siriCreditsSwipeHandler(swipe); };
    listeners.push_back(shown.listen([this] { reinit(); }));
}

void Settings::reinit() {
    shell.darkOverlay->alpha = 0;
    music.refresh();
    effects.refresh();
    shell.giveRemoteTo(siriView);
    siriView->setSelected(b_music);
}

void Settings::siriMenuButtonHandler() {
    // The remote is let go before onBack is called, so that a view which gets it in there isn't
    // thrown out again afterwards.
    shell.siriController.view.reset();
    siriView->setSelected(nullptr);
    if (onBack) onBack();
}

void Settings::infoClick() {
    putCredits();
    shell.audioController.playSFXSound("homeInfo");
    shell.trackEvent("lookAtCredits");
}

void Settings::putCredits() {
    showForeground(false);
    // Made at the first opening and kept for the later ones. The handlers for swiping and quitting
    // use it unasked, which works because siriCreditsView gets the remote only after this.
    if (!credits) credits = std::make_unique<CreditsRoll>(shell, title, version);
    credits->open(*this);
    shell.giveRemoteTo(siriCreditsView);
}

void Settings::siriCreditsSwipeHandler(Swipe swipe) {
    if (swipe.offsetY != 0) credits->push(swipe.offsetY);
}

void Settings::quitCredits() {
    credits->close();
    title->leave();
    showForeground(true);
    shell.giveRemoteTo(siriView);
}

void Settings::showForeground(bool visible) {
    b_music->visible = b_sfx->visible = b_info->visible = b_clear->visible = visible;
    showFigures(*backdrop, visible);
}
