/*
 * Builds the parts that last for the whole run and drives the start as a chain of loads, each
 * begun when the one before is done: splash, level table and record, common package, map, Home, on
 * tvOS the settings, then Home's background. The game service starts beside the end of this chain.
 * startUp is told how many steps to expect, so every path must report its own, and its onEnd puts
 * Home. Afterwards the class pauses and resumes the game and passes changes of progress to the
 * record and the cloud copy.
 */
#include "app/MainGameApp.h"

#include "app/Deadline.h"
#include "app/LevelTableFile.h"
#include "audio/Audio.h"
#include "audio/AudioCommands.h"
#include "data/DataError.h"
#include "device/AssetPack.h"
#include "device/Files.h"
#include "device/Log.h"
#include "device/System.h"
#include "game/GameCommands.h"
#include "levels/LevelClasses.h"
#include "screen/Analytics.h"

namespace {

// What the player is told is the same for every part; the log tells which one it was.
[[noreturn]] void giveUp(const std::string& why) {
    debugLog(why);
    throw std::runtime_error(
        "A part of Tovarin is missing or damaged. Please install the game again.");
}

// Read at once and not through stage.load(), because layout.overlay() asks stage.classes for
// symbols while the constructor is still running.
std::shared_ptr<Package> loadApplication(const Platform& platform, ClassSpace& classes) {
    const auto path = platform.installDirectory / "assets" / "application.pack";
    try {
        return std::make_shared<Package>(readPackage(readFile(path), "application.pack"), classes);
    } catch (const DataError& error) {
        giveUp(error.what());
    }
}

GameServices::Kind serviceOf(const Platform& platform) {
    return platform.android ? GameServices::Kind::GooglePlayGames : GameServices::Kind::GameCenter;
}

} // namespace

// Members are built in the order of the header, and several lean on earlier ones: progress takes
// endingsManager, makeShell() uses layout and progress, and flow gets levels while it is still
// empty. A new member has to fit into that order.
MainGameApp::MainGameApp(Stage& stage, Speaker& speaker, const Platform& platform)
    : stage(stage)
    , installation(Installation::read(platform.installDirectory / "installation"))
    , packages{loadApplication(platform, stage.classes)}
    , audioController(stage.classes, speaker, stage.tweens)
    , progress(platform.storageDirectory, endingsManager)
    , layout(stage, platform.android)
    , shell(makeShell(platform))
    , screens(stage.tweens, layout.container, layout.overlay("BlackOverlaySprite"))
    , gameServices(serviceOf(platform), platform.storageDirectory,
                   [&stage](std::function<void()> call) { stage.later(std::move(call)); })
    , achievements(gameServices, installation, shell)
    , account(gameServices, achievements, shell, platform.storageDirectory)
    , cloudCopy(gameServices, stage.tweens, progress.record())
    , flow(shell, levels, screens, achievements)
    , startUp(stage, screens) {
    Audio::controller = &audioController;
    addClasses();
    shell.publish();
    gameServices.troubles = installation.troubles;
    flow.clearState = [this] { clearState(); };
    // Comes last, for its handlers use flow, startUp and the classes added above.
    init();
}

// The screens take their leave while all that they use is still there.
MainGameApp::~MainGameApp() {
    layout.picture->leave();
}

GameShell MainGameApp::makeShell(const Platform& platform) {
    GameShell shell{stage, audioController, siriController, endingsManager, progress.record()};
    shell.android = platform.android;
    shell.tvOS = platform.operatingSystem.find("tvOS") != std::string::npos;
    shell.baseWidth = Layout::baseWidth;
    shell.baseHeight = Layout::baseHeight;
    shell.deviceDPI = screenDPI();
    shell.container = layout.container;
    shell.picture = layout.picture;
    shell.darkOverlay = layout.overlay("DarkOverlaySprite");
    shell.installDirectory = platform.installDirectory;
    // The AssetPack is moved into the callable, which keeps it for as long as readAsset lives.
    shell.readAsset =
        std::bind_front(&AssetPack::read, AssetPack(platform.installDirectory / "assets"));
    shell.saveState = [this](const ProgressChange& change) { saveState(change); };
    shell.initScaleUpButton = [this](Node& button, double scaleUp) {
        initScaleUpButton(button, scaleUp);
    };
    return shell;
}

// What packages can name though no package defines it.
void MainGameApp::addClasses() {
    addAudioCommands(stage.classes);
    addGameCommands(stage.classes);
    addLevelClasses(stage.classes);
    stage.classes.makers["home"] = make<Home>();
    stage.classes.makers["settings"] = make<Settings>();
}

// The start: everything is loaded behind the splash

void MainGameApp::init() {
    if (shell.tvOS) layout.container->openToPointer(false);
    keepAwake(true);

    startUp.onShown = [this] { loadInitialContent(); };
    startUp.onEnd = [this] { flow.putHome(); };
    const auto show = [this](std::shared_ptr<Package> splash) { startUp.show(std::move(splash)); };
    // A splash that can't be loaded doesn't stop the start: null is shown in its place.
    stage.load(shell.installDirectory / "assets" / "splash.pack", show,
               [show](const std::string&) { show(nullptr); });
}

void MainGameApp::loadInitialContent() {
    // Counted are the table, the record, the map and Home's background, and on Android also the
    // game service's answer together with the first level, if that is needed. Elsewhere the first
    // level adds a step of its own below, so a fresh start has 4 + 1 = 5.
    startUp.expect(shell.android ? 5 : 4);
    loadConfig();
    // Needs numLevels, so loadConfig() goes first.
    progress.loadState(shell.numLevels);
    startUp.increaseInitialThingsLoaded();
    flow.indexLevelPlaying = progress.record().level;
    loadCommon();
    // Behind the common package, for the levels show its pictures.
    if (!shell.android && progress.record().level == 0) {
        startUp.expect(1);
        preloadFirstLevel();
    }
}

void MainGameApp::loadConfig() {
    try {
        levels = readLevelTableFile(shell.installDirectory / "cfg.qnt");
        // At least one row must remain beside the endings, or numLevels below would be 0 or wrap
        // around. With 33 rows and 3 endings it becomes 30.
        if (levels.size() <= shell.numFinals) throw DataError("There are no levels in cfg.qnt");
    } catch (const DataError& error) {
        analyticsTrackException(error.what() + std::string(" - No se ha podido cargar 'cfg.qnt'"),
                                true);
        giveUp(error.what());
    }
    shell.numLevels = std::uint32_t(levels.size()) - shell.numFinals;
    debugLog("The level table is read");
    startUp.increaseInitialThingsLoaded();
}

// Loads a package that the game needs as long as it runs.
void MainGameApp::load(const std::string& name, std::function<void(Package&)> loaded) {
    const auto keep = [this, loaded = std::move(loaded)](const std::shared_ptr<Package>& package) {
        packages.push_back(package);
        loaded(*package);
    };
    // giveUp() throws from inside the failure handler, so the exception can come out of a later
    // frame than this call.
    stage.load(shell.installDirectory / "assets" / (name + packageExtension), keep,
               [name](const std::string&) { giveUp("There is no game without " + name + "."); });
}

void MainGameApp::loadCommon() {
    load("common", [this](Package&) { commonLoadedHandler(); });
}

void MainGameApp::commonLoadedHandler() {
    // Quieter than the others, which all have the usual volume.
    for (const char* loop : {"fastForwardEffectLoop", "rewindEffectLoop"})
        audioController.addSFXSound(loop, nullptr, 0.1);
    audioController.addSharedSounds();
    // Until this is made, saveState() shows no popup.
    extraCollectedPopup = std::make_unique<ExtraCollectedPopup>(shell, layout);

    const auto menu = std::make_shared<Menu>(shell);
    menu->onContentFailed = [] { giveUp("There is no game without its level map."); };
    menu->onContentLoaded = [this] { menuContentLoaded(); };
    flow.takeMenu(menu);
    // Loading begins only when the handlers are set and flow has the map, since the next step of
    // the start hangs on them.
    menu->loadContent();
}

void MainGameApp::menuContentLoaded() {
    startUp.increaseInitialThingsLoaded();
    load("home/home", [this](Package& home) { homeLoadedHandler(home); });
}

void MainGameApp::homeLoadedHandler(Package& package) {
    const auto home = std::dynamic_pointer_cast<Home>(package.root());
    if (!home) giveUp("home.pack has no title screen.");
    home->version = installation.version;
    home->twiUrl = installation.page("microblog");
    home->fbUrl = installation.page("network");
    home->ytUrl = installation.page("trailer");
    home->onLink = openAddress;
    flow.takeHome(home);
    if (SoundElement* music = audioController.addMusicSound("homeScreen")) music->sync = false;
    shell.tvOS ? loadSettings() : loadFirstHomeAnimation();
    // Doesn't wait for Home's background. Only Android counts the answer as a step of the start.
    startGameService();
}

void MainGameApp::loadSettings() {
    const auto settingsLoadedHandler = [this](const std::shared_ptr<Package>& package) {
        packages.push_back(package);
        // The settings can be done without: if the package is missing or has another root,
        // settingsScreen stays null and quitMenuAndPutSettings() keeps to the map. Every path here
        // goes on to Home's background.
        if (const auto settings = std::dynamic_pointer_cast<Settings>(package->root())) {
            settings->version = installation.version;
            flow.takeSettings(settings);
        }
        loadFirstHomeAnimation();
    };
    stage.load(shell.installDirectory / "assets" / "settings.pack", settingsLoadedHandler,
               [this](const std::string&) { loadFirstHomeAnimation(); });
}

void MainGameApp::loadFirstHomeAnimation() {
    const auto homeAnimationInitialLoaded = [this] { startUp.increaseInitialThingsLoaded(); };
    flow.loadHomeAnimation(homeAnimationInitialLoaded);
}

// On Android, the player may have come further on another device. Only then is it known whether he
// begins in the first level.
void MainGameApp::startGameService() {
    account.start(installation.projectNumber, [this](bool signedIn) {
        // Elsewhere loadInitialContent() has already dealt with the first level and its step.
        if (!shell.android) return;
        if (!signedIn || !gameServices.savedGamesSupported())
            return androidSetIndexLevelPlayingAndContinue();
        cloudCopy.fetch([this](const Value& copy) {
            // Adopted before the level is looked at, for a newer copy can put the player past the
            // first level, which then needn't be loaded.
            if (progress.adopt(copy)) debugLog("The saved game is newer");
            androidSetIndexLevelPlayingAndContinue();
        });
    });
}

void MainGameApp::androidSetIndexLevelPlayingAndContinue() {
    flow.indexLevelPlaying = progress.record().level;
    // Either way one step is reported: by the preloading when it ends, or at once below.
    if (flow.indexLevelPlaying == 0) return preloadFirstLevel();
    startUp.increaseInitialThingsLoaded();
}

void MainGameApp::preloadFirstLevel() {
    // Serves success and failure alike, so a first level that can't be read doesn't hold up the
    // start.
    const auto initialLevelLoaded = inTime(stage.tweens, "FIRST LEVEL TIMEOUT!",
                                           [this] { startUp.increaseInitialThingsLoaded(); });
    flow.loadLevel(levels.front(), initialLevelLoaded, initialLevelLoaded);
}

// The player goes elsewhere and comes back

void MainGameApp::deactivateHandler() {
    // A second call in a row must do nothing: it would store the frame rate of 0 that is set
    // below, and the game would stand still after its return.
    if (!std::exchange(active, false)) return;
    // The container is asked too, because currentScreen() only tells which screen was put up last.
    if (shell.android && screens.currentScreen() == flow.levelPlayer &&
        layout.container->holds(*flow.levelPlayer))
        flow.levelPlayer->androidPause();
    deactivationMomentFrameRate = std::exchange(stage.frameRate, 0);
    if (!stage.registry.flag("pausedSoundInGame")) audioController.pauseSoundPlaying();
    keepAwake(false);
    analyticsTrackEvent("application", "deactivate");
}

void MainGameApp::activateHandler() {
    if (std::exchange(active, true)) return;
    if (shell.android) {
        account.refresh();
        // The player can come back before Home is loaded.
        if (flow.homeScreen) flow.homeScreen->androidCheckGameServicesLogOn();
    }
    stage.frameRate = deactivationMomentFrameRate;
    if (!stage.registry.flag("pausedSoundInGame")) audioController.resumeSoundPaused();
    keepAwake(true);
    analyticsTrackEvent("application", "activate");
}

// What the others call

void MainGameApp::saveState(const ProgressChange& change) {
    // The record changes before the cloud copy is touched. A level below 0, as clearState() sends
    // it, resets that copy instead of saving it.
    progress.saveState(change);
    // The next launch would take a newer copy for better than the record that this one couldn't
    // read.
    if (shell.android && gameServices.savedGamesSupported() && progress.isKept())
        change.level < 0 ? cloudCopy.reset() : cloudCopy.save();
    if (change.extra > 0 && extraCollectedPopup) extraCollectedPopup->showExtraCollectedPopup();
}

void MainGameApp::clearState() {
    // Goes before the saving, since progress works with this manager.
    endingsManager.reset();
    saveState({.level = -1, .levelIntro = -1, .end = 0, .extra = -1, .extraViewed = -1});
    if (shell.android) account.setGooglePlayServicesDenied(false);
}

void MainGameApp::initScaleUpButton(Node& button, double scaleUp) {
    const auto buttonDownHandler = [&button, scaleUp](const PointerEvent&) {
        button.scaleX = button.scaleY = scaleUp;
    };
    const auto buttonUpHandler = [&button](const PointerEvent&) {
        button.scaleX = button.scaleY = 1;
    };
    // The listeners are kept for the whole run, and each call adds three, so one call for a button
    // is enough.
    pressFeedback.push_back(button.pressed.listen(buttonDownHandler));
    pressFeedback.push_back(button.released.listen(buttonUpHandler));
    // A pointer that slides off may be released elsewhere, and the button would stay enlarged.
    pressFeedback.push_back(button.left.listen(buttonUpHandler));
}
