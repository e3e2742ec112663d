// An OffscreenCanvas is a picture to draw on without any screen: for tests, and for pictures that
// end in a file.
#pragma once

#include "device/Canvas.h"

#include <filesystem>

struct SDL_Surface;

class OffscreenCanvas {
public:
    // All black at first, as a screen is.
    OffscreenCanvas(int width, int height);

    Canvas& canvas() { return drawing; }
    Bytes pixels() const;                               // four bytes each, as a canvas takes them
    void save(const std::filesystem::path& path) const; // as PNG

private:
    std::shared_ptr<SDL_Surface> surface;
    std::shared_ptr<SDL_Renderer> renderer;
    Canvas drawing;
};

// Writes pixels as a PNG file, four bytes each as a canvas takes them. Throws a DataError when the
// file can't be written.
void savePicture(const std::filesystem::path& path, int width, int height, const Bytes& pixels);
