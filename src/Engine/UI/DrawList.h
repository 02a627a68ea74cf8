#pragma once
// What a frame of the interface looks like, as data: every item from back to front, in pixels of the screen.
// The renderer turns it into a picture; tests read it as it stands.

#include "Engine/Animation/FigurePart.h"
#include "Engine/Base/Name.h"
#include "Engine/Base/Reflect.h"

namespace Engine {

// Numbers and colours for one picture's own way of drawing: "_Arc1", "_Angle", "_OutlineColor".
struct Material {
    std::string Shader;
    std::map<std::string, float, std::less<>> Floats;
    std::map<std::string, Color, std::less<>> Colors;

    float Get(std::string_view name, float otherwise = 0) const;
};

enum class EFill : uint8_t { None, Horizontal, Vertical, Radial };
REFLECT_ENUM(EFill, None, Horizontal, Vertical, Radial)

// One character of a text. The corners are those of its cell, which reaches from the pen's place to the next one's and
// from the font's descent to its ascent; they are bottom left, top left, top right, bottom right, in the text's space.
struct Glyph {
    char32_t Code = 0;
    float Size = 0; // of the font, in units of the text's space
    Engine::Color Color;
    bool Bold = false, Italic = false;
    int Index = 0;              // of the character in the text without tags
    float Bounce = 0, Lift = 0; // how high it hops, in sizes, and how far up it is
    Vector2 Corners[4];
};

struct DrawItem {
    enum EKind : uint8_t { Quad, Text, Figure } Kind = Quad;
    Placement Place;     // from the item's space (y up) to pixels of the screen (y down, from the top left corner)
    Rect Area;           // in the item's space, so (x, y) is the bottom left corner
    Rect Clip;           // in pixels; nothing outside may be drawn
    Engine::Color Color; // times everything the item shows, canvas groups' alpha included

    // Quad. Without a picture it is a plain area: with round corners, and with a soft edge for shadows and glows.
    Name Picture;
    Rect Uv{0, 0, 1, 1}; // the part of the picture, from its top left corner
    bool Sliced = false; // the picture's corners keep their size: its own borders, or these if they are set
    Vector4 Border;      // left, top, right, bottom, in pixels of the picture
    float Radius = 0;    // of the corners, in the item's space
    float Softness = 0;  // the edge fades over this width, inwards, in the item's space
    bool GrayScale = false;
    EFill Fill = EFill::None;
    float FillAmount = 1; // horizontal from the left, vertical from the bottom, radial clockwise from the top
    bool FillReversed = false;
    const Engine::Material* Material = nullptr; // kept alive by the list

    // Text. The list keeps its own copy of the characters.
    Name Font;
    std::span<const Glyph> Glyphs;
    uint64_t GlyphVersion = 0; // differs whenever the characters differ
    float Outline = 0;         // around each character, in sizes of the font
    Engine::Color OutlineColor;

    // Figure: a part of one, and how many pixels a unit of it has while the figure stands still.
    std::shared_ptr<const FigurePart> Part;
    EPartLook Look = EPartLook::Body;
    float Scale = 1;

    // Bottom left, top left, top right, bottom right, in pixels.
    std::array<Vector2, 4> Corners() const;
    bool operator==(const DrawItem& other) const;
};

// Filled again in every frame; what did not change is only compared, and then the version stays, so that a renderer can
// keep what it made of the list.
class DrawList {
public:
    std::span<const DrawItem> Items() const { return {items.data(), count}; }
    uint64_t Version() const { return version; }

    void Begin();
    void Add(const DrawItem& item, std::shared_ptr<const Material> material = {});
    void End();

private:
    std::vector<DrawItem> items;
    struct Kept { // for the item at the same place, whatever becomes of its control
        std::vector<Glyph> glyphs;
        std::shared_ptr<const Material> material;
    };
    std::vector<Kept> kept;
    size_t count = 0, lastCount = 0;
    uint64_t version = 0;
    bool changed = false;
};

// The size of a picture in its own pixels, for controls that keep its proportions. The renderer installs the real one;
// until then every picture is square.
using PictureSize = Vector2 (*)(Name picture);
void InstallPictureSize(PictureSize size);
Vector2 SizeOfPicture(Name picture);

} // namespace Engine
