/*
 * Writes a slide, its option and the state as bracketed text.
 */
#include "core/PlayableOption.h"

std::string PlayableOption::toString() const {
    return "[sl: " + slideId + ",opt:" + id + ",st:" + std::to_string(state) + "]";
}
