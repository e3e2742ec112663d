#include "story/Expert.h"

#include "app/LevelTableFile.h"
#include "device/Files.h"
#include "story/Answer.h"

Expert::Expert(Rehearsal& rehearsal)
    : rehearsal(rehearsal)
    , levels(readLevelTableFile(installDirectory() / "cfg.qnt")) {}

bool Expert::winLevel(std::uint32_t lastState) {
    if (!arranger.waitForSlides()) return false;
    const GameLevelPlayer& player = rehearsal.levelPlayer();
    const std::int32_t index = player.levelIndex();
    for (const auto& arrangement : findAnswer(levels[index], arranger.slides(), lastState)) {
        if (!arranger.waitForSlides()) return false;
        arranger.arrange(arrangement);
        arranger.pressPlay();
    }
    return rehearsal.waitUntil([&] { return player.levelIndex() != index; });
}
