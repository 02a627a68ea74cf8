#pragma once
// One choice out of several, which unfold below it when it is tapped.

#include "Engine/UI/Button.h"

namespace Engine {

class Dropdown : public Pressable, public IPointerClick {
public:
    std::vector<std::string> Options;
    int Value = 0;     // written directly, nobody is told
    Ref<Text> Caption; // shows the choice; the first text below it unless set
    float ItemHeight = 88;
    int MaxVisibleItems = 6; // more are scrolled
    REFLECT_DERIVED(Dropdown, Pressable, Options, Value, Caption, ItemHeight, MaxVisibleItems)

    Listeners<int> OnChanged;
    void Set(int value, bool notify = true);
    void Open();
    void Close();
    bool IsOpen() const { return static_cast<bool>(unfolded); }
    // The unfolded choices are buttons named "Item 0", "Item 1" …
    Object* Unfolded() const { return unfolded; }

    void Frame(DrawState& state) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnDisable() override;

private:
    Ref<Object> unfolded;
};

} // namespace Engine
