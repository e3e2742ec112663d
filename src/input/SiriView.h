// A SiriView is what the remote control of a TV works at a time: a screen, or a layer over one. Of
// the things to choose from, which stand in rows, here called files, one may have the focus, and
// swipes lead it to the neighbours. How the focus shows and what a press does is the owner's
// matter.
#pragma once

#include "stage/Node.h"

#include <cstddef>
#include <functional>
#include <map>
#include <optional>
#include <vector>

// A swipe over the remote's pad, or a tap at its edge. An offset is 1 for right or down, -1 for
// left or up, and else 0.
struct Swipe {
    int offsetX = 0, offsetY = 0;
};

// Where a thing stands: in which file, and where in it, both counted from 0.
struct ViewSelection {
    std::size_t file, position;

    bool operator==(const ViewSelection&) const = default;
};

class SiriView {
public:
    using File = std::vector<NodeRef>;
    using Files = std::vector<File>;
    using Positions = std::vector<std::size_t>;

    explicit SiriView(Files selectables = {}) { setSelectables(std::move(selectables)); }

    // The player's doings; each may be absent. A swipe is told after the focus has followed it, and
    // also when the focus couldn't.
    std::function<void()> onPress, onRelease, onClick; // of the pad
    std::function<void(Swipe)> onSwipe;
    std::function<void()> onMenuButtonPress, onMenuButtonRelease;
    std::function<void()> onPlayPauseButtonPress, onPlayPauseButtonRelease;

    // Who has the focus now, and who had it; either may be nobody.
    std::function<void(const NodeRef& selected, const NodeRef& unselected)> onSelectionChanged;

    bool menuButtonExits = false; // the Menu key leads out of the game, as the system has it

    // How the focus follows a swipe. One that goes askew can be held to a single direction. In a
    // grid the focus keeps its column on the way to another file.
    enum class StrictDirection { None, VerticalPrior, HorizontalPrior };
    StrictDirection strictDirection = StrictDirection::None;
    bool invertedNavigation = false;
    bool isGrid = false;

    // Takes new files in place of the old ones. The focus stays on its thing if that is among them.
    // The preferable positions are those at which the focus comes into each file; later, it comes
    // back to where it has left the file.
    void setSelectables(Files selectables, Positions preferable = {});
    void setFilesPreferablePosition(Positions preferable);

    // A thing that stands in another file already keeps its place there.
    void addSelectableFile(File file, std::size_t preferablePosition = 0);
    void removeSelectableFile(std::size_t index);
    void resetSelectables() { files.clear(); } // the focus waits for the files to come
    std::size_t numFiles() const { return files.size(); }

    // The thing that has the focus. What stands in no file can't get it.
    const NodeRef& selected() const { return focused; }
    void setSelected(const NodeRef& node);
    std::optional<ViewSelection> selection() const;

    // A locked focus stays where it is.
    void lockSelection(bool lock = true) { locked = lock; }
    void unlockSelection() { lockSelection(false); }
    bool selectionLocked() const { return locked; }

    void swipe(Swipe swipe);

private:
    void move(int dx, int dy);
    void focus(NodeRef node);

    Files files;
    Positions entrances; // one for each file
    std::map<NodeRef, ViewSelection> places;
    NodeRef focused;
    bool locked = false;
};
