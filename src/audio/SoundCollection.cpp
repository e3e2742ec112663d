/*
 * Owns effects and tracks in two lists and lends out plain pointers to them. Adding appends
 * without looking for the key, and lookups search from the end, so a later element hides an
 * earlier one of the same key, which stays in the list. Clearing a list destroys its elements, and
 * pointers to them must not be used afterwards.
 */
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
    // Killed first, so that the pending call can't reach a collection that is gone.
    if (ending) ending->kill();
    clearSFX();
    clearMusic();
}

SoundElement* SoundCollection::addSFX(std::string key, std::shared_ptr<const Sound> sound,
                                      double soundVolume) {
    sfxSounds.push_back(
        std::make_unique<SoundElement>(std::move(key), std::move(sound), speaker, soundVolume));
    // The list holds pointers, so this address stays good while the list grows.
    return sfxSounds.back().get();
}

SoundElement* SoundCollection::addMusic(std::string key, std::shared_ptr<const Sound> sound,
                                        double soundVolume, bool syncMusic) {
    musicSounds.push_back(
        std::make_unique<SoundElement>(std::move(key), std::move(sound), speaker, soundVolume));
    musicSounds.back()->sync = syncMusic;
    return musicSounds.back().get();
}

SoundElement* SoundCollection::getSFX(std::string_view key) const {
    return find(sfxSounds, key);
}

SoundElement* SoundCollection::getMusic(std::string_view key) const {
    return find(musicSounds, key);
}

void SoundCollection::clearSFX() {
    clear(sfxSounds);
}

void SoundCollection::clearMusic() {
    clear(musicSounds);
    // It may point to one of the tracks just destroyed.
    syncMusicTrack = nullptr;
}
