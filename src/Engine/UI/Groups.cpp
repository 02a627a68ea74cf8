#include "Engine/UI/Groups.h"

#include "Engine/UI/Canvas.h"
#include "Engine/UI/Interface.h"

namespace Engine {

namespace {
std::vector<SafeArea*>& AllSafeAreas() {
    static std::vector<SafeArea*> list;
    return list;
}
} // namespace

void Mask::Frame(DrawState& state) {
    const Rect& area = state.Area;
    Rect inner{area.x + Padding.x, area.y + Padding.w, std::max(area.width - Padding.x - Padding.z, 0.f),
               std::max(area.height - Padding.y - Padding.w, 0.f)};
    state.Clip = state.Clip.Intersect(Canvas::Surround(state.Place, inner));
}

void SafeArea::OnAdded() {
    Control::OnAdded();
    AllSafeAreas().push_back(this);
}
SafeArea::~SafeArea() { std::erase(AllSafeAreas(), this); }

void SafeArea::FitAll() {
    for (SafeArea* area : AllSafeAreas()) {
        if (area->IsActiveAndEnabled()) area->Fit();
    }
}

void SafeArea::Fit() {
    Vector2 screen = Interface::ScreenSize();
    Rect safe = Interface::SafeArea();
    RectTransform& rect = Transform();
    rect.AnchorMin = {Left ? safe.x / screen.x : 0, Bottom ? 1 - safe.Bottom() / screen.y : 0};
    rect.AnchorMax = {Right ? safe.Right() / screen.x : 1, Top ? 1 - safe.y / screen.y : 1};
    rect.AnchoredPosition = rect.SizeDelta = {};
}

} // namespace Engine
