#include "Engine/Render/Drawing.h"

#include "Engine/Base/LineReader.h"
#include "Engine/Base/Outline.h"
#include "Engine/Render/Lettering.h"

namespace Engine {

namespace {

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

std::vector<Vector2> ReadPoints(LineReader& line, size_t least) {
    std::vector<Vector2> points;
    while (!line.AtEnd()) points.push_back(ToPoint(line, line.Word()));
    if (points.size() < least) line.Fail("this needs {0} points or more", least);
    return points;
}

// By so many steps lighter or darker.
Color Shade(Color color, float steps) { return ShadeColor(color, steps); }

Color ReadColor(LineReader& line, const std::vector<NamedColor>& colors) {
    std::string_view word = line.Word();
    float steps = 0;
    for (; !word.empty() && (word.back() == '-' || word.back() == '+'); word.remove_suffix(1)) {
        steps += word.back() == '-' ? -1.f : 1.f;
    }
    for (const NamedColor& color : colors) {
        if (color.Name == word) return Shade(color.Value, steps);
    }
    auto code = ParseColor(word);
    if (!code) line.Fail("there is no colour \"{0}\"", word);
    return Shade(*code, steps);
}

std::vector<Vector2> Arc(Vector2 center, Vector2 radius, float from, float to) {
    std::vector<Vector2> points;
    int count = std::clamp(static_cast<int>(std::abs(to - from) / 6), 8, 64);
    for (int i = 0; i <= count; ++i) {
        float angle = Lerp(from, to, static_cast<float>(i) / count) * DegToRad;
        points.push_back(center + Vector2{std::sin(angle), std::cos(angle)} * radius);
    }
    return points;
}

} // namespace

Drawing Drawing::Parse(std::string_view text, std::string_view file, uint32_t seed) {
    Drawing drawing;
    std::vector<NamedColor> colors;
    LineReader line(text, file);
    while (line.Next()) {
        if (line.Take("size")) {
            drawing.Size.x = line.Number();
            drawing.Size.y = line.Number();
            if (!(drawing.Size.x > 0 && drawing.Size.y > 0 && drawing.Size.x <= 4096 && drawing.Size.y <= 4096)) {
                line.Fail("a picture is 1 to 4096 units wide and high");
            }
        } else if (line.Take("border")) {
            Vector4& border = drawing.Border;
            for (float* side : {&border.x, &border.y, &border.z, &border.w}) *side = line.Number();
        } else if (line.Take("rim")) {
            drawing.rim = line.Number();
        } else if (line.Take("color")) {
            std::string name(line.Word());
            Color color = ReadColor(line, colors);
            colors.push_back({name, color});
        } else if (line.Take("vary")) {
            std::string name(line.Word());
            std::vector<Color> choices;
            do choices.push_back(ReadColor(line, colors));
            while (!line.AtEnd());
            colors.push_back({name, choices[seed % choices.size()]});
            seed = seed * 1664525u + 1013904223u;
        } else {
            std::string kind(line.Word());
            Shape shape;
            Color color = ReadColor(line, colors);
            shape.Flat = line.Take("flat");
            bool plain = line.Take("plain") || shape.Flat;
            shape.High = plain ? color : Lerp(color, Color::White().WithAlpha(color.a), Shine);
            shape.Low = plain ? color : Shade(color, -0.6f);
            if (line.Take("to")) shape.Low = ReadColor(line, colors);
            if (kind == "polygon") {
                shape.Points = ReadPoints(line, 3);
            } else if (kind == "curve") {
                shape.Points = RoundOutline(ReadPoints(line, 3), 8);
            } else if (kind == "ellipse") {
                Vector2 center{line.Number(), 0};
                center.y = line.Number();
                Vector2 radius{line.Number(), 0};
                radius.y = line.AtEnd() ? radius.x : line.Number();
                shape.Points = Arc(center, radius, 0, 360);
                shape.Points.pop_back();
            } else if (kind == "cloud") {
                // A round shape with bumps: leaves of a tree, a bush, smoke.
                Vector2 center{line.Number(), 0};
                center.y = line.Number();
                Vector2 radius{line.Number(), 0};
                radius.y = line.Number();
                int bumps = line.AtEnd() ? 8 : static_cast<int>(line.Number());
                for (int i = 0; i < bumps; ++i) {
                    float own = 0.92f + 0.16f * std::abs(std::sin(i * 12.9898f + center.x * 0.37f + radius.x));
                    for (int k = 0; k < 10; ++k) {
                        float t = k / 10.f, angle = 2 * Pi * (i + t) / bumps + center.y * 0.01f;
                        float far = own * (1 + 0.16f * std::sin(Pi * t)) - 0.1f;
                        shape.Points.push_back(center + Vector2{std::cos(angle), std::sin(angle)} * far * radius);
                    }
                }
            } else if (kind == "tiles") {
                // Rows of rounded tiles or stones over four corners: lower left, lower right, upper right, upper left.
                std::vector<Vector2> q;
                for (int i = 0; i < 4; ++i) q.push_back(ToPoint(line, line.Word()));
                int rows = static_cast<int>(line.Number()), columns = static_cast<int>(line.Number());
                float hang = line.AtEnd() ? 0 : line.Number(); // how far a tile hangs over the row below
                auto at = [&](float u, float v) { return Lerp(Lerp(q[0], q[1], u), Lerp(q[3], q[2], u), v); };
                for (int row = 0; row < rows; ++row) {
                    for (int column = row % 2 ? -1 : 0; column < columns; ++column) {
                        float from = std::max((column + (row % 2 ? 0.5f : 0)) / columns, 0.f);
                        float to = std::min((column + (row % 2 ? 1.5f : 1)) / columns, 1.f);
                        if (to - from < 0.01f) continue;
                        float low = (row - hang + 0.06f) / rows, high = (row + 0.94f) / rows, in = (to - from) * 0.05f;
                        low = std::max(low, -0.04f);
                        from += in, to -= in;
                        float cut = (to - from) * 0.28f, up = (high - low) * 0.35f;
                        Shape tile;
                        tile.Flat = true;
                        if (hang == 0) { // a stone is round all around
                            float off = std::sin(row * 7.1f + column * 3.3f) * 0.03f, top = high - up * 0.7f;
                            low += up * 0.1f;
                            tile.Points = {at(from, low + up),
                                           at(from + cut * 0.5f, low + off / rows),
                                           at(to - cut * 0.5f, low),
                                           at(to, low + up),
                                           at(to, top),
                                           at(to - cut * 0.5f, high),
                                           at(from + cut * 0.5f, high + off / rows),
                                           at(from, top)};
                        } else
                            tile.Points = {at(from, low + up),
                                           at(from + cut * 0.4f, low + up * 0.3f),
                                           at(from + cut, low),
                                           at(to - cut, low),
                                           at(to - cut * 0.4f, low + up * 0.3f),
                                           at(to, low + up),
                                           at(to, high),
                                           at(from, high)};
                        float tone = std::sin(row * 12.99f + column * 78.23f + q[0].x);
                        tile.High = Shade(color, tone * 0.28f + 0.15f);
                        tile.Low = Shade(color, tone * 0.28f - 0.25f);
                        drawing.shapes.push_back(std::move(tile));
                    }
                }
                continue;
            } else if (kind == "box") {
                Rect box{line.Number(), 0, 0, 0};
                for (float* side : {&box.y, &box.width, &box.height}) *side = line.Number();
                shape.Points = RoundedBox(box, line.AtEnd() ? 0 : line.Number());
            } else if (kind == "line") {
                shape.Width = line.Number();
                shape.Points = ReadPoints(line, 2);
            } else if (kind == "ring") {
                shape.Width = line.Number();
                Vector2 center{line.Number(), 0};
                center.y = line.Number();
                float radius = line.Number(), from = line.AtEnd() ? 0 : line.Number();
                shape.Points = Arc(center, {radius, radius}, from, line.AtEnd() ? from + 360 : line.Number());
            } else if (kind == "letters") {
                shape.IsLetters = true;
                shape.Points.resize(1);
                shape.Points[0].x = line.Number();
                shape.Points[0].y = line.Number();
                shape.Width = line.Number();
            } else {
                line.Fail("\"{0}\" is not known here", kind);
            }
            drawing.shapes.push_back(std::move(shape));
        }
        if (!line.AtEnd()) line.Fail("\"{0}\" is too much here", line.Peek());
    }
    if (drawing.shapes.empty()) throw Error("{0}: there is no shape in it", file);
    return drawing;
}

Pixels Drawing::Paint(int width, int height) const {
    Pixels pixels(width, height);
    Painter painter(pixels);
    Vector2 scale{width / Size.x, height / Size.y};
    float thickness = std::min(scale.x, scale.y);
    std::vector<Vector2> points;
    for (const Shape& shape : shapes) {
        points.clear();
        for (Vector2 point : shape.Points) points.push_back({point.x * scale.x, height - point.y * scale.y});
        if (shape.IsLetters) {
            PaintLetters(pixels, Letters, points[0], shape.Width * thickness, shape.High);
            continue;
        }
        // The rim lies around the shape, and under it, so that no light comes through between them.
        float around = shape.Flat ? 0 : rim * thickness;
        if (around > 0) {
            if (!shape.Width) painter.Add(points);
            painter.AddLine(points, shape.Width * thickness + 2 * around, !shape.Width);
            Color color = Lerp(shape.High, shape.Low, 0.5f);
            painter.Fill(ShadeColor(color, -3.6f));
        }
        shape.Width ? painter.AddLine(points, shape.Width * thickness) : painter.Add(points);
        painter.Fill(shape.High, shape.Low);
    }
    return pixels;
}

} // namespace Engine
