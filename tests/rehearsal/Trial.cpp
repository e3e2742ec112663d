/*
 * Plays a level through a Rehearsal and turns what is seen into pictures and lines of a report.
 * `showLevel` takes the intro and then the slides; `play` reads each key into an arrangement, has
 * the arranger lay it out, presses play and follows the clip to its last frame. One rehearsal
 * serves all keys, so each play begins where the one before has left the level. The order of
 * waits, presses and pictures matters, since a picture shows the moment at which it is taken.
 */
#include "rehearsal/Trial.h"

#include "data/DataError.h"
#include "game/Game.h"
#include "rehearsal/ContactSheet.h"

#include <algorithm>
#include <regex>
#include <sstream>

namespace {

using Slides = SlideArranger::Slides;

// The result is indexed by slide, while the key is ordered by slot. With two slides "21_13" gives
// arrangement[1] = {option 0, slot 0} and arrangement[0] = {option 2, slot 1}.
LevelScene::Arrangement readKey(const std::string& key, const Slides& slides) {
    const auto refusal = DataError("The slides can't be arranged as " + key);
    // An option of -1 marks a slide that no token has named yet; a second token for the same slide
    // is refused by that.
    LevelScene::Arrangement arrangement(slides.size(), {.option = -1});
    std::istringstream tokens(key);
    std::uint32_t slot = 0;
    for (std::string token; std::getline(tokens, token, '_'); ++slot) {
        // One digit for the slide and 1 to 99 for the option, neither beginning with 0, so the
        // subtractions below can't go under zero.
        static const std::regex slideAndOption("[1-9][1-9][0-9]?");
        if (!std::regex_match(token, slideAndOption)) throw refusal;
        const std::size_t slide = token[0] - '1', option = std::stoi(token.substr(1)) - 1;
        if (slide >= slides.size() || arrangement[slide].option >= 0) throw refusal;
        if (option >= slides[slide]->options.size()) throw refusal;
        if (slides[slide]->fixedPosition && slide != slot) throw refusal;
        arrangement[slide] = {std::int32_t(option), slot};
    }
    // Fewer tokens than slides would leave a slide with option -1.
    if (slot != slides.size()) throw refusal;
    return arrangement;
}

// Takes its own copy of the list, because it sorts it by position. The result equals the key that
// `readKey` was given only where a slide's id is its number counted from 1.
std::string keyOf(Slides slides) {
    std::ranges::sort(slides, {}, &Slide::position);
    std::string key;
    for (const auto& slide : slides)
        key += "_" + slide->id + std::to_string(slide->optionSelectedIndex + 1);
    // Drops the underscore before the first slide; there has to be at least one slide.
    return key.substr(1);
}

} // namespace

Trial::Trial(const std::string& codename, const std::filesystem::path& folder, Stills stills,
             std::ostream& report)
    : folder(folder)
    , stills(stills)
    , report(report) {
    std::filesystem::create_directories(folder);
    rehearsal.beginInLevel(codename);
}

void Trial::showLevel() {
    if (const auto intro = rehearsal.levelPlayer().currentAnimation()) showClip(*intro, "intro");
    if (!arranger.waitForSlides()) return;
    for (const auto& slide : arranger.slides())
        report << "Slide " << slide->id << (slide->fixedPosition ? " is fixed" : " can be moved")
               << " and has " << slide->options.size() << " option(s).\n";
    showSlides("start");
}

// As they stand, and then all of them turned to their first option, to their second, and so on.
void Trial::showSlides(const std::string& name) {
    const Slides slides = arranger.slides();
    rehearsal.wait(1);
    rehearsal.savePicture(announce(name, "the slides stand as " + keyOf(slides)));

    std::int32_t most = 0;
    for (const auto& slide : slides) most = std::max<std::int32_t>(most, slide->options.size());
    if (most == 1) return;
    ContactSheet sheet(2, 2);
    std::string keys;
    // A slide with fewer options stays at its last: when the most is 3, a slide with 2 options is
    // turned to 0, 1 and 1. Positions are kept.
    for (std::int32_t option = 0; option < most; ++option) {
        LevelScene::Arrangement turned;
        for (const auto& slide : slides)
            turned.push_back(
                {std::min<std::int32_t>(option, slide->options.size() - 1), slide->position});
        arranger.arrange(turned);
        sheet.add(rehearsal.look());
        keys += " " + keyOf(slides);
    }
    sheet.save(announce(name + "-options", "the slides as" + keys));
}

void Trial::play(const std::vector<std::string>& keys) {
    const std::int32_t level = rehearsal.levelPlayer().levelIndex();
    // A won level shows by the player having moved to another index, so the index is noted before
    // the first play.
    const auto levelWon = [&] { return rehearsal.levelPlayer().levelIndex() != level; };
    arranger.waitForSlides();
    for (const std::string& key : keys) {
        // Compares addresses and not texts, since the same key may be given twice.
        const bool last = &key == &keys.back();
        const bool won = playOnce(key, last);
        // Must come before `levelWon` is asked and before the next key is laid out.
        arranger.waitForSlides();
        if (!won) {
            report << key << ": failed. The level begins again with its first play.\n";
        } else if (levelWon()) {
            report << key << ": the level is won.\n";
            // Keys that follow a won level are not played.
            return;
        } else {
            report << key << ": the story goes on, and the slides are to be arranged again.\n";
            if (last) showSlides(key + "-next");
        }
    }
}

// Whether the play is won.
bool Trial::playOnce(const std::string& key, bool shown) {
    arranger.arrange(readKey(key, arranger.slides()));
    // What the finger has done is read back from the slides, so that no other arrangement is
    // played under this key.
    if (const std::string standing = keyOf(arranger.slides()); standing != key)
        throw DataError("The slides have come to stand as " + standing + " instead of " + key);
    if (shown) rehearsal.savePicture(announce(key, "before play is pressed"));
    arranger.pressPlay();
    const auto clip = rehearsal.levelPlayer().currentAnimation();
    if (!clip) throw DataError("Nothing happens when play is pressed with " + key);
    if (shown) showClip(*clip, key);
    // The stills may end before the clip does, but the outcome is read at its last frame.
    rehearsal.waitUntil([&] { return clip->currentFrame() == clip->totalFrames(); });
    return dynamic_cast<GameController&>(*Game::controller).finalState >= 0;
}

void Trial::showClip(const Clip& clip, const std::string& name) {
    const int last = std::min(stills.to, clip.totalFrames());
    const ContactSheet empty(stills.columns, stills.columns == 1 ? 1 : 2);
    const std::size_t stillsOnASheet = stills.columns * (stills.columns + 1);
    ContactSheet sheet = empty;
    std::string frames;
    // The last frame is always among the stills: from 1 by 10 in a clip of 25 frames come 1, 11,
    // 21 and 25. A first frame beyond the end shows just the last one.
    for (int next = stills.from, sheets = 0, frame = 0; frame < last; next += stills.every) {
        frame = std::min(next, last);
        rehearsal.waitUntil([&] { return clip.currentFrame() >= frame; });
        sheet.add(rehearsal.look());
        frames += " " + std::to_string(frame);
        // A sheet is saved when it is full, which is 12 stills with 3 columns, or when no more
        // will come.
        if (sheet.size() < stillsOnASheet && frame < last) continue;
        sheet.save(announce(name + "-" + std::to_string(++sheets), "frames" + frames));
        sheet = empty;
        frames.clear();
    }
}

// The file for a picture, after the report has said what will be in it.
std::filesystem::path Trial::announce(const std::string& name, const std::string& content) {
    const std::filesystem::path path = folder / (name + ".png");
    report << path.string() << ": " << content << '\n';
    return path;
}
