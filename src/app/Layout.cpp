/*
 * Scales the content to the stage's height, places it across the width, and makes overlays that
 * cover the whole stage.
 */
#include "app/Layout.h"

#include "device/Log.h"
#include "stage/Picture.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double widestSide = 250; // of what shows beside the content's space, in its units

} // namespace

Layout::Layout(Stage& stage, bool android)
    : picture(std::make_shared<Node>())
    , container(std::make_shared<Node>())
    , extraCollectedPopupContainer(std::make_shared<Node>())
    , stage(stage) {
    if (android)
        debugLog("The screen is " + std::to_string(std::lround(stage.height)) +
                 " pixels high and " + std::to_string(std::lround(stage.width)) +
                 " wide, and so is the stage");
    const double scale = stage.height / baseHeight;
    const double middle = (stage.width - baseWidth * scale) / 2;
    // On a stage of 2400 by 1080 the scale is 0.84375 and middle is 241.5; Android takes the
    // smaller 210.9 and rounds it down to 210. Where the stage is narrower than the content,
    // middle is negative and both sides are cut.
    const double x = android ? std::floor(std::min(widestSide * scale, middle)) : middle;
    for (const NodeRef& layer : {container, extraCollectedPopupContainer}) {
        layer->scaleX = layer->scaleY = scale;
        layer->x = x;
    }
    picture->add(container);

    const double right = std::floor(x + (baseWidth + widestSide) * scale);
    // On that same stage right is 2337, so black covers the last 63 pixels and 10 beyond the edge.
    if (android && right <= stage.width)
        picture->add(std::make_shared<Picture>(
            Image::plain({0, 0, 0, 255}, {right, 0, stage.width - right + 10, stage.height})));
    stage.root().add(picture);
}

NodeRef Layout::overlay(std::string_view symbol) const {
    NodeRef overlay = stage.classes.make(symbol);
    // An unknown symbol gives an empty node, so callers get no null.
    if (!overlay) overlay = std::make_shared<Node>();
    overlay->name = symbol;
    // Two units to spare on each side make up for the rounding.
    overlay->setWidth(std::ceil(stage.width / container->scaleX) + 4);
    overlay->setHeight(baseHeight);
    overlay->x = std::floor(-container->x / container->scaleX) - 2;
    return overlay;
}
