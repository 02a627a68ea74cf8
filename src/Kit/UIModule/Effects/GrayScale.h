#pragma once
// Greyscale effect for content that the player has not unlocked.
//
//     UIEffectHelper::SetAllChildrenToGrayscale(View->heroCard->Owner(), !hero.IsUnlocked);   // and all below it
//     View->grayscaleEffect->SetGrayScale(!hero.IsUnlocked);                                  // only this image

#include "Engine/Scene/Object.h"

namespace Kit {

class ChangeGrayScaleBase : public Component {
public:
    REFLECT(ChangeGrayScaleBase)
    virtual void SetGrayScale(bool grayscale) = 0;
    void EnableGrayScale() { SetGrayScale(true); }
    void DisableGrayScale() { SetGrayScale(false); }
};

// On an object without an image it greys the parent, siblings included.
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
    std::optional<Color> ownColor; // the text's colour before it was greyed
};

namespace UIEffectHelper {
void SetAllChildrenToGrayscale(Object& object, bool value);
}

} // namespace Kit
