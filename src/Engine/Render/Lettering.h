#pragma once
// The letters of every text: the machine's free fonts, one helping out where another lacks a script.

#include "Engine/Base/Name.h"
#include "Engine/Render/Painter.h"

namespace Engine {

// Characters of Chinese origin look different from country to country. A text's font says which form it wants:
// "Japanese", "Korean" or "Traditional"; all others get the simplified one. "Title" is the fat round hand of titles,
// buttons and numbers; letters it lacks come from the plain bold face.
enum class EHan : uint8_t { Simplified, Japanese, Korean, Traditional, Title };
EHan HanOf(Name font);

struct LetterStyle {
    float Size = 36; // in pixels
    bool Bold = false, Italic = false;
    float Outline = 0; // paints the rim of that many pixels around the letter instead of the letter
    int Phase = 0;     // how many quarters of a pixel to the right of the pen's pixel
    EHan Han = EHan::Simplified;

    bool operator==(const LetterStyle&) const = default;
};

struct LetterPicture {
    Pixels Picture; // white; only the opacity says what is there
    int Left = 0;   // from the pen's pixel to the picture's left edge
    int Top = 0;    // from the base line up to the picture's upper edge
};
LetterPicture PaintLetter(char32_t code, const LetterStyle& style);

// A short text with its middle at that pixel, its capitals as high as that.
void PaintLetters(Pixels& pixels, std::string_view text, Vector2 middle, float height, Color color);

// From now on texts are measured with these fonts. Without any, one line of the log says so, and texts are laid out
// with plain measures.
void InstallFonts();

} // namespace Engine
