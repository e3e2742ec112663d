/*
 * Builds a view with a single row from the holder's named children and gives it two handlers. A
 * press becomes a click on the selected button; a change of selection shows the focus on the new
 * button and takes it from the old one, with scale 1.
 */
#include "screen/ButtonRow.h"

#include "input/FocusLook.h"

std::shared_ptr<SiriView> makeButtonRow(const GameShell& shell, const Node& holder,
                                        const std::vector<std::string>& names, double scaleUp,
                                        double seconds) {
    SiriView::File row;
    for (const std::string& name : names) {
        const NodeRef button = holder.child(name);
        if (!button) continue;
        if (const NodeRef shine = button->child("mc_selected")) shine->visible = false;
        row.push_back(button);
    }
    const auto view = std::make_shared<SiriView>(holder, SiriView::Files{row});
    // Captures a plain pointer, since a shared one would make the view own itself and never be
    // freed.
    view->onPress = [view = view.get()](const KeyEvent&) {
        if (const NodeRef button = view->selected()) button->clicked({});
    };
    view->onSelectionChanged = [&tweens = shell.stage.tweens, scaleUp,
                                seconds](const NodeRef& selected, const NodeRef& unselected) {
        if (selected) showFocus(selected, true, scaleUp, seconds, tweens);
        if (unselected) showFocus(unselected, false, 1, seconds, tweens);
    };
    return view;
}
