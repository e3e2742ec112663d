/*
 * Starts loading a level's package and hands the result to the callbacks of the latest wish. The
 * wish is owned here and the stage's callbacks hold it weakly, so replacing or dropping it
 * silences a load that still runs.
 */
#include "player/LevelLoader.h"

#include "device/Log.h"

LevelLoader::LevelLoader(const GameShell& shell)
    : shell(shell) {}

void LevelLoader::load(const Level& level, Loaded loaded, Failed failed) {
    wish = std::make_shared<Wish>(Wish{std::move(loaded), std::move(failed)});
    const auto onLoaded = [wish = std::weak_ptr(wish)](std::shared_ptr<Package> package) {
        // The lock keeps the wish alive during the call, even if the callback starts another load
        // or cancels.
        if (const auto waiting = wish.lock()) waiting->loaded(std::move(package));
    };
    const auto onFailed = [wish = std::weak_ptr(wish)](const std::string&) {
        if (const auto waiting = wish.lock()) waiting->failed();
    };

    const std::string path = "levels/" + level.codename + packageExtension;
    std::string address = "null";
    if (auto asset = readAsset(path)) {
        shell.stage.load(std::move(*asset), path, onLoaded, onFailed);
    } else {
        const auto file = shell.installDirectory / "assets" / path;
        address = file.string();
        shell.stage.load(file, onLoaded, onFailed);
    }
    debugLog("loadLevel(" + level.toString() + ") urlRequest.url: " + address);
}

std::optional<Bytes> LevelLoader::readAsset(const std::string& path) const {
    if (!shell.android) return {};
    std::optional<Bytes> asset;
    // An exception counts as a missing asset, so load turns to the install directory.
    try {
        if (shell.readAsset) asset = shell.readAsset(path);
    } catch (const std::exception& error) {
        debugLog(std::string("err: ") + error.what());
    }
    debugLog(asset ? "level from asset pack" : "level from application dir / assets / levels");
    return asset;
}
