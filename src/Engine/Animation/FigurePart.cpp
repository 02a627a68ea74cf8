/*
 * Turns the shapes of a part into filled polygons for each look. Lines and outlines are not
 * strokes: Widen enlarges a shape, and what is painted over it leaves just a rim visible. Finish
 * measures the part and hashes what Paint reads, so it must run again after a change to pieces,
 * rim or edge colour.
 */
#include "Engine/Animation/FigurePart.h"

namespace Engine {

namespace {

// Offsets the outline by `width`; sharp corners by at most twice that.
std::vector<Vector2> Widen(const std::vector<Vector2>& points, float width) {
    std::vector<Vector2> wide;
    for (size_t i = 0, count = points.size(); i < count; ++i) {
        Vector2 in = Normalize(points[i] - points[(i + count - 1) % count]),
                out = Normalize(points[(i + 1) % count] - points[i]);
        // The edge directions turned to the right point outwards, because the points run
        // counter-clockwise.
        Vector2 a{in.y, -in.x}, b{out.y, -out.x}, middle = Normalize(a + b);
        // The division by the cosine moves both edges by `width`: a right angle moves its corner
        // by 1.41 widths. The floor of 0.5 sets the limit of twice the width.
        wide.push_back(points[i] + middle * (width / std::max(Dot(middle, a), 0.5f)));
    }
    return wide;
}

// A soft edge: many thin layers, each a little smaller than the one before.
void AddSoft(std::vector<FigurePart::Fill>& fills, const FigurePart::Piece& piece) {
    constexpr int layers = 16;
    Vector2 middle;
    for (Vector2 point : piece.Points) middle += point / static_cast<float>(piece.Points.size());
    // Sixteen stacked layers of this alpha give the original one: 0.5 becomes 0.042 per layer. An
    // alpha of 1 would make a single layer opaque and hide the fade, hence the 0.99.
    auto thin = [](Color color) { return color.WithAlpha(1 - std::pow(1 - std::min(color.a, 0.99f), 1.f / layers)); };
    for (int i = 0; i < layers; ++i) {
        FigurePart::Fill& fill = fills.emplace_back(piece.Points, thin(piece.High), thin(piece.Low));
        for (Vector2& point : fill.Points) point = Lerp(point, middle, static_cast<float>(i) / layers);
    }
}

Color Dark(Color color) { return ShadeColor(color, -3.6f); }

constexpr float LineWidth = 1.7f; // in widths of the rim

} // namespace

std::vector<FigurePart::Fill> FigurePart::Paint(EPartLook look) const {
    std::vector<Fill> fills;
    const Color white = Color::White();
    for (const Piece& piece : Pieces) {
        bool lined = !piece.Flat && piece.IsSolid();
        switch (look) {
        case EPartLook::Outline:
            // White, so that multiplying with the colour of the PosedPart gives exactly that
            // colour.
            if (lined) fills.push_back({Widen(piece.Points, RimWidth * LineWidth), white, white});
            break;
        case EPartLook::Line: {
            if (!lined) break;
            Color color = EdgeColor.value_or(Dark(piece.High));
            fills.push_back({Widen(piece.Points, RimWidth * LineWidth), color, color});
            break;
        }
        case EPartLook::Body:
            // The rim comes first and the piece covers its inside; later pieces cover the rims of
            // earlier ones where they overlap.
            if (!piece.Flat) fills.push_back({Widen(piece.Points, RimWidth * 0.8f), Dark(piece.High), Dark(piece.Low)});
            if (piece.Soft)
                AddSoft(fills, piece);
            else
                fills.push_back({piece.Points, piece.High, piece.Low});
            break;
        case EPartLook::Flash:
            // Transparent shapes such as shadows don't flash; outlines flash less, so that the shapes stay visible.
            if (!piece.IsSolid()) break;
            if (!piece.Flat) {
                Color rim = Lerp(Dark(piece.High), white, 0.35f);
                fills.push_back({Widen(piece.Points, RimWidth * 0.8f), rim, rim});
            }
            fills.push_back({piece.Points, white, white});
            break;
        }
    }
    return fills;
}

// Must keep the same conditions as Paint, since it answers without building the polygons. Body
// counts as present for any part.
bool FigurePart::Has(EPartLook look) const {
    return look == EPartLook::Body || std::any_of(Pieces.begin(), Pieces.end(), [&](const Piece& piece) {
               return piece.IsSolid() && (look == EPartLook::Flash || !piece.Flat);
           });
}

void FigurePart::Finish() {
    // Widen moves a corner by up to twice the width, so RimWidth 1 gives 3.4.
    const float line = RimWidth * LineWidth * 2; // the offset at a sharp corner
    Vector2 low{INFINITY, INFINITY}, high = -low;
    Radius = 0;
    Number = 14695981039346656037ull;
    // Fed field by field, as padding bytes within a Piece could differ between equal pieces. Bone,
    // Name, Hidden, Glow and IsShadow are left out, because they do not change the polygons.
    auto count = [&](const void* data, size_t size) {
        for (size_t i = 0; i < size; ++i) Number = (Number ^ static_cast<const uint8_t*>(data)[i]) * 1099511628211ull;
    };
    count(&RimWidth, sizeof RimWidth);
    if (EdgeColor) count(&*EdgeColor, sizeof *EdgeColor);
    for (const Piece& piece : Pieces) {
        for (Vector2 point : piece.Points) {
            low = {std::min(low.x, point.x), std::min(low.y, point.y)};
            high = {std::max(high.x, point.x), std::max(high.y, point.y)};
            Radius = std::max(Radius, Length(point) + (piece.Flat ? 0 : line));
        }
        count(piece.Points.data(), piece.Points.size() * sizeof(Vector2));
        count(&piece.High, sizeof(Color));
        count(&piece.Low, sizeof(Color));
        count(&piece.Flat, sizeof piece.Flat);
        count(&piece.Soft, sizeof piece.Soft);
    }
    Area = {low.x - line, low.y - line, high.x - low.x + 2 * line, high.y - low.y + 2 * line};
}

} // namespace Engine
