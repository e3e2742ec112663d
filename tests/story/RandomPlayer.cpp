/*
 * Plays the game by chance, as a person with a finger or a remote control might, and tells each
 * move in words. The constructor begins in a level drawn from the seed; move then draws a number
 * to choose between acting, leaving the app, waiting for a change and waiting for a time. All
 * draws come from the same random source, so their order is part of what a seed means: one draw
 * more or less changes the whole story after it.
 */
#include "story/RandomPlayer.h"

#include "app/LevelTableFile.h"
#include "device/Files.h"
#include "story/Answer.h"

#include <tuple>

namespace {

// Bounds are in the coordinates of the parent, so the node must have one; the root can't be asked.
Point middleOf(const Node& node) {
    const Rect place = node.parent()->toScreen().around(node.bounds());
    return {place.x + place.width / 2, place.y + place.height / 2};
}

void gatherButtons(const Node& node, std::vector<NodeRef>& buttons) {
    for (const NodeRef& child : node.children()) {
        // Whatever lies within a hidden node is skipped with it. A node that is merely no button,
        // or off the screen, is still searched for buttons inside.
        if (!child->visible) continue;
        if (child->clicked.listeners() > 0 && Rect{0, 0, 1280, 720}.contains(middleOf(*child)))
            buttons.push_back(child);
        gatherButtons(*child, buttons);
    }
}

std::string inWords(Point at) {
    return std::to_string(std::lround(at.x)) + " " + std::to_string(std::lround(at.y));
}

} // namespace

RandomPlayer::RandomPlayer(Rehearsal& rehearsal, const Platform& platform, unsigned seed)
    : rehearsal(rehearsal)
    , hasFinger(platform.android)
    , random(seed) {
    // The first and the last levels can be won by luck, and much depends on them.
    const auto levels = readLevelTableFile(installDirectory() / "cfg.qnt");
    // The finals at the end of the table are left out, so numLevels - 1 is the last ordinary
    // level.
    const std::size_t numLevels = levels.size() - GameShell::numFinals;
    // One of five entries is taken: the first level, one of the first four, the last, or twice
    // any. All are drawn even though one is used, in the order in which they stand.
    const std::size_t choices[] = {0, below(4), numLevels - 1, below(numLevels), below(numLevels)};
    const std::uint32_t extras = below(1 << 15);
    rehearsal.beginInLevel(levels[choices[below(std::size(choices))]].codename, platform, extras);
    flow().homeScreen->onLink = nullptr; // no browser is to open
}

std::string RandomPlayer::move() {
    // Of 100 moves, about 55 act, 5 leave the app, 15 await a change, 15 wait for 0.02 to 0.3
    // seconds and 10 for whole seconds.
    const unsigned mood = below(100);
    if (mood < 55) return hasFinger ? touch() : useRemote();
    if (mood < 60) return goElsewhere();
    if (mood < 75) return awaitAChange();
    const double seconds = mood < 90 ? 0.02 * (1 + below(15)) : 1 + below(3);
    rehearsal.wait(seconds);
    return "waits " + std::to_string(seconds);
}

std::string RandomPlayer::touch() {
    const unsigned mood = below(100);
    if (mood < 55) return tapAButton();
    if (mood < 70) return playWell();
    if (mood < 80) {
        press(Key::Back);
        return "presses back";
    }
    // From 80 to 84 both points are the same, which makes a tap at any place; from 85 on it is a
    // real drag.
    const Point from = anywhere(), to = mood < 85 ? from : anywhere();
    rehearsal.drag(from, to, 0.05 * below(10));
    return "drags from " + inWords(from) + " to " + inWords(to);
}

std::string RandomPlayer::useRemote() {
    // A key that stands here more than once is drawn more often: select has 3 chances in 11, up
    // has 1.
    const std::pair<Key, const char*> keys[] = {
        {Key::Select, "select"},  {Key::Select, "select"},  {Key::Select, "select"},
        {Key::PlayPause, "play"}, {Key::PlayPause, "play"}, {Key::Menu, "menu"},
        {Key::Left, "left"},      {Key::Right, "right"},    {Key::Right, "right"},
        {Key::Up, "up"},          {Key::Down, "down"}};
    const auto [key, name] = keys[below(std::size(keys))];
    const unsigned times = key == Key::Right ? 1 + below(4) : 1; // to the end of a row of buttons
    for (unsigned count = 0; count < times; ++count) press(key);
    return "presses " + std::string(name) + " " + std::to_string(times) + "x";
}

std::string RandomPlayer::tapAButton() {
    std::vector<NodeRef> buttons;
    gatherButtons(rehearsal.stage.root(), buttons);
    if (buttons.empty()) return "finds no button";
    const NodeRef button = buttons[below(buttons.size())];
    // Put into words before the tap, which may move the button or take it away.
    const std::string words = "taps " + button->name + " at " + inWords(middleOf(*button));
    tap(*button);
    return words;
}

// He knows the level's answer, but not which of its plays has come.
std::string RandomPlayer::playWell() {
    const GameLevelPlayer& player = rehearsal.levelPlayer();
    if (!player.stage() || player.playMode() != LevelRun::PLAY_MODE_SELECT ||
        rehearsal.seen("b_resume"))
        return awaitAChange();
    rehearsal.wait(1); // for slides that are still on their way
    SlideArranger arranger(rehearsal);
    // Asked again, as the level may have been left during the second of waiting.
    if (!player.stage() || arranger.slides().empty()) return "waits";
    const auto answer = findAnswer(flow().levels[player.levelIndex()], arranger.slides());
    arranger.arrange(answer.at(below(answer.size())));
    arranger.pressPlay();
    return "plays well";
}

std::string RandomPlayer::goElsewhere() {
    rehearsal.game->deactivateHandler();
    rehearsal.game->activateHandler();
    return "goes elsewhere and comes back";
}

std::string RandomPlayer::awaitAChange() {
    // What a player would notice as a change: the screen, the level, the mode, the clip and
    // whether touches are taken.
    const auto situation = [this] {
        const GameLevelPlayer& player = rehearsal.levelPlayer();
        return std::tuple(flow().currentScreen(), flow().indexLevelPlaying, player.playMode(),
                          player.currentAnimation(), player.takesPointer);
    };
    const bool clipPlays =
        rehearsal.levelPlayer().currentAnimation() && !rehearsal.seen("b_resume");
    const auto before = situation();
    // A running clip gets up to a minute to end. Otherwise a second is enough, as perhaps nothing
    // will change without a move.
    rehearsal.waitUntil([&] { return situation() != before; }, clipPlays ? 60 : 1);
    return "awaits a change";
}

bool RandomPlayer::findsHome() {
    const auto atHome = [this] { return flow().currentScreen() == flow().homeScreen; };
    rehearsal.wait(2);
    // Goes back at most ten times, with two seconds after each for the screen to change.
    for (int attempt = 0; attempt < 10 && !atHome(); ++attempt) goBack();
    if (!atHome()) return false;
    goBack(); // out of whatever is open there
    hasFinger ? tap(*flow().homeScreen->child("b_play")) : press(Key::Select);
    // Being there isn't enough: the home screen must also answer, by giving way within two
    // seconds.
    return rehearsal.waitUntil([&] { return !atHome(); }, 2);
}

void RandomPlayer::goBack() {
    // With a finger, the button to the map is preferred where it is seen, and the back key is used
    // elsewhere. The remote has its menu key for both.
    const NodeRef toTheMap = hasFinger ? rehearsal.seen("b_menu") : nullptr;
    toTheMap ? tap(*toTheMap) : press(hasFinger ? Key::Back : Key::Menu);
    rehearsal.wait(2);
}

void RandomPlayer::tap(const Node& button) {
    const Point middle = middleOf(button);
    rehearsal.tap(middle.x, middle.y);
}

// Down and up follow at once, with no frame between them.
void RandomPlayer::press(Key key) {
    rehearsal.stage.key(key, true);
    rehearsal.stage.key(key, false);
}
