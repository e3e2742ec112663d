// A SoundCollection holds the effects and the music tracks of one level, or those that all share,
// in the order in which they came.
#pragma once

#include "audio/SoundElement.h"

#include <string_view>

class SoundCollection {
public:
    using Elements = std::vector<std::unique_ptr<SoundElement>>;

    explicit SoundCollection(Speaker& speaker, std::string name = {});
    ~SoundCollection();
    SoundCollection(const SoundCollection&) = delete;
    SoundCollection& operator=(const SoundCollection&) = delete;

    const std::string name; // "common" or a level's codename

    SoundElement* addSFX(std::string key, std::shared_ptr<const Sound> sound,
                         double soundVolume = 1);
    SoundElement* addMusic(std::string key, std::shared_ptr<const Sound> sound,
                           double soundVolume = 1, bool syncMusic = true);

    // Null pointers when nothing has that key.
    SoundElement* getSFX(std::string_view key) const;
    SoundElement* getMusic(std::string_view key) const;
    bool hasSFX(std::string_view key) const { return getSFX(key); }
    bool hasMusic(std::string_view key) const { return getMusic(key); }

    Elements sfxSounds, musicSounds;

    // The track that the next one to keep step starts in step with.
    SoundElement* syncMusicTrack = nullptr;

    // The call that ends the collection, once its level has been left.
    TweenRef ending;

    void clearSFX();
    void clearMusic();

private:
    Speaker& speaker;
};
