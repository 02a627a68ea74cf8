#pragma once
// Dropdown (combo box): a tap opens a list of options below the control.

#include "Engine/UI/Button.h"

namespace Engine {

class Dropdown : public Pressable, public IPointerClick {
public:
    std::vector<std::string> Options;
    int Value = 0;     // setting it directly notifies nobody
    Ref<Text> Caption; // shows the selected option; by default the first text in the children
    float ItemHeight = 88;
    int MaxVisibleItems = 6; // longer lists scroll
    REFLECT_DERIVED(Dropdown, Pressable, Options, Value, Caption, ItemHeight, MaxVisibleItems)

    Listeners<int> OnChanged;
    void Set(int value, bool notify = true);
    void Open();
    void Close();
    bool IsOpen() const { return static_cast<bool>(unfolded); }
    // The open list, with buttons named "Item 0", "Item 1" …; null while closed.
    Object* Unfolded() const { return unfolded; }

    void Frame(DrawState& state) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnDisable() override;

private:
    Ref<Object> unfolded;
};

} // namespace Engine
