/*
 * Throws a layer to random places around 0, 0 while a tween eases both reaches down to 0, so a
 * layer that belongs elsewhere would lose its place.
 */
#include "utils/Shake.h"

Shake::Shake(Tweens& tweens, std::mt19937& random)
    : tweens(tweens)
    , random(random) {}

Shake::~Shake() {
    if (shakeTween) shakeTween->kill();
}

void Shake::start(NodeRef shaken, double seconds, double reachX, double reachY) {
    if (shakeTween) shakeTween->kill();
    layer = std::move(shaken);
    across = {reachX, chance() < 0.5};
    upright = {reachY, chance() < 0.5};
    const auto tremble = [this] {
        layer->x = next(across);
        layer->y = next(upright);
    };
    shakeTween = tweens.move({{property(across.reach), 0}, {property(upright.reach), 0}}, seconds,
                             {.ease = cubicOut, .onUpdate = tremble});
}

double Shake::next(Way& way) {
    // At least half of the reach: 5 to 10 units when it is 10.
    const double distance = way.reach * (1 + chance()) / 2;
    const double place = way.negative ? -distance : distance;
    // Three times in four the side changes.
    if (chance() < 0.75) way.negative = !way.negative;
    return place;
}

void Shake::stop() {
    if (shakeTween) shakeTween->kill();
    if (layer) layer->x = layer->y = 0;
}

double Shake::chance() {
    return std::uniform_real_distribution()(random);
}
