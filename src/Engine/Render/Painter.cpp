/*
 * Paints filled shapes with smooth edges into an image of 32-bit pixels, and converts, resizes and
 * greys such images. Circles and lines are turned into outlines, and Add passes the sides of an
 * outline to AddEdge, which records in `cover` how much of each pixel they enclose. Nothing is
 * visible until Fill sums up these records row by row, blends the colour in and empties them for
 * the next shape. What is added between two calls of Fill is painted as one shape, so overlaps
 * don't show with a translucent colour.
 */
#include "Engine/Render/Painter.h"

namespace Engine {

namespace {

uint32_t ToByte(float value) { return static_cast<uint32_t>(Clamp01(value) * 255 + 0.5f); }

// Twice the signed area; Add uses only the sign, which tells the direction of the outline.
float Area(std::span<const Vector2> outline) {
    float area = 0;
    for (size_t i = 0; i < outline.size(); ++i) {
        Vector2 a = outline[i], b = outline[(i + 1) % outline.size()];
        area += a.x * b.y - a.y * b.x;
    }
    return area;
}

} // namespace

// Layout 0xAARRGGBB, with colours not multiplied by alpha. Unpack is the inverse, up to rounding.
uint32_t Pack(Color c) { return ToByte(c.a) << 24 | ToByte(c.r) << 16 | ToByte(c.g) << 8 | ToByte(c.b); }

Color Unpack(uint32_t p) {
    auto part = [&](int shift) { return static_cast<float>(p >> shift & 255) / 255; };
    return {part(16), part(8), part(0), part(24)};
}

// Each new pixel is the average of the area it covers in the source. From 3 columns to 2 the step
// is 1.5, so the first one takes column 0 whole and half of column 1.
Pixels Resize(const Pixels& source, int width, int height) {
    if (width == source.Width && height == source.Height) return source;
    Pixels result(width, height);
    if (source.Data.empty()) return result;
    float stepX = static_cast<float>(source.Width) / width, stepY = static_cast<float>(source.Height) / height;
    for (int y = 0; y < height; ++y) {
        float top = stepY * y, bottom = std::max(top + stepY, top + 0.01f);
        for (int x = 0; x < width; ++x) {
            float left = stepX * x, right = std::max(left + stepX, left + 0.01f);
            Color sum{0, 0, 0, 0};
            float weights = 0;
            for (int v = static_cast<int>(top); v < bottom && v < source.Height; ++v) {
                float high = std::min<float>(bottom, v + 1) - std::max<float>(top, v);
                for (int u = static_cast<int>(left); u < right && u < source.Width; ++u) {
                    float weight = high * (std::min<float>(right, u + 1) - std::max<float>(left, u));
                    Color c = Unpack(source.Row(v)[u]);
                    // Colours are weighted by opacity, so the hidden colour of transparent pixels
                    // doesn't bleed into the edges.
                    float opacity = c.a * weight;
                    sum = {sum.r + c.r * opacity, sum.g + c.g * opacity, sum.b + c.b * opacity, sum.a + opacity};
                    weights += weight;
                }
            }
            // Colour is divided by the summed opacity, but alpha by the covered area. The test
            // avoids 0 / 0 for fully transparent spots.
            if (sum.a > 0) { result.Row(y)[x] = Pack({sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, sum.a / weights}); }
        }
    }
    return result;
}

void MakeGray(Pixels& pixels) {
    for (uint32_t& pixel : pixels.Data) {
        // The weights add up to 256, so white stays 255 after the shift.
        uint32_t gray = ((pixel >> 16 & 255) * 77 + (pixel >> 8 & 255) * 150 + (pixel & 255) * 29) >> 8;
        pixel = (pixel & 0xFF000000) | gray << 16 | gray << 8 | gray;
    }
}

// Rows of `cover` have two columns more than the image, because AddEdge can write to Width and
// Width + 1. `top` and `bottom` start as an empty range of rows.
Painter::Painter(Pixels& target)
    : target(target), cover(static_cast<size_t>(target.Width + 2) * target.Height), top(target.Height), bottom(0),
      highest(INFINITY), lowest(-INFINITY) {}

void Painter::Add(std::span<const Vector2> outline, bool isHole) {
    // Outlines may be listed in either direction: they are turned so that solid shapes all count
    // with one sign and holes with the other.
    bool turned = (Area(outline) < 0) != isHole;
    for (size_t i = 0; i < outline.size(); ++i) {
        Vector2 a = outline[i], b = outline[(i + 1) % outline.size()];
        turned ? AddEdge(b, a) : AddEdge(a, b);
        // Kept without clipping, so that a colour gradient spans the whole shape even where it
        // leaves the image.
        highest = std::min(highest, a.y);
        lowest = std::max(lowest, a.y);
    }
}

void Painter::AddCircle(Vector2 center, float radius, bool isHole) {
    // Larger circles get more corners: a radius of 20 gives 28.
    int count = std::clamp(ToInt(8 + radius), 8, 200);
    std::vector<Vector2> points;
    for (int i = 0; i < count; ++i) {
        float angle = 2 * Pi * i / count;
        points.push_back(center + Vector2{std::cos(angle), std::sin(angle)} * radius);
    }
    Add(points, isHole);
}

// Puts a circle on each point and a rectangle between neighbours, which makes joints and ends
// round. Their overlap does no harm, as Fill limits coverage to 1.
void Painter::AddLine(std::span<const Vector2> points, float width, bool closed) {
    for (size_t i = 0; i < points.size(); ++i) {
        AddCircle(points[i], width / 2);
        if (i + 1 == points.size() && !closed) break;
        Vector2 a = points[i], b = points[(i + 1) % points.size()], way = Normalize(b - a);
        Vector2 side = Vector2{-way.y, way.x} * (width / 2);
        Add(std::array{a + side, b + side, b - side, a - side});
    }
}

// Accumulates signed area coverage per scanline: the sum along a row is the coverage of each pixel.
void Painter::AddEdge(Vector2 from, Vector2 to) {
    // Level edges enclose no height and would divide by zero in the slope.
    if (from.y == to.y || !std::isfinite(from.x + from.y + to.x + to.y)) return;
    float sign = 1;
    // Edges are walked downwards; `sign` remembers the original direction.
    if (from.y > to.y) {
        std::swap(from, to);
        sign = -1;
    }
    const float slope = (to.x - from.x) / (to.y - from.y), limit = static_cast<float>(target.Width);
    // The slope of an extremely long edge is infinite.
    auto within = [limit](float x) { return x > 0 ? std::min(x, limit) : 0; };
    int first = std::clamp(ToInt(std::floor(from.y)), 0, target.Height);
    int last = std::clamp(ToInt(std::ceil(to.y)), 0, target.Height);
    top = std::min(top, first);
    bottom = std::max(bottom, last);
    for (int y = first; y < last; ++y) {
        // `part` is the share of this row's height that the edge passes through, with its sign.
        float high = std::max<float>(y, from.y), low = std::min<float>(y + 1, to.y), part = (low - high) * sign;
        float a = within(from.x + (high - from.y) * slope), b = within(from.x + (low - from.y) * slope);
        if (a > b) std::swap(a, b);
        float* row = &cover[static_cast<size_t>(target.Width + 2) * y];
        int left = static_cast<int>(a), right = static_cast<int>(std::ceil(b));
        // The edge stays within one column. From 2.2 to 2.6 the middle is 0.4, so column 2 gets
        // 0.6 and column 3 the remaining 0.4; from there on the row sums up to the full part.
        if (right <= left + 1) {
            float middle = (a + b) / 2 - left;
            row[left] += part * (1 - middle);
            row[left + 1] += part * middle;
            continue;
        }
        float each = 1 / (b - a), before = 0;
        for (int x = left; x < right; ++x) {
            // The mean share of this pixel that lies to the right of the edge, then the difference for the next pixel.
            float in = std::max<float>(a, x), out = std::min<float>(b, x + 1);
            // For an edge from 0.5 to 2.5 the shares are 0.0625, 0.5 and 0.9375, and the last
            // 0.0625 goes to the column after it.
            float passed = (out - in) * each, share = passed * (x + 1 - (in + out) / 2) + (in - a) * each;
            row[x] += part * (share - before);
            before = share;
        }
        row[right] += part * (1 - before);
    }
}

void Painter::Fill(Color high, Color low) {
    // At least 1, so a flat shape doesn't divide by zero.
    float height = std::max(lowest - highest, 1.f);
    for (int y = top; y < bottom; ++y) {
        float* row = &cover[static_cast<size_t>(target.Width + 2) * y];
        uint32_t* pixels = target.Row(y);
        Color color = Lerp(high, low, Clamp01((y + 0.5f - highest) / height));
        uint32_t whole = Pack(color);
        float sum = 0;
        for (int x = 0; x < target.Width; ++x) {
            // Reading a value also clears it, so the buffer is empty for the next shape.
            sum += std::exchange(row[x], 0.f);
            float opacity = std::min(std::abs(sum), 1.f) * color.a;
            // Less than half a step of 8 bits can't be seen. It also keeps `all` above zero for
            // the divisions below.
            if (opacity < 1 / 512.f) continue;
            if (opacity > 1 - 1 / 512.f) {
                pixels[x] = whole;
                continue;
            }
            Color under = Unpack(pixels[x]);
            float rest = under.a * (1 - opacity), all = opacity + rest;
            pixels[x] = Pack({(color.r * opacity + under.r * rest) / all, (color.g * opacity + under.g * rest) / all,
                              (color.b * opacity + under.b * rest) / all, all});
        }
        // The loop above stops at the image's edge, so the two extra columns need clearing here.
        row[target.Width] = row[target.Width + 1] = 0;
    }
    top = target.Height;
    bottom = 0;
    highest = INFINITY;
    lowest = -INFINITY;
}

std::vector<Vector2> RoundedBox(Rect box, float radius) {
    // Limited to half of the shorter side: a box of 100 × 20 with radius 50 gets 10, and its short
    // ends become half circles.
    radius = std::min({radius, box.width / 2, box.height / 2});
    if (radius <= 0) return {{box.x, box.y}, {box.Right(), box.y}, {box.Right(), box.Bottom()}, {box.x, box.Bottom()}};
    std::vector<Vector2> points;
    // The order follows the angle. With y pointing down, 0 to 90° is the lower right corner, then
    // come lower left, upper left and upper right.
    const Vector2 centers[] = {{box.Right() - radius, box.Bottom() - radius},
                               {box.x + radius, box.Bottom() - radius},
                               {box.x + radius, box.y + radius},
                               {box.Right() - radius, box.y + radius}};
    int steps = std::clamp(static_cast<int>(radius / 2) + 4, 4, 40);
    for (int corner = 0; corner < 4; ++corner) {
        // Includes both ends of the arc; the straight sides arise between one arc's end and the
        // next one's start.
        for (int i = 0; i <= steps; ++i) {
            float angle = Pi / 2 * (corner + static_cast<float>(i) / steps);
            points.push_back(centers[corner] + Vector2{std::cos(angle), std::sin(angle)} * radius);
        }
    }
    return points;
}

} // namespace Engine
