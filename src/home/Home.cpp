#include "home/Home.h"

#include "audio/AudioController.h"
#include "home/HomeMusic.h"

Home::Home(std::shared_ptr<const Timeline> timeline, const GameShell& shell)
    : Clip(std::move(timeline), shell.stage.classes)
    , shell(shell)
    , buttons(shell, *this)
    , clearAlert(std::make_shared<ClearAlert>(shell, *this)) {
    clearAlert->onAccept = [this] {
        if (onClear) onClear();
    };
    buttons.add(*this, "b_play", Key::Select, [this] { play(); });
    buttons.add(*this, "b_clear", Key::Down, [this] { clearAlert->open(); });
    buttons.add(*this, "b_gs", Key::Up, [this] { showAchievements(); });
    listeners = {shown.listen([this] { appear(); }), hidden.listen([this] { unloadAnimation(); })};
}

void Home::appear() {
    openToPointer(true);
    shell.darkOverlay->alpha = 0;
    androidCheckGameServicesLogOn();
    playHomeMusic(shell.audioController);
}

void Home::androidCheckGameServicesLogOn() {
    if (const NodeRef button = child("b_gs"))
        button->visible = shell.stage.registry.flag("AndroidGSLogOn");
}

void Home::loadAnimation(const std::filesystem::path& url) {
    const auto report = [this] {
        if (const auto loaded = onAnimationLoaded) loaded();
    };
    const auto loaded = [this, report](std::shared_ptr<Package> package) {
        unloadAnimation();
        animation = std::move(package);
        if (const auto picture = animation->root()) add(picture, 0);
        report();
    };
    shell.stage.load(url, loaded, [report](const std::string&) { report(); });
}

void Home::unloadAnimation() {
    if (animation && animation->root()) remove(*animation->root());
    animation = nullptr;
}

void Home::play() {
    openToPointer(false);
    if (animation && animation->root()) animation->root()->stop();
    shell.audioController.playSFXSound("homePlay");
    if (onPlay) onPlay();
}

void Home::showAchievements() const {
    using Show = std::function<void()>;
    if (const auto* show = shell.stage.registry.read<Show>("achievementsList")) (*show)();
}
