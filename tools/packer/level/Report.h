// The Report tells what a level's clips leave out: arrangements that a player can reach and that
// have no clip, clips that can never play, effects that no sound was written for, and what the
// theatre has found to be out of sight.
#pragma once

#include "tools/packer/level/ClipSheet.h"
#include "tools/packer/level/Scene.h"

#include <map>
#include <set>
#include <string>
#include <vector>

struct Report {
    Report(const Scene& scene, const std::vector<ClipSheet>& clips);

    // Lines to be read by a person. `sounds` are the classes of all sounds, such as "SFX_birds".
    std::string print(const std::set<std::string>& sounds) const;

    std::string codename;
    std::size_t arrangements = 0;
    std::set<std::string> without;                       // keys of arrangements that play nothing
    std::set<std::string> idle;                          // keys of clips that never play
    std::set<std::string> effects;                       // what the clips play
    std::map<std::string, std::set<std::string>> faults; // of their pictures, each with its keys
};
