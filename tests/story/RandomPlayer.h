// The RandomPlayer does whatever comes to his mind, with a finger or a remote control, and likes
// the moments at which one thing gives way to another. The same seed gives the same play.
#pragma once

#include "rehearsal/SlideArranger.h"

#include <random>

class RandomPlayer {
public:
    // The game begins in a level of his choice.
    RandomPlayer(Rehearsal& rehearsal, const Platform& platform, unsigned seed);

    std::string move(); // gives what he has done, in words

    // Takes the way that every player knows, and sees whether Home's play button works.
    bool findsHome();

private:
    std::string touch();
    std::string useRemote();
    std::string tapAButton();
    std::string playWell();
    std::string goElsewhere();
    std::string awaitAChange();

    void tap(const Node& button);
    void press(Key key);
    void goBack();

    unsigned below(std::size_t limit) { return random() % limit; }
    Point anywhere() { return {double(below(1280)), double(below(720))}; }
    const GameFlow& flow() const { return rehearsal.game->gameFlow(); }

    Rehearsal& rehearsal;
    const bool hasFinger;
    std::mt19937 random;
};
