#include "Engine/UI/Control.h"

#include "Engine/UI/Canvas.h"

namespace Engine {

void Control::OnAdded() {
    if (transform) return;
    transform = Owner().Require<RectTransform>();
    transform->controls.push_back(this);
}

Control::~Control() {
    if (RectTransform* rect = transform.Get()) std::erase(rect->controls, this);
}

bool DrawState::IsVisible(const Rect& area) const { return Canvas::Surround(Place, area).Overlaps(Clip); }

} // namespace Engine
