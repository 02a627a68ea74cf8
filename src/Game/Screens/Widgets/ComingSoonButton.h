#pragma once
// Button for a feature of a later version. A tap shows a "coming soon" toast.

#include "Engine/UI/Pointer.h"

namespace Game {

class ToastMessageService;

class ComingSoonButton final : public Component, public IPointerClick {
public:
    REFLECT(ComingSoonButton)
    void OnConstructed(ToastMessageService* toasts) { this->toasts = toasts; }
    void OnPointerClick(PointerEvent&) override;

private:
    ToastMessageService* toasts = nullptr;
};

} // namespace Game
