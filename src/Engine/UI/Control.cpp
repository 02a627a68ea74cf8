/*
 * Enters each control in the list of its object's RectTransform, where those that lie behind come
 * first. OnAdded must run before Transform is used, and the destructor removes the entry.
 */
#include "Engine/UI/Control.h"

#include "Engine/UI/Canvas.h"

namespace Engine {

RectTransform& Control::Transform() const { return *transform; }

void Control::OnAdded() {
    // A repeated call must not enter the control twice.
    if (transform) return;
    transform = Owner().Require<RectTransform>();
    auto& controls = transform->controls;
    auto place = LiesBehind() ? std::find_if(controls.begin(), controls.end(),
                                             [](Control* other) { return !other->LiesBehind(); })
                              : controls.end();
    controls.insert(place, this);
}

Control::~Control() {
    if (RectTransform* rect = transform.Get()) std::erase(rect->controls, this);
}

bool DrawState::IsVisible(const Rect& area) const { return Canvas::Surround(Place, area).Overlaps(Clip); }

} // namespace Engine
