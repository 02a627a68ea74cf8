#pragma once
// How wide and high characters are. Texts are laid out with it in every run, with a window or without.

#include "Engine/Base/Name.h"

namespace Engine {

// All measures are for a font size of 1; they grow with the size.
class FontMetrics {
public:
    virtual ~FontMetrics() = default;
    virtual float Advance(Name font, char32_t code, bool bold) const = 0; // 0 for marks that sit on the letter before
    virtual float Ascent(Name font) const = 0;                            // above the base line
    virtual float Descent(Name font) const = 0;                           // below it, a positive number
    virtual float LineHeight(Name font) const = 0;                        // from one base line to the next

    // The renderer installs the real fonts; until then there is a plain approximation. Null brings that one back.
    static void Install(const FontMetrics* metrics);
    static const FontMetrics& Current();
    static uint32_t Version(); // grows with each installation, after which all texts are measured anew
};

} // namespace Engine
