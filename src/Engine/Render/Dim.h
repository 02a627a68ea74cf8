#pragma once
// The soft blue fog over a zone whose lamp is dark. It covers a rectangle around its object's place; where two of them
// touch they are one. When the lamp is lit, the fog runs away from it.
//
//     fog position=0,0,80  Dim Size=80,80 Lamps=[{"x":1.7,"y":-35}]
//     dim.OpenFrom(lamp.Position());          // gone a second later, and the object is inactive

#include "Engine/Base/Math.h"
#include "Engine/Scene/Object.h"

namespace Engine {

class WorldPainter;

class Dim final : public Component {
public:
    Vector2 Size{80, 80};
    std::vector<Vector2> Lamps; // from the object's place: the fog keeps off them, so that one finds them
    REFLECT(Dim, Size, Lamps)

    void OpenFrom(Vector3 lamp, float wait = 0); // seconds until it begins to run
    void Close();                                // all of it is there again

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

    // Metres from the point to the edge of all fog, below 0 inside; endless without any.
    static float Distance(Vector2 point);
    static void PaintAll(WorldPainter& painter);

private:
    float Cover(Vector2 point) const;

    std::optional<Vector2> from; // the lamp that drives it away
    float since = 0;             // seconds
};

} // namespace Engine
