// Plays the game by a script and saves the pictures that it asks for: rehearse SCRIPT [FOLDER]

#include "rehearsal/Rehearsal.h"

#include <iostream>

int main(int count, char** arguments) try {
    if (count < 2) {
        std::cerr << "rehearse SCRIPT [FOLDER]\n";
        return 2;
    }
    const DataNode script = DataNode::readFile(arguments[1]);
    Rehearsal(silentSpeaker(), count > 2 ? arguments[2] : ".").perform(script);
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
