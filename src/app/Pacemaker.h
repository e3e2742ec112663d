// The Pacemaker lets the frames of the game come in their time, by a clock that goes on whatever
// the game does. A machine too slow to draw every frame plays several for one picture, and the game
// keeps its time.
#pragma once

#include "device/Speaker.h"
#include "stage/Stage.h"

class Pacemaker {
public:
    // All times are seconds on that clock, which begins at 0.
    Pacemaker(Stage& stage, Speaker& speaker)
        : stage(stage)
        , speaker(speaker) {}

    bool resting() const { return stage.frameRate <= 0; }
    double due() const { return next; } // the next frame

    // Tells the game what time it is, before it is woken. Time in which it rests doesn't count.
    void tellTime(double now);

    // Plays the next frame and all that are overdue; none while the game rests.
    void playFrames(double now);

private:
    Stage& stage;
    Speaker& speaker;
    double next = 0;
    double told = 0, rested = 0;
};
