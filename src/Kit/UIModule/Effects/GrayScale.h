#pragma once
// What the player does not have yet is shown grey.
//
//     UIEffectHelper::SetAllChildrenToGrayscale(View->heroCard->Owner(), !hero.IsUnlocked);    // with all below it
//     View->grayscaleEffect->SetGrayScale(!hero.IsUnlocked);                                   // only what it stands
//     on

#include "Engine/Scene/Object.h"

namespace Kit {

class ChangeGrayScaleBase : public Component {
public:
    REFLECT(ChangeGrayScaleBase)
    virtual void SetGrayScale(bool grayscale) = 0;
    void EnableGrayScale() { SetGrayScale(true); }
    void DisableGrayScale() { SetGrayScale(false); }
};

// Where it stands on no image it greys everything beside it.
class ImageChangeGrayScale final : public ChangeGrayScaleBase {
public:
    bool activeOnStart = false;
    REFLECT(ImageChangeGrayScale, activeOnStart)

    void SetGrayScale(bool grayscale) override;
    void Start() override {
        if (activeOnStart) EnableGrayScale();
    }
};

class TextChangeGrayScale final : public ChangeGrayScaleBase {
public:
    void SetGrayScale(bool grayscale) override;

private:
    std::optional<Color> ownColor; // while it is grey
};

namespace UIEffectHelper {
void SetAllChildrenToGrayscale(Object& object, bool value);
}

} // namespace Kit
