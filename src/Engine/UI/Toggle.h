#pragma once
// A switch, and groups of switches of which one is on: tabs, filters, difficulty.

#include "Engine/UI/Button.h"

namespace Engine {

class ToggleGroup;

class Toggle : public Pressable, public IPointerClick {
public:
    bool IsOn = false;     // written directly, nobody is told
    Ref<Object> Checkmark; // visible while it is on
    Ref<ToggleGroup> Group;
    REFLECT_DERIVED(Toggle, Pressable, IsOn, Checkmark, Group)

    Listeners<bool> OnChanged;
    // The others of its group are off, and have said so, before it says that it is on.
    void Set(bool on, bool notify = true);

    void OnEnable() override { Join(); }
    void OnDisable() override;
    void Frame(DrawState& state) override;
    void OnPointerClick(PointerEvent& event) override;

protected:
    bool IsSelected() const override { return IsOn; }

private:
    void Join(); // the group, which may have been set since
};

class ToggleGroup : public Control {
public:
    bool AllowNone = false; // a second tap switches the last one off
    REFLECT(ToggleGroup, AllowNone)

    std::vector<Toggle*> Toggles() const; // in the order in which they joined
    Toggle* Active() const;               // the one that is on, or none

private:
    friend class Toggle;
    std::vector<Ref<Toggle>> toggles;
};

} // namespace Engine
