#pragma once
// Background blur behind popups.
// An interface area whose material has the shader "Blur" requests it: everything drawn before that area is captured
// once, blurred, and reused for as long as the area exists.
//
//     _Number    identifies the area; another number captures a new picture
//     _Strength  0 to 1: opacity of the blurred picture; at 1 nothing behind it is drawn any more

#include "Engine/UI/DrawList.h"

struct SDL_Renderer;
struct SDL_Texture;

namespace Engine {

class BackgroundBlur {
public:
    // The number of items behind the topmost blurred area; 0 when there is none.
    static size_t Find(const DrawList& list);
    void Update(const DrawList& list); // reads the properties of this area
    bool HidesAll() const { return texture && strength >= 1; }
    // `drawBehind` is called only when no picture has been captured yet.
    void Draw(SDL_Renderer* target, Vector2 screen, const std::function<void()>& drawBehind);
    void Forget(); // frees the texture; call it before the renderer is destroyed

private:
    void Capture(SDL_Renderer* target, Vector2 screen, const std::function<void()>& drawBehind);

    SDL_Texture* texture = nullptr;
    float number = 0, strength = 0;
};

} // namespace Engine
