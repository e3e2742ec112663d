// An InstalledGame test has the whole game with a little content made for it: three levels, of
// which the last one leads to the two endings.
#pragma once

#include "app/MainGameApp.h"

#include <gtest/gtest.h>

std::filesystem::path makeFolder(); // a new one, for files that a test writes

class InstalledGame : public testing::Test {
protected:
    InstalledGame();
    ~InstalledGame() override;

    const std::filesystem::path folder = makeFolder();
    const Platform phone{.installDirectory = folder / "content",
                         .storageDirectory = folder / "storage"};
    const Platform television{"tvOS", false, phone.installDirectory, phone.storageDirectory};

    void installAfresh() const; // everything, and forgets the player
    void install(const std::string& package, const PackageContent& content) const;
    static PackageContent common(); // what the sound library's package holds
    void remove(const std::string& package) const;
    void set(const std::string& line) const; // one more line of the installation's settings
    void remember(const ProgressRecord& record) const; // as if from an earlier launch
    ProgressRecord remembered() const;

    // Each start has a stage of its own, so that its time begins at 0.
    void start() { start(phone); }
    void start(const Platform& platform);
    void startAtHome(const ProgressRecord& record = {}) { startAtHome(record, phone); }
    void startAtHome(const ProgressRecord& record, const Platform& platform); // and it is bright

    void frame();
    void wait(double seconds);
    bool waitUntil(const std::function<bool()>& so, double limit = 20);
    bool arriveAt(const std::string& screen, double limit = 20);

    // "splash", "home", "menu", "gallery", "settings" or "level"; empty between two screens.
    std::string screen() const;

    const GameFlow& flow() const { return game->gameFlow(); }
    double darkness() const; // of the black overlay, from 0 to 1

    // What has that name on the stage, however deep; a null pointer when nothing has.
    NodeRef shown(std::string_view name, const Node* within = nullptr) const;

    std::unique_ptr<Speaker> speaker = silentSpeaker();
    std::unique_ptr<Stage> stage;
    std::unique_ptr<MainGameApp> game;
};
