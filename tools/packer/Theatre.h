// The Theatre directs the clips of a level. From the cues of all clips it reads when the hero gets
// to which slot and where his way ends, and from that it moves the figures: nobody draws a frame by
// hand.
#pragma once

#include "tools/packer/Art.h"
#include "tools/packer/CueSheet.h"
#include "tools/packer/Scene.h"

class Theatre {
public:
    Theatre(const Scene& scene, const std::vector<ClipSheet>& clips, Art& art);

    // The root of the level's package: background, initial states and slides.
    void addScene(PackageContent& package);

    // The clip, with its cues, under `Anm_<codename>_<key>`.
    void addClip(PackageContent& package, const ClipSheet& clip);

private:
    const Scene& scene;
    const std::vector<ClipSheet>& clips;
    Art& art;
};
