/*
 * Turns marked-up UTF-8 text into styled pieces, and these into lines that fit a width.
 * `ReadPieces` runs the text through a `PieceReader`, whose current font state is changed by tags
 * and copied into each piece it adds. `BreakLines` then adds up the widths of the pieces and
 * stores lines as index ranges, which are of use only together with the same pieces. Widths are
 * fixed while reading, except for positions in percent, so a change of font or size needs both
 * steps again.
 */
#include "Engine/UI/RichText.h"

#include "Engine/UI/Fonts.h"

#include <charconv>

namespace Engine {

namespace {

// U+3000 is the ideographic space. U+200B is the zero-width space, which allows a break without a
// visible gap. The no-break space U+00A0 is absent and so offers no break.
bool IsBlank(char32_t code) { return code == ' ' || code == '\t' || code == 0x3000 || code == 0x200B; }

// Ideographic scripts: a line may break between any two characters.
bool IsIdeograph(char32_t code) {
    // The first range also covers kana and Hangul. The excluded codes are commas, full stops,
    // exclamation and question marks: they offer no break before them, so if one overflows, the
    // ideograph before it moves to the next line too.
    return (code >= 0x2E80 && code <= 0xD7A3 && !(code >= 0x3001 && code <= 0x3002)) ||
           (code >= 0xF900 && code <= 0xFAFF) ||
           (code >= 0xFF00 && code <= 0xFFEF && code != 0xFF0C && code != 0xFF01 && code != 0xFF1F);
}

// Parses "55%", "0.25em", "12", "+4" into number and unit, independently of the locale.
struct Measure {
    float value = 0;
    // Points into the text given to `ReadMeasure`, so it lives no longer than that.
    std::string_view unit;
    // Either sign sets `relative`, but only a size without a unit heeds it.
    bool relative = false, valid = false;
};

Measure ReadMeasure(std::string_view text) {
    Measure measure;
    if (text.starts_with('+') || text.starts_with('-')) measure.relative = true;
    // `from_chars` accepts a minus but no plus.
    if (text.starts_with('+')) text.remove_prefix(1);
    auto [end, problem] = std::from_chars(text.data(), text.data() + text.size(), measure.value);
    // `from_chars` also reads "inf" and "nan", which would spoil the widths.
    measure.valid = problem == std::errc() && std::isfinite(measure.value);
    if (measure.valid) measure.unit = text.substr(end - text.data());
    return measure;
}

float Length(const Measure& measure, float size) { return measure.unit == "em" ? measure.value * size : measure.value; }

std::string_view Unquoted(std::string_view text) {
    while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
    while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
    // The length check keeps a lone quote from counting as both the opening and the closing one.
    if (text.size() >= 2 && (text.front() == '"' || text.front() == '\'') && text.back() == text.front()) {
        return text.substr(1, text.size() - 2);
    }
    return text;
}

class PieceReader {
public:
    PieceReader(const TextStyle& style, std::vector<TextPiece>& pieces)
        : style(style), pieces(pieces), metrics(FontMetrics::Current()), bold(style.Bold), italic(style.Italic),
          size(style.Size), color(style.Color) {}

    void Read(std::string_view text) {
        for (size_t at = 0; at < text.size();) {
            // If this is no tag, the `<` is added as a character and reading goes on right behind
            // it. In "a < b > c" the name before the first blank is empty, so the text stays as it
            // is.
            if (style.Rich && text[at] == '<') {
                size_t end = text.find('>', at);
                if (end != std::string_view::npos && end - at < 128 && Tag(text.substr(at + 1, end - at - 1))) {
                    at = end + 1;
                    continue;
                }
            }
            char32_t code = NextCharacter(text, at);
            // Windows line ends thus give one line break.
            if (code != '\r') Add(code);
        }
    }

private:
    TextPiece Piece(TextPiece::EKind kind, float width) const {
        TextPiece piece;
        piece.Kind = kind;
        piece.Width = width;
        piece.Bold = bold;
        piece.Italic = italic;
        piece.Size = size;
        piece.Bounce = bounce;
        piece.Color = color;
        return piece;
    }

    void Add(char32_t code) {
        float width = code == '\n' ? 0 : metrics.Advance(style.Font, code, bold) * size;
        // Spacing 10 at size 36 adds 3.6 units. Characters without width, such as a line break,
        // get none.
        if (width > 0) width += style.Spacing / 100 * size;
        pieces.push_back(Piece(TextPiece::Character, width));
        pieces.back().Code = code;
    }

    // False for unknown tags.
    bool Tag(std::string_view tag) {
        // Either separator ends the name, so `size=55%` and `sprite name="boss"` both split into
        // name and value.
        size_t end = tag.find_first_of("= ");
        std::string_view name = tag.substr(0, end);
        std::string_view value = end == std::string_view::npos ? "" : Unquoted(tag.substr(end + 1));
        // Bold and italic have no stack: one closing tag returns to the style's own setting,
        // however many were opened.
        if (name == "b" || name == "/b")
            bold = name == "b" || style.Bold;
        else if (name == "i" || name == "/i")
            italic = name == "i" || style.Italic;
        else if (name == "br")
            Add('\n');
        else if (name == "color" || name.starts_with('#'))
            return OpenColor(name == "color" ? value : name);
        else if (name == "/color")
            Close(colors, color, style.Color);
        else if (name == "size")
            return OpenSize(value);
        else if (name == "/size")
            Close(sizes, size, style.Size);
        else if (name == "bounce")
            bounce = ReadMeasure(value.starts_with("a=") ? value.substr(2) : "0.2").value;
        else if (name == "/bounce")
            bounce = 0;
        else if (name == "pos" || name == "space")
            return Jump(name, value);
        else if (name == "sprite")
            return Sprite(value);
        else
            return name == "/pos" || name == "u" || name == "/u" || name == "s" || name == "/s" || name == "nobr" ||
                   name == "/nobr";
        return true;
    }

    bool OpenColor(std::string_view value) {
        auto parsed = ParseColor(value);
        if (!parsed) return false;
        // Saved only after the value was parsed, so a refused tag leaves the stack unchanged.
        colors.push_back(color);
        color = *parsed;
        return true;
    }

    bool OpenSize(std::string_view value) {
        Measure measure = ReadMeasure(value);
        if (!measure.valid) return false;
        // Percent and em refer to the style's size, not to the enclosing tag. With a style of 36,
        // `size=50%` gives 18 at any depth, and `size=+4` within it gives 22.
        float next = measure.unit == "%"    ? style.Size * measure.value / 100
                     : measure.unit == "em" ? style.Size * measure.value
                     : measure.relative     ? size + measure.value
                                            : measure.value;
        sizes.push_back(size);
        size = std::clamp(next, 1.f, 2000.f);
        return true;
    }

    bool Jump(std::string_view name, std::string_view value) {
        Measure measure = ReadMeasure(value);
        if (!measure.valid) return false;
        if (name == "space") {
            pieces.push_back(Piece(TextPiece::Space, Length(measure, size)));
        } else {
            // The width of the text is unknown here, so a share is stored as a fraction and marked
            // by `Code`: "55%" becomes 0.55 with '%', while "2em" at size 36 becomes 72 with 0.
            bool share = measure.unit == "%";
            pieces.push_back(Piece(TextPiece::Position, share ? measure.value / 100 : Length(measure, size)));
            pieces.back().Code = share ? '%' : 0;
        }
        return true;
    }

    bool Sprite(std::string_view value) {
        // name="boss", ="boss", or a bare name; further attributes are ignored
        size_t name = value.find("name=");
        if (name != std::string_view::npos) value = value.substr(name + 5);
        if (value.starts_with('"')) {
            size_t close = value.find('"', 1);
            if (close != std::string_view::npos) value = value.substr(1, close - 1);
        }
        if (value.empty()) return false;
        pieces.push_back(Piece(TextPiece::Picture, size * 1.1f));
        pieces.back().Sprite = value;
        return true;
    }

    // A closing tag without an opening one falls back to the style's value.
    template<class T> static void Close(std::vector<T>& stack, T& current, T otherwise) {
        current = stack.empty() ? otherwise : stack.back();
        if (!stack.empty()) stack.pop_back();
    }

    const TextStyle& style;
    std::vector<TextPiece>& pieces;
    const FontMetrics& metrics;
    bool bold, italic;
    float size, bounce = 0;
    Color color;
    // Values to return to, innermost last; the current ones are in `color` and `size`.
    std::vector<Color> colors;
    std::vector<float> sizes;
};

} // namespace

// Moves `at` behind the character. It must be within the text on entry, since it advances even at
// the end.
char32_t NextCharacter(std::string_view text, size_t& at) {
    auto byte = [&](size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
    unsigned first = byte(at++);
    if (first < 0x80) return first;
    // 0xC0 and 0xC1 could only start overlong forms and get 0. Bytes from 0xF5 on get 2 here,
    // hence the second test below.
    int more = first >= 0xF0 && first < 0xF5 ? 3 : first >= 0xE0 ? 2 : first >= 0xC2 ? 1 : 0;
    if (more == 0 || first >= 0xF5) return 0xFFFD;
    char32_t code = first & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        unsigned next = byte(at + i);
        // `at` is only past the first byte, so the next call starts with the offending one: C3 41
        // gives U+FFFD, then "A".
        if ((next & 0xC0) != 0x80) return 0xFFFD;
        code = code << 6 | (next & 0x3F);
    }
    at += more;
    return code;
}

// The inverse of `NextCharacter`: 0xE9 becomes the bytes C3 A9. Expects a code up to 0x10FFFF.
void AppendCharacter(std::string& text, char32_t code) {
    if (code < 0x80) {
        text += static_cast<char>(code);
    } else if (code < 0x800) {
        text += {static_cast<char>(0xC0 | code >> 6), static_cast<char>(0x80 | (code & 0x3F))};
    } else if (code < 0x10000) {
        text += {static_cast<char>(0xE0 | code >> 12), static_cast<char>(0x80 | (code >> 6 & 0x3F)),
                 static_cast<char>(0x80 | (code & 0x3F))};
    } else {
        text += {static_cast<char>(0xF0 | code >> 18), static_cast<char>(0x80 | (code >> 12 & 0x3F)),
                 static_cast<char>(0x80 | (code >> 6 & 0x3F)), static_cast<char>(0x80 | (code & 0x3F))};
    }
}

void ReadPieces(std::string_view text, const TextStyle& style, std::vector<TextPiece>& pieces) {
    pieces.clear();
    PieceReader(style, pieces).Read(text);
}

void BreakLines(std::span<const TextPiece> pieces, const TextStyle& style, float width, std::vector<TextLine>& lines) {
    lines.clear();
    const FontMetrics& metrics = FontMetrics::Current();
    float ascent = metrics.Ascent(style.Font), descent = metrics.Descent(style.Font);
    float lineHeight = metrics.LineHeight(style.Font) * style.LineSpacing;
    int count = static_cast<int>(pieces.size());

    // Ends a line at `last` and measures it again, since the break may be before the pen.
    auto close = [&](int first, int last) {
        TextLine line{first, last};
        float pen = 0, largest = 0;
        for (int i = first; i < last; ++i) {
            const TextPiece& piece = pieces[i];
            if (piece.Kind == TextPiece::Position) {
                // Without wrapping there is no width to take a share of, so such a position is the
                // start of the line. The main loop must use the same rule.
                pen = piece.Code == '%' ? piece.Width * std::max(width, 0.f) : piece.Width;
                continue;
            }
            pen += piece.Width;
            // Blanks move the pen but count only once something visible follows. The maximum is
            // kept because a position or a negative space can move the pen back.
            if (!(piece.Kind == TextPiece::Character && (IsBlank(piece.Code) || piece.Code == '\n')))
                line.Width = std::max(line.Width, pen);
            largest = std::max(largest, piece.Size);
        }
        // An empty last line takes its height from the line break before it, and an empty text
        // from the style.
        if (largest == 0) largest = count > 0 ? pieces[std::min(first, count - 1)].Size : style.Size;
        line.Ascent = ascent * largest;
        line.Descent = descent * largest;
        line.Height = lineHeight * largest;
        lines.push_back(line);
    };

    // `canBreak` is the index of the piece that would start the next line, or -1.
    int first = 0, canBreak = -1;
    float pen = 0;
    for (int i = 0; i < count; ++i) {
        const TextPiece& piece = pieces[i];
        if (piece.Kind == TextPiece::Character && piece.Code == '\n') {
            close(first, i + 1);
            first = i + 1, canBreak = -1, pen = 0;
            continue;
        }
        if (piece.Kind == TextPiece::Position) {
            pen = piece.Code == '%' ? piece.Width * std::max(width, 0.f) : piece.Width;
            continue;
        }
        bool blank = piece.Kind == TextPiece::Character && IsBlank(piece.Code);
        // Set before the overflow test, so that this ideograph itself can move to the next line.
        // Blanks and hyphens stay on their line and are handled after it.
        if (piece.Kind == TextPiece::Character && IsIdeograph(piece.Code) && i > first) canBreak = i;
        // Tolerance for rounding: a text must fit into its own preferred width.
        if (width > 0 && !blank && i > first && pen + piece.Width > width + 0.01f) {
            // With "aaa bbb", 10 units per character and width 50, the second b overflows while
            // `canBreak` is 4. The line takes pieces 0 to 3 and is 30 wide; the first b is carried
            // over, so the pen restarts at 10.
            int last = canBreak > first ? canBreak : i;
            close(first, last);
            first = last, canBreak = -1, pen = 0;
            for (int j = first; j < i; ++j) pen += pieces[j].Kind == TextPiece::Position ? 0 : pieces[j].Width;
        }
        pen += piece.Width;
        if (blank || (piece.Kind == TextPiece::Character && piece.Code == '-')) canBreak = i + 1;
    }
    // A text that ends with a line break has an empty last line.
    if (first < count || count == 0 || pieces.back().Code == '\n') close(first, count);
}

// The default style has `Rich` set, so tags are parsed. `<br>` stays as a line break, while spaces
// and positions made by tags vanish.
std::string PlainText(std::string_view text) {
    std::vector<TextPiece> pieces;
    ReadPieces(text, {}, pieces);
    std::string plain;
    for (const TextPiece& piece : pieces) {
        if (piece.Kind == TextPiece::Character) AppendCharacter(plain, piece.Code);
    }
    return plain;
}

} // namespace Engine
