/*
 * Arranges the open levels and the buttons into files for the remote control, and lets the look of
 * the map follow the focus. Each change of selection shrinks the old node, grows the new one and,
 * for a level, glides the strip to it. Presses are passed on as clicks of the node, so they run
 * the same handlers as a tap. The levels must be laid out before refresh() puts the focus on one.
 */
#include "menu/MenuFocus.h"

#include "input/FocusLook.h"

#include <algorithm>

namespace {

constexpr double buttonScale = 1.1, levelScale = 0.75;
constexpr double growing = 0.7, colouring = 0.5, gliding = 0.5; // seconds
// Follows the buttons, file 0, and the row of levels, file 1.
constexpr std::size_t forkFile = 2;

} // namespace

MenuFocus::MenuFocus(const GameShell& shell, const MenuLevels& levels, SiriView::File buttons)
    : siriView(std::make_shared<SiriView>(*levels.strip))
    , shell(shell)
    , levels(levels)
    , buttons(std::move(buttons)) {
    siriView->onSelectionChanged = [this](const NodeRef& selected, const NodeRef& unselected) {
        siriSelectionChanged(selected, unselected);
    };
    siriView->onPress = [this](const KeyEvent&) { siriClickHandler(); };
}

void MenuFocus::refresh(int index) {
    SiriView::File row, endings;
    for (int open = 0; open < levels.count(); ++open)
        if (levels.isOpen(open))
            (levels.isEnding(open) ? endings : row).push_back(levels.clips()[open]);
    siriSelectablesFinalsAddedFiles.clear();
    // Taken before the first ending joins the row, while row.back() is still the last ordinary
    // level. With levels 0 to 9 and endings 10 and 11, the row becomes 0 to 10 and the fork 9 and
    // 11.
    if (endings.size() > 1) siriSelectablesFinalsAddedFiles = {row.back(), endings.back()};
    if (!endings.empty()) row.push_back(endings.front());

    siriView->setSelectables({buttons, std::move(row)}, {0, std::size_t(index)});
    const NodeRef level = levels.clips()[index];
    focusAtOnce(endings.empty() || siriView->selected() == level ? level : endings.front());
}

// The levels have been laid out anew, so one that kept the focus has to get it again.
void MenuFocus::focusAtOnce(const NodeRef& level) {
    // Without letting go first, selecting the same level again would be no change and have no
    // effect on its look.
    siriView->setSelected(nullptr);
    siriView->setSelected(level);
    level->scaleX = level->scaleY = 1;
    if (const NodeRef color = level->child("color")) color->alpha = 1;
}

void MenuFocus::siriSelectionChanged(const NodeRef& selected, const NodeRef& unselected) {
    if (unselected) showFocus(unselected, false);
    if (!selected) return;
    showFocus(selected, true);
    if (!isLevel(selected)) return;
    shell.stage.tweens.move(property(levels.strip, &Node::x), -selected->x, gliding,
                            {.ease = exponentialOut});

    const auto index = std::ranges::find(levels.clips(), selected) - levels.clips().begin();
    // The fork is there only while an ending has the focus. Going from one ending to the other
    // finds three files, so it isn't added twice.
    if (!levels.isEnding(index))
        siriView->removeSelectableFile(forkFile);
    else if (siriView->numFiles() == forkFile)
        siriView->addSelectableFile(siriSelectablesFinalsAddedFiles, 1);
}

void MenuFocus::siriClickHandler() const {
    if (const NodeRef node = siriView->selected()) node->clicked({});
}

bool MenuFocus::isLevel(const NodeRef& node) const {
    return levels.strip->holds(*node);
}

void MenuFocus::showFocus(const NodeRef& node, bool focused) const {
    Tweens& tweens = shell.stage.tweens;
    if (!isLevel(node))
        return ::showFocus(node, focused, focused ? buttonScale : 1, growing, tweens);

    const NodeRef color = node->child("color");
    const double alpha = color ? color->alpha : 0; // which another frame sets anew
    ::showFocus(node, focused, focused ? 1 : levelScale, growing, tweens);
    // Frame 2 is that of an open level, and refresh() lets no others be selected.
    if (!focused) std::static_pointer_cast<Clip>(node)->gotoAndStop(2);
    if (!color) return;
    // Put back so that the colour fades from where it was instead of jumping.
    color->alpha = alpha;
    tweens.move(property(color, &Node::alpha), focused, colouring, {.ease = linear});
}
