#include "Engine/Render/Renderer.h"

#include "Engine/Base/Clock.h"
#include "Engine/Base/Error.h"
#include "Engine/Render/Art.h"
#include "Engine/Render/BackgroundBlur.h"
#include "Engine/Render/DangerSign.h"
#include "Engine/Render/Dim.h"
#include "Engine/Render/GroundShape.h"
#include "Engine/Render/Lamp.h"
#include "Engine/Render/Land.h"
#include "Engine/Render/Particles.h"
#include "Engine/Render/ReadAhead.h"
#include "Engine/Render/Scenery.h"
#include "Engine/Render/SpriteRenderer.h"
#include "Engine/Render/TileMap.h"
#include "Engine/Render/Trail.h"
#include "Engine/Render/VirtualCamera.h"
#include "Engine/Render/WorldPainter.h"
#include "Engine/Scene/Camera.h"
#include "Engine/UI/Dressed.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/SceneButton.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_image.h>

namespace Engine {

namespace {
// The interface may lack pictures for so many frames, and no longer than so many seconds, because a busy device draws
// only a few frames a second. Then the next frame waits for them.
constexpr int MostWaited = 60;
constexpr double MostSecondsWaited = 1;
// Pictures that are requested within so many frames are awaited together. Those requested later may appear late:
// otherwise a text that is being typed, or a list that scrolls, would stand still. Fewer frames make fights slower.
constexpr int OpeningFrames = 30;
} // namespace

struct Renderer::State {
    SDL_Surface* Surface = nullptr;
    SDL_Renderer* Target = nullptr;
    std::optional<Engine::TextureCache> Textures;
    Batch World;
    Batch Boards; // canvases in the world, such as health bars; they never wait, because they move with the camera
    // The interface: a blurred part, and a sharp one in front of it.
    struct Layer {
        Batch Behind, Screen;
    };
    Layer Shown, Next; // the last complete one, and one that may still lack pictures
    Engine::BackgroundBlur Blur;
    bool IsBlurred = false;
    uint64_t ScreenVersion = 0; // of the draw list
    int Samples = 1;            // per pixel, in each direction
    bool IsRough = true;        // something is missing or stretched; a later frame replaces it
    int Frame = 0;
    int Waited = 0;        // frames since the interface was complete
    double WaitsSince = 0; // Clock::RealTime of the first of them
    int LastAwaited = 0;   // the last order of TextureCache that the interface waits for
    bool HasWindow = false;
    Engine::ReadAhead ReadAhead;
    Vector2 LastSize;

    ~State() {
        Blur.Forget();
        Textures.reset();
        if (Target) SDL_DestroyRenderer(Target);
        SDL_FreeSurface(Surface);
    }
    void Begin() {
        if (!Target) throw Error("Nothing can be drawn here: {0}", SDL_GetError());
        SDL_SetRenderDrawBlendMode(Target, SDL_BLENDMODE_BLEND);
        SDL_RenderSetScale(Target, static_cast<float>(Samples), static_cast<float>(Samples));
        Textures.emplace(Target);
        SDL_RendererInfo info;
        if (SDL_GetRendererInfo(Target, &info) == 0 && !(info.flags & SDL_RENDERER_SOFTWARE)) return;
        for (Batch* batch : {&World, &Boards, &Shown.Screen, &Shown.Behind, &Next.Screen, &Next.Behind})
            batch->MostPlaces = 2e8f / static_cast<float>(Samples * Samples);
    }
    Vector2 Size() const {
        int width = 0, height = 0;
        SDL_GetRendererOutputSize(Target, &width, &height);
        return Vector2{static_cast<float>(width), static_cast<float>(height)} / static_cast<float>(Samples);
    }
    // `isExact`: every picture has its final resolution.
    void Paint(bool isExact);
    void BuildInterface(bool hasWaited);
};

Renderer::Renderer(Vector2 size, int samples) : state(std::make_unique<State>()) {
    state->Samples = samples;
    state->Surface = SDL_CreateRGBSurfaceWithFormat(0, static_cast<int>(size.x) * samples,
                                                    static_cast<int>(size.y) * samples, 32, SDL_PIXELFORMAT_ARGB8888);
    if (state->Surface) state->Target = SDL_CreateSoftwareRenderer(state->Surface);
    state->Begin();
}

Renderer::Renderer(SDL_Window& window) : state(std::make_unique<State>()) {
    state->HasWindow = true;
    state->Target = SDL_CreateRenderer(&window, -1, SDL_RENDERER_PRESENTVSYNC);
    if (!state->Target) state->Target = SDL_CreateRenderer(&window, -1, SDL_RENDERER_SOFTWARE);
    state->Begin();
}

Renderer::~Renderer() = default;

Vector2 Renderer::Size() const { return state->Size(); }

void Renderer::State::Paint(bool isExact) {
    const Vector2 size = Size();
    const bool hasWaited = Waited >= MostWaited || (Waited > 0 && Clock::RealTime() - WaitsSince >= MostSecondsWaited);
    if (std::exchange(LastSize, size) != size) isExact = true;
    Textures->BeginFrame(isExact);
    if (hasWaited) Textures->Finish(); // not exact: a picture that grows would be rasterised again
    Camera* main = Camera::Main();
    Color back = main ? main->Background : Color{0.05f, 0.06f, 0.09f, 1};
    Corner clear = MakeCorner({}, back, {});
    SDL_SetRenderDrawColor(Target, clear.Red, clear.Green, clear.Blue, 255);
    SDL_RenderClear(Target);

    // An unchanged interface, and the world behind a popup, are built regularly: this keeps their pictures in the atlas.
    const bool isRefresh = ++Frame % Atlas::Refresh == 0;
    IsRough |= isRefresh;
    BuildInterface(hasWaited);
    if (!Blur.HidesAll() || isRefresh) {
        WorldPainter eye(*Textures, World);
        Textures->Complete([&] {
            World.Clear();
            for (Camera* camera : Camera::All()) {
                if (camera == main || camera->Overlay) eye.Paint(*camera, size);
            }
        });
    }
    if (!Blur.HidesAll()) {
        World.Draw(Target, Textures->Pages());
        Boards.Draw(Target, Textures->Pages());
    }
    if (IsBlurred) {
        if (!Blur.HidesAll()) Shown.Behind.Draw(Target, Textures->Pages());
        Blur.Draw(Target, size, [&] {
            World.Draw(Target, Textures->Pages());
            Boards.Draw(Target, Textures->Pages());
            Shown.Behind.Draw(Target, Textures->Pages());
        });
    }
    Shown.Screen.Draw(Target, Textures->Pages());
}

// Converts the draw list into triangles. While a picture is missing, the last complete interface stays on the screen.
void Renderer::State::BuildInterface(bool hasWaited) {
    const DrawList& list = Interface::Draw();
    if (!IsRough && list.Version() == ScreenVersion) return;
    const auto items = list.Items();
    const size_t behind = BackgroundBlur::Find(list), boards = list.WorldItems().size();
    Textures->Complete([&] {
        Boards.Clear();
        ItemPainter painter(*Textures, Boards);
        for (const DrawItem& item : list.WorldItems()) painter.Paint(item);
    });
    const bool areBoardsRough = Textures->IsWaiting() || Textures->IsStretched();
    ItemPainter sharp(*Textures, Next.Screen), blurred(*Textures, Next.Behind);
    Textures->Complete([&] {
        Next.Behind.Clear();
        Next.Screen.Clear();
        for (size_t i = boards; i < items.size(); ++i) (i < behind ? blurred : sharp).Paint(items[i]);
    });
    ScreenVersion = list.Version();
    IsRough = areBoardsRough || Textures->IsWaiting() || Textures->IsStretched();
    if (Textures->IsWaiting() && !Textures->IsExact()) {
        if (Waited == 0) WaitsSince = Clock::RealTime();
        if (++Waited <= OpeningFrames) LastAwaited = Textures->LastOrder();
        if (!hasWaited && !Textures->IsDone(LastAwaited)) return;
    }
    Waited = 0;
    std::swap(Shown, Next);
    IsBlurred = behind > 0;
    Blur.Update(list);
}

void Renderer::Draw() {
    state->Paint(!state->HasWindow);
    SDL_RenderPresent(state->Target);
    if (state->HasWindow && state->Waited == 0) state->ReadAhead.Continue(); // not while a screen opens
}

bool Renderer::IsInterfaceComplete() const { return state->Waited == 0; }

void Renderer::PaintAnew() {
    state->Blur.Forget();
    state->Textures.emplace(state->Target);
    state->LastSize = {}; // the next frame is exact
    state->IsRough = true;
}

Pixels Renderer::TakePicture() {
    state->Paint(true);
    const int width = static_cast<int>(Size().x), height = static_cast<int>(Size().y), samples = state->Samples;
    Pixels pixels(width * samples, height * samples);
    SDL_RenderReadPixels(state->Target, nullptr, SDL_PIXELFORMAT_ARGB8888, pixels.Data.data(), pixels.Width * 4);
    return Resize(pixels, width, height);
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
    RegisterScenery();
    RegisterComponents<Camera, Dressed, SceneButton, SpriteRenderer, GroundShape, DangerSign, Dim, HiddenByDim, Lamp,
                       Land, TileMap, Particles, Trail, SortingGroup, VirtualCamera, CameraBrain, TargetGroup>();
}

} // namespace Engine
