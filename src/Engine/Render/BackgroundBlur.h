#pragma once
// What lies behind a popup, out of focus. An area of the interface whose material has the shader "Blur" asks for it:
// all that is drawn before it is taken once, blurred, and kept for as long as that area is there.
//
//     _Number    tells one area from the next
//     _Strength  0 to 1: how far the blurred picture has come in; at 1 nothing behind it is drawn any more

#include "Engine/UI/DrawList.h"

struct SDL_Renderer;
struct SDL_Texture;

namespace Engine {

class BackgroundBlur {
public:
    // How many items lie behind the newest one of the list; 0 when there is none.
    size_t Find(const DrawList& list);
    bool HidesAll() const { return texture && strength >= 1; }
    // `drawBehind` is called only if the picture is not there yet.
    void Draw(SDL_Renderer* target, Vector2 screen, const std::function<void()>& drawBehind);
    void Forget(); // before the renderer goes

private:
    void Take(SDL_Renderer* target, Vector2 screen, const std::function<void()>& drawBehind);

    SDL_Texture* texture = nullptr;
    float number = 0, strength = 0;
};

} // namespace Engine
