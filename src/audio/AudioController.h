// The AudioController plays, fades and stops every sound of the game by its name. It finds the
// sounds among the classes that the content packages bring: "SFX_back" is the effect "back",
// "Mus_calm" a track that all levels share, "Mus_forest_1" the first track of the level "forest".
//
// Each level has a collection of its own sounds while it is played; the shared one stays.
// Wherever a collection can be given, none means the shared one; wherever a level's codename can
// be given, none means the current level. Volumes go from 0 to 1, fades take seconds. What gives
// an element gives a null pointer when there is no such sound.
#pragma once

#include "audio/MusicKey.h"
#include "audio/SoundCollection.h"
#include "stage/ClassSpace.h"

class AudioController {
public:
    static constexpr double SFX_DEFAULT_VOLUME = 0.5;
    static constexpr double MUSIC_DEFAULT_VOLUME = 0.5;
    static constexpr unsigned INFINITE_LOOPS = SoundElement::INFINITE_LOOPS;

    AudioController(const ClassSpace& classes, Speaker& speaker, Tweens& tweens);
    ~AudioController();

    // While this is false, clips start no sounds; they can still fade and stop them.
    bool audioPlayCommandsEnabled = true;

    // The player's switches. Sounds go on unheard while theirs is off.
    bool sfxOn() const { return effectsOn; }
    bool musicOn() const { return tracksOn; }
    void setSfxOn(bool on);
    void setMusicOn(bool on);
    double sfxMainVolume = 1, musicMainVolume = 1; // they follow their switches in half a second

    // Makes sounds known before their first use; those known already stay as they are.
    SoundElement* addSFXSound(const std::string& name, SoundCollection* sndCol = nullptr,
                              double soundVolume = SFX_DEFAULT_VOLUME);
    SoundElement* addMusicSound(const std::string& name, SoundCollection* sndCol = nullptr,
                                double soundVolume = MUSIC_DEFAULT_VOLUME);
    void addSharedSounds(); // every sound that there is now and that is no level's

    // The level whose sounds the clips mean; empty when there is none.
    std::string levelCodename() const { return currentLevel ? currentLevel->name : std::string(); }
    void setLevelCodename(const std::string& codename);
    void addLevelMusic(const std::string& lvlCodename = {}); // its tracks 1, 2, ...
    SoundElement* addLevelMusicSound(const std::string& name, const std::string& lvlCodename = {});
    void clearLevelSFXSounds(const std::string& lvlCodename = {});
    void clearLevel(const std::string& lvlCodename);

    SoundElement* getSFXSound(const std::string& name) const { return collection.getSFX(name); }
    SoundElement* getMusicSound(const std::string& name) const { return collection.getMusic(name); }
    bool hasSFXSound(const std::string& name, const SoundCollection* sndCol = nullptr) const;
    bool hasMusicSound(const std::string& name, const SoundCollection* sndCol = nullptr) const;

    SoundElement* playSFXSound(const std::string& name, bool loop = false,
                               unsigned numLoops = INFINITE_LOOPS,
                               SoundCollection* sndCol = nullptr);
    SoundElement* stopSFXSound(const std::string& name, SoundCollection* sndCol = nullptr);
    SoundElement* fadeSFXSound(const std::string& name, double vol, double fadeTime = 1,
                               SoundCollection* sndCol = nullptr, bool stopSound = true);

    SoundElement* playLevelSFXSound(const std::string& name, bool loop = false,
                                    unsigned numLoops = INFINITE_LOOPS,
                                    const std::string& lvlCodename = {});
    SoundElement* stopLevelSFXSound(const std::string& name, const std::string& lvlCodename = {});
    SoundElement* fadeLevelSFXSound(const std::string& name, double vol, double fadeTime = 1,
                                    const std::string& lvlCodename = {}, bool stopSound = true);

    // A count of 0 plays a track once. Tracks that keep step start where the last of them is.
    SoundElement* playMusicSound(const std::string& name, SoundCollection* sndCol = nullptr,
                                 unsigned numLoops = INFINITE_LOOPS);
    SoundElement* stopMusicSound(const std::string& name, SoundCollection* sndCol = nullptr);

    // Fades a track that plays; one that doesn't is started when it is to be heard.
    SoundElement* fadeMusicSound(const std::string& name, double vol, double fadeTime = 1,
                                 SoundCollection* sndCol = nullptr, bool stopSound = false,
                                 bool clearSound = false);
    SoundElement* fadeAndStopMusicSound(const std::string& name, double vol = 0,
                                        double fadeTime = 1, SoundCollection* sndCol = nullptr);

    SoundElement* playLevelMusicSound(const std::string& name, const std::string& lvlCodename = {},
                                      unsigned numLoops = INFINITE_LOOPS);
    SoundElement* stopLevelMusicSound(const std::string& name, const std::string& lvlCodename = {});
    SoundElement* fadeLevelMusicSound(const std::string& name, double vol, double fadeTime = 1,
                                      bool stopSound = false, const std::string& lvlCodename = {});
    void fadeLevelMusic(double vol, double fadeTime = 1, const std::string& lvlCodename = {});

    // The end of a level's music and, with `clearSound`, of all its sounds a little later.
    void fadeAndStopLevelMusic(double vol, double fadeTime = 1, const std::string& lvlCodename = {},
                               bool clearSound = true);

    void stopAllPlayingMusicSounds();
    void stopAllPlayingSFXSounds();

    // Until the sounds are resumed or the music is stopped, only the game's own effects are heard:
    // a tape is silent, and what a clip starts meanwhile waits too.
    void pauseSoundPlaying();
    void resumeSoundPaused();

    // The music during a tape effect: all tracks that play are wound, or only the loudest `limit`
    // of them while the others pause. Prepared a frame ahead, they start without a hitch.
    void prepareRewindMusicPlaying();
    void prepareRewindMusicPlayingLimitedOrPauseInstead(unsigned limit = 0);
    void rewindMusicPlaying();
    void rewindOnlyPreparedMusicPlaying();
    void prepareFastForwardMusicPlaying();
    void prepareFastForwardMusicPlayingLimitedOrPauseInstead(unsigned limit = 0);
    void fastForwardMusicPlaying();
    void fastForwardOnlyPreparedMusicPlaying();
    void resumeMusicPlaying();
    void pauseMusicPlaying();
    void pauseRewindAndFastForwardMusicPlaying();

    // What the clips' commands do; Audio says how they are given. A volume below 0 leaves the
    // effect's own as it is.
    std::function<void(const std::string& name, double volume, double pan)> audioPlayFX;
    std::function<void(const std::string& name, double volume, unsigned numLoops, double pan)>
        audioPlayFXLoop;
    std::function<void(const MusicKey& key, double vol, unsigned numLoops)> audioPlayMusic;
    void audioFadeFX(const std::string& name, double vol, double fadeTime = 1);
    void audioStopFX(const std::string& name);
    void audioFadeMusic(const MusicKey& key, double vol, double fadeTime = 1);
    void audioFadeInMusic(const MusicKey& key, double fadeTime = 1);
    void audioFadeOutMusic(const MusicKey& key, double fadeTime = 1);
    void audioFadeOutAndStopMusic(const MusicKey& key, double fadeTime = 1);
    void audioStopMusic(const MusicKey& key);

    // What the three function fields hold from the start.
    void default_audioPlayFX(const std::string& name, double volume = -1, double pan = 0);
    void default_audioPlayFXLoop(const std::string& name, double volume = -1,
                                 unsigned numLoops = INFINITE_LOOPS, double pan = 0);
    void default_audioPlayMusic(const MusicKey& key, double vol = 1,
                                unsigned numLoops = INFINITE_LOOPS);

private:
    using Kind = SoundCollection::Elements SoundCollection::*; // the effects or the music
    using Act = void (SoundElement::*)();

    SoundCollection& orShared(SoundCollection* sndCol) { return sndCol ? *sndCol : collection; }
    SoundCollection* getLevelSoundCollection(const std::string& lvlCodename) const;
    SoundCollection* adoptedLevel(const std::string& lvlCodename);
    void drop(const SoundCollection* level);

    std::string levelTrackClass(const SoundCollection& level, const std::string& key) const;
    SoundElement* addLevelTrack(SoundCollection& level, const std::string& key);

    void turn(double& mainVolume, bool on, Kind kind);
    void fade(SoundElement& sound, double volume, double seconds, Act atEnd = nullptr);
    void playForClip(const std::string& name, bool loop, unsigned numLoops, double volume,
                     double pan);
    void fadeForClip(const MusicKey& key, double vol, double fadeTime, bool stopSound);

    std::vector<SoundCollection*> collections(); // the levels' and then the shared one
    std::vector<SoundElement*> playing(Kind kind);
    void eachPlaying(Kind kind, Act act);
    void setMusicGoing(Act act);                      // unless all sound is paused
    void prepareLoudest(unsigned limit, Act prepare); // and pause the others

    const ClassSpace& classes;
    Speaker& speaker;
    Tweens& tweens;

    SoundCollection collection; // the shared one

    // A level that was left stays here until its music has faded out. Entered again meanwhile, it
    // gets a new collection, and the newest of a name is the one that counts.
    std::vector<std::unique_ptr<SoundCollection>> levelsCollections;
    SoundCollection* currentLevel = nullptr;

    bool effectsOn = true, tracksOn = true;
    bool paused = false;
    Act musicGoing = &SoundElement::resume; // how it goes on after a pause: as usual, or as a tape
};
