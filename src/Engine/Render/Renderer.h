#pragma once
// Draws a frame: the world through its cameras, and the interface over it. In a window it does so on the graphics card;
// without one the same frame becomes pixels in memory, which needs no display.
//
//     Renderer renderer({1080, 1920});
//     renderer.Draw();
//     renderer.SavePicture("shot.png");

#include "Engine/Render/Painter.h"

struct SDL_Window;

namespace Engine {

class Renderer {
public:
    // Each pixel is the mean of `samples` times `samples` places in it, or what is turned would look torn.
    explicit Renderer(Vector2 size, int samples = 2);
    explicit Renderer(SDL_Window& window);
    ~Renderer();

    Vector2 Size() const; // in pixels
    void Draw();
    void PaintAnew(); // the graphics card has lost all pictures
    // The frame as it is now, drawn once more.
    Pixels TakePicture();
    void SavePicture(const std::string& file); // as .png; throws Error

private:
    struct State;
    std::unique_ptr<State> state;
};

// Once, before the first scene: real fonts and the sizes of pictures for the interface, and the names of this module's
// components for text files.
void RegisterRender();

} // namespace Engine
