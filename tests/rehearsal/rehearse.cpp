// Plays the game without a screen and saves pictures of it: a level as a new player meets it, an
// arrangement by its key, or whatever a script says.

#include "rehearsal/Trial.h"

#include <CLI/CLI.hpp>
#include <iostream>

// The try block spans the whole function, so an exception from the options, the script or the
// level ends as one line and exit code 1.
int main(int count, char** words) try {
    std::filesystem::path folder = ".", script;
    std::string level;
    std::vector<std::string> keys;
    Trial::Stills stills;

    CLI::App app("Plays the game without a screen and saves pictures of it.");
    app.add_option("--out", folder, "the folder for the pictures")->capture_default_str();
    // Exactly one of the two has to be given; the choice further down relies on it.
    auto* const what = app.add_option_group("what is played")->require_option(1);
    what->add_option("--script", script, "a script, as Rehearsal.h describes it");
    what->add_option("--level", level, "a level: its intro and its slides, unless keys follow");
    app.add_option("KEYS", keys, "an arrangement such as 21_13 for each play; the last is shown");
    app.add_option("--from", stills.from, "the first frame of the clip that is shown");
    app.add_option("--to", stills.to, "the last one");
    // With a step of 0 `showClip` would take the same frame again and again and never come to the
    // last.
    app.add_option("--every", stills.every, "frames from one still to the next")
        ->check(CLI::PositiveNumber)
        ->capture_default_str();
    app.add_option("--columns", stills.columns, "stills in a row; with fewer they are larger")
        ->check(CLI::PositiveNumber)
        ->capture_default_str();
    // Returns from `main` by itself after a wrong option or a call for help.
    CLI11_PARSE(app, count, words);

    // Without a level there must be a script; keys play no part in it.
    if (level.empty())
        Rehearsal(silentSpeaker(), folder).perform(DataNode::readFile(script));
    else if (keys.empty())
        Trial(level, folder, stills, std::cout).showLevel();
    else
        Trial(level, folder, stills, std::cout).play(keys);
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
