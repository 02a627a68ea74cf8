#pragma once
// Toggle (check box), and groups of toggles of which one is on: tabs, filters, difficulty.

#include "Engine/UI/Button.h"

namespace Engine {

class ToggleGroup;

class Toggle : public Pressable, public IPointerClick {
public:
    bool IsOn = false;     // setting it directly notifies nobody
    Ref<Object> Checkmark; // visible while it is on
    Ref<ToggleGroup> Group;
    REFLECT_DERIVED(Toggle, Pressable, IsOn, Checkmark, Group)

    Listeners<bool> OnChanged;
    // Switches the others of its group off first, which notify before it does.
    void Set(bool on, bool notify = true);

    void OnEnable() override { Join(); }
    void OnDisable() override;
    void Frame(DrawState& state) override;
    void OnPointerClick(PointerEvent& event) override;

protected:
    bool IsSelected() const override { return IsOn; }

private:
    void Join(); // joins `Group`, which may have been set after OnEnable
};

class ToggleGroup : public Control {
public:
    bool AllowNone = false; // a second tap switches the active toggle off
    REFLECT(ToggleGroup, AllowNone)

    std::vector<Toggle*> Toggles() const; // in the order in which they joined
    Toggle* Active() const;               // the one that is on, or null

private:
    friend class Toggle;
    std::vector<Ref<Toggle>> toggles;
};

} // namespace Engine
