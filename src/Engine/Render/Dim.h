#pragma once
// Fog over a zone whose lamp is not lit yet (fog of war).
// It covers a rectangle around its object; neighbouring ones merge. Lighting the lamp drives the fog away within a
// second.
//
//     fog position=0,0,80  Dim Size=80,80 Lamps=[{"x":1.7,"y":-35}]
//     dim.OpenFrom(lamp.Position());          // gone a second later, and the object is inactive

#include "Engine/Base/Math.h"
#include "Engine/UI/Control.h"

namespace Engine {

class WorldPainter;

class Dim final : public Component {
public:
    Vector2 Size{80, 80};
    std::vector<Vector2> Lamps; // relative to the object; the fog leaves them free so that the player finds them
    REFLECT(Dim, Size, Lamps)

    void OpenFrom(Vector3 lamp, float wait = 0); // wait: seconds until the fog begins to move
    void Close();                                // restores the fog at once

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

    // Metres from the point to the edge of all fog, below 0 inside; INFINITY without any.
    static float Distance(Vector2 point);
    static void PaintAll(WorldPainter& painter);

private:
    float Cover(Vector2 point) const;

    std::optional<Vector2> from; // the lamp from which the fog retreats
    float since = 0;             // seconds since the retreat began; below 0: still waiting
};

// Component of a canvas in the world: fades it where fog lies behind it, because canvases are drawn over the fog.
class HiddenByDim final : public Control {
public:
    REFLECT(HiddenByDim)
    void Frame(DrawState& state) override;
};

} // namespace Engine
