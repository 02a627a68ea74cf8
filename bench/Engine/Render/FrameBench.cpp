// A full frame, compared with the same pictures drawn by one SDL call each.
#include "Engine/Animation/Animation.h"
#include "Engine/Animation/SkeletonView.h"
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
// The lengths are in pixels; the scene below divides them by 100 to get metres.
constexpr float width = 1080, height = 1920, spriteSize = 32;

struct Frame {
    Scene scene{"Bench"};
    Renderer renderer{{width, height}, 1};

    Frame() {
        RegisterRender();
        scene.MakeActive();
        Interface::SetScreen({width, height});
        Camera::SetScreen({width, height});
        auto& eye = Object::Create("Eye");
        eye.SetLocalPosition({0, 0, -10});
        // Half of the height that the camera sees: 1920 / 2 / 100 = 9.6 metres. Half the width is
        // then 5.4.
        eye.Add<Camera>().OrthographicSize = height / 2 / 100; // 100 pixels per metre
        for (int i = 0; i < sprites; ++i) {
            auto& sprite = Object::Create("Sprite").Add<SpriteRenderer>();
            sprite.Sprite = i % 2 ? "gem" : "sword";
            sprite.Size = {spriteSize / 100, spriteSize / 100};
            // A grid of 40 columns and 50 rows that fits into the view. Sprite 0 is at (-5.2, -9)
            // and sprite 1999 at (4.94, 8.64), within the limits of 5.4 and 9.6. If some lay
            // outside, fewer than 2,000 would be drawn.
            sprite.Owner().SetLocalPosition({(i % 40 - 20) * 0.26f, (i / 40 - 25) * 0.36f, 0});
        }
        Object& root = Object::Create("Root").Add<Canvas>().Owner();
        for (int i = 0; i < controls; ++i) {
            auto& button = Styled::MakeButton(root, "Button", "Buy");
            // Ten columns and 30 rows with gaps of 10 and 8 pixels. `i / 10` is a division of
            // integers and gives the row: button 299 is at (955, -1798) and ends at 1050 by 1852,
            // still on the screen.
            button.Transform().Pin({0, 1}, {(i % 10) * 105.f + 10, -(i / 10) * 62.f}, {95, 54});
        }
        // Two whole frames pass before any timing, so that the work of the first ones stays out of
        // the result.
        Draw();
        Draw();
    }
    void Draw() {
        // The layout comes first, since drawing uses the places it gives to the controls.
        Interface::Layout();
        renderer.Draw();
    }
};

// The same upright pictures, with one call each.
struct Pieces {
    // The order of these members matters: the renderer is made from the surface, and the texture
    // cache from the renderer.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888);
    SDL_Renderer* target = SDL_CreateSoftwareRenderer(surface);
    TextureCache textures{target};
    Batch batch;

    // Collects the corners of the current scene and interface once; `Draw` only replays them. A
    // `Frame` must exist already, because the main camera and the controls are found through
    // static functions.
    Pieces() {
        SDL_SetRenderDrawBlendMode(target, SDL_BLENDMODE_BLEND);
        textures.BeginFrame();
        textures.Complete([&] {
            // Cleared inside the callback, so that running it again replaces the corners and
            // doesn't add a second set.
            batch.Clear();
            WorldPainter(textures, batch).Paint(*Camera::Main(), {width, height});
            ItemPainter painter(textures, batch);
            for (const DrawItem& item : Interface::Draw().Items()) painter.Paint(item);
        });
        // `Draw` takes a single texture for all pictures, which is right only when the whole batch
        // is one call.
        if (batch.Calls() != 1) throw Error("The frame was meant to fit into one texture");
    }
    void Draw() {
        SDL_Texture* texture = textures.Pages().TextureFor(0);
        SDL_SetRenderDrawColor(target, 20, 20, 30, 255);
        SDL_RenderClear(target);
        auto corners = batch.Corners();
        // Four corners make a picture, and the first and third lie opposite each other. Two are
        // enough for an upright rectangle, but a rotated one would come out wrong. The test with
        // `i + 3` also covers an empty batch.
        for (size_t i = 0; i + 3 < corners.size(); i += 4) {
            const Corner &from = corners[i], &to = corners[i + 2];
            // The texture coordinates are fractions of a page, while SDL wants the source in
            // pixels, hence the factor.
            Vector2 size = to.Position - from.Position, uv = from.Uv * Atlas::PageSize,
                    uvSize = to.Uv * Atlas::PageSize - uv;
            SDL_FRect area{from.Position.x, from.Position.y, size.x, size.y};
            // A piece without any width in the texture has one colour all over, so it is filled
            // and not copied.
            if (uvSize.x == 0) {
                SDL_SetRenderDrawColor(target, from.Red, from.Green, from.Blue, from.Alpha);
                SDL_RenderFillRectF(target, &area);
            } else {
                SDL_Rect part{static_cast<int>(uv.x), static_cast<int>(uv.y), static_cast<int>(uvSize.x),
                              static_cast<int>(uvSize.y)};
                // The modulation stays set on the texture, which all pictures share, so it has to
                // be set again before each copy.
                SDL_SetTextureColorMod(texture, from.Red, from.Green, from.Blue);
                SDL_SetTextureAlphaMod(texture, from.Alpha);
                SDL_RenderCopyF(target, texture, &part, &area);
            }
        }
        // SDL may queue the draw calls until now; presenting makes sure their work counts in this
        // run.
        SDL_RenderPresent(target);
    }
};

} // namespace

RATIO("Pose and place 96 fighting figures, against as many pictures that lie still", 6, [] {
    struct Crowd {
        Scene Ground{"Crowd"};
        // Only corners are built here and nothing is drawn, so the surface can be tiny. It is
        // there because the texture cache needs a renderer.
        SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, 8, 8, 32, SDL_PIXELFORMAT_ARGB8888);
        Engine::TextureCache Textures{SDL_CreateSoftwareRenderer(surface)};
        Batch Figures, Pictures;
        std::vector<SkeletonView*> Views;
        size_t Quads = 0;

        Crowd() {
            RegisterAnimation();
            RegisterRender();
            Ground.MakeActive();
            Textures.BeginFrame();
            Camera::SetScreen({width, height});
            auto& eye = Object::Create("Eye");
            eye.SetLocalPosition({0, 0, -10});
            eye.Add<Camera>().OrthographicSize = 9;
            const char* kinds[] = {"Enemy_Wolf", "Enemy_Slime", "Enemy_Knight_Empty", "Arthur"};
            for (int i = 0; i < 96; ++i) {
                auto& view = Object::Create("Fighter").Add<SkeletonView>();
                view.Address = kinds[i % 4];
                view.StartAnimation = "Walk";
                // Eight columns and twelve rows: x goes from -3.5 to 3.5 and y from -7.2 to 6,
                // inside the 9 metres that the camera sees up and down. Each of the four kinds
                // appears 24 times.
                view.Owner().SetLocalPosition({(i % 8 - 3.5f), (i / 8 - 6) * 1.2f, 0});
                Views.push_back(&view);
            }
            // Has to run before `Quads` is read, because it fills the batch whose corners are
            // counted, four to a picture.
            Fight();
            Quads = Figures.Corners().size() / 4;
        }
        // Poses the views by calling them directly, without a frame of the scene, and then paints
        // them into the batch. `Paint` uses the main camera, so the scene must still be the active
        // one.
        void Fight() {
            for (SkeletonView* view : Views) view->Update();
            Textures.Complete([&] {
                Figures.Clear();
                WorldPainter(Textures, Figures).Paint(*Camera::Main(), {width, height});
            });
        }
        // Builds as many quads as the figures needed, with fixed corners and one white patch, so
        // neither poses nor pictures have to be looked up. Quad 1234 starts at x = 234, y = 1 + 9
        // = 10. The corners are a pixel askew, so the quads aren't upright rectangles.
        void Lie() {
            Pictures.Clear();
            Patch patch = Textures.Pages().White(0);
            for (size_t i = 0; i < Quads; ++i) {
                float x = static_cast<float>(i % 1000), y = static_cast<float>(i / 1000) + 9;
                Pictures.AddPolygon(patch.Page,
                                    std::array{MakeCorner({x, y}, {}, patch.At(0, 0)),
                                               MakeCorner({x + 32, y + 1}, {}, patch.At(1, 0)),
                                               MakeCorner({x + 31, y + 33}, {}, patch.At(1, 1)),
                                               MakeCorner({x - 1, y + 32}, {}, patch.At(0, 1))},
                                    {0, 0, width, height});
            }
        }
    };
    auto crowd = std::make_shared<Crowd>();
    return Ratio{[=] { crowd->Fight(); }, [=] { crowd->Lie(); }};
});

RATIO("Draw 2,000 sprites and 300 buttons, against the library's own calls", 1.5, [] {
    // The frame must be made before the pieces, whose constructor reads the camera and the
    // controls that it sets up.
    auto frame = std::make_shared<Frame>();
    auto pieces = std::make_shared<Pieces>();
    return Ratio{[=] { frame->Draw(); }, [=] { pieces->Draw(); }};
});
