#pragma once
// A picture in shapes, as a text file of a few lines says it, crisp at every size:
//
//     size 100 100                       its own size; (0, 0) is the lower left corner
//     border 20 20 20 20                 left, top, right, bottom: corners that keep their size when it is stretched
//     color steel #DCE6F2
//     vary grip #8A5A3A #4F6FB5 #7A4FA3  which one it is, the address says
//     polygon steel 46,30 54,30 54,88 50,96 46,88
//     curve grip- flat 10,10 20,30 40,8  round through its points
//     ellipse steel 50 50 20 30
//     box grip 10 10 80 30 8             x, y, width, height, round corners
//     line steel 6 10,10 50,60 90,10     its width, then its points
//     ring steel 6 50 50 30 0 270        width, centre, radius; from and to which angle, clockwise from the top
//     cloud #5FA84E 50 60 30 25 9        leaves, smoke: centre, radii, how many bumps
//     tiles roof 0,0 90,0 80,50 10,50 4 9 0.3   rows and columns over four corners, counter-clockwise from the lower left;
//                                        how far a tile hangs over the row below it, none for paving and walls
//     letters #FFFFFF 50 40              the address's own letters: where their middle is, and how high they are
//     part lantern 20 70 -15 0.5         another drawing: where its middle lies, its turn clockwise, its size
//
// A colour is a name or a code; each - or + after it makes it darker or lighter. Behind it may stand `flat`, without the
// dark rim and in one tone; `plain`, in one tone; `to` a second colour, at the lower end; `glow`, which shines in the
// dark. `rim 0` leaves out all dark rims.

#include "Engine/Render/Painter.h"

namespace Engine {

class Drawing {
public:
    // Throws Error with file and line. The seed chooses among the colours that vary, `others` finds the parts.
    using Source = std::function<const Drawing*(std::string_view name)>;
    static Drawing Parse(std::string_view text, std::string_view file, uint32_t seed = 0, const Source& others = {});

    Vector2 Size{100, 100};
    Vector4 Border;
    std::string Letters;

    // All of it, stretched to that size; and only what shines in it.
    Pixels Paint(int width, int height) const;
    Pixels PaintGlow(int width, int height) const;
    bool Glows() const;

    struct Shape {
        std::vector<Vector2> Points;
        float Width = 0; // of a line; an area has none
        float Rim = 0;
        Color High, Low; // from its top to its bottom
        bool Glow = false, IsLetters = false;
    };
    std::vector<Shape> Shapes; // from back to front

private:
    void PaintShapes(Pixels& pixels, Color (*colorOf)(const Shape&, Color)) const;
};

} // namespace Engine
