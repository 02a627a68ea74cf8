/*
 * Switches greyscale for an image, a text or a whole subtree. Images and canvas groups carry a
 * flag for it, whereas a text has its colour swapped for grey and later put back.
 */
#include "Kit/UIModule/Effects/GrayScale.h"

#include "Engine/UI/Groups.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"

namespace Kit {

void ImageChangeGrayScale::SetGrayScale(bool grayscale) {
    if (auto* image = Owner().Get<Image>())
        image->GrayScale = grayscale;
    else if (Owner().Parent())
        UIEffectHelper::SetAllChildrenToGrayscale(*Owner().Parent(), grayscale);
}

void TextChangeGrayScale::SetGrayScale(bool grayscale) {
    auto* text = Owner().Get<Text>();
    // ownColor has a value exactly while the text is grey. Without this check a second greying
    // would save the grey as the text's own colour.
    if (!text || grayscale == ownColor.has_value()) return;
    if (grayscale) ownColor = std::exchange(text->Color, Color{0.5f, 0.5f, 0.5f, 1});
    if (!grayscale) text->Color = *std::exchange(ownColor, std::nullopt);
}

void UIEffectHelper::SetAllChildrenToGrayscale(Object& object, bool value) {
    object.Require<CanvasGroup>().GrayScale = value;
}

} // namespace Kit
