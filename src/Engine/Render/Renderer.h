#pragma once
// Draws a frame: the world through its cameras, then the interface. In a window the graphics card does it; without one
// SDL's software renderer draws the same frame into memory, which needs no display.
//
//     Renderer renderer({1080, 1920});
//     renderer.Draw();
//     renderer.SavePicture("shot.png");

#include "Engine/Render/Painter.h"

struct SDL_Window;

namespace Engine {

class Renderer {
public:
    // `samples` × `samples` supersampling (anti-aliasing)
    explicit Renderer(Vector2 size, int samples = 2);
    explicit Renderer(SDL_Window& window);
    ~Renderer();

    Vector2 Size() const; // in pixels
    void Draw();
    // False while an older interface stays on the screen, because pictures of the current one are being rasterised.
    bool IsInterfaceComplete() const;
    void PaintAnew(); // after the graphics card has lost all textures
    // Draws the current frame again, with every picture at its final resolution.
    Pixels TakePicture();
    void SavePicture(const std::string& file); // as .png; throws Error

private:
    struct State;
    std::unique_ptr<State> state;
};

// Call it once, before the first scene: installs fonts and picture sizes for the interface, and registers this module's
// components for text files.
void RegisterRender();

} // namespace Engine
