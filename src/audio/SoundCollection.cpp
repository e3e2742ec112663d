#include "audio/SoundCollection.h"

#include <algorithm>

namespace {

// The newest of that key.
SoundElement* find(const SoundCollection::Elements& elements, std::string_view key) {
    const auto found = std::find_if(elements.rbegin(), elements.rend(),
                                    [&](const auto& sound) { return sound->name == key; });
    return found == elements.rend() ? nullptr : found->get();
}

void clear(SoundCollection::Elements& elements) {
    for (const auto& sound : elements) sound->clear();
    elements.clear();
}

} // namespace

SoundCollection::SoundCollection(Speaker& speaker, std::string name)
    : name(std::move(name))
    , speaker(speaker) {}

SoundCollection::~SoundCollection() {
    if (ending) ending->kill();
    clearSFX();
    clearMusic();
}

SoundElement* SoundCollection::addSFX(std::string key, std::shared_ptr<const Sound> sound,
                                      double soundVolume) {
    effects.push_back(
        std::make_shared<SoundElement>(std::move(key), std::move(sound), speaker, soundVolume));
    return effects.back().get();
}

SoundElement* SoundCollection::addMusic(std::string key, std::shared_ptr<const Sound> sound,
                                        double soundVolume, bool syncMusic) {
    tracks.push_back(
        std::make_shared<SoundElement>(std::move(key), std::move(sound), speaker, soundVolume));
    tracks.back()->sync = syncMusic;
    return tracks.back().get();
}

SoundElement* SoundCollection::getSFX(std::string_view key) const {
    return find(effects, key);
}

SoundElement* SoundCollection::getMusic(std::string_view key) const {
    return find(tracks, key);
}

void SoundCollection::clearSFX() {
    clear(effects);
}

void SoundCollection::clearMusic() {
    clear(tracks);
    syncMusicTrack = nullptr;
}
