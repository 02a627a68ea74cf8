#pragma once
// Font metrics for text layout, with or without a window.

#include "Engine/Base/Name.h"

namespace Engine {

// All measures are for font size 1.
class FontMetrics {
public:
    virtual ~FontMetrics() = default;
    virtual float Advance(Name font, char32_t code, bool bold) const = 0; // 0 for combining marks
    virtual float Ascent(Name font) const = 0;                            // above the baseline
    virtual float Descent(Name font) const = 0;                           // below the baseline, positive
    virtual float LineHeight(Name font) const = 0;                        // distance of baselines

    // Installs the renderer's real fonts. Without them, or with null, an approximation is used.
    static void Install(const FontMetrics* metrics);
    static const FontMetrics& Current();
    static uint32_t Version(); // changes with each installation, after which all texts are laid out again
};

} // namespace Engine
