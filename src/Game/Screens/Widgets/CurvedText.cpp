/*
 * Shifts and turns the glyphs of a text so that its line follows a curve. CurveText runs on enable
 * and after each reported change of this object's text, until OnDisable ends the subscription.
 * `isExecuting` stops a change raised during a run from starting another.
 */
#include "Game/Screens/Widgets/CurvedText.h"

#include "Engine/Animation/Ease.h"

namespace Game {

void CurvedText::OnEnable() {
    changed = Text::TextChanged().Subscribe([this](Text& text) {
        if (!isExecuting && &text.Owner() == &Owner()) CurveText();
    });
    CurveText();
}

void CurvedText::CurveText() {
    Text* text = Owner().Get<Text>();
    if (isExecuting || !text) return;
    isExecuting = true;
    text->ForceUpdate();
    const Rect line = text->Bounds();
    const Curve curve{vertexCurve};
    auto lift = [&](float t) { return curve.Evaluate(t) * curveScale; };
    // A line of almost no width gets no glyphs, which avoids dividing by zero below.
    for (Glyph& glyph : line.width > 0.001f ? text->Characters() : std::span<Glyph>()) {
        const Vector2 middle = (glyph.Corners[0] + glyph.Corners[2]) / 2;
        // With x -100 and width 200, a glyph at 0 gets t = 0.5; the default curve lifts it by 1 *
        // 20.
        const float t = (middle.x - line.x) / line.width;
        Vector2 along{1, 0};
        if (rotateCharacters) {
            const float before = Clamp01(t - 0.01f), after = Clamp01(t + 0.01f);
            along = Normalize(Vector2{line.width * (after - before), lift(after) - lift(before)});
        }
        for (Vector2& corner : glyph.Corners) {
            const Vector2 from = corner - middle;
            corner = middle + along * from.x + Vector2{-along.y, along.x} * from.y + Vector2{0, lift(t)};
        }
    }
    text->CharactersChanged();
    isExecuting = false;
}

} // namespace Game
