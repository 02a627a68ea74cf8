/*
 * Narrows the clip area for masks and fits rectangles to the screen. Each ScreenFitter joins a
 * shared list when added and leaves it in its destructor; FitAll walks that list and calls Fit on
 * the active, enabled ones.
 */
#include "Engine/UI/Groups.h"

#include "Engine/UI/Canvas.h"
#include "Engine/UI/Interface.h"

namespace Engine {

namespace {
std::vector<ScreenFitter*>& AllFitters() {
    static std::vector<ScreenFitter*> list;
    return list;
}
} // namespace

void Mask::Frame(DrawState& state) {
    const Rect& area = state.Area;
    // The area's y points upwards, so the bottom padding moves the origin. Too much padding gives
    // an empty area, not a negative one.
    Rect inner{area.x + Padding.x, area.y + Padding.w, std::max(area.width - Padding.x - Padding.z, 0.f),
               std::max(area.height - Padding.y - Padding.w, 0.f)};
    state.Clip = state.Clip.Intersect(Canvas::Surround(state.Place, inner));
}

void ScreenFitter::OnAdded() {
    Control::OnAdded();
    AllFitters().push_back(this);
}
ScreenFitter::~ScreenFitter() { std::erase(AllFitters(), this); }

void ScreenFitter::FitAll() {
    for (ScreenFitter* fitter : AllFitters()) {
        if (fitter->IsActiveAndEnabled()) fitter->Fit();
    }
}

void SafeArea::Fit() {
    Vector2 screen = Interface::ScreenSize();
    Rect safe = Interface::SafeArea();
    RectTransform& rect = Transform();
    // The safe area counts from the top, anchors from the bottom: 100 to 1950 of 2000 becomes
    // 0.025 to 0.95.
    rect.AnchorMin = {Left ? safe.x / screen.x : 0, Bottom ? 1 - safe.Bottom() / screen.y : 0};
    rect.AnchorMax = {Right ? safe.Right() / screen.x : 1, Top ? 1 - safe.y / screen.y : 1};
    rect.AnchoredPosition = rect.SizeDelta = {};
    // Needs the SizeDelta reset above, so that Width is the anchored width.
    if (MostWidth > 0) rect.SizeDelta.x = std::min(MostWidth - rect.Width(), 0.f);
}

void ScaleToFit::Fit() {
    RectTransform& rect = Transform();
    const RectTransform* parent = rect.Parent();
    if (!parent || !(parent->Height() > 0)) return;
    const float scale = std::min(parent->Height() / Height, 1.f);
    rect.AnchorMin = {};
    rect.AnchorMax = {1, 1};
    rect.AnchoredPosition = {};
    // For a parent 750 high and Height 1500, scale is 0.5 and the rectangle grows to twice the
    // parent, which the scale shrinks back.
    rect.SizeDelta = parent->Size() * (1 / scale - 1);
    if (Owner().LocalScale().x != scale) Owner().SetLocalScale({scale, scale, 1});
}

} // namespace Engine
