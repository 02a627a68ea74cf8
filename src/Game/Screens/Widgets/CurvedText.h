#pragma once
// Bends the text of its object along a curve, such as a title on a ribbon.
//
//     txtTitle  Text Align=Center  CurvedText curveScale=14

#include "Engine/UI/Text.h"

namespace Game {

class CurvedText final : public Component {
public:
    std::vector<Vector2> vertexCurve{{0, 0}, {0.5f, 1}, {1, 0}}; // x: position along the line, 0 to 1; y: height
    float curveScale = 20;                                       // units for a height of 1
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
