/*
 * Turns one DrawItem at a time into textured rectangles and polygons of a Batch. Paint stores the
 * tint in `color` and sends text and figure parts off on their own ways; for areas and pictures it
 * also sets `sector`, the visible arc. These get a frame in pixels from FrameOf, are divided into
 * pieces and end in Add. Add reads `color` and `sector`, so both must belong to the present item.
 * An upright piece without a cut arc becomes a plain rectangle, others a polygon.
 */
#include "Engine/Render/ItemPainter.h"

#include "Engine/Render/Art.h"
#include "Engine/Render/FigurePainter.h"
#include "Engine/UI/Fonts.h"

namespace Engine {

namespace {

// The weights add up to 1, so white stays white and greys keep their value.
Color Gray(Color color) {
    float gray = color.r * 0.3f + color.g * 0.59f + color.b * 0.11f;
    return {gray, gray, gray, color.a};
}

// Thai tone marks stand on the vowel if there is one above the letter.
bool IsToneMark(char32_t code) { return code >= 0xE48 && code <= 0xE4C; }
bool IsUpperVowel(char32_t code) { return code == 0xE31 || (code >= 0xE34 && code <= 0xE37) || code == 0xE4D; }

} // namespace

void ItemPainter::Paint(const DrawItem& item) {
    color = item.GrayScale ? Gray(item.Color) : item.Color;
    if (item.Kind == DrawItem::Text) return PaintText(item);
    if (item.Kind == DrawItem::Figure) {
        return AddFigurePart(textures, batch, {*item.Part, item.Look, item.Place, item.Scale, color, item.GrayScale},
                             item.Clip);
    }
    sector = SectorOf(item);
    item.Picture.Empty() ? PaintArea(item) : PaintPicture(item);
}

// Radial fills run clockwise from the top. A material hides the arc from _Angle - _Arc1 to _Angle + _Arc2.
ItemPainter::Sector ItemPainter::SectorOf(const DrawItem& item) {
    // Sector angles are in degrees, counter-clockwise from the right, so 90 is the top. A quarter
    // fill gives 0 to 90, the upper right quarter; reversed, 90 to 180. A fill of 0 gives an empty
    // sector, for which Add draws nothing.
    if (item.Fill == EFill::Radial && item.FillAmount < 1) {
        float whole = item.FillAmount * 360;
        return item.FillReversed ? Sector{90, 90 + whole} : Sector{90 - whole, 90};
    }
    if (const Material* material = item.Material) {
        // With _Angle 90 and both arcs 45, the visible rest runs from 135 to 405 degrees. The end
        // must exceed the start, hence the + 360.
        float first = material->Get("_Arc1"), second = material->Get("_Arc2"), angle = material->Get("_Angle");
        if (first + second > 0) return {angle + second, angle - first + 360};
    }
    return {};
}

// The frame has its origin at the corner that is the upper left one of an upright area, y running
// down, unit axes and its size in pixels. The item's y runs up, which is why the origin lies at
// Area.Bottom().
ItemPainter::Frame ItemPainter::FrameOf(const DrawItem& item) const {
    const Placement& place = item.Place;
    Vector2 corner = place.Point({item.Area.x, item.Area.Bottom()});
    if (place.X.y == 0 && place.Y.x == 0 && place.X.x > 0 && place.Y.y < 0) {
        // Upright areas are aligned to whole pixels, which keeps their edges sharp.
        Vector2 end = place.Point({item.Area.Right(), item.Area.y}), from{std::round(corner.x), std::round(corner.y)};
        // Rounding both ends makes neighbours meet, but a width of 10.2 comes out as 10 or 11,
        // depending on its place. With keepsSizes the end is measured from the rounded start, so
        // it is 10 everywhere.
        if (keepsSizes) end = from + (end - corner);
        Vector2 size{std::round(end.x) - from.x, std::round(end.y) - from.y};
        // Thin lines stay visible.
        if (item.Area.width > 0) size.x = std::max(size.x, 1.f);
        if (item.Area.height > 0) size.y = std::max(size.y, 1.f);
        return {{{1, 0}, {0, 1}, from}, size};
    }
    float wide = Length(place.X), high = Length(place.Y);
    if (wide <= 0 || high <= 0) return {};
    return {{place.X / wide, -place.Y / high, corner}, {item.Area.width * wide, item.Area.height * high}, false};
}

void ItemPainter::PaintArea(const DrawItem& item) {
    Frame frame = FrameOf(item);
    bool round = item.Radius > 0 || item.Softness > 0;
    if (item.Fill == EFill::Horizontal || item.Fill == EFill::Vertical) {
        // A progress bar keeps its round ends while it fills.
        float& side = item.Fill == EFill::Horizontal ? frame.Size.x : frame.Size.y;
        float filled = frame.Upright ? std::round(side * item.FillAmount) : side * item.FillAmount;
        // Bars grow from the left or from the bottom unless reversed. As y runs down, the vertical
        // one has to be shifted: 200 high and a quarter full, it is 50 high and starts 150 lower.
        if ((item.Fill == EFill::Vertical) != item.FillReversed) {
            float rest = side - filled;
            frame.Place.T += item.Fill == EFill::Horizontal ? frame.Place.X * rest : frame.Place.Y * rest;
        }
        side = filled;
    }
    if (frame.Size.x <= 0 || frame.Size.y <= 0) return;
    if (!round && frame.Upright) {
        return Add(frame, textures.Pages().White(batch.LastPage()), {0, 0, frame.Size.x, frame.Size.y}, {}, {1, 1},
                   item);
    }

    // The root of the determinant is the mean scale of both axes: 2 and 8 give 4. It converts
    // Radius and Softness from the item's units to pixels.
    float scale = std::sqrt(std::abs(item.Place.X.x * item.Place.Y.y - item.Place.X.y * item.Place.Y.x));
    float half = std::min(frame.Size.x, frame.Size.y) / 2;
    int edge = 0;
    Patch patch = textures.RoundBox(std::min(item.Radius * scale, half), std::min(item.Softness * scale, half), edge);
    // The visible area stays the same, as the frame grows by the patch's border on each side: 100
    // by 40 at (10, 10) becomes 102 by 42 at (9, 9).
    frame.Place.T += -frame.Place.X - frame.Place.Y; // transparent border of the patch
    frame.Size += {2, 2};
    // When the two edges fill the whole area, nothing is left between them.
    float wide = std::min<float>(edge, frame.Size.x / 2), high = std::min<float>(edge, frame.Size.y / 2);
    // The integer division leaves out the middle column of an odd width: 9 pixels give corners of
    // 4/9 each.
    float cut = static_cast<float>(patch.Width / 2) / patch.Width;
    if (!frame.Upright || item.Softness * scale >= 1) {
        return AddSliced(frame, patch, {wide, high, wide, high}, {cut, cut, cut, cut}, item);
    }
    // The area between the corners is plain.
    Vector2 inner = frame.Size - Vector2{2 * wide, 2 * high};
    for (int corner = 0; corner < 4; ++corner) {
        float x = static_cast<float>(corner % 2), y = static_cast<float>(corner / 2), u = x * (1 - cut),
              v = y * (1 - cut);
        Add(frame, patch, {x * (wide + inner.x), y * (high + inner.y), wide, high}, {u, v}, {u + cut, v + cut}, item);
    }
    Patch white = textures.Pages().White(batch.LastPage());
    // The white strips leave out the transparent pixel. At 102 by 42 with edges of 9, they cover y
    // from 1 to 9, 9 to 33 and 33 to 41.
    Add(frame, white, {wide, 1, inner.x, high - 1}, {}, {}, item);
    Add(frame, white, {1, high, frame.Size.x - 2, inner.y}, {}, {}, item);
    Add(frame, white, {wide, high + inner.y, inner.x, high - 1}, {}, {}, item);
}

void ItemPainter::PaintPicture(const DrawItem& item) {
    Frame frame = FrameOf(item);
    if (frame.Size.x <= 0 || frame.Size.y <= 0) return;
    if (item.Sliced) {
        Vector2 size = Art::SizeOf(item.Picture);
        Vector4 border = item.Border == Vector4{} ? Art::BorderOf(item.Picture) : item.Border;
        float scale = std::sqrt(std::abs(item.Place.X.x * item.Place.Y.y - item.Place.X.y * item.Place.Y.x));
        // Borders that don't fit are scaled down together.
        float fit = std::min({1.f, frame.Size.x / std::max((border.x + border.z) * scale, 1.f),
                              frame.Size.y / std::max((border.y + border.w) * scale, 1.f)});
        Patch patch = textures.Picture(item.Picture, size * scale, item.GrayScale);
        // Borders of 20 at both sides need 80 pixels at scale 2; a frame 60 wide makes `fit` 0.75
        // and each of them 30.
        float s = scale * fit;
        auto whole = [&](float side) { return frame.Upright ? std::round(side * s) : side * s; };
        return AddSliced(frame, patch, {whole(border.x), whole(border.y), whole(border.z), whole(border.w)},
                         {border.x / size.x, border.y / size.y, border.z / size.x, border.w / size.y}, item);
    }
    Vector2 uvFrom{item.Uv.x, item.Uv.y}, uvSize{item.Uv.width, item.Uv.height};
    // Size of the whole picture of which Uv shows a part: half of it on 50 pixels needs 100. The
    // limit keeps a Uv size of 0 from dividing by zero.
    Vector2 whole{frame.Size.x / std::max(std::abs(uvSize.x), 0.01f),
                  frame.Size.y / std::max(std::abs(uvSize.y), 0.01f)};
    Patch patch = textures.Picture(item.Picture, whole, item.GrayScale);
    Rect area{0, 0, frame.Size.x, frame.Size.y};
    if (item.Fill == EFill::Horizontal || item.Fill == EFill::Vertical) {
        // Same directions as in PaintArea. With a full Uv, a vertical picture 80 high and a
        // quarter full shows its lowest 20 pixels, v from 0.75 to 1. The starts are moved before
        // the sides shrink, as they need the full side.
        bool across = item.Fill == EFill::Horizontal, fromEnd = across == item.FillReversed;
        float &at = across ? area.x : area.y, &side = across ? area.width : area.height;
        float &uvAt = across ? uvFrom.x : uvFrom.y, &uvSide = across ? uvSize.x : uvSize.y;
        if (fromEnd) {
            at += side * (1 - item.FillAmount);
            uvAt += uvSide * (1 - item.FillAmount);
        }
        side *= item.FillAmount;
        uvSide *= item.FillAmount;
    }
    Add(frame, patch, area, uvFrom, uvFrom + uvSize, item);
}

void ItemPainter::AddSliced(const Frame& frame, const Patch& patch, Vector4 edges, Vector4 cuts, const DrawItem& item) {
    // SDL's software renderer treats a part of less than a pixel as empty and fills it with a plain colour.
    const Vector2 bit{1.0f / 64 / static_cast<float>(patch.Width), 1.0f / 64 / static_cast<float>(patch.Height)};
    const float xs[] = {0, edges.x, frame.Size.x - edges.z, frame.Size.x};
    const float ys[] = {0, edges.y, frame.Size.y - edges.w, frame.Size.y};
    // Where the cuts meet, the middle would have no width in the patch: with 0.5 on both sides it
    // runs from 0.5 + bit to 0.5 + 2 * bit.
    const float us[] = {0, cuts.x + bit.x, 1 - cuts.z + 2 * bit.x, 1};
    const float vs[] = {0, cuts.y + bit.y, 1 - cuts.w + 2 * bit.y, 1};
    for (int y = 0; y < 3; ++y) {
        for (int x = 0; x < 3; ++x) {
            Rect area{xs[x], ys[y], xs[x + 1] - xs[x], ys[y + 1] - ys[y]};
            if (area.width <= 0 || area.height <= 0) continue;
            Add(frame, patch, area, {us[x], vs[y]}, {us[x + 1], vs[y + 1]}, item);
        }
    }
}

void ItemPainter::Add(const Frame& frame, const Patch& patch, const Rect& area, Vector2 uvFrom, Vector2 uvTo,
                      const DrawItem& item) {
    if (!patch) return;
    Vector2 from = patch.At(uvFrom.x, uvFrom.y), to = patch.At(uvTo.x, uvTo.y);
    if (frame.Upright && sector.IsWhole()) {
        Vector2 at = frame.Place.T;
        return batch.AddRect(patch, {at.x + area.x, at.y + area.y, area.width, area.height}, from, to, color,
                             item.Clip);
    }
    auto corner = [&](float x, float y, float u, float v) {
        corners.push_back(MakeCorner(frame.Place.Point({x, y}), color, {u, v}));
    };
    corners.clear();
    corner(area.x, area.y, from.x, from.y);
    corner(area.Right(), area.y, to.x, from.y);
    corner(area.Right(), area.Bottom(), to.x, to.y);
    corner(area.x, area.Bottom(), from.x, to.y);
    if (sector.IsWhole()) return batch.AddPolygon(patch.Page, corners, item.Clip);
    // One convex part at a time.
    for (float at = sector.From; at < sector.To; at += 120) {
        // AddPart cuts `part`, so each turn starts from the full polygon. Two cuts can only bound
        // a wedge below 180 degrees, hence steps of 120: 0 to 270 gives 120, 120 and 30.
        part = corners;
        AddPart(frame, patch.Page, part, {at, std::min(at + 120, sector.To)}, item.Clip);
    }
}

void ItemPainter::AddPart(const Frame& frame, int page, std::vector<Corner>& corners, const Sector& sector,
                          const Rect& clip) {
    Vector2 middle = frame.Place.Point(frame.Size / 2);
    float flip = frame.Place.X.x * frame.Place.Y.y - frame.Place.X.y * frame.Place.Y.x < 0 ? -1.f : 1.f;
    auto cut = [&](float angle, float side) {
        // Scaled by the size, angles follow the shape of the area: in one of 200 by 100, 45
        // degrees points exactly to the upper right corner.
        Vector2 way =
            frame.Place.Direction(Vector2{std::cos(angle * DegToRad), -std::sin(angle * DegToRad)} * frame.Size);
        // The two cuts differ in sign, so that the wedge between From and To remains. A mirrored
        // frame reverses the normals, which `flip` undoes.
        Vector2 normal = Normalize(Vector2{way.y, -way.x} * (side * flip));
        CutPolygon(corners, normal, Dot(normal, middle));
    };
    cut(sector.From, 1);
    cut(sector.To, -1);
    batch.AddPolygon(page, corners, clip);
}

void ItemPainter::PaintText(const DrawItem& item) {
    const FontMetrics& fonts = FontMetrics::Current();
    float ascent = fonts.Ascent(item.Font), descent = fonts.Descent(item.Font), cell = ascent + descent;
    float outline = item.Outline;
    const EHan han = HanOf(item.Font);
    // Outlines of the whole text come first, so that none covers a neighbouring letter. Without an
    // outline the first pass is left out.
    for (int pass = outline > 0 ? 0 : 1; pass < 2; ++pass) {
        char32_t before = 0;
        for (const Glyph& glyph : item.Glyphs) {
            bool climbs = IsToneMark(glyph.Code) && IsUpperVowel(before);
            before = glyph.Code;
            // `up` is one font size in pixels, along the letter's height. With ascent 0.9 and
            // descent 0.3, a cell of 24 pixels gives a size of 20 and puts the pen 6 pixels above
            // the lower corner.
            Vector2 low = item.Place.Point(glyph.Corners[0]), up = (item.Place.Point(glyph.Corners[1]) - low) / cell;
            Vector2 pen = low + up * (climbs ? descent + 0.2f : descent);
            LetterStyle style{Length(up), glyph.Bold, glyph.Italic};
            style.Han = han;
            if (style.Size < 1) continue;
            // The outline takes only the alpha of letter and item, so that it fades with them but
            // keeps its own colour.
            Color tint = pass == 0 ? item.OutlineColor.WithAlpha(item.OutlineColor.a * glyph.Color.a * color.a)
                                   : glyph.Color * color;
            if (item.GrayScale) tint = Gray(tint);
            if (pass == 0) style.Outline = outline * style.Size;
            bool upright = std::abs(up.x) < 0.001f && up.y < 0;
            float left = std::floor(pen.x);
            // Quarters of a pixel: a pen at 10.6 gives left 10 and phase 2, so letters keep their
            // spacing though their pictures sit on whole pixels.
            if (upright) style.Phase = static_cast<int>((pen.x - left) * 4);
            float stretch = 1;
            const CachedPicture& letter = textures.Letter(glyph.Code, style, stretch);
            if (!letter.Patch) continue;
            float width = letter.Patch.Width * stretch, height = letter.Patch.Height * stretch;
            if (upright) {
                if (stretch != 1) left = pen.x;
                Rect area{left + letter.Left * stretch, std::round(pen.y) - letter.Top * stretch, width, height};
                batch.AddRect(letter.Patch, area, letter.Patch.At(0, 0), letter.Patch.At(1, 1), tint, item.Clip);
                continue;
            }
            // `down` has length 1, since Size is the length of `up`. `right` is perpendicular to
            // it: (0, 1) gives (1, 0).
            Vector2 down = -up / style.Size, right = Vector2{down.y, -down.x};
            if (Dot(right, item.Place.X) < 0) right = -right; // mirrored
            Vector2 from = pen + (right * letter.Left - down * letter.Top) * stretch;
            Vector2 x = right * width, y = down * height;
            const Corner quad[] = {MakeCorner(from, tint, letter.Patch.At(0, 0)),
                                   MakeCorner(from + x, tint, letter.Patch.At(1, 0)),
                                   MakeCorner(from + x + y, tint, letter.Patch.At(1, 1)),
                                   MakeCorner(from + y, tint, letter.Patch.At(0, 1))};
            batch.AddPolygon(letter.Patch.Page, quad, item.Clip);
        }
    }
}

} // namespace Engine
