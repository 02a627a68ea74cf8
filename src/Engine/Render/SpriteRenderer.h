#pragma once
// A picture in the world. It faces the camera (billboard); one whose object is turned to lie on the ground stays flat.

#include "Engine/Render/WorldGraphic.h"
#include "Engine/UI/DrawList.h"

namespace Engine {

class SpriteRenderer final : public WorldGraphic {
public:
    Name Sprite;               // address of the picture
    Vector2 Size;              // metres; zero: natural size, with 100 units per metre
    Vector2 Pivot{0.5f, 0.5f}; // point of the picture at the object's place; 0.5,0 stands on its foot,
                               // and throws a shadow when that is on the ground
    float Turn = 0;            // degrees, counter-clockwise around the pivot, whatever the object's rotation
    bool FlipX = false, FlipY = false;
    bool Sliced = false; // nine-slice: the border keeps its size
    bool GrayScale = false;
    REFLECT_DERIVED(SpriteRenderer, WorldGraphic, Sprite, Size, Pivot, Turn, FlipX, FlipY, Sliced, GrayScale)

    std::shared_ptr<Engine::Material> Material; // null: the plain picture

    Vector2 ShownSize() const;
    float Extent() const override { return Length(ShownSize()) * (1 + Length(Pivot)) * 2; }
    void Paint(WorldPainter& painter) override;
    void PaintShadow(WorldPainter& painter) override;
};

} // namespace Engine
