// A Canvas draws textured triangles, on the screen or on a texture. It is the only way in which
// anything of the game becomes visible.
#pragma once

#include "data/Bytes.h"

#include <cstdint>
#include <memory>
#include <span>

struct SDL_Renderer;
struct SDL_Texture;

struct Colour {
    std::uint8_t red = 255, green = 255, blue = 255, alpha = 255;

    bool operator==(const Colour&) const = default;
};

// A corner of a triangle: its place in pixels, its colour, and its place on the texture from 0
// to 1. The texture's colours are multiplied by the corner's.
struct Vertex {
    float x = 0, y = 0;
    Colour colour;
    float u = 0, v = 0;
};

enum class Blend { Over, Add, Replace };

class Canvas;

// A picture that a canvas can draw. Once its canvas is gone, nothing can be done with it any more
// but to let it go.
class Texture {
public:
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    int width() const { return columns; }
    int height() const { return rows; }
    bool belongsTo(const Canvas& canvas) const;

private:
    friend class Canvas;
    Texture(const std::shared_ptr<SDL_Renderer>& renderer, int access, int width, int height);

    std::weak_ptr<SDL_Renderer> renderer;
    int columns, rows;
    SDL_Texture* handle;
};

class Canvas {
public:
    explicit Canvas(std::shared_ptr<SDL_Renderer> renderer);

    // A texture of the given pixels: red, green, blue and alpha, rows from the top, not
    // premultiplied.
    std::unique_ptr<Texture> texture(int width, int height, const Bytes& pixels);

    // A texture that can be drawn on. Clear it first, with an opaque colour: on a transparent
    // ground the rims of pictures turn dark.
    std::unique_ptr<Texture> target(int width, int height);

    // What follows is drawn on the target; a null pointer stands for the screen.
    void drawOn(Texture* target);

    void clear(Colour colour);

    // Every three indices are a triangle. Without a texture the corners' colours are all there is.
    void triangles(const Texture* texture, std::span<const Vertex> corners,
                   std::span<const int> indices, Blend blend = Blend::Over);

private:
    friend class Texture;
    void draw(SDL_Texture* texture, std::span<const Vertex> corners, std::span<const int> indices);
    double longestSide(const Texture& texture) const;
    float scale() const; // pixels of the screen for one of the picture

    std::shared_ptr<SDL_Renderer> renderer;
    bool software;
};
