#pragma once
// All that has been painted so far, at the size at which it is shown.
//
// What a frame asks for the first time is only noted, and painted by all cores together when the frame has been gone
// through; then it is gone through once more:
//
//     textures.Complete([&] { batch.Clear(); … });
//
// Things that grow and shrink pass through a hundred sizes in a second. A size close to one that is there is painted
// only when it is asked for in a second frame; until then the other one is stretched.

#include "Engine/Animation/FigurePart.h"
#include "Engine/Base/Name.h"
#include "Engine/Render/Batch.h"
#include "Engine/Render/GroundCanvas.h"
#include "Engine/Render/Lettering.h"

namespace Engine {

struct LetterPatch {
    Engine::Patch Patch;
    float Left = 0, Top = 0; // from the pen's pixel to the left edge, and from the base line up
    float Stretch = 1;       // what its pixels are to be multiplied with
};

// A picture with an outline that leaves out most of what is clear: eight corners in shares of the picture, clockwise.
struct Cutout {
    Engine::Patch Patch;
    std::array<Vector2, 8> Outline;
};

class TextureCache {
public:
    explicit TextureCache(SDL_Renderer* renderer) : atlas(renderer) {}

    // Once before each frame. True when all patches from before are void.
    bool BeginFrame();
    template<class F> void Complete(F&& frame) {
        for (int round = 0; round < 4; ++round) {
            frame();
            if (!PaintOrders()) return;
        }
    }
    bool IsWaiting() const { return isAwaited; } // what is drawn now lacks something
    // Something of this frame was stretched: the next one will look better.
    bool IsStretched() const { return stretched; }
    const Atlas& Pages() const { return atlas; }

    Patch White(); // for areas in one colour; its size is 0, so all corners get the same place of it
    Patch Picture(Name address, Vector2 size, bool gray = false, bool repeatsEdge = false);
    // The pictures of an album come and go together and share a texture, as far as they fit. Each is painted once, and
    // stretched. An album that nobody has asked for in ten seconds is forgotten.
    const Cutout& PictureOf(Name album, Name address, Vector2 size);
    void Prepare(Name album, Name address, Vector2 size); // it will be asked for soon
    LetterPatch Letter(char32_t code, const LetterStyle& style);
    // A part of a figure for a size at which a unit of it has `scale` pixels, and the area that the picture covers in
    // these units. Sizes come in steps: what grows is not painted anew all the time.
    struct PartPicture {
        Engine::Patch Patch;
        Rect Area;
    };
    PartPicture Part(const FigurePart& part, EPartLook look, float scale, bool gray = false);
    // A white box with round corners and an edge that fades inwards over `softness`; `edge` pixels of each side must
    // keep their size. Its outermost pixels are clear.
    Patch RoundBox(float radius, float softness, int& edge);

    GroundCanvas Ground{atlas}; // the ground that has been painted so far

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
        std::function<void(const Pixels&)> Finish; // takes it into the atlas
    };
    bool PaintOrders(); // false when nobody waits for any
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
    bool isAwaited = false;       // one of them, by the frame that is gone through
    std::vector<int> letterSizes; // in quarters of a pixel
    std::vector<Wish> askedSizes;
    int frame = 0;
    bool stretched = false;
};

} // namespace Engine
