// A Clip is a node that plays a timeline: frame by frame it moves its parts and runs its cues.
//
// A clip that is put on the stage shows frame 1 and enters it with the next frame of the game; from
// then on it goes on by one with every frame, and from its last frame back to the first.
#pragma once

#include "stage/Node.h"
#include "stage/Timeline.h"

class ClassSpace;

class Clip : public Node {
public:
    // `classes` is where the parts and the commands come from; it must outlive the clip.
    Clip(std::shared_ptr<const Timeline> timeline, const ClassSpace& classes);

    // A clip of one frame that shows nothing until nodes are added to it.
    Clip();

    int currentFrame() const { return frame; }
    int totalFrames() const { return timeline->frames; }
    bool playing() const { return running; }

    void play() { running = true; }
    void stop() { running = false; }
    void halt(); // stops, and a first frame that hasn't had its turn yet loses it

    // Moves the playhead; the frames are held within the clip. Coming onto another frame runs its
    // cue at once.
    void gotoAndPlay(int frame);
    void gotoAndStop(int frame);

    // The same for the frame of a label; nothing when the clip has no such label.
    void gotoAndStop(std::string_view label);

    const std::vector<Label>& labels() const { return timeline->labels; }
    const Label* label(std::string_view name) const;

    // Words for whoever looks at the clip: those of its timeline, and those that it was given.
    bool hasMark(std::string_view mark) const;
    void addMark(std::string mark) { marks.push_back(std::move(mark)); }

    // Out of its turn; nothing when the frame has none.
    void runCue(int frame);
    Signal<int> cueCalled; // in that way, whether there is one or not

    void advance() override;

private:
    // A part on its way through the frames.
    struct Actor {
        const Part* part;
        NodeRef node; // made when its first frame comes, and kept from then on
        bool on;      // the present frame holds it
    };

    const Cue* cueOf(int frame) const;
    void obey(const Cue* cue);
    void moveTo(int frame);
    void pose();
    NodeRef cast(const Part& part) const;
    static void strike(Node& node, const Pose& pose);

    std::shared_ptr<const Timeline> timeline;
    const ClassSpace* classes = nullptr;
    std::vector<Actor> actors;
    std::vector<std::string> marks;
    int frame = 1;
    bool running = true;
    bool entered = false; // the first frame has had its turn
};
