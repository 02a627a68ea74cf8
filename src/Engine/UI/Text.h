#pragma once
// Text control with the rich text tags of RichText.h.

#include "Engine/UI/Control.h"
#include "Engine/UI/Listeners.h"
#include "Engine/UI/RichText.h"

namespace Engine {

enum class ETextAlign : uint8_t { Left, Center, Right };
enum class EVerticalAlign : uint8_t { Top, Middle, Bottom };
enum class EOverflow : uint8_t { Overflow, Ellipsis, Truncate };
REFLECT_ENUM(ETextAlign, Left, Center, Right)
REFLECT_ENUM(EVerticalAlign, Top, Middle, Bottom)
REFLECT_ENUM(EOverflow, Overflow, Ellipsis, Truncate)

class Text : public Graphic {
public:
    std::string Value;
    Name Font;
    float Size = 36, MinSize = 18;
    bool AutoSize = false; // shrinks the text, down to MinSize, until it fits
    bool Bold = false, Italic = false, RichText = true, Wrap = true;
    ETextAlign Align = ETextAlign::Left;
    EVerticalAlign VerticalAlign = EVerticalAlign::Middle;
    EOverflow Overflow = EOverflow::Overflow;
    float LineSpacing = 1, Spacing = 0;
    float Outline = 0; // around each character, in font sizes: 0.08 is a bold one
    Engine::Color OutlineColor{0.1f, 0.08f, 0.14f, 1};
    int MaxVisibleCharacters = -1; // typewriter effect; -1 shows all
    std::optional<float> Scroll;   // for lines wider than the rectangle: offset to the left, clipped on both sides
    REFLECT_DERIVED(Text, Graphic, Value, Font, Size, MinSize, AutoSize, Bold, Italic, RichText, Wrap, Align,
                    VerticalAlign, Overflow, LineSpacing, Spacing, Outline, OutlineColor, MaxVisibleCharacters)

    float PreferredWidth();             // of the longest line, without wrapping
    float PreferredHeight(float width); // wrapped at this width; 0: no wrapping
    std::string PlainValue() const { return PlainText(Value); }

    // The visible characters with their corners, relative to the top left corner of the rectangle, y up. Call
    // CharactersChanged after moving them; the next change of the text resets them.
    std::span<Glyph> Characters() { return glyphs; }
    void CharactersChanged();
    int CharacterCount(); // without tags, with blanks
    Rect Bounds();        // of the visible characters
    void ForceUpdate();   // lays out the characters now and not when they are drawn

    // Called after the characters of any text were laid out anew.
    static Listeners<Text&>& TextChanged();

    void Draw(DrawList& list, const DrawState& state) override;
    SizeWish Wish(int axis) override;

private:
    struct InlinePicture {
        Rect Area;
        Name Sprite;
        int Index = 0;
    };
    // Everything that the laid-out characters depend on.
    struct Source {
        TextStyle style;
        Vector2 area;
        float minSize = 0;
        ETextAlign align = ETextAlign::Left;
        EVerticalAlign verticalAlign = EVerticalAlign::Middle;
        EOverflow overflow = EOverflow::Overflow;
        bool wrap = true, autoSize = false;
        uint32_t fonts = 0;
        bool operator==(const Source&) const = default;
    };

    TextStyle Style() const;
    bool Update(Vector2 area); // true if the characters were laid out anew
    void Prepare();            // parses the text, for measuring
    void Arrange(const Source& source);
    float FitSize(const Source& source);
    void PlaceLine(const Source& source, TextLine line, float top, bool shortened);

    std::string madeValue, piecesValue;
    Source made;
    TextStyle piecesStyle;
    uint32_t piecesFonts = 0;
    std::vector<TextPiece> pieces;
    std::vector<TextLine> lines;
    std::vector<Glyph> glyphs;
    std::vector<InlinePicture> pictures;
    uint64_t version = 0;
    float measuredWidth = -1, heightAt = -1, heightThere = 0;
    bool bounces = false;
};

} // namespace Engine
