#pragma once
// A picture in the world. One that stands faces the eye, wherever that is; one that is turned to lie on the ground lies
// there.

#include "Engine/Render/WorldGraphic.h"
#include "Engine/UI/DrawList.h"

namespace Engine {

class SpriteRenderer final : public WorldGraphic {
public:
    Name Sprite;               // the picture's address
    Vector2 Size;              // in metres; zero: as large as the picture, 100 of its units a metre
    Vector2 Pivot{0.5f, 0.5f}; // which point of the picture is at the object's place; 0.5,0 stands on its foot,
                               // and throws a shadow when that is on the ground
    float Turn = 0;            // degrees against the clock around that point, whichever way the object is turned
    bool FlipX = false, FlipY = false;
    bool Sliced = false; // the picture's corners keep their size
    bool GrayScale = false;
    REFLECT_DERIVED(SpriteRenderer, WorldGraphic, Sprite, Size, Pivot, Turn, FlipX, FlipY, Sliced, GrayScale)

    std::shared_ptr<Engine::Material> Material; // none draws the picture as it is

    Vector2 ShownSize() const;
    void Paint(WorldPainter& painter) override;
    void PaintShadow(WorldPainter& painter) override;
};

} // namespace Engine
