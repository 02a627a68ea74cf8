/*
 * Turns the string of a Text control into placed glyphs and inline pictures, and draws them.
 * Prepare parses the string into `pieces`, BreakLines groups these into `lines`, and Arrange and
 * PlaceLine compute the corners. Update skips the layout if nothing it depends on has changed, so
 * Draw can call it each time. Measuring and layout share `pieces` and `lines` as work space; what
 * lasts is in `glyphs` and `pictures`.
 */
#include "Engine/UI/Text.h"

#include "Engine/Base/Clock.h"
#include "Engine/UI/Fonts.h"

namespace Engine {

namespace {

// Shared by all texts, so two layouts never get the same version, even in different texts; 0 means
// never laid out.
uint64_t lastVersion = 0;

float HeightOf(std::span<const TextLine> lines) {
    float height = 0;
    for (const TextLine& line : lines) height += line.Height;
    return height;
}

} // namespace

Listeners<Text&>& Text::TextChanged() {
    static Listeners<Text&> listeners;
    return listeners;
}

TextStyle Text::Style() const {
    TextStyle style;
    style.Font = Font;
    style.Size = std::max(Size, 1.f);
    style.Color = Color.WithAlpha(1); // the alpha is applied when drawing, so fading needs no new layout
    style.Bold = Bold;
    style.Italic = Italic;
    style.Rich = RichText;
    style.LineSpacing = LineSpacing;
    style.Spacing = Spacing;
    return style;
}

void Text::Prepare() {
    TextStyle style = Style();
    if (piecesFonts == FontMetrics::Version() && piecesValue == Value && piecesStyle == style) return;
    ReadPieces(Value, style, pieces);
    piecesValue = Value;
    piecesStyle = style;
    piecesFonts = FontMetrics::Version();
    // Both measurements came from the old pieces. No real width is -1, so it forces new ones.
    measuredWidth = heightAt = -1;
}

float Text::PreferredWidth() {
    Prepare();
    if (measuredWidth < 0) {
        BreakLines(pieces, piecesStyle, 0, lines);
        measuredWidth = 0;
        for (const TextLine& line : lines) measuredWidth = std::max(measuredWidth, line.Width);
    }
    return measuredWidth;
}

float Text::PreferredHeight(float width) {
    Prepare();
    width = std::max(width, 0.f);
    if (heightAt != width) {
        BreakLines(pieces, piecesStyle, width, lines);
        heightAt = width;
        heightThere = HeightOf(lines);
    }
    return heightThere;
}

// The height of a wrapping text depends on its current width, so the width has to be set before
// axis 1 is asked. Fractions are rounded up, 120.2 to 121, so the text still fits.
SizeWish Text::Wish(int axis) {
    if (axis == 0) return {0, std::ceil(PreferredWidth()), -1};
    return {0, std::ceil(PreferredHeight(Wrap ? Transform().Size().x : 0)), -1};
}

int Text::CharacterCount() {
    Prepare();
    return static_cast<int>(std::count_if(pieces.begin(), pieces.end(),
                                          [](const TextPiece& piece) { return piece.Kind == TextPiece::Character; }));
}

Rect Text::Bounds() {
    Update(Transform().Size());
    if (glyphs.empty()) return {};
    Vector2 low = glyphs[0].Corners[0], high = low;
    for (const Glyph& glyph : glyphs) {
        for (Vector2 corner : glyph.Corners) {
            low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
            high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
        }
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void Text::CharactersChanged() { version = ++lastVersion; }

void Text::ForceUpdate() {
    // Makes `made` differ from a source with any font version but 0, so Update can't skip the
    // layout.
    made.fonts = 0;
    if (Update(Transform().Size())) TextChanged().Invoke(*this);
}

bool Text::Update(Vector2 area) {
    // Outline, transparency, Scroll and MaxVisibleCharacters are left out, since Draw applies them
    // to the finished layout; fading or a typewriter effect arranges nothing anew.
    Source source{Style(), area, MinSize, Align, VerticalAlign, Overflow, Wrap, AutoSize, FontMetrics::Version()};
    if (source == made && madeValue == Value) return false;
    made = source;
    madeValue = Value;
    Arrange(source);
    CharactersChanged();
    return true;
}

// The largest size at which all lines fit and no word is broken.
float Text::FitSize(const Source& source) {
    TextStyle style = source.style;
    // Shrinks by 6% a step, 36 to 33.84 to 31.81, and stops at minSize even if the text still
    // doesn't fit. Arrange goes on with the `pieces` and `lines` that the last attempt leaves
    // behind.
    for (;; style.Size = std::max(style.Size * 0.94f, source.minSize)) {
        ReadPieces(Value, style, pieces);
        BreakLines(pieces, style, source.wrap ? source.area.x : 0, lines);
        bool fits = HeightOf(lines) <= source.area.y + 0.5f;
        for (size_t i = 0; i < lines.size() && fits; ++i) {
            const TextLine& line = lines[i];
            const TextPiece* last = line.Last > line.First ? &pieces[line.Last - 1] : nullptr;
            // A line before the last one is torn if it ends inside a word. Blanks, hyphens and
            // codes from 0x2E80 on are allowed ends.
            bool torn = i + 1 < lines.size() && last && last->Kind == TextPiece::Character && last->Code > ' ' &&
                        last->Code != '-' && last->Code < 0x2E80;
            fits = !torn && line.Width <= source.area.x + 0.5f;
        }
        if (fits || style.Size <= source.minSize) return style.Size;
    }
}

void Text::Arrange(const Source& source) {
    glyphs.clear();
    pictures.clear();
    bounces = false;
    if (source.autoSize) {
        FitSize(source);
        piecesFonts = 0; // marks the pieces as outdated, since they have the smaller size
    } else {
        Prepare();
        BreakLines(pieces, source.style, source.wrap ? source.area.x : 0, lines);
        heightAt = -1;
    }
    if (pieces.empty()) return;

    size_t shown = lines.size();
    bool cut = false;
    if (source.overflow != EOverflow::Overflow) {
        float height = 0;
        for (shown = 0; shown < lines.size() && (shown == 0 || height + lines[shown].Height <= source.area.y + 0.5f);
             ++shown) {
            height += lines[shown].Height;
        }
        cut = shown < lines.size();
    }
    float height = HeightOf({lines.data(), shown});
    // y points up from the upper edge: 80 units of text in an area of 100 start at 0, -10 or -20.
    // Text higher than the area sticks out equally at both ends when it is in the middle.
    float top = source.verticalAlign == EVerticalAlign::Top      ? 0
                : source.verticalAlign == EVerticalAlign::Middle ? (height - source.area.y) / 2
                                                                 : height - source.area.y;
    for (size_t i = 0; i < shown; ++i) {
        bool tooWide = lines[i].Width > source.area.x + 0.5f;
        // When lines are cut, the last shown one is shortened even if it is narrow enough, so that
        // its ellipsis tells of the missing text.
        PlaceLine(source, lines[i], top,
                  source.overflow != EOverflow::Overflow && (tooWide || (cut && i + 1 == shown)));
        top -= lines[i].Height;
    }
}

// Places the characters of one line with its top at `top`. A shortened line ends at the edge of the rectangle.
void Text::PlaceLine(const Source& source, TextLine line, float top, bool shortened) {
    TextPiece dots;
    if (shortened) {
        float room = source.area.x;
        if (source.overflow == EOverflow::Ellipsis) {
            // The ellipsis looks like the first piece of the line, and its width is reserved
            // before any character is kept.
            dots = pieces[line.First];
            dots.Kind = TextPiece::Character;
            dots.Code = 0x2026;
            dots.Width = FontMetrics::Current().Advance(source.style.Font, dots.Code, dots.Bold) * dots.Size;
            room -= dots.Width;
        }
        auto visible = [&](const TextPiece& piece) { return piece.Kind != TextPiece::Character || piece.Code > ' '; };
        float pen = 0;
        int last = line.First;
        line.Width = 0;
        // Keeps pieces while they fit and measures up to the last visible one. With widths 30, 30,
        // a blank of 20 and 30 in a room of 90, it stops before the fourth piece, drops the blank
        // and gets 60 plus the dots.
        for (; last < line.Last && pen + pieces[last].Width <= room; ++last) {
            pen = pieces[last].Kind == TextPiece::Position ? pen : pen + pieces[last].Width;
            if (visible(pieces[last])) line.Width = pen;
        }
        while (last > line.First && !visible(pieces[last - 1])) --last;
        line.Last = last;
        line.Width += dots.Width;
    }

    const FontMetrics& metrics = FontMetrics::Current();
    float ascent = metrics.Ascent(source.style.Font), descent = metrics.Descent(source.style.Font);
    float left = source.align == ETextAlign::Left     ? 0
                 : source.align == ETextAlign::Center ? (source.area.x - line.Width) / 2
                                                      : source.area.x - line.Width;
    // Centres the span from ascent to descent in the line: for a height of 50, ascent 30 and
    // descent 10, the baseline is 35 below the top, with 5 free above and below.
    float base = top - (line.Height + line.Ascent - line.Descent) / 2, pen = left;
    // Indices run on through all lines and count blanks but no tags, as CharacterCount does.
    int index = static_cast<int>(std::count_if(pieces.begin(), pieces.begin() + line.First, [](const TextPiece& piece) {
        return piece.Kind == TextPiece::Character;
    }));
    auto put = [&](const TextPiece& piece) {
        Glyph& glyph = glyphs.emplace_back();
        glyph = {piece.Code, piece.Size, piece.Color, piece.Bold, piece.Italic, index, piece.Bounce};
        float low = base - descent * piece.Size, high = base + ascent * piece.Size, right = pen + piece.Width;
        Vector2 corners[4] = {{pen, low}, {pen, high}, {right, high}, {right, low}};
        std::copy(std::begin(corners), std::end(corners), glyph.Corners);
        bounces |= piece.Bounce != 0;
    };
    for (int i = line.First; i < line.Last; ++i) {
        const TextPiece& piece = pieces[i];
        if (piece.Kind == TextPiece::Position) {
            // Positions count from the left edge of the rectangle, whatever the alignment; with
            // '%', a Width of 0.5 in an area of 300 gives 150.
            pen = piece.Code == '%' ? piece.Width * source.area.x : piece.Width;
            continue;
        }
        if (piece.Kind == TextPiece::Picture) {
            // A picture doesn't raise the index, so the typewriter effect shows it together with
            // the character after it.
            pictures.push_back({{pen, base - 0.18f * piece.Size, piece.Width, piece.Width}, piece.Sprite, index});
        } else if (piece.Kind == TextPiece::Character) {
            if (piece.Code > ' ' && piece.Code != 0x3000 && piece.Code != 0xA0) put(piece);
            ++index;
        }
        pen += piece.Width;
    }
    if (dots.Width > 0) put(dots);
}

void Text::Draw(DrawList& list, const DrawState& state) {
    if (Update({state.Area.width, state.Area.height})) state.NewTexts->push_back(this);
    DrawItem item;
    item.Place = state.Place * Placement{{1, 0}, {0, 1}, {state.Area.x - Scroll.value_or(0), state.Area.Bottom()}};
    item.Clip = state.Clip;
    if (Scroll) {
        const Rect window = Transform().ScreenRect();
        item.Clip = item.Clip.Intersect({window.x, item.Clip.y, window.width, item.Clip.height});
    }
    item.GrayScale = state.GrayScale;
    item.Color = state.Tint;
    item.Color.a *= Color.a * state.Alpha;
    for (const InlinePicture& picture : pictures) {
        if (MaxVisibleCharacters >= 0 && picture.Index >= MaxVisibleCharacters) continue;
        item.Area = picture.Area;
        item.Picture = picture.Sprite;
        list.Add(item);
    }
    size_t count = glyphs.size();
    if (MaxVisibleCharacters >= 0) {
        // The binary search relies on glyphs being in the order of their index. Blanks have an
        // index but no glyph, so a limit of 2 shows only the first letter of "a b".
        count = std::partition_point(glyphs.begin(), glyphs.end(),
                                     [&](auto& glyph) { return glyph.Index < MaxVisibleCharacters; }) -
                glyphs.begin();
    }
    if (count == 0) return;
    if (bounces) {
        // Characters bounce one after the other, once a second.
        float time = static_cast<float>(std::fmod(Clock::GameTime(), 1000.0));
        for (Glyph& glyph : glyphs) {
            float phase = time - 0.12f * glyph.Index;
            float wave = std::max(0.f, std::sin((phase - std::floor(phase)) * 2 * Pi));
            // `Lift` is how far the glyph is already raised, so only the difference is added and
            // the corners don't drift: for a target of 4 and a Lift of 3 they move by 1. The
            // negative half of the sine is cut off, so a character rests for half of each second.
            float lift = wave * glyph.Bounce * glyph.Size - glyph.Lift;
            for (Vector2& corner : glyph.Corners) corner.y += lift;
            glyph.Lift += lift;
        }
        CharactersChanged();
    }
    item.Kind = DrawItem::Text;
    item.Picture = {};
    item.Area = {0, -state.Area.height, state.Area.width, state.Area.height};
    item.Font = Font;
    item.Glyphs = {glyphs.data(), count};
    item.GlyphVersion = version;
    item.Outline = Outline;
    item.OutlineColor = OutlineColor;
    list.Add(item);
}

} // namespace Engine
