/*
 * Reads pictures written as lines of text and paints them at any size in pixels. Parse handles one
 * command per line; colours and the rim apply to the lines after them, and everything drawable
 * ends up in one list of shapes, where later ones cover earlier ones. Whole drawings can be placed
 * inside others, which copies their shapes into the same list. Painting walks this list once and
 * scales from units with y upwards to pixels with y downwards. The plain picture and the glow
 * differ in the colour function they pass to that walk.
 */
#include "Engine/Render/Drawing.h"

#include "Engine/Base/LineReader.h"
#include "Engine/Base/Outline.h"
#include "Engine/Render/Lettering.h"

namespace Engine {

namespace {

// How far the High colour of an ordinary shape is moved towards white.
constexpr float Shine = 0.1f;

struct NamedColor {
    std::string Name;
    Color Value;
};

Vector2 ToPoint(const LineReader& line, std::string_view word) {
    size_t comma = word.find(',');
    if (comma == std::string_view::npos) line.Fail("a point is written x,y, not {0}", word);
    return {line.ToNumber(word.substr(0, comma)), line.ToNumber(word.substr(comma + 1))};
}

// Takes all words up to the end of the line, so points have to be the last thing a command reads.
std::vector<Vector2> ReadPoints(LineReader& line, size_t least) {
    std::vector<Vector2> points;
    while (!line.AtEnd()) points.push_back(ToPoint(line, line.Word()));
    if (points.size() < least) line.Fail("this needs {0} points or more", least);
    return points;
}

// Reads two separate numbers, unlike ToPoint, which splits a single word at its comma.
Vector2 ReadPair(LineReader& line) {
    float x = line.Number();
    return {x, line.Number()};
}

// Never returns 0, as Cloud and Tiles divide by these counts. The upper limit keeps a typing error
// from producing a huge number of shapes.
int ReadCount(LineReader& line) { return std::clamp(ToInt(line.Number()), 1, 200); }

Color ReadColor(LineReader& line, const std::vector<NamedColor>& colors) {
    std::string_view word = line.Word();
    float steps = 0;
    // Signs at the end of the word shade the colour, one step each: \"red--\" is two steps down,
    // and \"red+-\" is red itself.
    for (; !word.empty() && (word.back() == '-' || word.back() == '+'); word.remove_suffix(1)) {
        steps += word.back() == '-' ? -1.f : 1.f;
    }
    // Names are tried before colour codes, and the first match wins. Defining a name a second time
    // therefore leaves the earlier colour in force.
    for (const NamedColor& color : colors) {
        if (color.Name == word) return ShadeColor(color.Value, steps);
    }
    auto code = ParseColor(word);
    if (!code) line.Fail("there is no colour \"{0}\"", word);
    return ShadeColor(*code, steps);
}

// Angles are in degrees, clockwise from the top: 0 is up and 90 is right.
std::vector<Vector2> Arc(Vector2 center, Vector2 radius, float from, float to) {
    std::vector<Vector2> points;
    // One piece for every 6 degrees, but at least 8. A full circle has 60 pieces and 61 points,
    // the last one on top of the first.
    int count = std::clamp(ToInt(std::abs(to - from) / 6), 8, 64);
    for (int i = 0; i <= count; ++i) {
        float angle = Lerp(from, to, static_cast<float>(i) / count) * DegToRad;
        points.push_back(center + Vector2{std::sin(angle), std::cos(angle)} * radius);
    }
    return points;
}

std::vector<Vector2> Cloud(Vector2 center, Vector2 radius, int bumps) {
    std::vector<Vector2> points;
    constexpr int steps = 10; // per bump
    for (int i = 0; i < bumps; ++i) {
        // The size of a bump depends on its index and on the cloud's place and radius, so the same
        // text gives the same cloud each time. With the bulge below, the outline stays within 1.13
        // times the radius.
        float size = 0.82f + 0.16f * std::abs(std::sin(i * 12.9898f + center.x * 0.37f + radius.x));
        for (int step = 0; step < steps; ++step) {
            float share = static_cast<float>(step) / steps;
            float angle = 2 * Pi * (i + share) / bumps + center.y * 0.01f;
            float out = size + 0.15f * std::sin(Pi * share);
            points.push_back(center + Vector2{std::cos(angle), std::sin(angle)} * out * radius);
        }
    }
    return points;
}

// Rows of tiles or stones between four corners; every other row is shifted by half a tile.
struct Tiles {
    std::array<Vector2, 4> Corners; // lower left, lower right, upper right, upper left
    int Rows, Columns;
    float Hang; // overlap over the row below, as a share of a row's height

    void AddTo(std::vector<Drawing::Shape>& shapes, Color color) const {
        // Goes from the bottom up, so that a row with overhang covers the top of the row below it.
        for (int row = 0; row < Rows; ++row) {
            float shift = row % 2 ? -0.5f : 0;
            // A shifted row needs one tile more, and the clamps cut its first and last in half.
            // With 4 columns, row 1 begins with 0 to 0.125 and ends with 0.875 to 1.
            for (int column = 0; column < Columns + row % 2; ++column) {
                float from = std::max((column + shift) / Columns, 0.f);
                float to = std::min((column + shift + 1) / Columns, 1.f), gap = (to - from) * 0.05f;
                Drawing::Shape tile;
                tile.Points = Outline(row, column, from + gap, to - gap);
                float tone = std::sin(row * 12.99f + column * 78.23f + Corners[0].x) * 0.28f;
                tile.High = ShadeColor(color, tone + 0.15f);
                tile.Low = ShadeColor(color, tone - 0.25f);
                shapes.push_back(std::move(tile));
            }
        }
    }

private:
    // Maps shares across (u) and up (v) to a point between the corners, so tiles follow a slanted
    // or tapering area.
    Vector2 At(float u, float v) const {
        return Lerp(Lerp(Corners[0], Corners[1], u), Lerp(Corners[3], Corners[2], u), v);
    }
    std::vector<Vector2> Outline(int row, int column, float left, float right) const {
        // With a Hang of 0.3, row 0 ends at 0.94 rows and row 1 starts at 0.76, so they overlap.
        // The limit of -0.04 keeps the lowest row from hanging far out of the area.
        float low = std::max((row - Hang + 0.06f) / Rows, -0.04f), high = (row + 0.94f) / Rows;
        float cut = (right - left) * 0.28f, up = (high - low) * 0.35f;
        if (Hang > 0) {
            return {At(left, low + up),
                    At(left + cut * 0.4f, low + up * 0.3f),
                    At(left + cut, low),
                    At(right - cut, low),
                    At(right - cut * 0.4f, low + up * 0.3f),
                    At(right, low + up),
                    At(right, high),
                    At(left, high)};
        }
        // Stones are rounded on all sides and slightly irregular.
        float off = std::sin(row * 7.1f + column * 3.3f) * 0.03f / Rows, top = high - up * 0.7f;
        low += up * 0.1f;
        return {At(left, low + up),
                At(left + cut * 0.5f, low + off),
                At(right - cut * 0.5f, low),
                At(right, low + up),
                At(right, top),
                At(right - cut * 0.5f, high),
                At(left + cut * 0.5f, high + off),
                At(left, top)};
    }
};

Tiles ReadTiles(LineReader& line) {
    Tiles tiles;
    for (Vector2& corner : tiles.Corners) corner = ToPoint(line, line.Word());
    tiles.Rows = ReadCount(line);
    tiles.Columns = ReadCount(line);
    // Without this last number the tiles do not overlap, and Outline gives them the shape of
    // stones.
    tiles.Hang = line.AtEnd() ? 0 : line.Number();
    return tiles;
}

// Adds the shapes of another drawing, in their own colours.
void AddPart(std::vector<Drawing::Shape>& shapes, const Drawing& part, LineReader& line) {
    Vector2 middle = ReadPair(line);
    float turn = line.AtEnd() ? 0 : line.Number() * DegToRad, size = line.AtEnd() ? 1 : line.Number();
    // The turned and scaled axes of the part. A turn of 90 degrees sends its x axis down and its y
    // axis to the right, which is clockwise.
    Vector2 x = Vector2{std::cos(turn), -std::sin(turn)} * size, y = Vector2{std::sin(turn), std::cos(turn)} * size;
    // Each shape is copied, since the other drawing must stay as it is. Points turn around the
    // middle of its picture, while widths and rims just scale.
    for (Drawing::Shape shape : part.Shapes) {
        if (shape.IsLetters) continue; // initials belong to the drawing's own address
        for (Vector2& point : shape.Points) {
            Vector2 way = point - part.Size / 2;
            point = middle + x * way.x + y * way.y;
        }
        shape.Width *= size;
        shape.Rim *= size;
        shapes.push_back(std::move(shape));
    }
}

// Sets Width for lines and rings and leaves it alone for areas; PaintShapes tells strokes from
// filled shapes by this. Values at the end of a line are optional where AtEnd is asked first.
void ReadOutline(Drawing::Shape& shape, std::string_view kind, LineReader& line) {
    if (kind == "polygon") {
        shape.Points = ReadPoints(line, 3);
    } else if (kind == "curve") {
        shape.Points = RoundOutline(ReadPoints(line, 3), 8);
    } else if (kind == "ellipse") {
        Vector2 center = ReadPair(line);
        float across = line.Number();
        shape.Points = Arc(center, {across, line.AtEnd() ? across : line.Number()}, 0, 360);
        // The full circle ends where it began, and a filled outline closes by itself, so the
        // double point is removed. A ring is drawn as a line and keeps it.
        shape.Points.pop_back();
    } else if (kind == "cloud") {
        Vector2 center = ReadPair(line), radius = ReadPair(line);
        shape.Points = Cloud(center, radius, line.AtEnd() ? 8 : ReadCount(line));
    } else if (kind == "box") {
        Vector2 corner = ReadPair(line), size = ReadPair(line);
        shape.Points = RoundedBox({corner.x, corner.y, size.x, size.y}, line.AtEnd() ? 0 : line.Number());
    } else if (kind == "line") {
        shape.Width = line.Number();
        shape.Points = ReadPoints(line, 2);
    } else if (kind == "ring") {
        shape.Width = line.Number();
        Vector2 center = ReadPair(line);
        float radius = line.Number(), from = line.AtEnd() ? 0 : line.Number();
        shape.Points = Arc(center, {radius, radius}, from, line.AtEnd() ? from + 360 : line.Number());
    } else if (kind == "letters") {
        shape.IsLetters = true;
        shape.Points = {ReadPair(line)};
        shape.Width = line.Number();
    } else {
        line.Fail("\"{0}\" is not known here", kind);
    }
}

} // namespace

Drawing Drawing::Parse(std::string_view text, std::string_view file, uint32_t seed, const Source& others) {
    Drawing drawing;
    std::vector<NamedColor> colors;
    float rim = 2.4f;
    LineReader line(text, file);
    while (line.Next()) {
        std::string_view word = line.Word();
        if (word == "size") {
            drawing.Size = ReadPair(line);
            // Written as a negation so that a size that is not a number fails as well. PaintShapes
            // divides by it.
            if (!(drawing.Size.x > 0 && drawing.Size.y > 0 && drawing.Size.x <= 4096 && drawing.Size.y <= 4096)) {
                line.Fail("a picture is 1 to 4096 units wide and high");
            }
        } else if (word == "border") {
            Vector4& border = drawing.Border;
            for (float* side : {&border.x, &border.y, &border.z, &border.w}) *side = line.Number();
        } else if (word == "rim") {
            rim = line.Number();
        } else if (word == "color") {
            std::string name(line.Word());
            Color color = ReadColor(line, colors);
            colors.push_back({name, color});
        } else if (word == "vary") {
            std::string name(line.Word());
            std::vector<Color> choices;
            do choices.push_back(ReadColor(line, colors));
            while (!line.AtEnd());
            // The same seed picks the same colours every time. Seed 7 with three choices takes
            // index 1.
            colors.push_back({name, choices[seed % choices.size()]});
            // Moves the seed on, so that the next such line makes its own choice; the unsigned
            // product may wrap. After 7 comes 1025555898, which takes index 0 of three.
            seed = seed * 1664525u + 1013904223u;
        } else if (word == "part") {
            std::string_view name = line.Word();
            const Drawing* part = others ? others(name) : nullptr;
            // Covers both an unknown name and a call without a source of drawings. The next line
            // relies on Fail not returning.
            if (!part) line.Fail("there is no drawing \"{0}\"", name);
            AddPart(drawing.Shapes, *part, line);
        } else if (word == "tiles") {
            Color color = ReadColor(line, colors);
            ReadTiles(line).AddTo(drawing.Shapes, color);
        } else {
            Shape shape;
            Color color = ReadColor(line, colors);
            shape.High = Lerp(color, Color::White().WithAlpha(color.a), Shine);
            shape.Low = ShadeColor(color, -0.6f);
            shape.Rim = rim;
            // These words may come in any order, and a later one overrides an earlier one: \"to\"
            // after \"flat\" sets a new lower colour, while \"flat\" after \"to\" discards it.
            for (bool more = true; more;) {
                if (line.Take("flat")) {
                    shape.High = shape.Low = color;
                    shape.Rim = 0;
                } else if (line.Take("plain")) {
                    shape.High = shape.Low = color;
                } else if (line.Take("to")) {
                    shape.Low = ReadColor(line, colors);
                } else if (line.Take("glow")) {
                    shape.Glow = true;
                } else {
                    more = false;
                }
            }
            ReadOutline(shape, word, line);
            drawing.Shapes.push_back(std::move(shape));
        }
        // Catches leftovers of every command, so that a superfluous value is reported instead of
        // being ignored.
        if (!line.AtEnd()) line.Fail("\"{0}\" is too much here", line.Peek());
    }
    if (drawing.Shapes.empty()) throw Error("{0}: there is no shape in it", file);
    return drawing;
}

bool Drawing::Glows() const { return std::ranges::any_of(Shapes, &Shape::Glow); }

Pixels Drawing::Paint(int width, int height) const {
    Pixels pixels(width, height);
    PaintShapes(pixels, [](const Shape&, Color color) { return color; });
    return pixels;
}

// Shapes in front of a glowing one hide it.
Pixels Drawing::PaintGlow(int width, int height) const {
    Pixels pixels = Paint(width, height), lights(width, height);
    // Paints glowing shapes white and all others black, with their own alpha. A shape in front
    // thus blots out the light behind it as far as it is opaque.
    PaintShapes(lights, [](const Shape& shape, Color color) {
        return (shape.Glow ? Color::White() : Color::Black()).WithAlpha(color.a);
    });
    for (size_t i = 0; i < pixels.Data.size(); ++i) {
        // The lowest byte of the light picture says how much light is left, and it scales the
        // alpha: 200 with a light of 128 gives 100. The colour itself is kept.
        uint32_t shown = (pixels.Data[i] >> 24) * (lights.Data[i] & 255) / 255;
        pixels.Data[i] = (pixels.Data[i] & 0xFFFFFF) | shown << 24;
    }
    return pixels;
}

void Drawing::PaintShapes(Pixels& pixels, Color (*colorOf)(const Shape&, Color)) const {
    Painter painter(pixels);
    const Vector2 scale{pixels.Width / Size.x, pixels.Height / Size.y};
    // Strokes use the smaller scale, so they stay evenly thick when the picture is stretched. 100
    // by 100 units on 200 by 100 pixels give a thickness of 1.
    const float thickness = std::min(scale.x, scale.y);
    std::vector<Vector2> points;
    for (const Shape& shape : Shapes) {
        points.clear();
        for (Vector2 point : shape.Points) points.push_back({point.x * scale.x, pixels.Height - point.y * scale.y});
        const Color high = colorOf(shape, shape.High), low = colorOf(shape, shape.Low);
        if (shape.IsLetters) {
            // Uses just the first point, the one ReadOutline stores for letters, and skips the
            // outline and fill below.
            PaintLetters(pixels, Letters, points[0], shape.Width * thickness, high);
            continue;
        }
        // The outline reaches under the shape as well, so that no gap shows between them.
        if (float around = shape.Rim * thickness; around > 0) {
            // An area is filled and its closed edge is drawn over as one shape, whereas a stroke
            // merely gets wider. A width of 4 with a rim of 2.4 becomes 8.8, and the stroke
            // painted on top leaves 2.4 showing on each side.
            if (!shape.Width) painter.Add(points);
            painter.AddLine(points, shape.Width * thickness + 2 * around, !shape.Width);
            painter.Fill(colorOf(shape, ShadeColor(Lerp(shape.High, shape.Low, 0.5f), -3.6f)));
        }
        shape.Width ? painter.AddLine(points, shape.Width * thickness) : painter.Add(points);
        painter.Fill(high, low);
    }
}

} // namespace Engine
