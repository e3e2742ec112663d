// The CloudCopy is the copy of the progress record that the game service keeps, so that a player
// finds his progress again on another device.
#pragma once

#include "core/ProgressRecord.h"
#include "device/GameServices.h"

class Tweens;

class CloudCopy {
public:
    CloudCopy(GameServices& services, Tweens& tweens, const ProgressRecord& record)
        : services(services)
        , tweens(tweens)
        , record(record) {}

    // Gives the copy as it was saved, with its `timestamp`; an undefined value when there is none
    // or the service doesn't give it in time.
    void fetch(std::function<void(const Value& copy)> done);

    // Brings the copy up to the record. One that couldn't be fetched is left as it is: the player
    // may have come much further in it.
    void save();

    // The player begins anew. A copy that can't be deleted gets the new record instead.
    void reset();

private:
    using Fetched = std::function<void(const Value& copy)>;

    void open(const std::string& uniqueName, Fetched done);
    void androidCloudWriteAndSaveState(SavedGame savedGame);
    void androidCloudDeleteState(const SavedGame& savedGame);

    GameServices& services;
    Tweens& tweens;
    const ProgressRecord& record;
    std::optional<SavedGame> androidCloudSavedGame; // once it is opened or created
    bool mayCreate = false;                         // there is none, or the player has given it up
};
