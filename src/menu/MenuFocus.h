// The MenuFocus leads a remote control over the level map: two buttons stand in a row above the
// levels, and once both endings are open, the second one lies below the first.
#pragma once

#include "menu/MenuLevels.h"

class MenuFocus {
public:
    MenuFocus(const GameShell& shell, const MenuLevels& levels, SiriView::File buttons);

    const std::shared_ptr<SiriView> siriView;

    // Takes in what the player has reached. The level of that index gets the focus; when the story
    // has had an ending, only if it had it before, and else the ending does.
    void refresh(int index);

private:
    void focusAtOnce(const NodeRef& level);
    void siriSelectionChanged(const NodeRef& selected, const NodeRef& unselected);
    void siriClickHandler() const;
    void showFocus(const NodeRef& node, bool focused) const;
    bool isLevel(const NodeRef& node) const;

    const GameShell& shell;
    const MenuLevels& levels;
    const SiriView::File buttons;

    // The last level and the second ending, when both endings are open. They are a third file for
    // as long as an ending has the focus.
    SiriView::File siriSelectablesFinalsAddedFiles;
};
