#pragma once
// Cache of rasterised pictures, glyphs and figure parts, by display size.
//
// Background threads rasterise what a frame needs for the first time (RasterQueue.h). Until a picture is there, the same
// picture at another size stands in for it. An exact frame waits for its pictures, and builds its triangles again:
//
//     textures.BeginFrame(isExact);
//     textures.Complete([&] { batch.Clear(); … });
//     if (textures.IsWaiting()) …                      // never after an exact frame
//
// A growing picture passes through a hundred sizes in a second. So a size close to a cached one is rasterised only when it
// has been requested in 15 consecutive frames; until then the cached one is stretched.

#include "Engine/Animation/FigurePart.h"
#include "Engine/Base/Name.h"
#include "Engine/Render/Batch.h"
#include "Engine/Render/GroundCanvas.h"
#include "Engine/Render/Lettering.h"
#include "Engine/Render/RasterQueue.h"

namespace Engine {

// A cached picture.
struct CachedPicture {
    Engine::Patch Patch;     // none until it is in the atlas
    float Left = 0, Top = 0; // of a glyph: pixels from the pen to the left edge, and from the base line up
    Octagon Outline{};       // of a land's picture
    bool IsOrdered = false;  // it is being rasterised
    bool IsBlank = false;    // it has no pixels
};

class TextureCache {
public:
    explicit TextureCache(SDL_Renderer* renderer);

    // Once before each frame. `isExact`: every picture has its final resolution.
    void BeginFrame(bool isExact = true);
    // `frame` builds the triangles.
    template<class F> void Complete(F&& frame) {
        for (int round = 0; round < 4; ++round) {
            isAwaited = isStretched = false;
            frame();
            if (!isExact || !Finish()) return;
        }
    }
    bool IsWaiting() const { return isAwaited; } // the triangles built now lack a picture
    bool IsExact() const { return isExact; }
    // A picture of this frame was stretched; a later frame may replace it.
    bool IsStretched() const { return isStretched; }
    bool IsIdle() const { return orders.empty(); } // nothing is being rasterised
    // Orders are numbered: whether the pictures that were ordered until some frame are there by now.
    int LastOrder() const { return lastOrder; }
    bool IsDone(int order) const { return orders.empty() || orders.front().Number > order; }
    // Waits for all pictures that are being rasterised. False when the triangles built last lack nothing.
    bool Finish();
    Atlas& Pages() { return atlas; }

    Patch Picture(Name address, Vector2 size, bool gray = false, bool repeatsEdge = false);
    // A picture of a land: rasterised once, then stretched.
    const CachedPicture& LandPicture(Name address, Vector2 size);
    void Prepare(Name address, Vector2 size);          // preloads a picture of a land
    void Prepare(const FigurePart& part, float scale); // preloads a part of a figure, as `Part` below paints it
    // `stretch` becomes the factor from the cached to the requested size.
    const CachedPicture& Letter(char32_t code, LetterStyle style, float& stretch);
    // A figure's part for a display size of `scale` pixels per unit. `area` becomes what the picture covers, in these
    // units. Sizes are rounded to steps of √2, so that a growing figure isn't rasterised in every frame.
    Patch Part(const FigurePart& part, EPartLook look, float scale, Rect& area, bool gray = false);
    // A white box with rounded corners. Its edge fades inwards over `softness` pixels. `edge` becomes the width of the
    // border for nine-slicing, in pixels of the screen. The outermost pixels are transparent.
    Patch RoundBox(float radius, float softness, int& edge);

    GroundCanvas Ground{atlas}; // the static ground of the scene

private:
    using PictureRef = std::shared_ptr<CachedPicture>;
    // The frames of the first and the last request without a gap.
    struct Wish {
        int First = 0, Last = -2;
    };
    struct Sized {
        int Width, Height;
        Wish Asked;
        PictureRef Picture; // none while a close size is stretched
    };
    struct LetterSize {
        int Quarters; // of a pixel
        Wish Asked;
        bool IsUsed = false; // else a close size is stretched
    };
    // A letter in one of the sizes in which it was requested.
    struct SizedLetter {
        int Quarters; // of a pixel
        uint64_t Outline;
        PictureRef Picture;
    };
    // A picture that is being rasterised, or copied into the atlas.
    struct Order {
        PictureRef Picture;
        bool IsLand = false;
        std::future<Raster> Result;
        Raster Finished;
        Engine::Patch Patch;
        int Rows = 0; // copied so far
        int Number = 0;
    };
    bool IsStable(Wish& wish) const;
    bool IsThere(const CachedPicture& picture) const { return picture.IsBlank || atlas.Has(picture.Patch); }
    // Orders the picture if it isn't in the atlas, or `isTooSmall`. F returns a function for RasterQueue.
    template<class F> CachedPicture& Find(PictureRef& picture, F&& paint, bool isLand = false, bool isTooSmall = false);
    // The picture, or `standIn` until it is there.
    const CachedPicture& Choose(const CachedPicture& picture, const CachedPicture* standIn = nullptr);
    void TakeRasters(int mostPixels);
    void DropVoidPictures();
    int ChooseSize(float size);

    Atlas atlas;
    std::unordered_map<uint64_t, std::vector<Sized>> pictures;
    std::unordered_map<uint64_t, PictureRef> letters, boxes, parts, landPictures;
    std::unordered_map<uint64_t, std::vector<SizedLetter>> sizesOfLetters; // by character and face
    std::vector<LetterSize> letterSizes;
    std::vector<Order> orders;
    int frame = 0, lastOrder = 0;
    bool isExact = true, isAwaited = false, isStretched = false;
};

} // namespace Engine
