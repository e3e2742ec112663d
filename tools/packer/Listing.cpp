/*
 * Writes the clips of a package as text: the name, number of frames and cues of each timeline that
 * has cues; definitions of other kinds and timelines without cues are passed over.
 */
#include "tools/packer/Listing.h"

#include "tools/packer/CueCommands.h"

std::string listClip(const std::string& name, int frames, const std::vector<Cue>& cues) {
    return name + ' ' + std::to_string(frames) + ": " + print(cues) + '\n';
}

std::string listClips(const PackageContent& package) {
    std::string lines;
    for (const auto& [name, definition] : package.definitions) {
        const auto* const clip = std::get_if<std::shared_ptr<const Timeline>>(&definition);
        if (!clip || (*clip)->cues.empty()) continue;
        lines += listClip(name, (*clip)->frames, (*clip)->cues);
    }
    return lines;
}
