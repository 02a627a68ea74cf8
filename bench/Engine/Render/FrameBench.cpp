// A full frame against the same pieces drawn one by one with the graphics library's own calls.
#include "Engine/Render/Renderer.h"
#include "Engine/Render/SpriteRenderer.h"
#include "Engine/Render/WorldPainter.h"
#include "Engine/Scene/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/Styled.h"
#include "Ratio.h"

#include <SDL2/SDL.h>

using namespace Engine;

namespace {

constexpr int sprites = 2000, controls = 300;
constexpr float width = 1080, height = 1920, spriteSize = 32;

struct Frame {
    Scene scene{"Bench"};
    Renderer renderer{{width, height}};

    Frame() {
        RegisterRender();
        scene.MakeActive();
        Interface::SetScreen({width, height});
        Camera::SetScreen({width, height});
        auto& eye = Object::Create("Eye");
        eye.SetLocalPosition({0, 0, -10});
        eye.Add<Camera>().OrthographicSize = height / 2 / 100; // 100 pixels a metre
        for (int i = 0; i < sprites; ++i) {
            auto& sprite = Object::Create("Sprite").Add<SpriteRenderer>();
            sprite.Sprite = i % 2 ? "gem" : "sword";
            sprite.Size = {spriteSize / 100, spriteSize / 100};
            sprite.Owner().SetLocalPosition({(i % 40 - 20) * 0.26f, (i / 40 - 25) * 0.36f, 0});
        }
        Object& root = Object::Create("Root").Add<Canvas>().Owner();
        for (int i = 0; i < controls; ++i) {
            auto& button = Styled::MakeButton(root, "Button", "Buy");
            button.Transform().Pin({0, 1}, {(i % 10) * 105.f + 10, -(i / 10) * 62.f}, {95, 54});
        }
        Draw();
        Draw();
    }
    void Draw() {
        Interface::Layout();
        renderer.Draw();
    }
};

// The same upright pieces, each with a call of its own.
struct Pieces {
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888);
    SDL_Renderer* target = SDL_CreateSoftwareRenderer(surface);
    Stock stock{target};
    Batch batch;

    Pieces() {
        SDL_SetRenderDrawBlendMode(target, SDL_BLENDMODE_BLEND);
        stock.BeginFrame();
        WorldPainter(stock, batch).Paint(*Camera::Main(), {width, height});
        ItemPainter painter(stock, batch);
        for (const DrawItem& item : Interface::Draw().Items()) painter.Paint(item);
        if (batch.Calls() != 1) throw Error("The frame was meant to fit into one texture");
    }
    void Draw() {
        SDL_Texture* texture = stock.Pages().Texture(0);
        SDL_SetRenderDrawColor(target, 20, 20, 30, 255);
        SDL_RenderClear(target);
        auto corners = batch.Corners();
        for (size_t i = 0; i + 3 < corners.size(); i += 4) {
            const Corner &from = corners[i], &to = corners[i + 2];
            Vector2 size = to.Position - from.Position, uv = from.Uv * Atlas::PageSize,
                    uvSize = to.Uv * Atlas::PageSize - uv;
            SDL_FRect area{from.Position.x, from.Position.y, size.x, size.y};
            if (uvSize.x == 0) {
                SDL_SetRenderDrawColor(target, from.Red, from.Green, from.Blue, from.Alpha);
                SDL_RenderFillRectF(target, &area);
            } else {
                SDL_Rect part{static_cast<int>(uv.x), static_cast<int>(uv.y), static_cast<int>(uvSize.x),
                              static_cast<int>(uvSize.y)};
                SDL_SetTextureColorMod(texture, from.Red, from.Green, from.Blue);
                SDL_SetTextureAlphaMod(texture, from.Alpha);
                SDL_RenderCopyF(target, texture, &part, &area);
            }
        }
        SDL_RenderPresent(target);
    }
};

} // namespace

RATIO("Draw 2,000 sprites and 300 buttons, against the library's own calls", 1.5, [] {
    auto frame = std::make_shared<Frame>();
    auto pieces = std::make_shared<Pieces>();
    return Ratio{[=] { frame->Draw(); }, [=] { pieces->Draw(); }};
});
