#include "home/TouchButton.h"

Listener touchButton(const Node& holder, std::string_view name, double scaleUp,
                     std::function<void()> press) {
    const NodeRef button = holder.child(name);
    if (!button || button->children().empty()) return {};
    const NodeRef picture = button->children().front();
    const auto scale = [&picture](Signal<const PointerEvent&>& signal, double size) {
        return signal.listen(
            [picture, size](const PointerEvent&) { picture->scaleX = picture->scaleY = size; });
    };
    return std::make_shared<std::vector<Listener>>(std::vector<Listener>{
        scale(button->pressed, scaleUp), scale(button->released, 1), scale(button->left, 1),
        button->clicked.listen([press = std::move(press)](const PointerEvent&) { press(); })});
}
