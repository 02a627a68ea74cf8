#pragma once
// Players' texts with their tags: <b>, <i>, <color=#RRGGBB>, <size=55%>, <pos=55%>, <space=0.25em>, <sprite
// name="boss">, <bounce a=0.2>, <br>. It cuts a text into styled characters and these into lines; controls then place
// the lines.

#include "Engine/Base/Math.h"
#include "Engine/Base/Name.h"

namespace Engine {

struct TextStyle {
    Name Font;
    float Size = 36;
    Engine::Color Color;
    bool Bold = false, Italic = false;
    bool Rich = true;      // tags are read; otherwise they are plain text
    float LineSpacing = 1; // times the font's own
    float Spacing = 0;     // between characters, in hundredths of the size

    bool operator==(const TextStyle&) const = default;
};

// A character, an inline picture, or a jump of the pen.
struct TextPiece {
    enum EKind : uint8_t { Character, Picture, Space, Position } Kind = Character;
    bool Bold = false, Italic = false;
    char32_t Code = 0;
    Name Sprite;
    float Width = 0; // what the pen moves by; for Position: the place, as a share of the text's width
    float Size = 0;
    float Bounce = 0; // height of its hops, in sizes
    Engine::Color Color;
};

struct TextLine {
    int First = 0, Last = 0; // pieces from First up to, and without, Last; blanks at the end belong to it
    float Width = 0;         // without blanks at the end
    float Ascent = 0, Descent = 0, Height = 0;
};

// The next character of a text in UTF-8; a broken byte is read as one replacement character.
char32_t NextCharacter(std::string_view text, size_t& at);
void AppendCharacter(std::string& text, char32_t code);

// Tags that are not known stay visible: that shows the mistake and loses no text.
void ReadPieces(std::string_view text, const TextStyle& style, std::vector<TextPiece>& pieces);

// Lines break at blanks, after hyphens and between ideographs; a word longer than a line breaks where it must.
// A width of 0 or less does not wrap.
void BreakLines(std::span<const TextPiece> pieces, const TextStyle& style, float width, std::vector<TextLine>& lines);

// Without its tags, as a player reads it; an inline picture is left out.
std::string PlainText(std::string_view text);

} // namespace Engine
