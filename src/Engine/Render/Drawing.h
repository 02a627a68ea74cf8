#pragma once
// Parser and rasteriser of the vector format `.shape`. Pictures are drawn at the size at which they are shown.
//
//     size 100 100                       its own size; (0, 0) is the lower left corner
//     border 20 20 20 20                 left, top, right, bottom: corners that keep their size when it is stretched
//     color steel #DCE6F2
//     vary grip #8A5A3A #4F6FB5 #7A4FA3  one of these colours, chosen by the address
//     polygon steel 46,30 54,30 54,88 50,96 46,88
//     curve grip- flat 10,10 20,30 40,8  smooth through its points
//     ellipse steel 50 50 20 30
//     box grip 10 10 80 30 8             x, y, width, height, round corners
//     line steel 6 10,10 50,60 90,10     width, then the points
//     ring steel 6 50 50 30 0 270        width, centre, radius; start and end angle, clockwise from the top
//     cloud #5FA84E 50 60 30 25 9        leaves, smoke: centre, radii, number of bumps
//     tiles roof 0,0 90,0 80,50 10,50 4 9 0.3   rows and columns over four corners, counter-clockwise from the lower left;
//                                        overlap over the row below; none for paving and walls
//     letters #FFFFFF 50 40              the initials of the address: middle and height
//     part lantern 20 70 -15 0.5         another drawing: middle, clockwise rotation in degrees, scale
//
// A colour is a name or a code; each - or + behind it makes it darker or lighter. Options: `flat` has no dark outline
// and no gradient; `plain` no gradient; `to` a second colour at the lower end; `glow` shines in the dark. `rim 0` turns
// all dark outlines off.

#include "Engine/Render/Painter.h"

namespace Engine {

class Drawing {
public:
    // Throws Error with file and line. `seed` chooses among the colours of `vary`; `others` finds the drawings for
    // `part`.
    using Source = std::function<const Drawing*(std::string_view name)>;
    static Drawing Parse(std::string_view text, std::string_view file, uint32_t seed = 0, const Source& others = {});

    Vector2 Size{100, 100};
    Vector4 Border;
    std::string Letters;

    // Rasterises the drawing at this size; `PaintGlow` only its glowing shapes.
    Pixels Paint(int width, int height) const;
    Pixels PaintGlow(int width, int height) const;
    bool Glows() const;

    struct Shape {
        std::vector<Vector2> Points;
        float Width = 0; // stroke width of a line; 0: a filled area
        float Rim = 0;
        Color High, Low; // gradient from top to bottom
        bool Glow = false, IsLetters = false;
    };
    std::vector<Shape> Shapes; // from back to front

private:
    void PaintShapes(Pixels& pixels, Color (*colorOf)(const Shape&, Color)) const;
};

} // namespace Engine
