/*
 * Draws a blurred picture over everything behind a popup. Update reads the strength and number of
 * the topmost area, and drops the texture when there is no area or the number has changed. Draw
 * then captures only if no texture is left, so later changes behind the popup don't show. The
 * scene is drawn at about a quarter of the screen's size, read back, blurred on the CPU and
 * uploaded; linear filtering stretches it over the screen.
 */
#include "Engine/Render/BackgroundBlur.h"

#include "Engine/Render/Painter.h"

#include <SDL2/SDL_render.h>

namespace Engine {

namespace {

constexpr int Shrink = 4, Radius = 4, Rounds = 2;

// Box blur along one row or column.
void BlurLine(uint32_t* line, int count, int step) {
    // A copy of the line, since the loop overwrites pixels that later sums still need.
    static std::vector<uint32_t> before;
    before.resize(static_cast<size_t>(count));
    for (int i = 0; i < count; ++i) before[i] = line[static_cast<ptrdiff_t>(i) * step];
    auto at = [&](int i) { return before[std::clamp(i, 0, count - 1)]; };
    uint32_t sums[3] = {};
    auto add = [&](uint32_t pixel, uint32_t sign) {
        for (int c = 0; c < 3; ++c) sums[c] += sign * (pixel >> (8 * c) & 255);
    };
    // The sum around pixel 0 comes first; each step then drops one pixel and takes in another,
    // whatever the radius. Adding with the sign -1u wraps around and so subtracts.
    for (int i = -Radius; i <= Radius; ++i) add(at(i), 1);
    constexpr uint32_t width = 2 * Radius + 1;
    for (int i = 0; i < count; ++i) {
        line[static_cast<ptrdiff_t>(i) * step] =
            0xFF000000 | sums[2] / width << 16 | sums[1] / width << 8 | sums[0] / width;
        add(at(i - Radius), -1u);
        add(at(i + Radius + 1), 1);
    }
}

void Blur(Pixels& pixels) {
    for (int round = 0; round < Rounds; ++round) {
        for (int y = 0; y < pixels.Height; ++y) BlurLine(pixels.Row(y), pixels.Width, 1);
        for (int x = 0; x < pixels.Width; ++x) BlurLine(pixels.Data.data() + x, pixels.Height, pixels.Width);
    }
}

} // namespace

void BackgroundBlur::Forget() {
    if (texture) SDL_DestroyTexture(std::exchange(texture, nullptr));
}

// An area at index 0 counts as none too, as nothing lies behind it.
size_t BackgroundBlur::Find(const DrawList& list) {
    for (size_t i = list.Items().size(); i-- > 0;) {
        const Material* material = list.Items()[i].Material;
        if (material && material->Shader == "Blur") return i;
    }
    return 0;
}

void BackgroundBlur::Update(const DrawList& list) {
    const size_t area = Find(list);
    if (!area) return Forget();
    const Material& material = *list.Items()[area].Material;
    strength = material.Get("_Strength", 1);
    if (float found = material.Get("_Number"); std::exchange(number, found) != found) Forget();
}

void BackgroundBlur::Draw(SDL_Renderer* target, Vector2 screen, const std::function<void()>& drawBehind) {
    if (!texture) Capture(target, screen, drawBehind);
    if (!texture) return;
    SDL_SetTextureBlendMode(texture, strength < 1 ? SDL_BLENDMODE_BLEND : SDL_BLENDMODE_NONE);
    SDL_SetTextureAlphaMod(texture, static_cast<uint8_t>(Clamp01(strength) * 255));
    SDL_RenderCopy(target, texture, nullptr, nullptr);
}

void BackgroundBlur::Capture(SDL_Renderer* target, Vector2 screen, const std::function<void()>& drawBehind) {
    Pixels pixels(std::max(static_cast<int>(screen.x) / Shrink, 1), std::max(static_cast<int>(screen.y) / Shrink, 1));
    SDL_Texture* small =
        SDL_CreateTexture(target, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET, pixels.Width, pixels.Height);
    if (!small) return; // without render targets the background stays sharp
    SDL_SetRenderTarget(target, small);
    // Set after the target, since SDL resets the scale with it. A width of 1366 shrinks to 341,
    // not exactly a quarter, hence the division.
    SDL_RenderSetScale(target, pixels.Width / screen.x, pixels.Height / screen.y);
    SDL_RenderClear(target);
    drawBehind();
    // Reads the current target, so it must come before the switch back to the screen.
    SDL_RenderReadPixels(target, nullptr, SDL_PIXELFORMAT_ARGB8888, pixels.Data.data(), pixels.Width * 4);
    SDL_SetRenderTarget(target, nullptr);
    SDL_DestroyTexture(small);

    Blur(pixels);
    texture =
        SDL_CreateTexture(target, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, pixels.Width, pixels.Height);
    if (!texture) return;
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    SDL_UpdateTexture(texture, nullptr, pixels.Data.data(), pixels.Width * 4);
}

} // namespace Engine
