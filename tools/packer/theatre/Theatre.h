// The Theatre puts a level on the stage: its slides as the player arranges them, and every clip
// with its cues. Nobody draws a frame by hand. What the cues sound like is also what they show
// (Gestures), and the scene's own directions add what can't be heard:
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
#pragma once

#include "tools/packer/level/Arrangement.h"
#include "tools/packer/level/ClipSheet.h"
#include "tools/packer/level/Scene.h"
#include "tools/packer/theatre/Act.h"
#include "tools/packer/theatre/Gestures.h"
#include "tools/packer/theatre/Storyboard.h"

class Theatre {
public:
    // `gestures` are those that all levels share. Everything must outlive the theatre.
    Theatre(const Scene& scene, const std::vector<ClipSheet>& clips, const DataNode& gestures,
            Art& art);

    // The root of the level's package: background, initial states and slides.
    void addScene(PackageContent& package);

    // The clip, with its cues, under the name of its class.
    void addClip(PackageContent& package, const ClipSheet& clip);

private:
    std::string addBackground(PackageContent& package, const std::string& name);
    std::string addOption(PackageContent& package, const SceneSlide& slide, std::size_t number,
                          const std::string& name);
    std::string addStates(PackageContent& package, const std::vector<std::vector<Prop>>& states,
                          const std::string& name, double width = stageWidth);
    std::string symbolOf(const Prop& prop, double width) const;
    Part part(PackageContent& package, const Prop& prop, double width);

    void castArrangement(Act& act, const Arrangement& arrangement);
    void castChild(Act& act, const ChildSpan& child, const Arrangement& arrangement);
    void castProps(Act& act, const std::vector<Prop>& props, const SceneSlide* slide);
    Moment momentOf(const Prop& prop, const SceneSlide* slide) const;

    // What a clip is told: its own lines before those for all.
    struct Script {
        Gestures gestures;
        std::multimap<int, Direction> byFrame;
    };

    void readScript(Script& script, const std::string& key, int shift) const;
    void walkThrough(Script& script, const std::string& key, int shift) const;
    void direct(Act& act, const ClipSheet& clip) const;

    const Scene& scene;
    const Storyboard storyboard;
    const DataNode& shared;
    const Wardrobe wardrobe;
    Art& art;
    const bool glass; // the slides show what stands behind them
};
