/*
 * Switches toggles and keeps at most one of a group on when it changes through Set. Clicks go
 * through Set, which joins the group first so that the group's list includes this toggle; Frame
 * then brings the checkmark in line with IsOn. A disabled toggle leaves its group and can be set
 * without regard to it.
 */
#include "Engine/UI/Toggle.h"

namespace Engine {

void Toggle::Set(bool on, bool notify) {
    if (IsOn == on) return;
    if (IsActiveAndEnabled()) Join();
    ToggleGroup* group = IsActiveAndEnabled() ? Group.Get() : nullptr;
    // Without AllowNone, the active toggle goes off only when another one is switched on.
    if (group && !on && !group->AllowNone && group->Active() == this) return;
    IsOn = on;
    if (group && on) {
        // Toggles() returns a copy, so listeners may make toggles join or leave during the loop.
        for (Toggle* other : group->Toggles()) {
            if (other == this || !other->IsOn || !other->IsAlive()) continue;
            other->IsOn = false;
            if (notify) other->OnChanged.Invoke(false);
        }
    }
    if (notify) OnChanged.Invoke(on);
}

void Toggle::Join() {
    ToggleGroup* group = Group;
    if (!group) return;
    bool joined =
        std::any_of(group->toggles.begin(), group->toggles.end(), [&](auto& toggle) { return toggle.Get() == this; });
    if (!joined) group->toggles.push_back(this);
}

void Toggle::OnDisable() {
    Pressable::OnDisable();
    if (ToggleGroup* group = Group)
        std::erase_if(group->toggles, [&](auto& toggle) { return !toggle || toggle.Get() == this; });
}

void Toggle::Frame(DrawState& state) {
    Pressable::Frame(state);
    Join();
    if (Checkmark && Checkmark->IsSetActive() != IsOn) Checkmark->SetActive(IsOn);
}

void Toggle::OnPointerClick(PointerEvent&) {
    if (CanInteract()) Set(!IsOn);
}

std::vector<Toggle*> ToggleGroup::Toggles() const {
    std::vector<Toggle*> list;
    for (auto& toggle : toggles) {
        if (toggle) list.push_back(toggle);
    }
    return list;
}

Toggle* ToggleGroup::Active() const {
    for (auto& toggle : toggles) {
        if (toggle && toggle->IsOn) return toggle;
    }
    return nullptr;
}

} // namespace Engine
