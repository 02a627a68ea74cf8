#include "Engine/Render/Renderer.h"

#include "Engine/Base/Error.h"
#include "Engine/Render/Art.h"
#include "Engine/Render/DangerSign.h"
#include "Engine/Render/Dim.h"
#include "Engine/Render/GroundShape.h"
#include "Engine/Render/Lamp.h"
#include "Engine/Render/Land.h"
#include "Engine/Render/Lens.h"
#include "Engine/Render/Particles.h"
#include "Engine/Render/SpriteRenderer.h"
#include "Engine/Render/TileMap.h"
#include "Engine/Render/Trail.h"
#include "Engine/Render/VirtualCamera.h"
#include "Engine/Render/WorldPainter.h"
#include "Engine/Scene/Camera.h"
#include "Engine/UI/Dressed.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/SceneButton.h"

#include <chrono>
#include <cstdio>
#include <SDL2/SDL.h>
#include <SDL2/SDL_image.h>

namespace Engine {

struct Renderer::State {
    SDL_Surface* Surface = nullptr;
    SDL_Renderer* Target = nullptr;
    std::optional<Engine::Stock> Stock;
    Batch Screen, World; // of the interface, and of what lies under it
    Engine::Lens Lens;   // between what is blurred and what is not
    Batch Behind;        // of the interface
    uint64_t ScreenVersion = 0;
    bool IsRough = true; // the next frame would show it better

    ~State() {
        Lens.Forget();
        Stock.reset();
        if (Target) SDL_DestroyRenderer(Target);
        SDL_FreeSurface(Surface);
    }
    void Begin() {
        if (!Target) throw Error("Nothing can be drawn here: {0}", SDL_GetError());
        SDL_SetRenderDrawBlendMode(Target, SDL_BLENDMODE_BLEND);
        Stock.emplace(Target);
    }
    void Paint();
};

Renderer::Renderer(Vector2 size) : state(std::make_unique<State>()) {
    state->Surface = SDL_CreateRGBSurfaceWithFormat(0, static_cast<int>(size.x), static_cast<int>(size.y), 32,
                                                    SDL_PIXELFORMAT_ARGB8888);
    if (state->Surface) state->Target = SDL_CreateSoftwareRenderer(state->Surface);
    state->Begin();
}

Renderer::Renderer(SDL_Window& window) : state(std::make_unique<State>()) {
    state->Target = SDL_CreateRenderer(&window, -1, SDL_RENDERER_PRESENTVSYNC);
    if (!state->Target) state->Target = SDL_CreateRenderer(&window, -1, SDL_RENDERER_SOFTWARE);
    state->Begin();
}

Renderer::~Renderer() = default;

Vector2 Renderer::Size() const {
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(state->Target, &width, &height);
    return {static_cast<float>(width), static_cast<float>(height)};
}

void Renderer::State::Paint() {
    bool forgotten = Stock->BeginFrame();
    Camera* main = Camera::Main();
    Color back = main ? main->Background : Color{0.05f, 0.06f, 0.09f, 1};
    Corner clear = MakeCorner({}, back, {});
    SDL_SetRenderDrawColor(Target, clear.Red, clear.Green, clear.Blue, 255);
    SDL_RenderClear(Target);

    const DrawList& list = Interface::Draw();
    const auto items = list.Items();
    const size_t behind = Lens.Find(list);
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(Target, &width, &height);
    const Vector2 size{static_cast<float>(width), static_cast<float>(height)};
    if (!Lens.HidesAll()) {
        World.Clear();
        WorldPainter eye(*Stock, World);
        for (Camera* camera : Camera::All()) {
            if (camera == main || camera->Overlay) eye.Paint(*camera, size);
        }
        World.Draw(Target, Stock->Pages());
    }
    if (forgotten || IsRough || list.Version() != ScreenVersion) {
        Behind.Clear();
        Screen.Clear();
        ItemPainter sharp(*Stock, Screen), blurred(*Stock, Behind);
        for (size_t i = 0; i < items.size(); ++i) (i < behind ? blurred : sharp).Paint(items[i]);
        ScreenVersion = list.Version();
    }
    if (behind) {
        if (!Lens.HidesAll()) Behind.Draw(Target, Stock->Pages());
        Lens.Draw(Target, size, [&] {
            World.Draw(Target, Stock->Pages());
            Behind.Draw(Target, Stock->Pages());
        });
    }
    Screen.Draw(Target, Stock->Pages());
    IsRough = Stock->IsStretched();
}

void Renderer::Draw() {
    state->Paint();
    SDL_RenderPresent(state->Target);
}

Pixels Renderer::TakePicture() {
    // What was stretched in one frame is painted in the next.
    for (int round = 0; round == 0 || (round < 4 && state->IsRough); ++round) state->Paint();
    Vector2 size = Size();
    Pixels pixels(static_cast<int>(size.x), static_cast<int>(size.y));
    SDL_RenderReadPixels(state->Target, nullptr, SDL_PIXELFORMAT_ARGB8888, pixels.Data.data(), pixels.Width * 4);
    return pixels;
}

void Renderer::SavePicture(const std::string& file) {
    Pixels pixels = TakePicture();
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(pixels.Data.data(), pixels.Width, pixels.Height, 32,
                                                              pixels.Width * 4, SDL_PIXELFORMAT_XRGB8888);
    bool saved = surface && IMG_SavePNG(surface, file.c_str()) == 0;
    SDL_FreeSurface(surface);
    if (!saved) throw Error("The picture {0} cannot be written: {1}", file, SDL_GetError());
}

void RegisterRender() {
    InstallFonts();
    InstallPictureSize(Art::SizeOf);
    RegisterComponents<Camera, Dressed, SceneButton, SpriteRenderer, GroundShape, DangerSign, Dim, Lamp, Land, TileMap,
                       Particles, Trail, SortingGroup, VirtualCamera, CameraBrain, TargetGroup>();
}

} // namespace Engine
