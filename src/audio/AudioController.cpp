/*
 * Finds, plays, fades and pauses sounds, which lie in one shared collection and in a collection
 * for each level. A sound is made from its class when it is first asked for and is then reused by
 * name. Commands of clips try the current level for effects and numbered music before the shared
 * collection. The state shared by the methods is the current level, the main volumes, the pause
 * flag and the way in which music goes: forward, reversed, wound on or paused.
 */
#include "audio/AudioController.h"

#include <algorithm>
#include <utility>

AudioController::AudioController(const ClassSpace& classes, Speaker& speaker, Tweens& tweens)
    : classes(classes)
    , speaker(speaker)
    , tweens(tweens)
    , collection(speaker, "common") {
    // These functions hold this object's address, so the controller must stay where it was built.
    audioPlayFX = std::bind_front(&AudioController::default_audioPlayFX, this);
    audioPlayFXLoop = std::bind_front(&AudioController::default_audioPlayFXLoop, this);
    audioPlayMusic = std::bind_front(&AudioController::default_audioPlayMusic, this);
}

AudioController::~AudioController() {
    // The tweens of turn write to these members and call back into the controller, so they must
    // end before it does.
    tweens.killOf(&sfxMainVolume);
    tweens.killOf(&musicMainVolume);
}

// Switches

void AudioController::setSfxOn(bool on) {
    if (on != effectsOn) turn(sfxMainVolume, on, &SoundCollection::sfxSounds);
    effectsOn = on;
}

void AudioController::setMusicOn(bool on) {
    if (on != tracksOn) turn(musicMainVolume, on, &SoundCollection::musicSounds);
    tracksOn = on;
}

// Moves the main volume to 1 or 0 in half a second and hands each step to the sounds then playing.
// A sound that starts in between takes the present value when it is played.
void AudioController::turn(double& mainVolume, bool on, Kind kind) {
    const auto follow = [this, &mainVolume, kind] {
        for (SoundElement* sound : playing(kind)) sound->setMainVolume(mainVolume);
    };
    tweens.move(property(mainVolume), on ? 1 : 0, 0.5, {.ease = linear, .onUpdate = follow});
}

// Sounds by their names

SoundElement* AudioController::addSFXSound(const std::string& name, SoundCollection* sndCol,
                                           double soundVolume) {
    SoundCollection& target = orShared(sndCol);
    // A known effect comes back unchanged, so soundVolume counts just when the effect is made.
    if (SoundElement* known = target.getSFX(name)) return known;
    const auto sound = classes.sound("SFX_" + name);
    if (!sound) return nullptr;
    SoundElement* effect = target.addSFX(name, sound, soundVolume);
    effect->withPicture = &target != &collection; // only clips play a level's effects
    return effect;
}

SoundElement* AudioController::addMusicSound(const std::string& name, SoundCollection* sndCol,
                                             double soundVolume) {
    SoundCollection& target = orShared(sndCol);
    if (SoundElement* known = target.getMusic(name)) return known;
    const std::string plain = "Mus_" + name;
    // The plain class name means a track that keeps step with others. If it is missing, the name
    // with "_syncoff" is tried, and that track runs on its own.
    const bool sync = classes.has(plain);
    const auto sound = classes.sound(sync ? plain : plain + "_syncoff");
    return sound ? target.addMusic(name, sound, soundVolume, sync) : nullptr;
}

void AudioController::addSharedSounds() {
    const auto isSoundDefinitionName = [](const std::string& name) {
        return name.starts_with("SFX_") || name.starts_with("Mus_");
    };
    for (const std::string& name : classes.names()) {
        if (!isSoundDefinitionName(name)) continue;
        const auto begin = name.find('_') + 1;
        // The key ends before a second underscore: "Mus_Menu_syncoff" gives "Menu", and
        // addMusicSound finds the ending again. Without a second underscore the rest of the name
        // is taken.
        const std::string key = name.substr(begin, name.find('_', begin) - begin);
        name.starts_with("SFX_") ? addSFXSound(key) : addMusicSound(key);
    }
}

bool AudioController::hasSFXSound(const std::string& name, const SoundCollection* sndCol) const {
    return (sndCol ? *sndCol : collection).hasSFX(name);
}

bool AudioController::hasMusicSound(const std::string& name, const SoundCollection* sndCol) const {
    return (sndCol ? *sndCol : collection).hasMusic(name);
}

// Levels

SoundCollection* AudioController::getLevelSoundCollection(const std::string& lvlCodename) const {
    // An empty name stands for the current level, which may be null.
    if (lvlCodename.empty()) return currentLevel;
    // The search runs from the newest, because a level that is fading away can share its name with
    // one that has just begun.
    const auto found = std::find_if(levelsCollections.rbegin(), levelsCollections.rend(),
                                    [&](const auto& level) { return level->name == lvlCodename; });
    return found == levelsCollections.rend() ? nullptr : found->get();
}

// A named level becomes the current one when there is none; an existing current level stays.
SoundCollection* AudioController::adoptedLevel(const std::string& lvlCodename) {
    if (!currentLevel && !lvlCodename.empty()) setLevelCodename(lvlCodename);
    return getLevelSoundCollection(lvlCodename);
}

void AudioController::setLevelCodename(const std::string& codename) {
    currentLevel = getLevelSoundCollection(codename);
    // A collection that is ending will soon be dropped, so a new one is made, even under the same
    // name.
    if (!currentLevel || currentLevel->ending)
        currentLevel =
            levelsCollections.emplace_back(std::make_unique<SoundCollection>(speaker, codename))
                .get();
}

void AudioController::addLevelMusic(const std::string& lvlCodename) {
    if (!lvlCodename.empty()) setLevelCodename(lvlCodename);
    if (!currentLevel) return;
    // Tracks are numbered from 1 without gaps. If there are classes for 1 and 2 but not for 3, the
    // loop ends at 3. Tracks already known are passed over and keep their volume.
    for (int number = 1;; ++number) {
        const std::string key = std::to_string(number);
        if (currentLevel->hasMusic(key)) continue;
        SoundElement* track = addLevelTrack(*currentLevel, key);
        if (!track) return;
        const std::string found = levelTrackClass(*currentLevel, key);
        // The two endings exclude each other here: "_syncoff" doesn't end with "_off", so such a
        // track keeps its default volume.
        if (found.ends_with("_off")) track->setVolume(0);
        if (found.ends_with("_syncoff")) track->sync = false;
    }
}

SoundElement* AudioController::addLevelMusicSound(const std::string& name,
                                                  const std::string& lvlCodename) {
    SoundCollection* level = adoptedLevel(lvlCodename);
    return level ? addLevelTrack(*level, name) : nullptr;
}

std::string AudioController::levelTrackClass(const SoundCollection& level,
                                             const std::string& key) const {
    const std::string plain = "Mus_" + level.name + "_" + key;
    // The first class that exists wins, in this order. The result is empty when there is none.
    for (const char* ending : {"", "_off", "_syncoff"})
        if (classes.has(plain + ending)) return plain + ending;
    return {};
}

// What the ending of a class name says about volume and step is applied by addLevelMusic, not
// here.
SoundElement* AudioController::addLevelTrack(SoundCollection& level, const std::string& key) {
    if (SoundElement* known = level.getMusic(key)) return known;
    const auto sound = classes.sound(levelTrackClass(level, key));
    return sound ? level.addMusic(key, sound, MUSIC_DEFAULT_VOLUME) : nullptr;
}

void AudioController::clearLevelSFXSounds(const std::string& lvlCodename) {
    if (SoundCollection* found = getLevelSoundCollection(lvlCodename)) found->clearSFX();
}

void AudioController::clearLevel(const std::string& lvlCodename) {
    drop(getLevelSoundCollection(lvlCodename));
}

void AudioController::drop(const SoundCollection* level) {
    // The pointer is cleared before its collection is destroyed. Collections are compared by
    // address, as names may occur twice.
    if (currentLevel == level) currentLevel = nullptr;
    std::erase_if(levelsCollections, [&](const auto& known) { return known.get() == level; });
}

// Effects

SoundElement* AudioController::playSFXSound(const std::string& name, bool loop, unsigned numLoops,
                                            SoundCollection* sndCol) {
    SoundElement* effect = addSFXSound(name, sndCol);
    if (!effect) return nullptr;
    // The main volume is set before the start, since turn reaches just the sounds that are playing
    // at that time.
    effect->setMainVolume(sfxMainVolume);
    effect->play(loop, numLoops);
    // A level's effect that starts during a pause waits for resumeSoundPaused. A shared effect is
    // heard at once.
    if (paused && effect->withPicture) effect->pause();
    return effect;
}

SoundElement* AudioController::stopSFXSound(const std::string& name, SoundCollection* sndCol) {
    SoundElement* effect = orShared(sndCol).getSFX(name);
    if (effect) effect->stop();
    return effect;
}

SoundElement* AudioController::fadeSFXSound(const std::string& name, double vol, double fadeTime,
                                            SoundCollection* sndCol, bool stopSound) {
    SoundElement* effect = orShared(sndCol).getSFX(name);
    if (effect) fade(*effect, vol, fadeTime, stopSound ? &SoundElement::stop : nullptr);
    return effect;
}

SoundElement* AudioController::playLevelSFXSound(const std::string& name, bool loop,
                                                 unsigned numLoops,
                                                 const std::string& lvlCodename) {
    SoundCollection* found = getLevelSoundCollection(lvlCodename);
    return found ? playSFXSound(name, loop, numLoops, found) : nullptr;
}

SoundElement* AudioController::stopLevelSFXSound(const std::string& name,
                                                 const std::string& lvlCodename) {
    SoundCollection* found = getLevelSoundCollection(lvlCodename);
    return found ? stopSFXSound(name, found) : nullptr;
}

SoundElement* AudioController::fadeLevelSFXSound(const std::string& name, double vol,
                                                 double fadeTime, const std::string& lvlCodename,
                                                 bool stopSound) {
    SoundCollection* found = getLevelSoundCollection(lvlCodename);
    return found ? fadeSFXSound(name, vol, fadeTime, found, stopSound) : nullptr;
}

// Music

SoundElement* AudioController::playMusicSound(const std::string& name, SoundCollection* sndCol,
                                              unsigned numLoops) {
    SoundElement* track = sndCol ? addLevelTrack(*sndCol, name) : addMusicSound(name);
    if (!track) return nullptr;
    // Playing a track that is already going starts it anew.
    track->stop();
    track->setMainVolume(musicMainVolume);
    SoundElement*& leader = orShared(sndCol).syncMusicTrack;
    // A track in step begins where the last such track of its collection is: with that one at
    // 12.5, it starts at 12.5. The position must be read before the leader is replaced.
    const double start = track->sync && leader ? leader->position() : 0;
    if (track->sync) leader = track;
    track->play(numLoops > 0, numLoops, start);
    // Music started during a pause is held like the rest, whichever collection it is from.
    if (paused) track->pause();
    return track;
}

SoundElement* AudioController::stopMusicSound(const std::string& name, SoundCollection* sndCol) {
    SoundElement* track = orShared(sndCol).getMusic(name);
    if (track) track->stop();
    return track;
}

// Fades a playing track, or starts a silent one and lets it rise. When both ends are asked for,
// clearing goes before stopping.
SoundElement* AudioController::fadeMusicSound(const std::string& name, double vol, double fadeTime,
                                              SoundCollection* sndCol, bool stopSound,
                                              bool clearSound) {
    SoundElement* track = orShared(sndCol).getMusic(name);
    if (track && track->playing()) {
        const Act stop = stopSound ? &SoundElement::stop : nullptr;
        fade(*track, vol, fadeTime, clearSound ? &SoundElement::clear : stop);
        return track;
    }
    const bool mayAdd = audioPlayCommandsEnabled && !stopSound && !clearSound;
    // A track that isn't playing needs no fade to 0. An unknown one is made just when commands may
    // play and the fade isn't meant to end it.
    if (vol <= 0 || (!track && !mayAdd)) return track;
    track = playMusicSound(name, sndCol);
    if (!track) return nullptr;
    // Playing may leave the track at its own volume, so it is set to 0 for the fade to rise from
    // silence.
    track->setVolume(0);
    fade(*track, vol, fadeTime);
    return track;
}

SoundElement* AudioController::fadeAndStopMusicSound(const std::string& name, double vol,
                                                     double fadeTime, SoundCollection* sndCol) {
    return fadeMusicSound(name, vol, fadeTime, sndCol, true);
}

SoundElement* AudioController::playLevelMusicSound(const std::string& name,
                                                   const std::string& lvlCodename,
                                                   unsigned numLoops) {
    SoundCollection* found = adoptedLevel(lvlCodename);
    return found ? playMusicSound(name, found, numLoops) : nullptr;
}

SoundElement* AudioController::stopLevelMusicSound(const std::string& name,
                                                   const std::string& lvlCodename) {
    SoundCollection* found = adoptedLevel(lvlCodename);
    return found ? stopMusicSound(name, found) : nullptr;
}

SoundElement* AudioController::fadeLevelMusicSound(const std::string& name, double vol,
                                                   double fadeTime, bool stopSound,
                                                   const std::string& lvlCodename) {
    // Unlike playing and stopping, fading doesn't make a named level the current one.
    SoundCollection* found = getLevelSoundCollection(lvlCodename);
    return found ? fadeMusicSound(name, vol, fadeTime, found, stopSound) : nullptr;
}

void AudioController::fadeLevelMusic(double vol, double fadeTime, const std::string& lvlCodename) {
    SoundCollection* found = getLevelSoundCollection(lvlCodename);
    if (!found) return;
    // With a volume above 0 this also starts tracks that were not playing. All names are known
    // already, so the list doesn't grow while it is walked.
    for (const auto& track : found->musicSounds) fadeMusicSound(track->name, vol, fadeTime, found);
}

void AudioController::fadeAndStopLevelMusic(double vol, double fadeTime,
                                            const std::string& lvlCodename, bool clearSound) {
    SoundCollection* found = getLevelSoundCollection(lvlCodename);
    if (!found) return;
    for (const auto& track : found->musicSounds)
        fadeMusicSound(track->name, vol, fadeTime, found, true, clearSound);
    if (!clearSound) return;
    if (found->ending) found->ending->kill();
    // The collection outlives its fades by a tenth of a second, so that their last call still
    // finds its sound: a fade of 2 seconds drops it after 2.1. An earlier appointed end is killed
    // first.
    found->ending = tweens.after(fadeTime + 0.1, [this, found] { drop(found); });
}

void AudioController::fade(SoundElement& sound, double volume, double seconds, Act atEnd) {
    // The fade before this one must not stop the sound any more, even if it was to end just now.
    if (sound.tween) sound.tween->kill();
    const Property fadeVolume{&sound, &sound, [&sound] { return sound.volume(); },
                              [&sound](double value) { sound.setVolume(value); }};
    const auto finish = [&sound, atEnd] {
        // Without an act the sound isn't stopped, even when it has faded to 0.
        if (atEnd) (sound.*atEnd)();
    };
    sound.tween = tweens.move(fadeVolume, volume, seconds, {.ease = linear, .onComplete = finish});
}

// All sounds at once

std::vector<SoundCollection*> AudioController::collections() {
    std::vector<SoundCollection*> all;
    for (const auto& level : levelsCollections) all.push_back(level.get());
    all.push_back(&collection);
    return all;
}

// Gathers the sounds before anything is done to them, so an act may stop them without disturbing
// the walk. A paused sound must still count as playing, or resuming wouldn't reach it.
std::vector<SoundElement*> AudioController::playing(Kind kind) {
    std::vector<SoundElement*> sounds;
    for (const SoundCollection* each : collections())
        for (const auto& sound : each->*kind)
            if (sound->playing()) sounds.push_back(sound.get());
    return sounds;
}

void AudioController::eachPlaying(Kind kind, Act act) {
    for (SoundElement* sound : playing(kind)) (sound->*act)();
}

void AudioController::stopAllPlayingMusicSounds() {
    paused = false;
    eachPlaying(&SoundCollection::musicSounds, &SoundElement::stop);
    // Without a leader, the next track in step starts at 0.
    for (SoundCollection* each : collections()) each->syncMusicTrack = nullptr;
}

void AudioController::stopAllPlayingSFXSounds() {
    eachPlaying(&SoundCollection::sfxSounds, &SoundElement::stop);
}

void AudioController::pauseSoundPlaying() {
    paused = true;
    eachPlaying(&SoundCollection::sfxSounds, &SoundElement::pause);
    eachPlaying(&SoundCollection::musicSounds, &SoundElement::pause);
    pauseRewindAndFastForwardMusicPlaying();
}

void AudioController::resumeSoundPaused() {
    // The flag must fall first, because setMusicGoing doesn't act during a pause. Music goes on as
    // it last went, so a rewind continues as a rewind.
    paused = false;
    eachPlaying(&SoundCollection::sfxSounds, &SoundElement::resume);
    setMusicGoing(musicGoing);
}

// Music as a wound tape

void AudioController::prepareLoudest(unsigned limit, Act prepare) {
    std::vector<SoundElement*> tracks = playing(&SoundCollection::musicSounds);
    // The loudest come first, and equal volumes keep their order. With a limit of 2 and volumes of
    // 0.2, 1 and 0.6, the tracks at 1 and 0.6 are prepared and the one at 0.2 is paused. A limit
    // of 0 prepares all.
    std::ranges::stable_sort(tracks, std::greater(), &SoundElement::volume);
    for (std::size_t i = 0; i < tracks.size(); ++i) {
        const Act act = limit == 0 || i < limit ? prepare : &SoundElement::pause;
        (tracks[i]->*act)();
    }
}

void AudioController::setMusicGoing(Act act) {
    // The way is remembered even during a pause and takes effect when the pause ends.
    musicGoing = act;
    if (!paused) eachPlaying(&SoundCollection::musicSounds, act);
}

void AudioController::prepareRewindMusicPlaying() {
    eachPlaying(&SoundCollection::musicSounds, &SoundElement::prepareReverseBuffer);
}

void AudioController::prepareRewindMusicPlayingLimitedOrPauseInstead(unsigned limit) {
    prepareLoudest(limit, &SoundElement::prepareReverseBuffer);
}

void AudioController::rewindMusicPlaying() {
    setMusicGoing(&SoundElement::reverse);
}

void AudioController::rewindOnlyPreparedMusicPlaying() {
    setMusicGoing(&SoundElement::reverseIfPreparedBuffer);
}

void AudioController::prepareFastForwardMusicPlaying() {
    eachPlaying(&SoundCollection::musicSounds, &SoundElement::prepareFastForwardBuffer);
}

void AudioController::prepareFastForwardMusicPlayingLimitedOrPauseInstead(unsigned limit) {
    prepareLoudest(limit, &SoundElement::prepareFastForwardBuffer);
}

void AudioController::fastForwardMusicPlaying() {
    setMusicGoing(&SoundElement::fastForward);
}

void AudioController::fastForwardOnlyPreparedMusicPlaying() {
    setMusicGoing(&SoundElement::fastForwardIfPreparedBuffer);
}

void AudioController::resumeMusicPlaying() {
    setMusicGoing(&SoundElement::resume);
}

void AudioController::pauseMusicPlaying() {
    setMusicGoing(&SoundElement::pause);
}

void AudioController::pauseRewindAndFastForwardMusicPlaying() {
    // Leaves musicGoing alone, so that resumeSoundPaused can take up the winding again.
    eachPlaying(&SoundCollection::musicSounds, &SoundElement::rwffPause);
}

// The commands of clips

void AudioController::default_audioPlayFX(const std::string& name, double volume, double pan) {
    playForClip(name, false, INFINITE_LOOPS, volume, pan);
}

void AudioController::default_audioPlayFXLoop(const std::string& name, double volume,
                                              unsigned numLoops, double pan) {
    playForClip(name, true, numLoops, volume, pan);
}

void AudioController::playForClip(const std::string& name, bool loop, unsigned numLoops,
                                  double volume, double pan) {
    if (!audioPlayCommandsEnabled) return;
    // The level's collection makes the effect if its class exists, even when the shared one has it
    // too. The shared one serves when there is no level or the level yields nothing.
    SoundElement* effect = playLevelSFXSound(name, loop, numLoops);
    if (!effect) effect = playSFXSound(name, loop, numLoops);
    if (!effect) return;
    // The default of -1 leaves the sound volume alone, while 0 silences the effect.
    if (volume >= 0) effect->setSoundVolume(volume);
    effect->setPan(pan);
}

void AudioController::audioFadeFX(const std::string& name, double vol, double fadeTime) {
    // The level answers null when it doesn't know the effect, and then the shared one is faded.
    if (!fadeLevelSFXSound(name, vol, fadeTime)) fadeSFXSound(name, vol, fadeTime);
}

void AudioController::audioStopFX(const std::string& name) {
    if (!stopLevelSFXSound(name)) stopSFXSound(name);
}

void AudioController::default_audioPlayMusic(const MusicKey& key, double vol, unsigned numLoops) {
    if (!audioPlayCommandsEnabled) return;
    SoundElement* track = key.ofLevel ? playLevelMusicSound(key.name, {}, numLoops) : nullptr;
    // If the level can't supply the track, its key is tried as the name of shared music.
    if (!track) track = playMusicSound(key.name, nullptr, numLoops);
    // A volume of 1 leaves the track as it is, so one that addLevelMusic silenced stays silent
    // until it is faded in.
    if (track && vol != 1) track->setVolume(vol);
}

// A key of the level stays with the level here: there is no second try among shared music, as
// there is when playing.
void AudioController::fadeForClip(const MusicKey& key, double vol, double fadeTime,
                                  bool stopSound) {
    if (key.ofLevel)
        fadeLevelMusicSound(key.name, vol, fadeTime, stopSound);
    else
        fadeMusicSound(key.name, vol, fadeTime, nullptr, stopSound);
}

void AudioController::audioFadeMusic(const MusicKey& key, double vol, double fadeTime) {
    fadeForClip(key, vol, fadeTime, false);
}

void AudioController::audioFadeInMusic(const MusicKey& key, double fadeTime) {
    fadeForClip(key, 1, fadeTime, false);
}

void AudioController::audioFadeOutMusic(const MusicKey& key, double fadeTime) {
    // The track isn't stopped at 0, so a later fade can bring it back from where it has got to.
    fadeForClip(key, 0, fadeTime, false);
}

void AudioController::audioFadeOutAndStopMusic(const MusicKey& key, double fadeTime) {
    fadeForClip(key, 0, fadeTime, true);
}

void AudioController::audioStopMusic(const MusicKey& key) {
    if (key.ofLevel)
        stopLevelMusicSound(key.name);
    else
        stopMusicSound(key.name);
}
