#pragma once
// The game's window, upright like a phone. It passes touches, mouse and keys to the interface.
//
//     Window window("Wayfar");
//     while (window.Update()) {
//         …                       // the frame
//         window.Draw();
//     }

#include "Engine/Async/Event.h"
#include "Engine/Render/Renderer.h"

namespace Engine {

class Window {
public:
    explicit Window(const std::string& title); // throws Error when there is no display
    ~Window();
    Window(const Window&) = delete;

    bool Update(); // false when the player has closed it
    void Draw();
    void SavePicture(const std::string& file) { renderer->SavePicture(file); }

    Event<bool> OnBackground;         // true: the app went to the background; false: it is back
    Event<const std::string&> OnLink; // a deep link opened the app, or arrived while it runs

private:
    void TakeSize();
    void TakeKey(int key, bool withControl);
    int FingerOf(int64_t id, bool isDown);

    SDL_Window* window = nullptr;
    std::unique_ptr<Renderer> renderer;
    std::vector<int64_t> fingers; // ids of the fingers that are down; the index is the interface's finger number
    float density = 1;            // pixels per window point
    bool typing = true;
};

} // namespace Engine
