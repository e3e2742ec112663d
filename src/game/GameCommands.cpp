/*
 * Fills the command table of a ClassSpace, so that cues can call the static functions of Game by
 * name. The values of a cue are wrapped in Arguments, read by position and passed on.
 * `showLanguage` is registered apart from the others because it needs the clip that the cue
 * belongs to.
 */
#include "game/GameCommands.h"

#include "game/Game.h"
#include "stage/Arguments.h"

namespace {

void showLanguage(const Clip& clip, const std::string& child) {
    // Does nothing when there is no such child or it is not a Clip.
    if (const auto localised = clip.child<Clip>(child))
        localised->gotoAndStop(Game::getLanguageLabel(*localised));
}

} // namespace

void addGameCommands(ClassSpace& classes) {
    using Values = std::vector<Value>;
    const auto add = [&](const char* name, void (*act)(const Arguments&)) {
        // `act` is a plain function pointer and is copied into the stored command, which outlives
        // this call. The functions given to `add` therefore can't capture anything.
        classes.commands[name] = [act](Clip&, const Values& values) { act(Arguments(values)); };
    };
    add("goOn", [](const Arguments& given) { Game::goOn(given.whole(0)); });
    add("end", [](const Arguments& given) { Game::end(given.whole(0)); });
    add("setSlideOptionState", [](const Arguments& given) {
        Game::setSlideOptionState(given.whole(0), given.whole(1), given.whole(2));
    });
    add("extra", [](const Arguments&) { Game::extra(); });
    add("shake", [](const Arguments& given) {
        constexpr double asAcross = NAN;
        Game::shake(given.number(0, 1), given.number(1, 0.5), given.number(2, asAcross));
    });
    add("achievement", [](const Arguments& given) { Game::achievement(given.text(0)); });

    classes.commands["showLanguage"] = [](Clip& clip, const Values& values) {
        showLanguage(clip, Arguments(values).text(0));
    };
}
