// What it costs to draw the frames of a busy level, measured against drawing the very same
// triangles with the graphics library alone. Takes another level when it is given its name.
#include "Measure.h"
#include "rehearsal/Rehearsal.h"

#include <SDL.h>
#include <dlfcn.h>

#include <cstdio>

namespace {

// A window that nobody sees.
struct Screen {
    // The processor's part of a picture, in milliseconds: what a graphics card does afterwards is
    // not the game's doing.
    double cost(const std::function<void()>& draw) const {
        const double spent = milliseconds([&] {
            draw();
            SDL_RenderFlush(renderer.get());
        });
        SDL_RenderPresent(renderer.get());
        return spent;
    }

    const std::shared_ptr<SDL_Renderer> renderer{
        SDL_CreateRenderer(SDL_CreateWindow("Bench", 0, 0, 1280, 720, SDL_WINDOW_HIDDEN), -1, 0),
        SDL_DestroyRenderer};
    Canvas canvas{renderer};
};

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

int main(int count, char** words) {
    const char* const level = count > 1 ? words[1] : "cinema";
    constexpr int frames = 60;
    Screen screen;
    Rehearsal rehearsal;
    rehearsal.beginInLevel(level);
    rehearsal.wait(1); // until it is bright

    std::vector<Batch> batches;
    const auto game = [&] { rehearsal.stage.draw(screen.canvas); };
    const auto bare = [&] {
        for (const Batch& batch : batches)
            SDL_RenderGeometry(screen.renderer.get(), batch.texture, batch.corners.data(),
                               int(batch.corners.size()), batch.indices.data(),
                               int(batch.indices.size()));
    };

    double whole = 0, least = 0;
    for (int frame = 0; frame < frames; ++frame) {
        rehearsal.wait(1 / rehearsal.stage.frameRate);
        batches.clear();
        recorded = &batches;
        screen.cost(game);
        recorded = nullptr;
        const auto [ours, theirs] = shortest(
            10, [&] { return screen.cost(game); }, [&] { return screen.cost(bare); });
        whole += ours;
        least += theirs;
    }
    std::printf("Drawing %d frames of the intro of %s costs %.2f times their bare triangles "
                "(%.3f ms against %.3f ms for each; the goal is 1.2)\n",
                frames, level, whole / least, whole / frames, least / frames);
}
