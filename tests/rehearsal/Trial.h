// A Trial shows a level as a new player meets it, in pictures. It tells what he could see for
// himself and nothing more, so whoever tries a level with it doesn't learn the answer.
#pragma once

#include "rehearsal/SlideArranger.h"

#include <limits>
#include <ostream>

class Trial {
public:
    // The frames of a clip that are shown; 30 of them make a second.
    struct Stills {
        int from = 1, to = std::numeric_limits<int>::max();
        int every = 10;
        int columns = 3; // of a sheet; the fewer, the larger each still is seen
    };

    // Says in `report` what happens and which pictures it has saved.
    Trial(const std::string& codename, const std::filesystem::path& folder, Stills stills,
          std::ostream& report);

    // The intro, and then the slides with each of their options.
    void showLevel();

    // Plays one arrangement after the other and shows the last. In a key such as "21_13" stand from
    // left to right each slide's number and that of its option. Throws a DataError when the slides
    // can't be put so.
    void play(const std::vector<std::string>& keys);

private:
    void showSlides(const std::string& name);
    bool playOnce(const std::string& key, bool shown);
    void showClip(const Clip& clip, const std::string& name);
    std::filesystem::path announce(const std::string& name, const std::string& content);

    const std::filesystem::path folder;
    const Stills stills;
    std::ostream& report;
    Rehearsal rehearsal;
    SlideArranger arranger{rehearsal};
};
