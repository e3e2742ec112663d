// How long the picture stands still while one level gives way to the next: the longest frame of
// each such change in the story, measured against the median of the frames around it. All are drawn
// in software. A change saves the progress, which waits for the disk, and in the frame after that
// inflates the next package.
#include "Measure.h"
#include "app/LevelTableFile.h"
#include "device/Files.h"
#include "rehearsal/Rehearsal.h"

#include <cstdio>

int main() {
    Rehearsal rehearsal;
    rehearsal.beginInLevel("village");
    std::vector<double> frames;
    const auto play = [&](int count) {
        while (count-- > 0)
            frames.push_back(milliseconds([&] {
                rehearsal.wait(1 / rehearsal.stage.frameRate);
                rehearsal.look();
            }));
    };

    const auto levels = readLevelTableFile(installDirectory() / "cfg.qnt");
    std::vector<double> usual, longest;
    play(45); // until it is bright
    for (std::size_t next = 1; next < levels.size() - GameShell::numFinals; ++next) {
        frames.clear();
        const auto win = rehearsal.levelPlayer().onLevelGoOn;
        rehearsal.stage.later([win] { win(0, 0); });
        play(30);
        usual.push_back(median(frames));
        longest.push_back(std::ranges::max(frames));
    }
    const auto worst = std::ranges::max_element(longest);
    std::printf("The longest frame of a change of level costs %.1f times the median frame, drawn "
                "in software (%.1f ms "
                "against %.1f ms in the median of %zu changes; at worst %.1f ms, into %s)\n",
                median(longest) / median(usual), median(longest), median(usual), longest.size(),
                *worst, levels[worst - longest.begin() + 1].codename.c_str());
}
