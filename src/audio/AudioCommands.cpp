/*
 * Registers each sound command under its name, as a function that wraps the values of a cue in
 * Arguments and calls Audio. The second argument of number and whole is the value used when a cue
 * leaves that place out.
 */
#include "audio/AudioCommands.h"

#include "audio/Audio.h"
#include "stage/Arguments.h"

namespace {

// Music is named by text or by a whole number, and the type of the first value decides which
// MusicKey is made.
MusicKey key(const Arguments& given) {
    if (given.isText(0)) return given.text(0);
    return int(given.whole(0));
}

} // namespace

void addAudioCommands(ClassSpace& classes) {
    // As a constant it needs no capture, so the lambdas below still convert to plain function
    // pointers.
    constexpr unsigned endless = Audio::INFINITE_LOOPS;
    const auto add = [&](const char* name, void (*act)(const Arguments&)) {
        // The pointer is captured by value, since the command is called long after this function
        // has returned. The clip that gives the command plays no part.
        classes.commands[name] = [act](Clip&, const std::vector<Value>& values) {
            act(Arguments(values));
        };
    };
    add("playFX", [](const Arguments& given) {
        Audio::playFX(given.text(0), given.number(1, -1), given.number(2, 0));
    });
    add("playFXLoop", [](const Arguments& given) {
        Audio::playFXLoop(given.text(0), given.number(1, -1), given.whole(2, endless),
                          given.number(3, 0));
    });
    add("fadeFX", [](const Arguments& given) {
        Audio::fadeFX(given.text(0), given.number(1, 0), given.number(2, 1));
    });
    add("stopFX", [](const Arguments& given) { Audio::stopFX(given.text(0)); });

    add("playMusic", [](const Arguments& given) {
        Audio::playMusic(key(given), given.number(1, 1), given.whole(2, endless));
    });
    add("fadeMusic", [](const Arguments& given) {
        Audio::fadeMusic(key(given), given.number(1, 0), given.number(2, 1));
    });
    add("fadeInMusic",
        [](const Arguments& given) { Audio::fadeInMusic(key(given), given.number(1, 3)); });
    add("fadeOutMusic",
        [](const Arguments& given) { Audio::fadeOutMusic(key(given), given.number(1, 3)); });
    add("fadeOutAndStopMusic",
        [](const Arguments& given) { Audio::fadeOutAndStopMusic(key(given), given.number(1, 3)); });
    add("stopMusic", [](const Arguments& given) { Audio::stopMusic(key(given)); });
}
