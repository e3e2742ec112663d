/*
 * Keeps the definitions that packages give to each name, and makes pictures, clips and sounds from
 * them. Lookups by kind go through find; make tries an image first and then a clip. define and
 * forget keep order in step with entries, so that it lists each known name once.
 */
#include "stage/ClassSpace.h"

#include "device/Log.h"
#include "stage/Picture.h"

#include <algorithm>

void ClassSpace::define(std::string name, Definition definition, const void* package) {
    auto& known = entries[name];
    if (known.empty()) order.push_back(std::move(name));
    known.push_back({package, std::move(definition)});
}

void ClassSpace::forget(const void* package) {
    for (auto& [name, known] : entries)
        std::erase_if(known, [&](const Entry& entry) { return entry.package == package; });
    std::erase_if(entries, [](const auto& entry) { return entry.second.empty(); });
    // Comes after the emptied entries are gone, since it keeps just the names still found there.
    std::erase_if(order, [&](const std::string& name) { return !entries.contains(name); });
}

bool ClassSpace::has(std::string_view name) const {
    return entries.contains(name);
}

template <class Kind>
std::shared_ptr<const Kind> ClassSpace::find(std::string_view name) const {
    const auto found = entries.find(name);
    if (found == entries.end()) return nullptr;
    // The oldest definition wins: if packages A and B both define a name, A's is used until
    // forget(A) lets B's move to the front.
    const Definition& definition = found->second.front().definition;
    const auto* kind = std::get_if<std::shared_ptr<const Kind>>(&definition);
    return kind ? *kind : nullptr;
}

NodeRef ClassSpace::make(std::string_view name) const {
    if (const auto image = find<Image>(name)) return std::make_shared<Picture>(image);
    return makeClip(name);
}

std::shared_ptr<Clip> ClassSpace::makeClip(std::string_view name) const {
    const auto timeline = find<Timeline>(name);
    if (!timeline) return nullptr;
    // The stack holds the timelines of clips under construction; meeting one again means that it
    // contains itself and would be made without end.
    if (std::ranges::find(beingMade, timeline.get()) != beingMade.end()) {
        debugLog("The clip '" + std::string(name) + "' holds itself");
        return nullptr;
    }
    beingMade.push_back(timeline.get());
    const auto maker = makers.find(name);
    auto clip =
        maker == makers.end() ? std::make_shared<Clip>(timeline, *this) : maker->second(timeline);
    beingMade.pop_back();
    return clip;
}

std::shared_ptr<const Sound> ClassSpace::sound(std::string_view name) const {
    return find<Sound>(name);
}
