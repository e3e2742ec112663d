/*
 * Checks how the commands in a clip's cues reach the GameController that Game::controller points
 * to, and how a label is chosen from the player's languages. Game::controller and Game::languages
 * are shared by all the tests, so the fixture puts both back when a test ends.
 */
#include "game/Game.h"
#include "game/GameCommands.h"
#include "game/GameController.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

class GameTest : public testing::Test {
protected:
    // The controllers are locals of the tests, so the pointer would dangle afterwards.
    ~GameTest() override {
        Game::controller = nullptr;
        Game::languages = systemLanguages;
    }

    // Each label gets a frame of its own, counted from 1: with en and es, es stands on frame 2.
    static std::shared_ptr<Clip> labelled(const std::vector<std::string>& labels) {
        Timeline timeline{.frames = int(labels.size())};
        for (const std::string& label : labels)
            timeline.labels.push_back({label, int(timeline.labels.size()) + 1});
        // Static, so that it outlives the clips made with it.
        static const ClassSpace none;
        return std::make_shared<Clip>(std::make_shared<Timeline>(timeline), none);
    }

    // Copied when the fixture is made, before a test can put its own function into
    // Game::languages.
    const std::function<std::vector<std::string>()> systemLanguages = Game::languages;
};

} // namespace

TEST_F(GameTest, ClipsSpeakToTheControllerThroughTheirCues) {
    ClassSpace classes;
    addGameCommands(classes);
    // Arguments left out get defaults: goOn gives 0, and shake gives 1, 0.5 and not-a-number.
    const auto cue = std::vector<Command>{
        {"goOn", {}},  {"goOn", {2}},        {"setSlideOptionState", {1, 2, 3}}, {"extra", {}},
        {"shake", {}}, {"shake", {2, 1, 0}}, {"achievement", {"bus_kosmo"}},     {"end", {1}}};
    Clip clip(std::make_shared<Timeline>(Timeline{.cues = {{1, cue}}}), classes);
    clip.runCue(1); // nobody listens yet

    std::string heard;
    // Written in tenths, so 0.5 becomes 5; not-a-number becomes a dash.
    const auto number = [](double value) {
        return std::isnan(value) ? "-" : std::to_string(std::lround(10 * value));
    };
    GameController controller;
    Game::controller = &controller;
    controller.goOnCallback = [&](auto state) {
        // The controller must note the state before it calls back, as a listener may read it
        // there.
        EXPECT_EQ(controller.finalState, int(state));
        heard += "goOn " + std::to_string(state) + "\n";
    };
    controller.endGameCallback = [&](auto state) {
        heard += "end " + std::to_string(state) + "\n";
    };
    controller.setSlideOptionStateCallback = [&](auto slide, auto option, auto state) {
        // Still 2 from the goOn before it; the state of a slide's option leaves finalState alone.
        EXPECT_EQ(controller.finalState, 2);
        heard += "state " + std::to_string(100 * slide + 10 * option + state) + "\n";
    };
    controller.collectExtraCallback = [&] { heard += "extra\n"; };
    controller.shakeCallback = [&](double seconds, double x, double y) {
        heard += "shake " + number(seconds) + " " + number(x) + " " + number(y) + "\n";
    };
    controller.achievementCallback = [&](const std::string& id) { heard += id + "\n"; };
    clip.runCue(1);
    EXPECT_EQ(heard, "goOn 0\ngoOn 2\nstate 123\nextra\nshake 10 5 -\nshake 20 10 0\n"
                     "bus_kosmo\nend 1\n");
}

TEST_F(GameTest, ControllerNotesHowTheClipEndedWithoutAnyCallback) {
    GameController controller;
    Game::controller = &controller;
    Game::goOn(2);
    Game::end(1);
    // end() takes the 2 back to 0, although its own argument is 1.
    EXPECT_EQ(controller.finalState, 0);
    Game::goOn(3);
    Game::setSlideOptionState(1, 1, 1);
    Game::extra();
    Game::shake();
    Game::achievement("bus_kosmo");
    EXPECT_EQ(controller.finalState, 3);
}

TEST_F(GameTest, LanguageLabelIsTheFirstThatTheClipHas) {
    const auto clip = labelled({"en", "es", "fr", "zh", "zhtw", "zhhk"});
    // The languages are tried in order, and en is the answer when none has a label: de has none
    // here, so es wins. For Chinese the script and the region choose between the three labels.
    // Capitals matter, so ZH-TW ends at en.
    const std::pair<std::vector<std::string>, std::string> cases[] = {
        {{"fr-FR", "en-US"}, "fr"}, {{"de-DE", "es-ES"}, "es"}, {{"zh-Hant-HK"}, "zhhk"},
        {{"zh-Hant"}, "zhtw"},      {{"zh-TW"}, "zhtw"},        {{"zh-HK"}, "zhhk"},
        {{"zh-Hans-CN"}, "zh"},     {{"zh-SG"}, "zh"},          {{"zh"}, "zh"},
        {{"ZH-TW"}, "en"},          {{"ja-JP"}, "en"},          {{}, "en"},
    };
    for (const auto& [languages, label] : cases) {
        Game::languages = [&languages] { return languages; };
        EXPECT_EQ(Game::getLanguageLabel(*clip), label) << (languages.empty() ? "" : languages[0]);
        EXPECT_EQ(Game::getLanguageLabel(Clip()), "en");
    }
}

TEST_F(GameTest, CueShowsAChildInThePlayersLanguage) {
    ClassSpace classes;
    addGameCommands(classes);
    Game::languages = [] { return std::vector<std::string>{"es"}; };
    const std::vector<Command> cue{{"showLanguage", {"title"}}};
    Clip clip(std::make_shared<Timeline>(Timeline{.cues = {{1, cue}}}), classes);
    clip.runCue(1); // the title isn't there yet

    const auto title = labelled({"en", "es"});
    title->name = "title";
    clip.add(title);
    clip.runCue(1);
    // Frame 2 carries es. The child must also stop there, or it would run on out of the player's
    // language.
    EXPECT_EQ(title->currentFrame(), 2);
    EXPECT_FALSE(title->playing());
}
