/*
 * Compares a level's clips with the arrangements that can be reached. The constructor indexes the
 * outcome clips by key, collects effects, and lets playThrough ask for the clip of each play,
 * noting what is found and what is lacking. `print` then sets the effects against the known sounds
 * and writes it all out.
 */
#include "tools/packer/level/Report.h"

#include "tools/packer/level/PlayThrough.h"

#include <map>
#include <sstream>

namespace {

void list(std::ostream& text, const std::string& title, const std::set<std::string>& words) {
    if (words.empty()) return;
    text << "  " << title << " (" << words.size() << "):";
    for (const std::string& word : words) text << ' ' << word;
    text << '\n';
}

} // namespace

Report::Report(const Scene& scene, const std::vector<ClipSheet>& clips)
    : codename(scene.codename) {
    std::map<std::string, const ClipSheet*> outcomes;
    for (const ClipSheet& clip : clips) {
        if (clip.isOutcome()) outcomes[clip.key] = &clip;
        for (const Cue& cue : clip.cues)
            for (const Command& command : cue.commands)
                if (const std::string* effect = effectOf(command)) effects.insert(*effect);
    }
    // All outcome clips count as idle at first, and the play-through takes out those it finds.
    for (const auto& [key, clip] : outcomes) idle.insert(key);

    // The game looks for a clip under each form of the arrangement's key.
    std::set<std::string> reached;
    std::vector<Play> lacking;
    unsigned naming = 0;
    playThrough(scene, [&](const Play& play) -> const ClipSheet* {
        reached.insert(play.toStringStrict());
        // The first form with a clip wins, so the order of the modes decides between clips that
        // fit the same play.
        for (const unsigned form : Play::CLIP_STRICT_MODES) {
            const auto found = outcomes.find(play.toStringStrict(form));
            if (found == outcomes.end()) continue;
            idle.erase(found->first);
            naming = std::max(naming, form);
            return found->second;
        }
        // The play is copied because the player goes on changing the one it passes.
        lacking.push_back(play);
        return nullptr;
    });
    // These keys wait until the end because `naming`, the largest form under which any clip was
    // found, is known only then.
    for (const Play& play : lacking) without.insert(play.toStringStrict(naming));
    // The set counts an arrangement once, though it may come up again from another situation.
    arrangements = reached.size();
}

std::string Report::print(const std::set<std::string>& sounds) const {
    std::set<std::string> silent;
    // The effect "birds" needs a sound class "SFX_birds".
    for (const std::string& effect : effects)
        if (!sounds.contains("SFX_" + effect)) silent.insert(effect);

    std::ostringstream text;
    text << codename << ": " << arrangements - without.size() << " of " << arrangements
         << " arrangements have a clip\n";
    list(text, "no clip", without);
    list(text, "never play", idle);
    list(text, "effects without a sound", silent);
    for (const auto& [fault, keys] : faults) list(text, fault, keys);
    return text.str();
}
