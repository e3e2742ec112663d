/*
 * Swipes are fed straight into a SiriView and the focus is read back after them; the last test
 * goes one step further out and sends keys through a Stage to a SiriController, which hands them
 * to the view it currently points at. Rows are written as strings, a letter per thing, and the
 * fixture keeps one node for a letter, so the same thing can stand in several rows. The view's
 * callbacks write the changes of focus to told and count the swipes, which lets a test tell a
 * swipe that was heard from one that moved the focus.
 */
#include "input/SiriController.h"

#include <gtest/gtest.h>

namespace {

// The vertical offset grows downwards, so askew means right and down at once.
constexpr Swipe left{-1, 0}, right{1, 0}, up{0, -1}, down{0, 1}, askew{1, 1};

class SiriViewTest : public testing::Test {
protected:
    SiriViewTest() {
        view.onSelectionChanged = [this](const NodeRef& selected, const NodeRef& unselected) {
            // An entry reads "old>new ", with "-" where there was or is no focus: the first choice
            // of c gives "->c ".
            told += nameOf(unselected) + ">" + nameOf(selected) + " ";
        };
        view.onSwipe = [this](Swipe) { ++swipes; };
    }

    // A thing for each letter; the same letter is the same thing.
    SiriView::File file(const std::string& letters) {
        SiriView::File file;
        for (const char letter : letters) file.push_back(thing(letter));
        return file;
    }

    const NodeRef& thing(char letter) {
        NodeRef& found = things[letter];
        // Looking a letter up makes an empty entry for it, which is filled on first use; later
        // calls return that same node.
        if (!found) found = std::make_shared<Node>();
        found->name = letter;
        return found;
    }

    static std::string nameOf(const NodeRef& node) { return node ? node->name : "-"; }
    std::string focus() const { return nameOf(view.selected()); }

    std::map<char, NodeRef> things;
    Node holder;
    SiriView view{holder};
    std::string told;
    int swipes = 0;
};

} // namespace

TEST_F(SiriViewTest, TheFocusFollowsSwipesAndComesBackToWhereItLeftARow) {
    view.swipeHandler(right); // there is nothing to choose from
    // The second argument holds a starting position for each row: the first way down from d leads
    // to f, position 1 of its row, and not to g below.
    view.setSelectables({file("abcd"), file("efg")}, {0, 1});
    view.swipeHandler(right);
    EXPECT_EQ(focus(), "-");
    view.setSelected(thing('c'));

    // The askew swipe from c takes its horizontal half first, to d, and then goes down to e, where
    // the second row was left. The last swipe up shows it: it comes back to d, not c.
    const std::pair<Swipe, const char*> road[] = {
        {right, "d"}, {right, "d"}, {down, "f"}, {down, "f"},  {left, "e"},
        {left, "e"},  {up, "d"},    {left, "c"}, {askew, "e"}, {up, "d"}};
    for (const auto& [swipe, next] : road) {
        view.swipeHandler(swipe);
        EXPECT_EQ(focus(), next);
    }
    // Two swipes before there was a focus and ten on the road.
    EXPECT_EQ(swipes, 12) << "each is told, also when the focus can't follow";
    // A swipe against an edge leaves no entry, and the askew one leaves a single c>e without its
    // stop at d.
    EXPECT_EQ(told, "->c c>d d>f f>e e>d d>c c>e e>d ");
}

TEST_F(SiriViewTest, AGridKeepsTheColumnAndAViewCanBeInverted) {
    view.setSelectables({file("abcde"), file("fghij"), file("kl")});
    view.isGrid = true;
    view.setSelected(thing('d'));
    view.swipeHandler(down);
    EXPECT_EQ(focus(), "i");
    view.swipeHandler(down);
    EXPECT_EQ(focus(), "l") << "the last row is short";
    // Inverted, right steps left from l to k and down climbs to f; the column is now that of k,
    // not the one the walk began with.
    view.invertedNavigation = true;
    view.swipeHandler(right);
    EXPECT_EQ(focus(), "k");
    view.swipeHandler(down);
    EXPECT_EQ(focus(), "f");
}

TEST_F(SiriViewTest, AnAskewSwipeCanBeHeldToOneDirection) {
    // The road is the focus after the askew swipe and then after a swipe up. Held horizontally, a
    // goes to b and has no row above; held vertically, it goes to c and back to a; free, it passes
    // b on its way to c, so up returns to b.
    for (const auto& [direction, road] :
         {std::pair{SiriView::STRICT_DIRECTION_HORIZONTAL_PRIOR, "bb"},
          {SiriView::STRICT_DIRECTION_VERTICAL_PRIOR, "ca"},
          {SiriView::STRICT_DIRECTION_NONE, "cb"}}) {
        view.setSelectables({file("ab"), file("cd")});
        view.setSelected(thing('a'));
        view.strictDirection = direction;
        view.swipeHandler(askew);
        const std::string first = focus();
        view.swipeHandler(up);
        EXPECT_EQ(first + focus(), road);
    }
}

TEST_F(SiriViewTest, ALockedFocusStaysOnItsThingWhereverThatGoes) {
    view.setSelectables({file("abc")});
    view.setSelected(thing('a'));
    view.lockSelection();
    view.swipeHandler(right);
    view.setSelected(thing('b'));
    view.setSelected(nullptr);
    // The lock holds the node and not its place: a moves from position 0 to 1 and, as the focus is
    // still the same thing, nothing is told.
    view.setSelectables({file("bac")});
    EXPECT_EQ(view.selection(), (ViewSelection{0, 1}));
    EXPECT_EQ(told, "->a ");
    EXPECT_EQ(swipes, 1);
    view.unlockSelection();
    view.swipeHandler(left);
    EXPECT_EQ(focus(), "b");
    // The focused b is missing from the new rows, so the focus is lost and that is told as "b>- ".
    view.setSelectables({file("ac")});
    EXPECT_EQ(told, "->a a>b b>- ");
}

TEST_F(SiriViewTest, RowsComeAndGo) {
    view.setSelectables({file("x"), file("abc")});
    // The new row is added at the end, and the 1 is its starting position: c is still found at row
    // 1, and the way down leads to d in the middle of cde.
    view.addSelectableFile(file("cde"), 1);
    view.setSelected(thing('c'));
    EXPECT_EQ(view.selection()->toString(), "[ file: 1, position: 2 ]") << "where it stood first";
    view.swipeHandler(down);
    EXPECT_EQ(focus(), "d");
    view.swipeHandler(left);
    // The focus has reached the c of the last row, but a selection is given as the first place
    // where its thing stands.
    EXPECT_EQ(view.selection(), (ViewSelection{1, 2}));

    view.removeSelectableFile(2);
    // There is no third row any more, and the call changes nothing.
    view.removeSelectableFile(2);
    EXPECT_EQ(view.numFiles(), 2u);
    view.setSelected(thing('d'));
    EXPECT_EQ(focus(), "c") << "what is gone can't be chosen";
    // With the row of x gone, the rows below move up, and the selection follows from row 1 to row
    // 0.
    view.removeSelectableFile(0);
    EXPECT_EQ(view.selection(), (ViewSelection{0, 2}));
    view.removeSelectableFile(0);
    EXPECT_EQ(focus(), "-");
}

TEST_F(SiriViewTest, AViewIsNamedAfterWhatHoldsItsThings) {
    holder.name = "buttons";
    EXPECT_EQ(view.toString(), "[SiriView: buttons]");
}

TEST_F(SiriViewTest, TheRemoteWorksTheCurrentViewAlone) {
    Stage stage{1280, 720};
    SiriController remote;
    EXPECT_FALSE(remote.initialized());
    remote.init(stage);
    EXPECT_TRUE(remote.initialized());
    std::string reachedSystem;
    const Listener system = stage.keyPressed.listen([&](const KeyEvent& event) {
        // A key that the remote has dealt with arrives here as handled and leaves no trace in
        // reachedSystem.
        if (!event.handled) reachedSystem += event.key == Key::Menu ? "menu " : "other ";
    });
    const auto press = [&](Key key) {
        stage.key(key, true);
        stage.key(key, false);
    };
    const auto pressAll = [&] {
        for (const Key key : {Key::Select, Key::PlayPause, Key::Menu, Key::Right, Key::Other})
            press(key);
    };
    pressAll();
    EXPECT_EQ(reachedSystem, "") << "during a change of screens nothing happens";

    const auto home = std::make_shared<SiriView>(holder),
               layer = std::make_shared<SiriView>(holder);
    std::string done;
    const auto note = [&](const char* word) {
        return [&done, word](const KeyEvent&) { done += word; };
    };
    // Home still hears its menu key, but the event goes on unhandled, so that the system can act
    // on it.
    home->menuButtonExits = true;
    home->onPress = note("press ");
    home->onRelease = note("release ");
    home->onClick = note("click ");
    home->onPlayPauseButtonPress = note("play ");
    home->onPlayPauseButtonRelease = note("played ");
    home->onMenuButtonPress = note("menu ");
    home->onSwipe = [&](Swipe swipe) { done += swipe.offsetX == 1 ? "right " : "? "; };
    remote.view = home;
    pressAll();
    EXPECT_EQ(done, "press release click play played menu right ");
    EXPECT_EQ(reachedSystem, "menu ") << "which leads out of the game";

    // This handler changes the current view in the middle of a key press. Home lets its menu key
    // through to the system, so the press must be judged by the view that received it.
    layer->onMenuButtonPress = [&](const KeyEvent&) { remote.view = home; };
    remote.view = layer;
    press(Key::Menu);
    EXPECT_EQ(reachedSystem, "menu ") << "the layer's key is no longer Home's";
    EXPECT_EQ(remote.view.lock(), home);

    // Without the remote the keys pass by unhandled, where before init's view was set they were
    // swallowed.
    remote.reset();
    press(Key::Select);
    EXPECT_EQ(reachedSystem, "menu other ");
    EXPECT_FALSE(remote.initialized() || remote.view.lock());
}
