/*
 * Keeps the focus among the things in the files and tells the owner's handlers what the player
 * does. Beside the files there are a map from each thing to its place and one remembered position
 * per file. setSelectables renews all three, but resetSelectables empties only the files, so
 * moveSelection checks the old place before it uses it. A change of focus goes through focus(),
 * which reports it.
 */
#include "input/SiriView.h"

#include <algorithm>
#include <utility>

namespace {

// The next one in a direction, or the same one at the end: there is no way round.
std::size_t next(std::size_t index, int step, std::size_t count) {
    // From 0 with step -1 the sum wraps round to the largest std::size_t, so 0 stays; from 2 with
    // step 1 and a count of 3, 2 stays.
    const std::size_t wanted = index + step; // what is before the first lies beyond any count
    return wanted < count ? wanted : index;
}

} // namespace

std::string ViewSelection::toString() const {
    return "[ file: " + std::to_string(file) + ", position: " + std::to_string(position) + " ]";
}

SiriView::SiriView(const Node& selectablesContainer, Files selectables)
    : selectablesContainer(selectablesContainer) {
    setSelectables(std::move(selectables));
}

std::string SiriView::toString() const {
    return "[SiriView: " + selectablesContainer.name + "]";
}

// The files

void SiriView::setSelectables(Files files, Positions preferable) {
    selectables = std::move(files);
    // This must come after the new files, as the positions are cut, or filled up with 0, to their
    // number.
    setFilesPreferablePosition(std::move(preferable));
    selectablesDic.clear();
    for (std::size_t file = 0; file < numFiles(); ++file)
        for (std::size_t position = 0; position < selectables[file].size(); ++position)
            selectablesDic[selectables[file][position]] = {file, position};
    // This passes by the lock: even a locked focus is lost when its thing is gone.
    if (!selectablesDic.contains(focused)) clearSelection();
}

void SiriView::setFilesPreferablePosition(Positions preferable) {
    filesPreferablePositionSelection = std::move(preferable);
    filesPreferablePositionSelection.resize(numFiles());
}

void SiriView::addSelectableFile(File newFile, std::size_t preferablePosition) {
    // numFiles() doesn't count the new file yet, so it is the index which that file will get: 2 if
    // there are two already.
    for (std::size_t position = 0; position < newFile.size(); ++position)
        selectablesDic.try_emplace(newFile[position], ViewSelection{numFiles(), position});
    // After resetSelectables there may be more positions than files; they are cut first so that
    // the new one lands at the index of its file.
    filesPreferablePositionSelection.resize(numFiles());
    filesPreferablePositionSelection.push_back(preferablePosition);
    selectables.push_back(std::move(newFile));
}

void SiriView::removeSelectableFile(std::size_t fileIndex) {
    if (fileIndex >= numFiles()) return;
    selectables.erase(selectables.begin() + fileIndex);
    filesPreferablePositionSelection.erase(filesPreferablePositionSelection.begin() + fileIndex);
    // These go before the others move up. If file 1 is removed and file 2 were renumbered first,
    // its things would be erased too.
    std::erase_if(selectablesDic, [&](const auto& each) { return each.second.file == fileIndex; });
    for (auto& [node, place] : selectablesDic)
        if (place.file > fileIndex) --place.file;
    if (!selectablesDic.contains(focused)) clearSelection();
}

// The focus

void SiriView::setSelected(const NodeRef& node) {
    if (!locked && (!node || selectablesDic.contains(node))) focus(node);
}

std::optional<ViewSelection> SiriView::selection() const {
    if (!focused) return {};
    return selectablesDic.at(focused);
}

void SiriView::focus(NodeRef node) {
    if (node == focused) return;
    // The node is a copy, so it stays valid even if the handler replaces the files that it came
    // from.
    const NodeRef before = std::exchange(focused, node);
    if (onSelectionChanged) onSelectionChanged(node, before);
}

void SiriView::moveSelection(int dx, int dy) {
    // Somebody must have the focus, or at() throws; swipeHandler sees to that.
    const auto [file, position] = selectablesDic.at(focused);
    if (file >= numFiles() || position >= selectables[file].size()) return; // it was taken away
    ViewSelection to{file, next(position, dx, selectables[file].size())};
    const std::size_t other = next(file, dy, numFiles());
    // An empty file isn't entered or jumped over; the focus then makes only the sideways part of
    // the move.
    if (other != file && !selectables[other].empty()) {
        // With files of 4 and 2 things and the focus at {0, 3}, a move down stores 3 for file 0.
        // In a grid the 3 is cut to 1, which gives {1, 1}; otherwise the position remembered for
        // file 1 counts, such as 0.
        filesPreferablePositionSelection[file] = to.position;
        if (!isGrid) to.position = filesPreferablePositionSelection[other];
        to = {other, std::min(to.position, selectables[other].size() - 1)};
    }
    focus(selectables[to.file][to.position]);
}

// The player's doings

void SiriView::swipeHandler(Swipe swipe) {
    auto [dx, dy] = swipe;
    // With the horizontal prior {1, 1} becomes {1, 0}, while {0, 1} still leads to another file.
    // onSwipe gets the swipe uncut.
    if (strictDirection == STRICT_DIRECTION_HORIZONTAL_PRIOR && dx != 0) dy = 0;
    if (strictDirection == STRICT_DIRECTION_VERTICAL_PRIOR && dy != 0) dx = 0;
    if (focused && !locked) invertedNavigation ? moveSelection(-dx, -dy) : moveSelection(dx, dy);
    if (onSwipe) onSwipe(swipe);
}

void SiriView::buttonPlayPauseDownHandler(const KeyEvent& key) const {
    tell(onPlayPauseButtonPress, key);
}

void SiriView::buttonPlayPauseUpHandler(const KeyEvent& key) const {
    tell(onPlayPauseButtonRelease, key);
}

void SiriView::tell(KeyHandler handler, const KeyEvent& key) {
    if (handler) handler(key);
}
