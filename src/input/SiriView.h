// A SiriView is what the remote control of a TV works at a time: a screen, or a layer over one. Of
// the things to choose from, which stand in rows, here called files, one may have the focus, and
// swipes lead it to the neighbours. How the focus shows and what a press does is the owner's
// matter.
#pragma once

#include "stage/Stage.h"

#include <cstddef>
#include <functional>
#include <map>
#include <optional>
#include <string>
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
    std::string toString() const;
};

class SiriView final {
public:
    using File = std::vector<NodeRef>;
    using Files = std::vector<File>;
    using Positions = std::vector<std::size_t>;
    using KeyHandler = std::function<void(const KeyEvent&)>;

    // Which way a swipe that goes askew is followed: both ways, or only one of them.
    static constexpr const char* STRICT_DIRECTION_NONE = "strictDirectionNone";
    static constexpr const char* STRICT_DIRECTION_VERTICAL_PRIOR = "strictDirectionVerticalPrior";
    static constexpr const char* STRICT_DIRECTION_HORIZONTAL_PRIOR =
        "strictDirectionHorizontalPrior";

    // The container holds the things to choose from, and gives the view its name.
    explicit SiriView(const Node& selectablesContainer, Files selectables = {});

    // The player's doings; each may be absent. A swipe is told after the focus has followed it, and
    // also when the focus couldn't.
    KeyHandler onClick, onPress, onRelease; // of the pad
    std::function<void(Swipe)> onSwipe;
    KeyHandler onMenuButtonPress, onMenuButtonRelease;
    KeyHandler onPlayPauseButtonPress, onPlayPauseButtonRelease;

    // Who has the focus now, and who had it; either may be nobody.
    std::function<void(const NodeRef& selected, const NodeRef& unselected)> onSelectionChanged;

    bool menuButtonExits = false; // the Menu key leads out of the game, as the system has it
    std::string strictDirection = STRICT_DIRECTION_NONE;
    bool isGrid = false;             // the focus keeps its column on the way to another file
    bool invertedNavigation = false; // a swipe pushes the things, so the focus goes against it

    // Takes new files in place of the old ones. The focus stays on its thing if that is among them.
    // The preferable positions are those at which the focus comes into each file; later, it comes
    // back to where it has left the file.
    void setSelectables(Files selectables, Positions preferable = {});
    void setFilesPreferablePosition(Positions preferable);

    // A thing that stands in another file already keeps its place there.
    void addSelectableFile(File newFile, std::size_t preferablePosition = 0);
    void removeSelectableFile(std::size_t fileIndex);
    void resetSelectables() { selectables.clear(); } // the focus waits for the files to come
    std::size_t numFiles() const { return selectables.size(); }

    // The thing that has the focus. What stands in no file can't get it.
    const NodeRef& selected() const { return focused; }
    void setSelected(const NodeRef& node);
    std::optional<ViewSelection> selection() const;

    // A locked focus stays where it is.
    void lockSelection(bool lock = true) { locked = lock; }
    void unlockSelection() { lockSelection(false); }
    bool selectionLocked() const { return locked; }

    std::string toString() const;

    // What the SiriController hands to its current view.
    void clickHandler(const KeyEvent& key) const { tell(onClick, key); }
    void mouseDownHandler(const KeyEvent& key) const { tell(onPress, key); }
    void mouseUpHandler(const KeyEvent& key) const { tell(onRelease, key); }
    void swipeHandler(Swipe swipe);
    void buttonMenuDownHandler(const KeyEvent& key) const { tell(onMenuButtonPress, key); }
    void buttonMenuUpHandler(const KeyEvent& key) const { tell(onMenuButtonRelease, key); }
    void buttonPlayPauseDownHandler(const KeyEvent& key) const;
    void buttonPlayPauseUpHandler(const KeyEvent& key) const;

private:
    static void tell(KeyHandler handler, const KeyEvent& key); // which may replace itself

    void moveSelection(int dx, int dy);
    void clearSelection() { focus(nullptr); }
    void focus(NodeRef node);

    const Node& selectablesContainer;
    Files selectables;
    NodeRef focused;
    bool locked = false;
    std::map<NodeRef, ViewSelection> selectablesDic; // where each of them stands
    Positions filesPreferablePositionSelection;      // one for each file
};
