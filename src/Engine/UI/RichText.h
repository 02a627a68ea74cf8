#pragma once
// Rich text parser and line breaker. Tags: <b>, <i>, <color=#RRGGBB>, <size=55%>, <pos=55%>, <space=0.25em>, <sprite
// name="boss">, <bounce a=0.2>, <br>. The text is split into styled characters, and these into lines; controls place
// the lines.

#include "Engine/Base/Math.h"
#include "Engine/Base/Name.h"

namespace Engine {

struct TextStyle {
    Name Font;
    float Size = 36;
    Engine::Color Color;
    bool Bold = false, Italic = false;
    bool Rich = true;      // parses tags; otherwise they are shown as text
    float LineSpacing = 1; // relative to the font's line height
    float Spacing = 0;     // between characters, in hundredths of the font size

    bool operator==(const TextStyle&) const = default;
};

// A character, an inline picture, or a change of the pen position.
struct TextPiece {
    enum EKind : uint8_t { Character, Picture, Space, Position } Kind = Character;
    bool Bold = false, Italic = false;
    char32_t Code = 0;
    Name Sprite;
    float Width = 0; // advance of the pen; for Position: target as a share of the text's width
    float Size = 0;
    float Bounce = 0; // amplitude of the bounce, in font sizes
    Engine::Color Color;
};

struct TextLine {
    int First = 0, Last = 0; // range of pieces without Last; includes trailing blanks
    float Width = 0;         // without trailing blanks
    float Ascent = 0, Descent = 0, Height = 0;
};

// Decodes the next UTF-8 character. An invalid byte gives one replacement character.
char32_t NextCharacter(std::string_view text, size_t& at);
void AppendCharacter(std::string& text, char32_t code);

// Splits a text into pieces. Unknown tags stay visible, which shows the mistake and loses no text.
void ReadPieces(std::string_view text, const TextStyle& style, std::vector<TextPiece>& pieces);

// Word wrap: lines break at blanks, after hyphens and between ideographs; a word longer than a line breaks anywhere. A
// width of 0 or less doesn't wrap.
void BreakLines(std::span<const TextPiece> pieces, const TextStyle& style, float width, std::vector<TextLine>& lines);

// The text without tags and inline pictures.
std::string PlainText(std::string_view text);

} // namespace Engine
