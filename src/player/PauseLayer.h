// The PauseLayer lies over a paused level: it darkens the picture and holds five buttons, to resume
// the level, to begin it again, to leave it, and to switch the music and the sound effects.
// A remote control leads the focus from one to the next; its Menu key leaves the level too.
#pragma once

#include "screen/ButtonRow.h"

class PauseLayer : public Node {
public:
    explicit PauseLayer(const GameShell& shell);
    ~PauseLayer() override;

    // Each button's press. After the first two the picture grows bright again, and when it is, the
    // completion is called.
    std::function<void()> onResume, onResumeComplete;
    std::function<void()> onRetry, onRetryComplete;
    std::function<void()> onMenu;
    using Switch = std::function<void(const std::shared_ptr<Clip>& button)>;
    Switch onMusic, onSFX;

    double baseWidth = 2272; // the buttons stand in the middle of it
    NodeRef darkOverlay;     // lies beneath them; may be absent

    const std::shared_ptr<Clip>& ui() const { return buttons; }

    // What the two switches show.
    void setMusicOn(bool on) { showSwitch("b_music", on); }
    void setSfxOn(bool on) { showSwitch("b_sfx", on); }

    void open();   // what lies under it gets the remote back from the player
    void resume(); // as a press of its button does
    bool closing() const { return !buttons->visible; }
    void loseFocus() { siriPauseView->setSelected(nullptr); }

private:
    void vanish();
    void brighten(const std::function<void()>& pressed, const std::function<void()>& complete);
    void fade(double alpha, double seconds, std::function<void()> then = {});
    void setUp(const char* name, std::function<void()> press);
    void setUpSwitch(const char* name, const Switch& press);
    void showSwitch(const char* name, bool on);

    const GameShell& shell;
    const std::shared_ptr<Clip> picture, buttons;
    const std::shared_ptr<SiriView> siriPauseView;
    TweenRef fading;
    std::vector<Listener> listeners;
};
