/*
 * Runs the title screen on the named children of its own clip. The constructor wires it either for
 * the remote, which just plays, or for the finger, with drop-downs, sound switches, links and
 * credits. After that the `shown` and `hidden` signals drive it: a showing opens it to input and
 * refreshes what may have changed, and a hiding shuts the drop-downs and drops the background
 * picture. What the player chooses goes out through the callbacks, while the credits and the clear
 * alert borrow the screen and give it back on closing.
 */
#include "home/Home.h"

#include "audio/AudioController.h"
#include "game/Game.h"
#include "home/Figures.h"
#include "screen/BackKey.h"
#include "screen/HomeMusic.h"
#include "screen/PartOf.h"
#include "screen/TouchButton.h"

namespace {

constexpr double menusMargin = 81; // between the edges of the screen and what is pinned to them
constexpr double largeButton = 1.125, smallButton = 1.2; // how much larger they are when pressed
constexpr double dimmed = 0.5;

// Goes through the whole tree, since stopping a clip here is not relied on to stop the clips
// inside it.
void stopAll(Node& node) {
    if (auto* clip = dynamic_cast<Clip*>(&node)) clip->stop();
    for (const NodeRef& child : node.children()) stopAll(*child);
}

} // namespace

Home::Home(std::shared_ptr<const Timeline> timeline, const GameShell& shell)
    : Clip(std::move(timeline), shell.stage.classes)
    , shell(shell)
    , title(partOf(*this, "title"))
    , b_play(partOf(*this, "b_play"))
    , b_back(partOf(*this, "b_back"))
    , settings(shell, partOf(*this, "settings"), "homeSettings")
    , social(shell, partOf(*this, "social"), "homeSocial")
    , music(shell, SoundSwitch::Kind::Music, partOf(*settings.clip, "b_mus"))
    , effects(shell, SoundSwitch::Kind::Effects, partOf(*settings.clip, "b_sfx"))
    , clearAlert(std::make_shared<ClearAlert>(shell, *this)) {
    title->openToPointer(false);
    title->gotoAndStop(Game::getLanguageLabel(*title));
    // The alert stays open after this; it goes when `quitClearAlert` is called.
    clearAlert->onAccept = [this] {
        if (onClear) onClear();
        closeDropDowns();
    };
    listen(shown.listen([this] { appear(); }));
    listen(hidden.listen([this] { vanish(); }));
    shell.tvOS ? setUpForRemote() : setUpForFinger();
    // Has to come after the set-up, which looks the button up by name among the children of Home.
    b_back->leave(); // until there are credits to come back from
}

void Home::setUpForRemote() {
    settings.clip->leave();
    social.clip->leave();
    b_play->gotoAndStop("tvOS");
    // Pressing the remote and its play/pause button do the same.
    siriView->onPress = siriView->onPlayPauseButtonPress = [this](const KeyEvent&) { play(); };
    siriView->menuButtonExits = true;
}

void Home::setUpForFinger() {
    pinToEdges();
    listen(touchButton(shell, *this, "b_play", largeButton, [this] { play(); }));
    listen(touchButton(shell, *this, "b_back", largeButton, [this] { quitCredits(); }));
    setUpSettings();
    if (shell.stage.registry.flag("socialHidden"))
        social.clip->leave();
    else
        setUpSocial();
}

void Home::pinToEdges() {
    // The edges vary with the shape of the screen: with a left edge at -40 the settings stand at
    // 41.
    settings.clip->x = b_back->x = shell.leftEdge() + menusMargin;
    social.clip->x = shell.rightEdge() - menusMargin;
}

void Home::setUpSettings() {
    const auto button = [this](const char* name, std::function<void()> press) {
        listen(touchButton(shell, *settings.clip, name, smallButton, std::move(press)));
    };
    button("b_mus", [this] { music.flip(); });
    button("b_sfx", [this] { effects.flip(); });
    button("b_info", [this] { putCredits(); });
    button("b_clear", [this] { clearAlert->open(); });
}

void Home::setUpSocial() {
    const auto button = [this](const char* name, std::function<void()> press) {
        listen(touchButton(shell, *social.clip, name, smallButton, std::move(press)));
    };
    button("b_twi", [this] { openPage("Twitter", twiUrl); });
    button("b_fb", [this] { openPage("Facebook", fbUrl); });
    button("b_yt", [this] { openPage("YouTube", ytUrl); });
    button("b_gs", [this] { showAchievements(); });
    // A press comes before the click that opens the drop-down, so the achievements button is
    // already right when it comes into view.
    listen(partOf(*social.clip, "b")->pressed.listen([this](const PointerEvent& press) {
        androidCheckGameServicesLogOn(press);
    }));
}

void Home::androidCheckGameServicesLogOn(const PointerEvent&) {
    // Elsewhere than on Android the button is always offered; on Android the registry flag
    // decides. The "blind" takes its long or short form to match.
    const bool offered = !shell.android || shell.stage.registry.flag("AndroidGSLogOn");
    partOf(*social.clip, "b_gs")->visible = offered;
    partOf(*social.clip, "blind")->gotoAndStop(offered ? "long" : "short");
}

void Home::appear() {
    // Undoes what `play` did when the screen was last left.
    openToPointer(true);
    shell.giveRemoteTo(siriView);
    // Clears what darkness a fade may have left on the overlay, which other screens share.
    shell.darkOverlay->alpha = 0;
    androidCheckGameServicesLogOn();
    dimEmptyLinks();
    music.refresh();
    effects.refresh();
    playHomeMusic(shell.audioController);
}

// So that nobody waits for a page that isn't there.
void Home::dimEmptyLinks() const {
    const auto dim = [this](const char* name, const std::string& address) {
        // Dimming changes the look alone; it is `openPage` that ignores an empty address.
        partOf(*social.clip, name)->brightness = address.empty() ? dimmed : 1;
    };
    dim("b_twi", twiUrl);
    dim("b_fb", fbUrl);
    dim("b_yt", ytUrl);
}

void Home::vanish() {
    closeDropDowns();
    unloadAnimation();
}

void Home::closeDropDowns() {
    settings.close();
    social.close();
}

// The picture behind everything

void Home::loadAnimation(const std::filesystem::path& url) {
    const auto report = [this] {
        // Calls a copy, so that the callback may replace or clear `onAnimationLoaded` while it
        // runs.
        if (const auto loaded = onAnimationLoaded) loaded();
    };
    const auto loaded = [this, report](std::shared_ptr<Package> package) {
        // The old picture goes only when the new package has arrived. If loading fails it stays,
        // and the report is made all the same.
        unloadAnimation();
        animation = std::move(package);
        if (const auto picture = animation->root()) {
            picture->openToPointer(false);
            // Index 0 puts the picture behind all other children.
            add(picture, 0);
        }
        report();
    };
    shell.stage.load(url, loaded, [report](const std::string&) { report(); });
}

void Home::unloadAnimation() {
    // The picture has to be removed while the package that gives access to it is still held.
    if (animation && animation->root()) remove(*animation->root());
    animation = nullptr;
}

// What the buttons do

void Home::play() {
    // Both ways of input are cut off first, so that a second press can't start the play twice.
    // `appear` opens them again.
    if (shell.tvOS) shell.siriController.view.reset();
    openToPointer(false);
    if (animation && animation->root()) stopAll(*animation->root());
    shell.audioController.playSFXSound("homePlay");
    if (onPlay) onPlay();
}

void Home::putCredits() {
    showForeground(false);
    closeDropDowns();
    // Built at the first visit and used again later, so a change of `version` after that no longer
    // shows.
    if (!credits) credits = std::make_unique<CreditsRoll>(shell, title, version);
    credits->open(*this);
    // Added after the roll and the overlay, so that the button lies above them and can be pressed.
    add(b_back);
    creditsBackKey = listenToBackKey(shell.stage, [this] { quitCredits(); });
    shell.unlockAchievement("credits_viewed");
    shell.audioController.playSFXSound("homeInfo");
    shell.trackEvent("lookAtCredits");
}

void Home::quitCredits() {
    creditsBackKey = nullptr;
    // Relies on `putCredits` having run: the button and the back key that lead here are there just
    // while the credits are open.
    credits->close();
    b_back->leave();
    showForeground(true);
    shell.audioController.playSFXSound("back");
}

void Home::showForeground(bool visible) {
    settings.clip->visible = social.clip->visible = b_play->visible = visible;
    // The background's figures step aside too, because the credits bring their own.
    if (animation && animation->root()) showFigures(*animation->root(), visible);
}

void Home::openPage(const std::string& label, const std::string& address) const {
    // The press is tracked even when there is no address to open.
    shell.trackEvent("clickSocialButton", label);
    if (onLink && !address.empty()) onLink(address);
}

void Home::showAchievements() const {
    shell.audioController.playSFXSound("homeInfo");
    shell.trackEvent("clickSocialButton", "GameAchievements");
    using Show = std::function<void()>;
    // Without this entry in the registry nothing opens, though the sound and the tracking have
    // already happened.
    if (const auto* show = shell.stage.registry.read<Show>("achievementsList")) (*show)();
}
