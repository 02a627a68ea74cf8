#pragma once
// Fonts and glyph rasterising, with fallback fonts per script.

#include "Engine/Base/Name.h"
#include "Engine/Render/Painter.h"

namespace Engine {

// Regional variant of Han characters. A text's font name chooses it: "Japanese", "Korean" or "Traditional"; all others
// get the simplified form. "Title" is the rounded bold face of titles, buttons and numbers; characters that it lacks
// come from the bold default face.
enum class EHan : uint8_t { Simplified, Japanese, Korean, Traditional, Title };
EHan HanOf(Name font);

struct LetterStyle {
    float Size = 36; // in pixels
    bool Bold = false, Italic = false;
    float Outline = 0; // above 0: rasterises only the outline, that many pixels wide
    int Phase = 0;     // subpixel position, in quarters of a pixel
    EHan Han = EHan::Simplified;

    bool operator==(const LetterStyle&) const = default;
};

struct LetterPicture {
    Pixels Picture; // white; only the alpha channel counts
    int Left = 0;   // pixels from the pen to the picture's left edge
    int Top = 0;    // pixels from the base line up to the picture's upper edge
};
LetterPicture PaintLetter(char32_t code, const LetterStyle& style);

// Draws a short text centred at `middle`; `height` is the height of its capitals.
void PaintLetters(Pixels& pixels, std::string_view text, Vector2 middle, float height, Color color);

// Makes the interface measure texts with these fonts. Without any font file one error is logged, and texts are laid out
// with approximate widths.
void InstallFonts();

} // namespace Engine
