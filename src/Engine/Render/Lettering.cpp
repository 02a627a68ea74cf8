/*
 * Chooses fonts for characters, measures them and turns them into small pictures with soft edges.
 * Each thread has its own Library of faces, opened when first needed, and a mutex covers the
 * opening and closing of fonts. PaintLetter takes a face from it, renders the letter four times
 * larger with SDL_ttf, repairs some letters of the title face, crops to the visible pixels and
 * averages blocks of them. PaintLetters places such pictures side by side, using the Library's
 * widths, and blends them into an image. InstallFonts gives the interface a Library of its own as
 * its source of text metrics.
 */
#include "Engine/Render/Lettering.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/Assets.h"
#include "Engine/UI/Fonts.h"
#include "Engine/UI/RichText.h"

#include <SDL2/SDL_ttf.h>

#include <mutex>

namespace Engine {

namespace {

// Glyphs are rasterised at 4× and scaled down (supersampling), for subpixel positions and even strokes at every size.
constexpr int Finer = 4;
// Widths are measured once at this size and divided by it, which makes them shares of the font
// size.
constexpr int MetricsSize = 256;

// The game ships the fonts of its own languages in assets/fonts. Packages of the system add other scripts.
struct FontFile {
    const char *Regular, *Bold; // in the system's folder of fonts
    int Face = 0;               // index in a font collection
};
// The order is the priority: FaceOf takes the first file that has a character. HanFile is an index
// into this list and has to follow when entries move.
constexpr FontFile fontFiles[] = {
    {"truetype/noto/NotoSans-Regular.ttf", "truetype/noto/NotoSans-Bold.ttf"},
    {"truetype/noto/NotoSansThai-Regular.ttf", "truetype/noto/NotoSansThai-Bold.ttf"},
    {"opentype/noto/NotoSansCJK-Regular.ttc", "opentype/noto/NotoSansCJK-Bold.ttc", 2},
    {"truetype/dejavu/DejaVuSans.ttf", "truetype/dejavu/DejaVuSans-Bold.ttf"},
    {"truetype/noto/NotoSansSymbols-Regular.ttf", "truetype/noto/NotoSansSymbols-Bold.ttf"},
    {"truetype/noto/NotoSansSymbols2-Regular.ttf", nullptr},
};

constexpr const char* TitleFile = "opentype/cherrybomb/CherryBomb-Regular.otf";

std::mutex fontAccess; // fonts are used on several threads at once, but opened and closed on one at a time

// Takes the mutex itself, which isn't recursive, so no open font may be released by code that
// already holds it.
struct FontCloser {
    void operator()(TTF_Font* font) const {
        std::scoped_lock lock(fontAccess);
        TTF_CloseFont(font);
    }
};
using FontHandle = std::unique_ptr<TTF_Font, FontCloser>;

FontHandle OpenFont(const std::string& file, int size, int face) {
    std::scoped_lock lock(fontAccess);
    // Only the bare file name counts among the shipped fonts: "truetype/noto/NotoSans-Regular.ttf"
    // is looked up as "NotoSans-Regular.ttf".
    const std::string shipped = Assets::Folder() + "/fonts/" + file.substr(file.rfind('/') + 1);
    FontHandle font(TTF_OpenFontIndex(shipped.c_str(), size, face));
    // `font` is null here, so reset calls no FontCloser, which would lock the mutex a second time.
    if (!font) font.reset(TTF_OpenFontIndex(("/usr/share/fonts/" + file).c_str(), size, face));
    // Hinting would shift strokes to whole pixels and make shapes and widths depend on the size.
    if (font) TTF_SetFontHinting(font.get(), TTF_HINTING_NONE);
    return font;
}

constexpr size_t HanFile = 2;
constexpr int HanFaces[] = {0, 1, 3}; // indices in the font collection: Japanese, Korean, Traditional

// A font file, opened when its first glyph is needed.
class Face {
public:
    Face(const char* file, int number) : file(file), number(number) {}

    // Measuring and painting have separate handles. The metrics font stays at MetricsSize, while
    // the painting font changes size and style from letter to letter.
    TTF_Font* ForMetrics() { return Open(metrics); }
    TTF_Font* ForPainting(int size, bool italic) {
        TTF_Font* font = Open(painting);
        // `size` starts as MetricsSize, the size at which Open opens the font, so the first
        // comparison is already right. Setting the size only on a change saves work for runs of
        // equal letters.
        if (font && std::exchange(this->size, size) != size) TTF_SetFontSize(font, size);
        // Set each time, because upright and italic letters share this font.
        if (font) TTF_SetFontStyle(font, italic ? TTF_STYLE_ITALIC : TTF_STYLE_NORMAL);
        return font;
    }

private:
    TTF_Font* Open(FontHandle& font) {
        // A failure is remembered, so a missing font isn't searched on disk again for each
        // character. A null file, as for a face without a bold version, simply gives null.
        if (font || failed || !file) return font.get();
        font = OpenFont(file, MetricsSize, number);
        failed = !font;
        return font.get();
    }

    const char* file;
    int number, size = MetricsSize;
    bool failed = false;
    FontHandle metrics, painting;
};

class Library final : public FontMetrics {
public:
    // One Library per thread means that its faces and caches need no lock.
    static Library& OfThisThread() {
        static thread_local Library library;
        return library;
    }
    Library() {
        {
            // The block ends before the faces are opened below, because OpenFont takes the same
            // mutex.
            std::scoped_lock lock(fontAccess);
            none = TTF_Init() != 0;
        }
        for (const FontFile& file : fontFiles)
            faces.push_back({Face(file.Regular, file.Face), Face(file.Bold, file.Face)});
        // These come after the six entries of fontFiles, at the indices 6 to 8, in the order of
        // EHan from Japanese on. FaceOf calculates with that.
        for (int face : HanFaces)
            faces.push_back({Face(fontFiles[HanFile].Regular, face), Face(fontFiles[HanFile].Bold, face)});
        // Opens the regular faces in turn until one succeeds; the others stay closed for now.
        none = none || std::none_of(faces.begin(), faces.end(), [](auto& face) { return face[0].ForMetrics(); });
    }

    bool IsEmpty() const { return none; }

    // The first face that has the character, else the default one, which shows an empty box.
    Face& FaceOf(char32_t code, bool bold, EHan han = {}) {
        if (han == EHan::Title) {
            TTF_Font* font = title.ForMetrics();
            if (font && TTF_GlyphIsProvided32(font, code)) return title;
            return FaceOf(code, true);
        }
        // The search runs once per character. If no file has it, the entry keeps the value 0, the
        // default face.
        auto [known, isNew] = places.try_emplace(code, 0);
        for (size_t i = 0; isNew && i < std::size(fontFiles); ++i) {
            TTF_Font* font = faces[i][0].ForMetrics();
            if (!font || !TTF_GlyphIsProvided32(font, code)) continue;
            known->second = i;
            break;
        }
        // Title has been dealt with above, so `han` is a regional form here if it isn't
        // Simplified.
        bool other = known->second == HanFile && han != EHan::Simplified;
        // Japanese is 1, so it gets 6 + 1 - 1 = 6, the first of the regional faces.
        auto& face = faces[other ? std::size(fontFiles) + static_cast<size_t>(han) - 1 : known->second];
        // If the regional face can't be opened, the call without `han` falls back to the
        // simplified one.
        if (other && !face[0].ForMetrics()) return FaceOf(code, bold);
        return bold && face[1].ForMetrics() ? face[1] : face[0];
    }

    float Advance(Name font, char32_t code, bool bold) const override {
        return WidthOf(code, bold, HanOf(font) == EHan::Title);
    }
    float WidthOf(char32_t code, bool bold, bool isTitle = false) const { // on any thread
        int look = isTitle ? 2 : bold;
        // Codes below 0x500 have a plain table, the rest a map. `look` is 0 to 2, so code · 3 +
        // look is a different key for each pair.
        float& width = code < std::size(common[0]) ? common[look][code] : others[code * 3 + look];
        // Storing the width plus 1 lets characters of zero width be cached too.
        if (width == 0) width = Measure(code, bold, isTitle ? EHan::Title : EHan{}) + 1; // 0 means "not known yet"
        return width - 1;
    }
    // Fixed shares of the font size for all faces, so a character from a fallback font doesn't
    // shift its line. Ascent and descent add up to the line height: 0.98 + 0.27 = 1.25.
    float Ascent(Name) const override { return 0.98f; }
    float Descent(Name) const override { return 0.27f; }
    float LineHeight(Name) const override { return 1.25f; }

private:
    float Measure(char32_t code, bool bold, EHan han) const {
        int advance = 0;
        // FaceOf opens fonts and fills `places`, hence the cast. It is allowed as long as no
        // Library object is itself created const.
        TTF_Font* font = const_cast<Library*>(this)->FaceOf(code, bold, han).ForMetrics();
        // Control characters, the zero-width space and joiner and the variation selectors take no
        // room, even if a font has a glyph for them.
        if (code < 0x20 || code == 0x200B || code == 0x200D || (code >= 0xFE00 && code <= 0xFE0F) || !font) return 0;
        TTF_GlyphMetrics32(font, code, nullptr, nullptr, nullptr, nullptr, &advance);
        // An advance of 128 at size 256 is a width of 0.5.
        return static_cast<float>(advance) / MetricsSize;
    }

    bool none = false;
    std::vector<std::array<Face, 2>> faces; // regular and bold
    Face title{TitleFile, 0};
    std::unordered_map<char32_t, size_t> places;
    mutable float common[3][0x500] = {};
    mutable std::unordered_map<uint32_t, float> others;
};

struct SurfaceDeleter {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, SurfaceDeleter>;

// Expects 32 bits per pixel with alpha in the highest byte. Rows are found by `pitch`, which
// counts bytes and can exceed the width of the pixels.
uint32_t OpacityAt(const SDL_Surface& surface, int x, int y) {
    auto* row = static_cast<const uint8_t*>(surface.pixels) + static_cast<ptrdiff_t>(y) * surface.pitch;
    return reinterpret_cast<const uint32_t*>(row)[x] >> 24;
}

// The range of columns and rows with visible pixels.
SDL_Rect FindInk(const SDL_Surface& surface) {
    // These starting values make a surface without visible pixels end with a width of zero or
    // less, which PaintLetter tests.
    int left = surface.w, right = -1, top = surface.h, bottom = -1;
    for (int y = 0; y < surface.h; ++y) {
        for (int x = 0; x < surface.w; ++x) {
            if (!OpacityAt(surface, x, y)) continue;
            left = std::min(left, x);
            right = std::max(right, x);
            top = std::min(top, y);
            bottom = y;
        }
    }
    return {left, top, right - left + 1, bottom - top + 1};
}

// In the title face the crossing strokes of đ leave a hole; it is filled with the letter d.
void CloseCrossing(TTF_Font* font, SDL_Surface& crossed) {
    Surface plain(TTF_RenderGlyph32_Blended(font, 'd', {255, 255, 255, 255}));
    if (!plain) return;
    for (int y = 0; y < std::min(plain->h, crossed.h); ++y) {
        for (int x = 0; x < std::min(plain->w, crossed.w); ++x) {
            auto* row = static_cast<uint8_t*>(crossed.pixels) + static_cast<ptrdiff_t>(y) * crossed.pitch;
            auto& pixel = reinterpret_cast<uint32_t*>(row)[x];
            // The stronger of both opacities wins, so pixels covered by both letters don't get
            // heavier. The two surfaces are laid on each other at their upper left corners.
            pixel = std::max(pixel >> 24, OpacityAt(*plain, x, y)) << 24 | 0xFFFFFF;
        }
    }
}

// The title face puts the dot of some letters (such as ạ) above them instead of below. These are composed of the letter
// without a dot and of one whose dot is right.
struct Dotted {
    char32_t Code, Plain, Right;
};
constexpr Dotted dotted[] = {{U'ậ', U'â', U'ạ'}, {U'ộ', U'ô', U'ọ'}, {U'Ạ', U'A', U'Ậ'}, {U'Ẹ', U'E', U'Ệ'},
                             {U'Ị', U'I', U'ị'}, {U'Ọ', U'O', U'Ộ'}, {U'Ụ', U'U', U'ụ'}, {U'Ợ', U'Ơ', U'Ộ'}};

// Aligns the two letters on the base line and takes only what lies below it from the second. The
// result is empty if a part is missing; the font's outline is 0 afterwards in either case.
Surface PutDotBelow(TTF_Font* font, const Dotted& letter, int outline) {
    Surface parts[] = {Surface(TTF_RenderGlyph32_Blended(font, letter.Plain, {255, 255, 255, 255})),
                       Surface(TTF_RenderGlyph32_Blended(font, letter.Right, {255, 255, 255, 255}))};
    TTF_SetFontOutline(font, 0); // it would be included in the metrics
    if (!parts[0] || !parts[1]) return {};
    SDL_Rect ink[2];
    int above[2]; // top of the ink above the base line, in pixels
    for (int i = 0; i < 2; ++i) {
        ink[i] = FindInk(*parts[i]);
        TTF_GlyphMetrics32(font, i ? letter.Right : letter.Plain, nullptr, nullptr, nullptr, &above[i], nullptr);
        // The parts were rendered with the outline, but the metrics are without it, so it is added
        // here.
        above[i] += outline;
    }
    // Tall enough for the plain letter's top and the lower of the two bottoms. With tops of 30 and
    // 20 above the base line and heights of 30 and 28, it is 30 + max(0, 8) = 38.
    Surface result(SDL_CreateRGBSurfaceWithFormat(0, std::max(ink[0].w, ink[1].w),
                                                  above[0] + std::max(ink[0].h - above[0], ink[1].h - above[1]), 32,
                                                  SDL_PIXELFORMAT_ARGB8888));
    if (!result) return {};
    for (int i = 0; i < 2; ++i) {
        // Centres the second letter under the first and brings both base lines to the same row:
        // with tops of 30 and 20 it moves down by 10.
        int right = (ink[0].w - ink[i].w) / 2, down = above[0] - above[i];
        // For the second letter the rows above the base line are skipped, which leaves its dot.
        for (int y = i ? above[1] : 0; y < ink[i].h; ++y) {
            for (int x = 0; x < ink[i].w; ++x) {
                // A second letter wider than the first has a negative offset, so its outer columns
                // can fall outside.
                if (x + right < 0 || x + right >= result->w) continue;
                auto* row = static_cast<uint8_t*>(result->pixels) + static_cast<ptrdiff_t>(y + down) * result->pitch;
                auto& pixel = reinterpret_cast<uint32_t*>(row)[x + right];
                pixel = std::max(pixel >> 24, OpacityAt(*parts[i], ink[i].x + x, ink[i].y + y)) << 24 | 0xFFFFFF;
            }
        }
    }
    return result;
}

// Rounds down for negative numbers too, where C++ rounds towards zero: -5 and 4 give -2, not -1.
// `b` must be positive.
int FloorDivide(int a, int b) { return a >= 0 ? a / b : -((b - 1 - a) / b); }

} // namespace

EHan HanOf(Name font) {
    // The order must match EHan from Japanese on, since the position plus 1 is cast to it. Any
    // other name gives Simplified.
    static const Name names[] = {"Japanese", "Korean", "Traditional", "Title"};
    auto found = std::find(std::begin(names), std::end(names), font);
    return found == std::end(names) ? EHan::Simplified : static_cast<EHan>(found - names + 1);
}

// Returns an empty picture when there is no font or nothing to see, as for a space. Callers
// advance the pen by the width, not by the picture.
LetterPicture PaintLetter(char32_t code, const LetterStyle& style) {
    Library& library = Library::OfThisThread();
    int size = std::clamp(static_cast<int>(style.Size * Finer + 0.5f), 4, 2000);
    TTF_Font* font =
        library.IsEmpty() ? nullptr : library.FaceOf(code, style.Bold, style.Han).ForPainting(size, style.Italic);
    int left = 0, high = 0;
    // Read before the outline is set, since it would be included in the metrics; it is added by
    // hand further down.
    if (!font || TTF_GlyphMetrics32(font, code, &left, nullptr, nullptr, &high, nullptr) != 0) return {};
    int outline = static_cast<int>(style.Outline * Finer + 0.5f);
    if (outline) TTF_SetFontOutline(font, outline);
    Surface surface(TTF_RenderGlyph32_Blended(font, code, {255, 255, 255, 255}));
    if (surface && style.Han == EHan::Title && code == 0x111) CloseCrossing(font, *surface);
    auto wrong = std::find_if(std::begin(dotted), std::end(dotted), [&](auto& letter) { return letter.Code == code; });
    if (surface && style.Han == EHan::Title && wrong != std::end(dotted)) {
        if (Surface right = PutDotBelow(font, *wrong, outline)) surface = std::move(right);
        // The composed picture begins with the plain letter's ink, so that letter's metrics place
        // it.
        TTF_GlyphMetrics32(font, wrong->Plain, &left, nullptr, nullptr, &high, nullptr);
    }
    // The font is shared with later letters, which may have no outline.
    if (outline) TTF_SetFontOutline(font, 0);
    if (!surface) return {};
    SDL_Rect ink = FindInk(*surface);
    if (ink.w <= 0) return {};

    // With Finer = 4 a quarter of a pixel is exactly one fine pixel, so Phase can be added
    // directly.
    left += style.Phase - outline;
    high += outline;
    LetterPicture result;
    // `Left` is rounded down and `Top` up, so the picture's edges are whole pixels that enclose
    // the ink. A fine `left` of -3 gives Left = -1 and skipX = 1; a `high` of 30 gives Top = 8 and
    // skipY = 2.
    result.Left = FloorDivide(left, Finer);
    result.Top = -FloorDivide(-high, Finer);
    int skipX = left - result.Left * Finer, skipY = result.Top * Finer - high;
    result.Picture = Pixels((skipX + ink.w + Finer - 1) / Finer, (skipY + ink.h + Finer - 1) / Finer);
    std::vector<uint32_t> sums(result.Picture.Data.size());
    for (int y = 0; y < ink.h; ++y) {
        uint32_t* row = &sums[static_cast<size_t>((y + skipY) / Finer) * result.Picture.Width];
        for (int x = 0; x < ink.w; ++x) row[(x + skipX) / Finer] += OpacityAt(*surface, ink.x + x, ink.y + y);
    }
    // A block has 4 × 4 fine pixels, so the sum is divided by 16. Parts of a block outside the ink
    // count as transparent.
    for (size_t i = 0; i < sums.size(); ++i) result.Picture.Data[i] = sums[i] / (Finer * Finer) << 24 | 0xFFFFFF;
    return result;
}

void PaintLetters(Pixels& pixels, std::string_view text, Vector2 middle, float height, Color color) {
    const Library& fonts = Library::OfThisThread();
    // Takes capitals to be 0.71 of the font size: a height of 71 gives size 100.
    LetterStyle style{height / 0.71f, true};
    float width = 0;
    // A first pass adds up the widths, so that the second can start half of the total to the left
    // of the middle.
    for (size_t at = 0; at < text.size();) width += fonts.WidthOf(NextCharacter(text, at), true) * style.Size;
    float pen = middle.x - width / 2;
    int base = static_cast<int>(std::lround(middle.y + height / 2));
    for (size_t at = 0; at < text.size();) {
        char32_t code = NextCharacter(text, at);
        LetterPicture letter = PaintLetter(code, style);
        // Only the drawn position is rounded. `pen` keeps its fraction, so rounding errors don't
        // add up along the text.
        int left = static_cast<int>(std::lround(pen)) + letter.Left;
        for (int y = 0; y < letter.Picture.Height; ++y) {
            for (int x = 0; x < letter.Picture.Width; ++x) {
                int u = left + x, v = base - letter.Top + y;
                if (u < 0 || v < 0 || u >= pixels.Width || v >= pixels.Height) continue;
                uint32_t& pixel = pixels.Row(v)[u];
                Color under = Unpack(pixel);
                // Usual blending over a background that may itself be transparent: `all` is the
                // resulting opacity, and dividing by it keeps the colour from darkening. On an
                // empty pixel the share is 1 and the letter's colour is taken as it is.
                float opacity = (letter.Picture.Row(y)[x] >> 24) / 255.0f * color.a,
                      all = opacity + under.a * (1 - opacity);
                if (all > 0) pixel = Pack(Lerp(under, color, opacity / all).WithAlpha(all));
            }
        }
        pen += fonts.WidthOf(code, true) * style.Size;
    }
}

void InstallFonts() {
    static const Library& metrics = *new Library; // lives as long as there are texts
    if (metrics.IsEmpty())
        Log::Error("There are no fonts: install the packages fonts-noto-core, fonts-noto-cjk and fonts-dejavu-core");
    else
        FontMetrics::Install(&metrics);
}

} // namespace Engine
