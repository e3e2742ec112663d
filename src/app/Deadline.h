// A Deadline is how long the game waits for what may never answer: a request to the game service,
// a picture that is to be loaded.
#pragma once

#include "stage/Tweens.h"

#include <string>

class Deadline {
public:
    static constexpr double seconds = 5;

    // When nobody meets it in time, the log gets the line and `missed` is called.
    Deadline(Tweens& tweens, std::string line, std::function<void()> missed);

    // Whether an answer still counts: the first one does, if it comes in time.
    bool meet() const;

private:
    TweenRef timer;
};

// The same for an answer that says nothing but that it is there: gives what is to be called then.
// `go` happens once, at the answer or at the deadline.
std::function<void()> inTime(Tweens& tweens, std::string line, std::function<void()> go);
