#include "stage/ClassSpace.h"

#include "device/Log.h"
#include "stage/Picture.h"

#include <algorithm>

namespace {

// Deeper than any picture is built; symbols that hold themselves end here.
constexpr int deepestNesting = 32;

} // namespace

void ClassSpace::define(std::string name, Definition definition, const void* package) {
    auto& known = entries[name];
    if (known.empty()) order.push_back(std::move(name));
    known.push_back({package, std::move(definition)});
}

void ClassSpace::forget(const void* package) {
    for (auto& [name, known] : entries)
        std::erase_if(known, [&](const Entry& entry) { return entry.package == package; });
    std::erase_if(entries, [](const auto& entry) { return entry.second.empty(); });
    std::erase_if(order, [&](const std::string& name) { return !entries.contains(name); });
}

bool ClassSpace::has(std::string_view name) const {
    return entries.contains(name);
}

const Definition* ClassSpace::find(std::string_view name) const {
    const auto found = entries.find(name);
    return found == entries.end() ? nullptr : &found->second.front().definition;
}

NodeRef ClassSpace::make(std::string_view name) const {
    const Definition* definition = find(name);
    if (!definition) return nullptr;
    if (const auto* image = std::get_if<std::shared_ptr<const Image>>(definition))
        return std::make_shared<Picture>(*image);
    return makeClip(name);
}

std::shared_ptr<Clip> ClassSpace::makeClip(std::string_view name) const {
    const Definition* definition = find(name);
    const auto* timeline =
        definition ? std::get_if<std::shared_ptr<const Timeline>>(definition) : nullptr;
    if (!timeline) return nullptr;
    if (nesting == deepestNesting) {
        debugLog("Too many clips inside each other, at '" + std::string(name) + "'");
        return nullptr;
    }
    ++nesting;
    const auto maker = makers.find(name);
    auto clip =
        maker == makers.end() ? std::make_shared<Clip>(*timeline, *this) : maker->second(*timeline);
    --nesting;
    return clip;
}

std::shared_ptr<const Sound> ClassSpace::sound(std::string_view name) const {
    const Definition* definition = find(name);
    const auto* sound =
        definition ? std::get_if<std::shared_ptr<const Sound>>(definition) : nullptr;
    return sound ? *sound : nullptr;
}
