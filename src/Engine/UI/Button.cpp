/*
 * Tints a control by its state and turns clicks into OnClick, provided that neither the control
 * nor a parent group forbids it.
 */
#include "Engine/UI/Button.h"

#include "Engine/UI/Interface.h"
#include "Engine/UI/Text.h"

namespace Engine {

bool Pressable::CanInteract() const {
    return Interactable && IsActiveAndEnabled() && Interface::StateOf(Transform()).Interactable;
}

void Pressable::Frame(DrawState& state) {
    // Disabled outranks pressed, and pressed outranks selected. The inherited flag counts as well,
    // so a button in a blocked group looks disabled although its own flag is true.
    state.Tint = state.Tint * (!Interactable || !state.Interactable ? DisabledColor
                               : IsPressed()                        ? PressedColor
                               : IsSelected()                       ? SelectedColor
                                                                    : NormalColor);
}

void Button::Press() { OnClick.Invoke(); }

void Button::OnPointerClick(PointerEvent&) {
    if (CanInteract()) Press();
}

Text* Button::Label() const { return Owner().GetInChildren<Text>(true); }

void Button::SetLabel(std::string_view text) {
    if (Text* label = Label()) label->Value = text;
}

} // namespace Engine
