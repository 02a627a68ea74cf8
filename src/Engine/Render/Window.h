#pragma once
// The window in which the game is played, upright like a phone. It brings fingers, mouse and keys to the interface.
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
    void Draw() { renderer->Draw(); }
    void SavePicture(const std::string& file) { renderer->SavePicture(file); }

    Event<bool> OnBackground;         // the player turned to something else, or came back
    Event<const std::string&> OnLink; // a message or a page opened the game with this address

private:
    void TakeSize();
    void TakeKey(int key, bool withControl);
    int FingerOf(int64_t id, bool isDown);

    SDL_Window* window = nullptr;
    std::unique_ptr<Renderer> renderer;
    std::vector<int64_t> fingers; // those that are down; their places are their numbers
    float density = 1;            // pixels for each point of the window
    bool typing = true;
};

} // namespace Engine
