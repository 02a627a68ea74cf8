#pragma once
// Cache of rasterised pictures, glyphs and figure parts, by display size.
// What a frame needs for the first time is queued, rasterised on all cores once the frame's triangles are built, and
// these are then built again:
//
//     textures.Complete([&] { batch.Clear(); … });
//
// A growing picture passes through a hundred sizes in a second. So a size close to a cached one is rasterised only when
// it is requested in a second frame; until then the cached one is stretched.

#include "Engine/Animation/FigurePart.h"
#include "Engine/Base/Name.h"
#include "Engine/Render/Batch.h"
#include "Engine/Render/GroundCanvas.h"
#include "Engine/Render/Lettering.h"

namespace Engine {

struct LetterPatch {
    Engine::Patch Patch;
    float Left = 0, Top = 0; // pixels from the pen to the left edge, and from the base line up
    float Stretch = 1;       // factor from cached to displayed size
};

// A picture with a tight octagonal outline, which saves drawing transparent pixels: corners in shares of the picture,
// clockwise.
struct Cutout {
    Engine::Patch Patch;
    std::array<Vector2, 8> Outline;
};

class TextureCache {
public:
    explicit TextureCache(SDL_Renderer* renderer) : atlas(renderer) {}

    // Call it once before each frame. True when all earlier patches have become invalid.
    bool BeginFrame();
    template<class F> void Complete(F&& frame) {
        for (int round = 0; round < 4; ++round) {
            frame();
            if (!PaintOrders()) return;
        }
    }
    bool IsWaiting() const { return isAwaited; } // the triangles built now lack a picture
    // A picture of this frame was stretched; the next frame may replace it.
    bool IsStretched() const { return stretched; }
    const Atlas& Pages() const { return atlas; }

    Patch White(); // for plain areas; its size is 0, so all corners have the same texture coordinates
    Patch Picture(Name address, Vector2 size, bool gray = false, bool repeatsEdge = false);
    // A picture of an album. The pictures of an album share a texture as far as they fit, and are removed together when
    // none was used for 10 seconds. Each is rasterised once and stretched.
    const Cutout& PictureOf(Name album, Name address, Vector2 size);
    void Prepare(Name album, Name address, Vector2 size); // preloads a picture
    LetterPatch Letter(char32_t code, const LetterStyle& style);
    // A figure's part for a display size of `scale` pixels per unit. `Area` is what the picture covers, in these units.
    // Sizes are rounded to steps, so that a growing figure isn't rasterised in every frame.
    struct PartPicture {
        Engine::Patch Patch;
        Rect Area;
    };
    PartPicture Part(const FigurePart& part, EPartLook look, float scale, bool gray = false);
    // A white box with rounded corners. Its edge fades inwards over `softness` pixels. `edge` is the width of the
    // border for nine-slicing; the outermost pixels are transparent.
    Patch RoundBox(float radius, float softness, int& edge);

    GroundCanvas Ground{atlas}; // the static ground of the scene

private:
    struct Album {
        int Page = -1, Used = 0;
        std::unordered_map<Name, Cutout> Pictures;
    };
    struct Painted {
        int Width, Height;
        Engine::Patch Patch;
    };
    struct Wish {
        int Width, Height, Frame;
    };
    struct Sizes {
        std::vector<Painted> There;
        std::vector<Wish> Asked;
    };
    struct Order {
        std::function<Pixels()> Paint;             // on any thread
        std::function<void(const Pixels&)> Finish; // copies the pixels into the atlas
    };
    bool PaintOrders(); // false when the built triangles lack nothing
    bool IsWorthIt(std::vector<Wish>& asked, int width, int height);
    float ChooseSize(float size);

    Atlas atlas;
    Patch white;
    std::unordered_map<uint64_t, Sizes> pictures;
    std::unordered_map<Name, Album> albums;
    std::unordered_map<uint64_t, LetterPatch> letters;
    std::unordered_map<uint64_t, Patch> boxes;
    std::unordered_map<uint64_t, PartPicture> parts;
    std::vector<Order> orders;
    bool isAwaited = false;       // the triangles built now need one of the orders
    std::vector<int> letterSizes; // in quarters of a pixel
    std::vector<Wish> askedSizes;
    int frame = 0;
    bool stretched = false;
};

} // namespace Engine
