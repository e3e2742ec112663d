#include "input/SiriView.h"

#include <algorithm>
#include <utility>

namespace {

// The next one in a direction, or the same one at the end: there is no way round.
std::size_t next(std::size_t index, int step, std::size_t count) {
    const std::size_t wanted = index + step; // what is before the first lies beyond any count
    return wanted < count ? wanted : index;
}

} // namespace

void SiriView::setSelectables(Files selectables, Positions preferable) {
    files = std::move(selectables);
    setFilesPreferablePosition(std::move(preferable));
    places.clear();
    for (std::size_t file = 0; file < files.size(); ++file)
        for (std::size_t position = 0; position < files[file].size(); ++position)
            places.insert_or_assign(files[file][position], ViewSelection{file, position});
    if (!places.contains(focused)) focus(nullptr);
}

void SiriView::setFilesPreferablePosition(Positions preferable) {
    entrances = std::move(preferable);
    entrances.resize(files.size());
}

void SiriView::addSelectableFile(File file, std::size_t preferablePosition) {
    for (std::size_t position = 0; position < file.size(); ++position)
        places.try_emplace(file[position], ViewSelection{files.size(), position});
    entrances.resize(files.size());
    entrances.push_back(preferablePosition);
    files.push_back(std::move(file));
}

void SiriView::removeSelectableFile(std::size_t index) {
    if (index >= files.size()) return;
    files.erase(files.begin() + index);
    entrances.erase(entrances.begin() + index);
    std::erase_if(places, [index](const auto& place) { return place.second.file == index; });
    for (auto& [node, place] : places)
        if (place.file > index) --place.file;
    if (!places.contains(focused)) focus(nullptr);
}

void SiriView::setSelected(const NodeRef& node) {
    if (!locked && (!node || places.contains(node))) focus(node);
}

std::optional<ViewSelection> SiriView::selection() const {
    if (!focused) return {};
    return places.at(focused);
}

void SiriView::focus(NodeRef node) {
    if (node == focused) return;
    const NodeRef before = std::exchange(focused, node);
    if (onSelectionChanged) onSelectionChanged(node, before);
}

void SiriView::swipe(Swipe swipe) {
    auto [dx, dy] = swipe;
    if (strictDirection == StrictDirection::HorizontalPrior && dx != 0) dy = 0;
    if (strictDirection == StrictDirection::VerticalPrior && dy != 0) dx = 0;
    if (focused && !locked) invertedNavigation ? move(-dx, -dy) : move(dx, dy);
    if (onSwipe) onSwipe(swipe);
}

void SiriView::move(int dx, int dy) {
    const auto [file, position] = places.at(focused);
    if (file >= files.size() || position >= files[file].size()) return; // it has been taken away
    ViewSelection to{file, next(position, dx, files[file].size())};
    const std::size_t other = next(file, dy, files.size());
    if (other != file && !files[other].empty()) {
        entrances[file] = to.position;
        if (!isGrid) to.position = entrances[other];
        to = {other, std::min(to.position, files[other].size() - 1)};
    }
    focus(files[to.file][to.position]);
}
