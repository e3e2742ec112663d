// What it costs to draw a frame of the game, measured against drawing the very same triangles with
// the graphics library alone.
#include "Measure.h"
#include "device/Canvas.h"
#include "stage/Painter.h"
#include "stage/Picture.h"

#include <SDL.h>
#include <dlfcn.h>

#include <cstdio>

namespace {

// One go of triangles, as the library was given it.
struct Batch {
    SDL_Texture* texture;
    std::vector<SDL_Vertex> corners;
    std::vector<int> indices;
};

std::vector<Batch>* recorded = nullptr; // where goes are noted, while they are

template <class Value>
Value at(const Value* first, int stride, int index) {
    return *reinterpret_cast<const Value*>(reinterpret_cast<const char*>(first) + stride * index);
}

} // namespace

// Takes the place of the library's function, to see what the canvas hands to it.
extern "C" int SDL_RenderGeometryRaw(SDL_Renderer* renderer, SDL_Texture* texture, const float* xy,
                                     int xyStride, const SDL_Color* colour, int colourStride,
                                     const float* uv, int uvStride, int corners,
                                     const void* indices, int indexCount, int indexSize) {
    static const auto draw =
        reinterpret_cast<decltype(&SDL_RenderGeometryRaw)>(dlsym(RTLD_NEXT, __func__));
    if (recorded) {
        const auto* first = static_cast<const int*>(indices);
        Batch batch{texture, {}, {first, first + indexCount}};
        for (int i = 0; i < corners; ++i) {
            const auto point = [i](const float* values, int stride) {
                return SDL_FPoint{at(values, stride, i), at(values + 1, stride, i)};
            };
            batch.corners.push_back(
                {point(xy, xyStride), at(colour, colourStride, i), point(uv, uvStride)});
        }
        recorded->push_back(std::move(batch));
    }
    return draw(renderer, texture, xy, xyStride, colour, colourStride, uv, uvStride, corners,
                indices, indexCount, indexSize);
}

namespace {

constexpr int width = 1280, height = 720;

// A disc on transparent ground, as large as a figure of the game.
std::shared_ptr<const Image> disc() {
    const int size = 60 + roll(140), radius = size / 2;
    const std::uint8_t colour[] = {std::uint8_t(roll(256)), std::uint8_t(roll(256)), 90, 255};
    std::vector<std::uint8_t> pixels(std::size_t(4 * size * size));
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
            if ((x - radius) * (x - radius) + (y - radius) * (y - radius) < radius * radius)
                std::copy_n(colour, 4, &pixels[std::size_t(4 * (y * size + x))]);
    const Rect place{double(-radius), double(-radius), double(size), double(size)};
    return std::make_shared<Image>(size, size, Bytes(std::move(pixels)), place);
}

// Four panels with a ground and fourteen figures each, which hold one another by twos.
std::shared_ptr<Node> scene() {
    const auto root = std::make_shared<Node>();
    for (int panel = 0; panel < 4; ++panel) {
        const auto stage = std::make_shared<Node>();
        stage->x = width / 4 * panel;
        const Rect all{0, 0, width / 4 - 10, height};
        stage->add(std::make_shared<Picture>(Image::plain({250, 230, 180, 255}, all)));
        for (int pair = 0; pair < 7; ++pair) {
            const auto body = std::make_shared<Picture>(disc());
            body->x = roll(width / 4);
            body->y = roll(height);
            body->rotation = roll(360);
            const auto arm = std::make_shared<Picture>(disc());
            arm->x = 30;
            arm->scaleX = arm->scaleY = 0.5;
            arm->alpha = 0.9;
            body->add(arm);
            stage->add(body);
        }
        root->add(stage);
    }
    return root;
}

} // namespace

int main() {
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    SDL_Window* const window =
        SDL_CreateWindow("DrawBench", 0, 0, width, height, SDL_WINDOW_HIDDEN);
    const std::shared_ptr<SDL_Renderer> renderer(SDL_CreateRenderer(window, -1, 0),
                                                 SDL_DestroyRenderer);
    Canvas canvas(renderer);
    const auto root = scene();
    const auto game = [&] { Painter(canvas).draw(*root, {}); };

    std::vector<Batch> batches;
    recorded = &batches;
    game();
    recorded = nullptr;
    const auto bare = [&] {
        for (const Batch& batch : batches)
            SDL_RenderGeometry(renderer.get(), batch.texture, batch.corners.data(),
                               int(batch.corners.size()), batch.indices.data(),
                               int(batch.indices.size()));
    };

    // The processor's part of a frame: what the graphics card does afterwards is the same for both.
    const auto cost = [&](const std::function<void()>& draw) {
        const double spent = milliseconds([&] {
            draw();
            SDL_RenderFlush(renderer.get());
        });
        SDL_RenderPresent(renderer.get());
        return spent;
    };

    const auto [whole, least] = shortest(
        500, [&] { return cost(game); }, [&] { return cost(bare); });
    std::printf("%.2f times the cost of the bare triangles (%.3f ms, %.3f ms)\n", whole / least,
                whole, least);
}
