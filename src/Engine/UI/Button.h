#pragma once
// Buttons, and the base class of all controls that can be pressed.

#include "Engine/UI/Control.h"
#include "Engine/UI/Listeners.h"
#include "Engine/UI/Pointer.h"

namespace Engine {

class Text;

// Shows the states pressed and disabled by its colour.
class Pressable : public Control, public IPointerDown, public IPointerUp, public IPointerEnter, public IPointerExit {
public:
    bool Interactable = true;
    Color NormalColor, PressedColor{0.78f, 0.78f, 0.78f, 1}, SelectedColor, DisabledColor{0.62f, 0.62f, 0.66f, 0.7f};
    REFLECT(Pressable, Interactable, NormalColor, PressedColor, SelectedColor, DisabledColor)

    bool CanInteract() const; // false if a parent group forbids it, too
    bool IsPressed() const { return down && over; }

    bool IsTouchable() const override { return true; }
    void Frame(DrawState& state) override;
    void OnPointerDown(PointerEvent&) override { down = over = true; }
    void OnPointerUp(PointerEvent&) override { down = false; }
    void OnPointerEnter(PointerEvent&) override { over = true; }
    void OnPointerExit(PointerEvent&) override { over = false; }
    void OnDisable() override { down = over = false; }

protected:
    virtual bool IsSelected() const { return false; }

private:
    bool down = false, over = false;
};

class Button : public Pressable, public IPointerClick {
public:
    REFLECT_DERIVED(Button, Pressable)

    Listeners<> OnClick;
    void Press(); // like a tap, even if it isn't interactable

    Text* Label() const; // the first text in its children
    void SetLabel(std::string_view text);

    void OnPointerClick(PointerEvent& event) override;
};

} // namespace Engine
