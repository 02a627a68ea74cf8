#pragma once
// Draw list: everything visible in a frame of the interface, as data, from back to front in pixels. The renderer draws
// it; tests read it.

#include "Engine/Animation/FigurePart.h"
#include "Engine/Base/Name.h"
#include "Engine/Base/Reflect.h"

namespace Engine {

// Shader-like parameters for special ways to draw a picture: "_Arc1", "_Angle", "_OutlineColor".
struct Material {
    std::string Shader;
    std::map<std::string, float, std::less<>> Floats;
    std::map<std::string, Color, std::less<>> Colors;

    float Get(std::string_view name, float otherwise = 0) const;
};

enum class EFill : uint8_t { None, Horizontal, Vertical, Radial };
REFLECT_ENUM(EFill, None, Horizontal, Vertical, Radial)

// One laid-out character. Its corners are those of its cell, which reaches from this pen position to the next and from
// the descent to the ascent: bottom left, top left, top right, bottom right, in the text's local space.
struct Glyph {
    char32_t Code = 0;
    float Size = 0; // font size, in units of the text
    Engine::Color Color;
    bool Bold = false, Italic = false;
    int Index = 0;              // of the character in the text without tags
    float Bounce = 0, Lift = 0; // amplitude of the bounce, in font sizes; current offset
    Vector2 Corners[4];
};

struct DrawItem {
    enum EKind : uint8_t { Quad, Text, Figure } Kind = Quad;
    Placement Place;     // from local space (y up) to pixels (y down, from the top left corner)
    Rect Area;           // in local space, so (x, y) is the bottom left corner
    Rect Clip;           // in pixels; nothing outside is drawn
    Engine::Color Color; // multiplies all colours of the item; includes the alpha of canvas groups

    // ---- Quad. Without a picture it is a plain area, optionally with round corners and a soft edge for shadows and
    // glows.
    Name Picture;
    Rect Uv{0, 0, 1, 1}; // visible part of the picture, from its top left corner
    bool Sliced = false; // nine-slice: corners keep their size, with Border or else the picture's own borders
    Vector4 Border;      // left, top, right, bottom, in pixels of the picture
    float Radius = 0;    // of the corners, in local units
    float Softness = 0;  // width over which the edge fades inwards, in local units
    bool GrayScale = false;
    EFill Fill = EFill::None;
    float FillAmount = 1; // horizontal from the left, vertical from the bottom, radial clockwise from the top
    bool FillReversed = false;
    const Engine::Material* Material = nullptr; // kept alive by the list

    // ---- Text. The list has its own copy of the characters.
    Name Font;
    std::span<const Glyph> Glyphs;
    uint64_t GlyphVersion = 0; // changes whenever the characters change
    float Outline = 0;         // width around each character, in font sizes
    Engine::Color OutlineColor;

    // ---- Figure: one part of it, and the pixels per unit while the figure isn't animated.
    std::shared_ptr<const FigurePart> Part;
    EPartLook Look = EPartLook::Body;
    float Scale = 1;

    // Bottom left, top left, top right, bottom right, in pixels.
    std::array<Vector2, 4> Corners() const;
    bool operator==(const DrawItem& other) const;
};

// The draw list is rebuilt in each frame and compared with the last one. The version only changes with the content, so
// a renderer can cache what it made of the list.
class DrawList {
public:
    std::span<const DrawItem> Items() const { return {items.data(), count}; }
    // The first items, which belong to canvases in the world. They move with the camera.
    std::span<const DrawItem> WorldItems() const { return {items.data(), worldCount}; }
    uint64_t Version() const { return version; }

    void Begin();
    void Add(const DrawItem& item, std::shared_ptr<const Material> material = {});
    void EndWorld() { worldCount = count; } // all items so far belong to the world
    void End();

private:
    std::vector<DrawItem> items;
    struct Kept { // copies per position in the list, which survive the control
        std::vector<Glyph> glyphs;
        std::shared_ptr<const Material> material;
    };
    std::vector<Kept> kept;
    size_t count = 0, lastCount = 0, worldCount = 0;
    uint64_t version = 0;
    bool changed = false;
};

// Returns a picture's size in its own pixels, for controls that keep proportions. Installed by the renderer; without
// one, all pictures are square.
using PictureSize = Vector2 (*)(Name picture);
void InstallPictureSize(PictureSize size);
Vector2 SizeOfPicture(Name picture);

} // namespace Engine
