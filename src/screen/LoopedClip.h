// A LoopedClip shows a clip over and over again, quickly at first and then ever slower, as long as
// it is there. The hints of the tutorials are shown so.
#pragma once

#include "stage/Stage.h"

class LoopedClip {
public:
    LoopedClip(std::shared_ptr<Clip> clip, Node& layer, Tweens& tweens);
    ~LoopedClip();

    void pause() { tween->pause(); }
    void resume() { tween->resume(); }

private:
    void loop();

    std::shared_ptr<Clip> clip;
    Tweens& tweens;
    TweenRef tween;
    double frame = 1;
};
