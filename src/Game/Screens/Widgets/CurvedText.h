#pragma once
// Bends the text of its object: a title on a ribbon, a name around a shield.
//
//     txtTitle  Text Align=Center  CurvedText curveScale=14

#include "Engine/UI/Text.h"

namespace Game {

class CurvedText final : public Component {
public:
    std::vector<Vector2> vertexCurve{{0, 0}, {0.5f, 1}, {1, 0}}; // along the line, from its first character to its last
    float curveScale = 20;                                       // units that 1 of the curve lifts
    bool rotateCharacters = true;
    REFLECT(CurvedText, vertexCurve, curveScale, rotateCharacters)

    void CurveText();

    void OnEnable() override;
    void OnDisable() override { changed.End(); }

private:
    Subscription changed;
    bool isExecuting = false;
};

} // namespace Game
