#include "device/Canvas.h"

#include "device/TriangleCutter.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <string>
#include <vector>

namespace {

constexpr auto pixelFormat = SDL_PIXELFORMAT_RGBA32;
constexpr int pixelSize = 4;

SDL_BlendMode modeOf(Blend blend) {
    switch (blend) {
    case Blend::Over:
        return SDL_BLENDMODE_BLEND;
    case Blend::Add:
        return SDL_BLENDMODE_ADD;
    case Blend::Replace:
        return SDL_BLENDMODE_NONE;
    }
    return SDL_BLENDMODE_BLEND;
}

// The software renderer leaves off the fractions of places and sizes, which would open gaps between
// pictures. So every corner gets onto the nearest pixel, and a little farther, above all at the far
// ends of the texture: what is lost in counting must not cost a pixel.
std::vector<Vertex> onPixels(std::span<const Vertex> corners, float scale) {
    const auto settle = [&](float& place, float along) {
        const float pixel = std::round(place * scale);
        place = (pixel + std::copysign(0.25f, pixel) + along / 4) / scale;
    };
    std::vector<Vertex> settled(corners.begin(), corners.end());
    for (Vertex& corner : settled) {
        settle(corner.x, corner.u);
        settle(corner.y, corner.v);
    }
    return settled;
}

} // namespace

Texture::Texture(const std::shared_ptr<SDL_Renderer>& renderer, int access, int width, int height)
    : renderer(renderer)
    , columns(width)
    , rows(height)
    , handle(SDL_CreateTexture(renderer.get(), pixelFormat, access, width, height)) {
    if (!handle) throw std::runtime_error(std::string("Can't make a texture: ") + SDL_GetError());
    SDL_SetTextureScaleMode(handle, SDL_ScaleModeLinear);
}

// A renderer takes its textures with it when it goes.
Texture::~Texture() {
    if (!renderer.expired()) SDL_DestroyTexture(handle);
}

bool Texture::belongsTo(const Canvas& canvas) const {
    return renderer.lock() == canvas.renderer;
}

Canvas::Canvas(std::shared_ptr<SDL_Renderer> renderer)
    : renderer(std::move(renderer)) {
    SDL_RendererInfo info{};
    SDL_GetRendererInfo(this->renderer.get(), &info);
    software = info.flags & SDL_RENDERER_SOFTWARE;
}

std::unique_ptr<Texture> Canvas::texture(int width, int height, const Bytes& pixels) {
    if (pixels.size() != std::size_t{pixelSize} * width * height)
        throw std::runtime_error("A texture's pixels don't fit its size");
    std::unique_ptr<Texture> made(new Texture(renderer, SDL_TEXTUREACCESS_STATIC, width, height));
    SDL_UpdateTexture(made->handle, nullptr, pixels.data(), width * pixelSize);
    return made;
}

std::unique_ptr<Texture> Canvas::target(int width, int height) {
    return std::unique_ptr<Texture>(new Texture(renderer, SDL_TEXTUREACCESS_TARGET, width, height));
}

void Canvas::drawOn(Texture* target) {
    SDL_SetRenderTarget(renderer.get(), target ? target->handle : nullptr);
}

// Filling keeps to the picture, where clearing would also colour the bands beside it.
void Canvas::clear(Colour colour) {
    SDL_SetRenderDrawBlendMode(renderer.get(), SDL_BLENDMODE_NONE);
    SDL_SetRenderDrawColor(renderer.get(), colour.red, colour.green, colour.blue, colour.alpha);
    SDL_RenderFillRect(renderer.get(), nullptr);
}

void Canvas::triangles(const Texture* texture, std::span<const Vertex> corners,
                       std::span<const int> indices, Blend blend) {
    if (!texture) {
        SDL_SetRenderDrawBlendMode(renderer.get(), modeOf(blend));
        return draw(nullptr, corners, indices);
    }
    SDL_SetTextureBlendMode(texture->handle, modeOf(blend));
    if (!software) return draw(texture->handle, corners, indices);
    const TriangleCutter cut(onPixels(corners, scale()), indices, longestSide(*texture));
    draw(texture->handle, cut.corners(), cut.indices());
}

void Canvas::draw(SDL_Texture* texture, std::span<const Vertex> corners,
                  std::span<const int> indices) {
    if (indices.empty()) return;
    constexpr int stride = sizeof(Vertex);
    const Vertex& first = corners.front();
    SDL_RenderGeometryRaw(renderer.get(), texture, &first.x, stride,
                          reinterpret_cast<const SDL_Color*>(&first.colour), stride, &first.u,
                          stride, corners.size(), indices.data(), indices.size(), sizeof(int));
}

// The software renderer multiplies four times the square of a side with a place on the texture, in
// 32 bits. Here a side is measured in the picture's pixels, there in the screen's.
double Canvas::longestSide(const Texture& texture) const {
    return std::sqrt(std::ldexp(1, 28) / std::max(texture.width(), texture.height())) / scale();
}

float Canvas::scale() const {
    float size;
    SDL_RenderGetScale(renderer.get(), &size, nullptr);
    return size;
}
