// The PauseLayer lies over a paused level: it darkens the picture and holds five buttons, to resume
// the level, to begin it again, to leave it, and to switch the music and the sound effects.
// A remote control leads the focus from one to the next; its Menu key leaves the level too.
#pragma once

#include "screen/ButtonRow.h"
#include "screen/SoundSwitch.h"

class PauseLayer : public Node {
public:
    explicit PauseLayer(const GameShell& shell);
    ~PauseLayer() override;

    // Each button's press. After the first two the picture grows bright again, and when it is, the
    // completion is called.
    std::function<void()> onResume, onResumeComplete;
    std::function<void()> onRetry, onRetryComplete;
    std::function<void()> onMenu;

    void open();   // what lies under it gets the remote back from the player
    void resume(); // as a press of its button does
    void loseFocus() { siriView->setSelected(nullptr); }

private:
    void vanish();
    void brighten(const std::function<void()>& pressed, const std::function<void()>& complete);
    void fade(double alpha, double seconds, std::function<void()> then = {});
    void setUp(const char* name, std::function<void()> press);

    const GameShell& shell;
    const std::shared_ptr<Clip> picture, buttons;
    const SoundSwitch music, effects;
    const std::shared_ptr<SiriView> siriView;
    TweenRef fading;
    std::vector<Listener> listeners;
};
