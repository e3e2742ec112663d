// The Script of a clip says who is told what in which frame. It comes from the scene's own
// directions, from what the cues sound like, and from the storyboard, along which the hero walks.
#pragma once

#include "tools/packer/level/Scene.h"
#include "tools/packer/theatre/Gestures.h"
#include "tools/packer/theatre/Storyboard.h"

#include <set>

class Script {
public:
    // `shared` are the gestures of all levels.
    Script(const ClipSheet& clip, const Scene& scene, const Storyboard& storyboard,
           const DataNode& shared);

    std::multimap<int, Direction> directions;             // by their frames
    std::vector<std::pair<int, std::string>> unexplained; // effects that show nothing yet

private:
    void read(const std::string& key, int shift);
    void readLine(const DataNode& line, int shift);
    void schedule(int frame, const Direction& direction, int depth = 0);
    void walkThrough(const std::string& key, int shift);
    void listen(const ClipSheet& clip);

    const Scene& scene;
    const Storyboard& storyboard;
    std::set<std::string> begun; // clips whose directions are being read
    Gestures gestures;
    std::vector<std::pair<const DataNode*, int>>
        borrowed; // gestures of a clip played out, by its shift
};
