// The Theatre plays the clips of a level. Nobody draws a frame by hand. What the cues sound like is
// also what they show (Gestures), and the scene's own directions add what can't be heard:
//
//     stage                            # in every clip
//         doorTry    hero reach door, door shake
//
// The hero walks from slot to slot as the Storyboard tells, from the left edge on where the scene
// doesn't place him. Where everything happens at once, or the level directs him itself, it says
// `stage still`.
//
//     clip intro                       # in the clips of these keys
//         portalOut                    # shows nothing of its own here
//         100        enemy1 at 900, enemy1 looks left
//         11_21 +164                   # what another clip is told, from frame 164 on
//
// What is told again and again gets a name. The words in capitals are blanks to be filled in:
//
//     routine pull LEVER GATE          # as a direction: do pull lever red-gate
//         hero touches LEVER.knob
//         +4  LEVER shows down, GATE rise
#pragma once

#include "tools/packer/level/Arrangement.h"
#include "tools/packer/theatre/Act.h"
#include "tools/packer/theatre/Storyboard.h"

class Theatre {
public:
    // `gestures` are those that all levels share. Everything must outlive the theatre.
    Theatre(const Scene& scene, const std::vector<ClipSheet>& clips, const DataNode& gestures,
            Art& art);

    // Puts the clip into the package, with its cues, under the name of its class.
    void addClip(PackageContent& package, const ClipSheet& clip) const;

    // What a player would miss in it, such as "a portal off the stage".
    std::set<std::string> faultsOf(const ClipSheet& clip) const;

private:
    Act direct(const ClipSheet& clip) const;
    std::set<std::string> outOfPlace(const Act& act, int frame) const;
    void castArrangement(Act& act, const Arrangement& arrangement) const;
    void castProps(Act& act, const std::vector<Prop>& props, const SceneSlide* slide) const;
    void castChild(Act& act, const ChildSpan& child, const Arrangement& arrangement) const;

    const Scene& scene;
    const Storyboard storyboard;
    const DataNode& gestures;
    const Wardrobe wardrobe;
};
