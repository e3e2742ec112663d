// A Screen is a window that nobody sees, drawn in as the game draws in its own.
#pragma once

#include "Measure.h"
#include "device/Canvas.h"

#include <SDL.h>

class Screen {
public:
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
