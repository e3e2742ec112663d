// A content package holds parts by names that the game asks for. Where it lacks one, a clip that
// shows nothing takes its place.
#pragma once

#include "stage/Clip.h"

inline std::shared_ptr<Clip> partOf(const Node& holder, std::string_view name) {
    const auto part = holder.child<Clip>(name);
    return part ? part : std::make_shared<Clip>();
}
