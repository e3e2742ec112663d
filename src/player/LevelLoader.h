// The LevelLoader fetches the content packages of levels: on Android from the asset pack, and where
// that has none, from the install directory. It serves one wish at a time; a newer one takes the
// place of one that is still under way.
#pragma once

#include "core/Level.h"
#include "screen/GameShell.h"

class LevelLoader {
public:
    explicit LevelLoader(const GameShell& shell);

    // Calls one of the two, between frames.
    using Loaded = std::function<void(std::shared_ptr<Package>)>;
    using Failed = std::function<void()>;
    void load(const Level& level, Loaded loaded, Failed failed);

    void cancel() { wish = nullptr; }

private:
    struct Wish {
        Loaded loaded;
        Failed failed;
    };

    std::optional<Bytes> readAsset(const std::string& path) const;

    const GameShell& shell;
    std::shared_ptr<const Wish> wish;
};
