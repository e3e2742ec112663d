/*
 * Tells clips apart by their key alone: a digit or wildcard in front makes an outcome, "intro"
 * plays the slides too, and any other key is already the class name.
 */
#include "tools/packer/level/ClipSheet.h"

#include "tools/packer/level/ClipKey.h"

const std::string* effectOf(const Command& command) {
    const bool plays = command.name == "playFX" || command.name == "playFXLoop";
    return plays ? command.arguments.front().text() : nullptr;
}

bool ClipSheet::isOutcome() const {
    return isKey(key);
}

bool ClipSheet::playsSlides() const {
    return isOutcome() || key == "intro";
}

std::string ClipSheet::className(const std::string& codename) const {
    return playsSlides() ? "Anm_" + codename + "_" + key : key;
}
