#include "tools/packer/level/ClipSheet.h"

#include "tools/packer/level/ClipKey.h"

bool ClipSheet::isOutcome() const {
    return isKey(key);
}

bool ClipSheet::playsSlides() const {
    return isOutcome() || key == "intro";
}

std::string ClipSheet::className(const std::string& codename) const {
    return playsSlides() ? "Anm_" + codename + "_" + key : key;
}
