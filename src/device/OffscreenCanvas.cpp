#include "device/OffscreenCanvas.h"

#include "data/DataError.h"

#include <SDL.h>
#include <SDL_image.h>

#include <stdexcept>

OffscreenCanvas::OffscreenCanvas(int width, int height)
    : surface(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32),
              SDL_FreeSurface)
    , renderer(SDL_CreateSoftwareRenderer(surface.get()), SDL_DestroyRenderer)
    , drawing(renderer) {
    if (!renderer) throw std::runtime_error(std::string("Can't draw: ") + SDL_GetError());
    drawing.clear({0, 0, 0, 255});
}

Bytes OffscreenCanvas::pixels() const {
    SDL_RenderFlush(renderer.get()); // the last triangles may still be waiting
    const auto* first = static_cast<const std::uint8_t*>(surface->pixels);
    return Bytes({first, first + surface->pitch * surface->h});
}

void OffscreenCanvas::save(const std::filesystem::path& path) const {
    savePicture(path, surface->w, surface->h, pixels());
}

void savePicture(const std::filesystem::path& path, int width, int height, const Bytes& pixels) {
    const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> picture(
        SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint8_t*>(pixels.data()), width, height,
                                           32, 4 * width, SDL_PIXELFORMAT_RGBA32),
        SDL_FreeSurface);
    if (!picture || IMG_SavePNG(picture.get(), path.c_str()) != 0)
        throw DataError("Can't write " + path.string() + ": " + SDL_GetError());
}
