/*
 * Writes the shell, some of its members and the analytics hooks into the stage's registry.
 */
#include "screen/GameShell.h"

#include "screen/Analytics.h"

void GameShell::publish() const {
    Registry& registry = stage.registry;
    registry.write("main", this);
    registry.write("saveState", saveState);
    registry.write("initScaleUpButton", initScaleUpButton);
    registry.write("tvOS", tvOS);
    registry.write("Android", android);
    registry.write("deviceDPI", deviceDPI);
    // The addresses have exactly the types TrackView and TrackEvent, by which the shell reads them
    // back; default arguments are no part of a function's type.
    registry.write("analyticsTrackView", &analyticsTrackView);
    registry.write("analyticsTrackEvent", &analyticsTrackEvent);
    registry.write("analyticsTrackException", &analyticsTrackException);
    registry.write("socialHidden", false);
    registry.write("endingsManager", &endingsManager);
    registry.write("stateObject", &stateObject);
}
