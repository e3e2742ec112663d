// A MusicKey is what a clip calls a music track: a text names one that all levels share, a number
// one of the current level's own.
#pragma once

#include <string>

struct MusicKey {
    MusicKey(std::string name)
        : name(std::move(name)) {}
    MusicKey(const char* name)
        : name(name) {}
    MusicKey(int number)
        : name(std::to_string(number))
        , ofLevel(true) {}

    std::string name;
    bool ofLevel = false;
};
