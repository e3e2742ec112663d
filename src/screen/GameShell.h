// This folder holds what all screens share.
//
// The GameShell is what a screen needs of the application around it. The application fills it in
// before it makes the first screen, and keeps it true as long as any of them lives.
#pragma once

#include "core/ProgressRecord.h"
#include "data/Bytes.h"
#include "input/SiriController.h"
#include "stage/Stage.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <limits>
#include <optional>
#include <string>

class AudioController;
class EndingStateManager;

// What is to change in the progress record. `level` and `levelIntro` only ever rise, a new mask
// takes the place of the old one, and what is left out stays. A negative value, for `end` 0, puts
// the number back to its beginning.
struct ProgressChange {
    std::int32_t level = 0;
    std::int32_t levelIntro = 0;
    std::int32_t end = -1;
    std::int64_t extra = 0; // wide enough for every mask not to be negative
    std::int64_t extraViewed = 0;
};

// Unlocks an achievement by its key. As long as the game service can do it, the registry holds one
// of exactly this type under the name "unlockAchievement".
using UnlockAchievement = std::function<void(const std::string& key)>;

// The hooks under "analyticsTrackView" and "analyticsTrackEvent", by which an installation learns
// where the player is and what he does.
using TrackView = void (*)(const std::string& viewName);
using TrackEvent = void (*)(const std::string& category, const std::string& action,
                            const std::string& label, double value);

struct GameShell {
    Stage& stage;
    AudioController& audioController;
    SiriController& siriController;
    EndingStateManager& endingsManager;
    const ProgressRecord& stateObject;

    bool android = true; // levels come from an asset pack, and sounds are asked for ahead of time
    bool tvOS = false;   // the game is played with a remote control

    // The level table has the regular levels first, and then those of the endings.
    std::uint32_t numLevels = 0;
    static constexpr std::uint32_t numFinals = 2;

    double baseWidth = 2272, baseHeight = 1280; // the screen in the units of all content
    double deviceDPI = 0;

    // The content layer, which holds the current screen. Its place and its scale lead from the
    // content's units to pixels and must be set before the level player is made.
    NodeRef container;

    // The sides of the screen in the content's units.
    double leftEdge() const { return -container->x / container->scaleX; }
    double rightEdge() const { return baseWidth - leftEdge(); }

    NodeRef picture;     // all that the application shows; it has a parent
    NodeRef darkOverlay; // lent to whichever layer needs the picture darkened

    std::filesystem::path installDirectory;

    // Reads a file of the asset pack that came with the installation, such as
    // "levels/village.pack"; nothing when the pack has no such file. May be absent.
    std::function<std::optional<Bytes>(const std::string& path)> readAsset;

    std::function<void(const ProgressChange& change)> saveState;

    // Lets a button, or the picture of one, grow to a scale while it is pressed. May be absent.
    std::function<void(Node& button, double scaleUp)> initScaleUpButton;

    // Puts the shell, once it is filled in, and its members into the stage's registry, for whoever
    // has only the stage. The screens have the shell itself and read its members. They look into
    // the registry only for what has no member here:
    //
    //     analyticsTrackView, analyticsTrackEvent    hooks that an installation may replace
    //     socialHidden                               whether Home goes without its links
    //     unlockAchievement, achievementsList,       written by the Account, as the game service
    //     gameService, AndroidGSLogOn                answers
    //     pausedSoundInGame                          written by the level player for the app
    void publish() const;

    // A symbol of the application's own package; an empty clip when it has none of that name.
    std::shared_ptr<Clip> symbol(std::string_view name) const {
        const auto clip = stage.classes.makeClip(name);
        return clip ? clip : std::make_shared<Clip>();
    }

    // On a TV, the remote control works this view from now on.
    void giveRemoteTo(const std::shared_ptr<SiriView>& view) const {
        if (!tvOS) return;
        if (!siriController.initialized()) siriController.init(stage);
        siriController.view = view;
    }

    // Does nothing while the game service can't.
    void unlockAchievement(const std::string& key) const {
        if (const auto* unlock = stage.registry.read<UnlockAchievement>("unlockAchievement"))
            (*unlock)(key);
    }

    void trackView(const std::string& viewName) const {
        if (const auto* track = stage.registry.read<TrackView>("analyticsTrackView"))
            (*track)(viewName);
    }

    void trackEvent(const std::string& action, const std::string& label = {}) const {
        if (const auto* track = stage.registry.read<TrackEvent>("analyticsTrackEvent"))
            (*track)("user", action, label, std::numeric_limits<double>::quiet_NaN());
    }
};
