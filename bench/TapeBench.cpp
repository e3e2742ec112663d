// What the tape effect costs: a torn frame of the game, with new bands in it, measured against the
// same frame whole. Without any graphics hardware, as on the slowest machine that plays the game.
#include "device/Paper.h"
#include "display/PlayheadRewindEffect.h"
#include "stage/Picture.h"
#include "stage/Stage.h"

#include <algorithm>
#include <chrono>
#include <cstdio>

namespace {

constexpr int width = 1280, height = 720;

// A figure with soft edges, so that it has to be blended.
std::shared_ptr<const Image> figure(int size) {
    std::vector<std::uint8_t> pixels;
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const int alpha = 4 * std::min({x, y, size - x, size - y});
            for (const int value : {200, 255 * x / size, 90, std::min(alpha, 255)})
                pixels.push_back(static_cast<std::uint8_t>(value));
        }
    return std::make_shared<Image>(size, size, Bytes(std::move(pixels)),
                                   Rect{0, 0, double(size), double(size)});
}

// A level's picture: grounds from edge to edge and some forty figures.
NodeRef scene() {
    const auto picture = std::make_shared<Node>();
    for (int panel = 0; panel < 4; ++panel) {
        const Rect ground{panel * width / 4.0, 0, width / 4.0, height};
        picture->add(std::make_shared<Picture>(Image::plain({190, 230, 245}, ground)));
        for (int i = 0; i < 10; ++i) {
            const auto part = std::make_shared<Picture>(figure(60 + 12 * i));
            part->x = ground.x + 37 * i % 200;
            part->y = 151 * i % 600;
            part->rotation = 9 * i;
            picture->add(part);
        }
    }
    return picture;
}

double milliseconds(const Stage& stage, Canvas& canvas, Texture& elsewhere) {
    const auto start = std::chrono::steady_clock::now();
    stage.draw(canvas);
    canvas.drawOn(&elsewhere); // which waits until everything is drawn
    const auto passed = std::chrono::steady_clock::now() - start;
    canvas.drawOn(nullptr);
    return std::chrono::duration<double, std::milli>(passed).count();
}

} // namespace

int main() {
    Stage stage(width, height);
    Paper paper(width, height);
    const auto elsewhere = paper.canvas().target(1, 1);
    std::mt19937 random;
    const NodeRef picture = scene();
    const PlayheadRewindEffect::Settings settings{
        0.5, {0, 23, width, height - 45}, height / 12.0, height / 2.0};
    const auto effect = std::make_shared<PlayheadRewindEffect>(picture, settings, random);
    stage.root().add(picture);
    stage.root().add(effect);

    // Turn by turn, so that whatever else the machine does meanwhile weighs on both alike.
    std::vector<double> whole, torn;
    for (int round = 0; round < 300; ++round) {
        effect->clear();
        whole.push_back(milliseconds(stage, paper.canvas(), *elsewhere));
        effect->tick();
        torn.push_back(milliseconds(stage, paper.canvas(), *elsewhere));
    }
    const auto middle = [](std::vector<double>& times) {
        std::nth_element(times.begin(), times.begin() + times.size() / 2, times.end());
        return times[times.size() / 2];
    };
    std::printf("%.3f times the cost of the whole frame (%.3f ms, %.3f ms)\n",
                middle(torn) / middle(whole), middle(torn), middle(whole));
}
