// The motions are how roles get through a clip: a figure walks with its own feet, a thing is
// carried or thrown.
#pragma once

#include "stage/Geometry.h"
#include "tools/packer/theatre/Role.h"

inline constexpr double ground = 1100; // where figures stand when nobody says otherwise

inline constexpr int falling = 10; // frames that a fall takes when nobody says otherwise

// Plays a move from a frame on; then a figure stands again, or lies where it has fallen.
void play(Role& role, int frame, const Move& move);

// Stands and breathes; a thing stays as it is.
void rest(Role& role, int frame);

// Gets to the target in the frames given, and rests in those between and after them.
void walk(Role& role, const std::vector<int>& when, const Point& target);

// Has got there by this frame, in the steps that could be heard since it last arrived.
void arrive(Role& role, int frame, const Point& target);

// Each takes so many frames from a given one on.
void glide(Role& role, int frame, int length, const Point& target);
void glideThrough(Role& role, int frame, int length, const std::vector<Point>& places);
void fall(Role& role, int frame, int length, double to);

// A flight rises by `height` above the straight way, or by what suits its length.
void fly(Role& role, int frame, int length, const Point& target, std::optional<double> height);

// Turns a round thing, as it is `drawn`, by the way that it makes in the frames in which it rolls.
void roll(Role& role, const Rect& drawn);

// Who has something in his hand makes a move as "walk-holding" says instead of "walk".
void holdOut(const Role& role, Moment& moment);

// How long the way to a place takes who is only told to go there.
int framesFor(const Role& role, int frame, const Point& target);

void scale(Moment& moment, double size);

// Turns the moment's picture to the left or to the right; 0 leaves it as it is.
void face(Moment& moment, double direction);

// Rises from 0 and sinks to it again while `way` goes from 0 to 1.
double arc(double way);
