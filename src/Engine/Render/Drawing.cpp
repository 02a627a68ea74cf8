#include "Engine/Render/Drawing.h"

#include "Engine/Base/Outline.h"
#include "Engine/Base/LineReader.h"
#include "Engine/Render/Lettering.h"

namespace Engine {

namespace {

constexpr float RimShade = 0.32f, Shine = 0.1f;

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
Color Shade(Color color, float steps) {
    Color to = steps > 0 ? Color::White() : Color{0.05f, 0.05f, 0.12f, 1};
    return Lerp(color, to.WithAlpha(color.a), std::min(std::abs(steps) * 0.22f, 1.f));
}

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
            painter.Fill({color.r * RimShade, color.g * RimShade, color.b * RimShade, color.a});
        }
        shape.Width ? painter.AddLine(points, shape.Width * thickness) : painter.Add(points);
        painter.Fill(shape.High, shape.Low);
    }
    return pixels;
}

} // namespace Engine
