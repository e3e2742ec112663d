/*
 * Loads the shared packages one by one, then builds the shell and the player and plays the levels
 * in an endless round. The constructor only starts the loading, so there is no player until the
 * last package has arrived. Progress is kept in a record in memory.
 */
#include "app/FirstLevels.h"

#include "audio/Audio.h"
#include "audio/AudioCommands.h"
#include "device/Files.h"
#include "game/GameCommands.h"

#include <algorithm>

FirstLevels::FirstLevels(Stage& stage, Speaker& speaker)
    : stage(stage)
    , audio(stage.classes, speaker, stage.tweens)
    , levels{{"village", "", 1, 0, 0}, {"house", "", 1, 0, 1}} {
    Audio::controller = &audio;
    addAudioCommands(stage.classes);
    addGameCommands(stage.classes);
    // The container is laid out 2272 by 1280, fitted to the height and centred. A stage of 1024 by
    // 768 gives a scale of 0.6 and an x of -170, so the sides are cut off.
    container->scaleX = container->scaleY = stage.height / 1280;
    container->x = std::floor((stage.width - 2272 * container->scaleX) / 2);
    picture->add(container);
    stage.root().add(picture);
    loadShared(0);
}

void FirstLevels::loadShared(std::size_t next) {
    static constexpr const char* names[] = {"application.pack", "common.pack"};
    // Reached once both packages are in; only then are the symbols and sounds in them asked for.
    if (next == std::size(names)) return begin();
    stage.load(installDirectory() / "assets" / names[next], [this, next](auto package) {
        packages.push_back(std::move(package));
        loadShared(next + 1);
    });
}

void FirstLevels::begin() {
    audio.addSharedSounds();
    shell = std::make_unique<GameShell>(GameShell{stage, audio, endings, record});
    shell->numLevels = static_cast<std::uint32_t>(levels.size());
    shell->container = container;
    shell->picture = picture;
    shell->darkOverlay = stage.classes.make("DarkOverlaySprite");
    shell->installDirectory = installDirectory();
    shell->saveState = [this](const ProgressChange& change) {
        // Taking the larger value keeps the progress when an earlier level is played again in the
        // next round.
        record.level = std::max<std::uint32_t>(record.level, change.level);
        record.levelIntro = std::max(record.levelIntro, change.levelIntro);
    };
    levelPlayer = std::make_shared<GameLevelPlayer>(*shell);
    levelPlayer->onLevelGoOn = [this](auto, auto) {
        // With two levels the index goes 0, 1, 0 and so on.
        playing = (playing + 1) % levels.size();
        levelPlayer->play(levels[playing]);
    };
    container->add(levelPlayer);
    levelPlayer->play(levels[playing]);
}
