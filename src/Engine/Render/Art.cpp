/*
 * Turns an address into pixels: from an image file, a drawing, a skeleton's portrait or, when none
 * of these can be read, a tile with letters. Find does the reading once per address and keeps the
 * result in the Book, from which the functions of Art take sizes, borders and painters. GlowOf
 * adds entries that show only the glowing shapes. Reading happens within the call, while the task
 * from PainterOf only rasterises and may run later on another thread. Such a task shares ownership
 * of its picture, so Forget can empty the cache in the meantime.
 */
#include "Engine/Render/Art.h"

#include "Engine/Animation/SkeletonPose.h"
#include "Engine/Base/AddressWords.h"
#include "Engine/Base/LineReader.h"
#include "Engine/Base/Log.h"
#include "Engine/Render/Drawing.h"
#include "Engine/Render/FigurePainter.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Downloads.h"

#include <SDL2/SDL_image.h>

namespace Engine {

namespace {

// The placeholder when no drawing can be read either.
constexpr std::string_view plainTile = R"(
vary tile #5B7DB8 #B86B5B #5BA07A #8E6BB0 #B8935B #4F8FA0
box tile 6 6 88 88 20
letters #FFFFFF 50 50 40
)";

struct Picture {
    // Stays at this value for a portrait; drawings and photos replace it with their own size.
    Vector2 Size{100, 100};
    Vector4 Border;
    std::optional<Engine::Drawing> Drawing;
    Pixels Photo;                               // of an image file
    std::shared_ptr<const SkeletonData> Figure; // shown as a portrait
    bool IsRound = false;                       // the portrait is cut to a circle
    Name Glow;                                  // address of this picture's glowing shapes alone
    bool OnlyGlow = false;
};

struct Kind {
    std::string Shape; // a drawing, or "figure"
    std::vector<std::string> Words;
};

struct Book {
    std::vector<Kind> Kinds;
    std::unordered_map<Name, std::shared_ptr<Picture>> Pictures; // shared with the threads that rasterise them
};

Book& TheBook() {
    static std::unique_ptr<Book> book;
    if (book) return *book;
    // Set before the file is read, so a file that can't be read is logged once and not tried
    // again. The kinds read up to the error stay in use.
    book = std::make_unique<Book>();
    try {
        constexpr std::string_view file = "art/Kinds.txt";
        std::string text = Assets::ReadText(file);
        LineReader line(text, file);
        while (line.Next()) {
            std::string shape(line.Word());
            book->Kinds.push_back({shape, line.Words()});
        }
    } catch (const std::exception& error) { Log::Error("{0}", error.what()); }
    return *book;
}

// "SwordOfDawn" → "SD", "Item_12" → "I12"
std::string LettersOf(std::string_view name) {
    std::string letters;
    for (const std::string& word : WordsInName(name)) letters += static_cast<char>(std::toupper(word[0]));
    // Three words or more keep the first and the last letter: "SOD" becomes "SD".
    if (letters.size() > 2) letters = {letters.front(), letters.back()};
    // Index of the first digit at the end. For "Item_12" it is 5 of 7, so two digits follow the
    // first letter. Three or more digits are left out as too long for a tile. A name of digits
    // alone gives 0, since npos + 1 wraps around.
    size_t digits = name.find_last_not_of("0123456789") + 1;
    if (digits < name.size() && name.size() - digits < 3) letters = letters.substr(0, 1).append(name.substr(digits));
    return letters.empty() ? "?" : letters;
}

Pixels ReadPhoto(const std::string& file) {
    const std::string* downloaded = Downloads::Find(file);
    std::string bytes = downloaded ? *downloaded : Assets::ReadText(file);
    // The stream reads straight from `bytes`, which must live until the image is decoded. The 1
    // makes SDL_image close the stream, even on failure.
    SDL_Surface* read = IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1);
    if (!read) throw Error("{0}: {1}", file, IMG_GetError());
    SDL_Surface* surface = SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_ARGB8888, 0);
    SDL_FreeSurface(read);
    if (!surface) throw Error("{0}: {1}", file, SDL_GetError());
    Pixels pixels(surface->w, surface->h);
    for (int y = 0; y < surface->h; ++y) {
        // Copied row by row, because SDL may pad its rows: the pitch can be larger than four bytes
        // per pixel.
        std::memcpy(pixels.Row(y),
                    static_cast<const char*>(surface->pixels) + static_cast<ptrdiff_t>(y) * surface->pitch,
                    static_cast<size_t>(surface->w) * 4);
    }
    SDL_FreeSurface(surface);
    return pixels;
}

const std::shared_ptr<Picture>& Find(Name address);

void Take(Picture& picture, Drawing drawing, std::string_view name) {
    picture.Size = drawing.Size;
    picture.Border = drawing.Border;
    drawing.Letters = LettersOf(name);
    picture.Drawing = std::move(drawing);
}

std::string FileOf(std::string_view address) {
    // A download takes precedence over an asset with the same address, and its address serves as
    // the file name that ReadPhoto looks up again.
    if (Downloads::Find(address)) return std::string(address);
    return Assets::FindFile(address, {"png", "jpg", "shape"});
}

// Calls f(where, name) for each colour that a drawing leaves open: `color @leaf #6FB04F`.
template<class F> void ForEachOpenColor(std::string_view text, F&& f) {
    // The line break in front ties the match to the start of a line. In "\ncolor @leaf #6FB04F"
    // the name begins at 8 and ends at 12, so f gets 13, the position of the colour code.
    constexpr std::string_view word = "\ncolor @";
    for (size_t at = text.find(word); at != std::string_view::npos; at = text.find(word, at + 1)) {
        size_t begin = at + word.size(), end = text.find(' ', begin);
        if (end != std::string_view::npos) f(end + 1, text.substr(begin, end - begin));
    }
}

// "tuft|leaf#7A76B0|tip#A09ACE" is the drawing "tuft" in these colours.
std::string ReadDrawing(const std::string& file, std::string_view colors) {
    std::string text = Assets::ReadText(file);
    // Positions refer to the unchanged text, so they are collected first and replaced afterwards.
    std::vector<std::pair<size_t, std::string_view>> changes;
    ForEachOpenColor(text, [&](size_t where, std::string_view name) {
        SplitText(colors, '|', [&](std::string_view color) {
            size_t code = color.find('#');
            if (color.substr(0, code) == name) changes.emplace_back(where, color.substr(code));
        });
    });
    // From the last to the first, so that a code of another length doesn't shift the positions
    // still to come. Each replacement runs to the end of its line, or of the text if no line break
    // follows. If the address names a colour twice, the first one is applied last and wins.
    for (auto change = changes.rbegin(); change != changes.rend(); ++change)
        text.replace(change->first, text.find('\n', change->first) - change->first, change->second);
    return text;
}

bool ReadPicture(Picture& picture, const std::string& file, std::string_view name, uint32_t seed,
                 std::string_view colors = {}) {
    if (file.empty()) return false;
    try {
        if (file.ends_with(".shape")) {
            auto others = [](std::string_view other) -> const Drawing* {
                // Checks for a file first, since Find would otherwise make a placeholder and that
                // would be drawn as the part.
                const Picture* part = FileOf(other).empty() ? nullptr : Find(Name(other)).get();
                return part && part->Drawing ? &*part->Drawing : nullptr; // none while it is being read itself
            };
            Take(picture, Drawing::Parse(ReadDrawing(file, colors), file, seed, others), name);
        } else {
            picture.Photo = ReadPhoto(file);
            picture.Size = {static_cast<float>(picture.Photo.Width), static_cast<float>(picture.Photo.Height)};
        }
        return true;
    } catch (const std::exception& error) {
        Log::Error("{0}", error.what());
        return false;
    }
}

const Kind* FindKind(std::string_view name) {
    std::vector<std::string> words = WordsInName(name);
    // The first matching line of the file wins, so a special kind has to stand above a general one
    // that shares a word with it.
    for (const Kind& kind : TheBook().Kinds) {
        for (const std::string& word : kind.Words) {
            if (Mentions(words, word)) return &kind;
        }
    }
    return nullptr;
}

// Clears the pixels outside the ellipse that fills the picture.
void CutRound(Pixels& pixels) {
    const Vector2 half{pixels.Width / 2.f, pixels.Height / 2.f};
    for (int y = 0; y < pixels.Height; ++y) {
        for (int x = 0; x < pixels.Width; ++x) {
            const float away = Length(Vector2{(x + 0.5f) / half.x - 1, (y + 0.5f) / half.y - 1});
            Color color = Unpack(pixels.Row(y)[x]);
            // `away` is 1 on the edge of the ellipse. Alpha fades over about one pixel inside it:
            // at a width of 100, 0.98 keeps all of it, 0.99 half and 1 nothing.
            color.a *= Clamp01((1 - away) * half.x);
            pixels.Row(y)[x] = Pack(color);
        }
    }
}

const std::shared_ptr<Picture>& Find(Name address) {
    auto& known = TheBook().Pictures[address];
    if (known) return known;
    // Entered before anything is read, so a drawing that refers to itself finds this unfinished
    // entry instead of recursing without end. Reading its parts may add more entries, but a rehash
    // of the map leaves the reference `known` valid.
    known = std::make_shared<Picture>();
    Picture& picture = *known;
    std::string_view plain = address, colors;
    if (size_t bar = plain.find('|'); bar != std::string_view::npos) {
        // Keeps the bar: "Avatar/Arthur|round" splits into "Avatar/Arthur" and "|round". The cache
        // key is the whole address, so each colouring is a picture of its own.
        colors = plain.substr(bar);
        plain = plain.substr(0, bar);
    }
    std::string_view name = NameInAddress(plain);
    std::string file = FileOf(plain);
    if (file.empty()) file = FileOf(name);
    if (ReadPicture(picture, file, name, 0, colors)) return known;
    // Taken from the name without its colours, so a placeholder gets the same seed whatever
    // follows the bar.
    uint32_t seed = StableHash(name);
    const Kind* kind = FindKind(name);
    if (kind && kind->Shape == "figure") {
        // Waits for the skeleton. Without one, the code goes on to the plain tile below.
        picture.Figure = Assets::Load<SkeletonData>(std::string(name)).Result();
        picture.IsRound = colors == "|round";
        if (picture.Figure) return known;
    } else if (ReadPicture(picture, FileOf(kind ? kind->Shape : "tile"), name, seed)) {
        return known;
    }
    Take(picture, Drawing::Parse(plainTile, "the plain tile", seed), name);
    return known;
}

// Figures with a bone "head" show the face; of others the upper part, or all when they are small.
Pixels PaintPortrait(std::shared_ptr<const SkeletonData> figure, int width, int height) {
    // Unit and Body are read here because the figure is moved into the animation below.
    const float unit = figure->Unit;
    const Rect area = figure->Body;
    SkeletonAnimation animation;
    animation.SetData(std::move(figure));
    animation.Set(0, "Idle", true);
    SkeletonPose pose;
    pose.Update(animation);
    // Shows at most 1.15 times the width. A body 100 wide and 300 high shows its upper 115; in a
    // picture of 100 x 100 the scale is 100 / 115 * 0.94, about 0.82, which leaves a small margin.
    float shown = std::min(area.height, area.width * 1.15f),
          scale = std::min(width / area.width, height / shown) * 0.94f;
    Vector2 middle{area.Center().x, area.Bottom() - shown / 2};
    if (auto head = pose.PlaceOf("head")) {
        middle = *head + Vector2{2, 15} * unit;
        // The shorter side of the picture spans 80 units around the face, whatever the size of the
        // body.
        scale = std::min(width, height) / (80 * unit);
    }
    Pixels pixels(width, height);
    Painter painter(pixels);
    // Moves `middle` to the centre of the picture and flips y, which points up in the figure and
    // down in the pixels.
    PaintFigure(painter, pose.Parts(),
                {{scale, 0}, {0, -scale}, {width / 2.f - middle.x * scale, height / 2.f + middle.y * scale}});
    return pixels;
}

} // namespace

Vector2 Art::SizeOf(Name address) { return Find(address)->Size; }
Vector4 Art::BorderOf(Name address) { return Find(address)->Border; }

Name Art::GlowOf(Name address) {
    if (address.Empty()) return {};
    Picture& picture = *Find(address);
    if (picture.Glow.Empty() && picture.Drawing && !picture.OnlyGlow && picture.Drawing->Glows()) {
        picture.Glow = Name(std::string(address) + "|glow");
        // Stored directly under its address, as no file belongs to it. The copy is made after Glow
        // is set, so asking for the glow of a glow returns the same address.
        Picture& glow = *(TheBook().Pictures[picture.Glow] = std::make_shared<Picture>(picture));
        glow.OnlyGlow = true;
    }
    return picture.Glow;
}

std::function<Pixels()> Art::PainterOf(Name address, int width, int height) {
    // Find runs now, in the calling thread, because the cache has no lock. The task holds its own
    // pointer and doesn't read Glow, the one field that changes after Find.
    return [known = Find(address), width = std::max(width, 1), height = std::max(height, 1)] {
        const Picture& picture = *known;
        if (picture.Figure) {
            Pixels portrait = PaintPortrait(picture.Figure, width, height);
            if (picture.IsRound) CutRound(portrait);
            return portrait;
        }
        if (!picture.Drawing) return Resize(picture.Photo, width, height);
        return picture.OnlyGlow ? picture.Drawing->PaintGlow(width, height) : picture.Drawing->Paint(width, height);
    };
}

Pixels Art::Paint(Name address, int width, int height) { return PainterOf(address, width, height)(); }

Name Art::InColors(Name address, std::span<const PlaceColor> colors) {
    // Only a drawing found under the full address can be recoloured; photos, portraits and
    // placeholders keep their address.
    std::string file = colors.empty() ? "" : FileOf(address);
    if (!file.ends_with(".shape")) return address;
    std::string colored(address);
    // Follows the order in the drawing, not in `colors`, so the same choice in another order gives
    // the same address and one cache entry. Colours that the drawing doesn't name are dropped.
    ForEachOpenColor(Assets::ReadText(file), [&](size_t, std::string_view name) {
        for (const PlaceColor& color : colors) {
            if (color.Name == name) colored.append("|").append(name).append("#").append(ToHex(color.Value));
        }
    });
    return colored;
}

// The kinds stay as they were read. References returned by Find end here, while painter tasks keep
// their pictures.
void Art::Forget() { TheBook().Pictures.clear(); }

} // namespace Engine
