#include "Engine/Animation/Skeleton.h"
#include "Engine/Base/LineReader.h"
#include "Engine/Base/Outline.h"

namespace Engine {

namespace {

std::string Lower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    return lower;
}

// "3,4", or "3" for both.
Vector2 ToPair(const LineReader& line, std::string_view word) {
    size_t comma = word.find(',');
    if (comma == std::string_view::npos) return {line.ToNumber(word), line.ToNumber(word)};
    return {line.ToNumber(word.substr(0, comma)), line.ToNumber(word.substr(comma + 1))};
}

float Turning(Vector2 a, Vector2 b, Vector2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

// Moves every point out by `width`, at sharp corners by no more than twice that.
std::vector<Vector2> Widen(const std::vector<Vector2>& points, float width) {
    std::vector<Vector2> wide;
    for (size_t i = 0, count = points.size(); i < count; ++i) {
        Vector2 in = Normalize(points[i] - points[(i + count - 1) % count]),
                out = Normalize(points[(i + 1) % count] - points[i]);
        Vector2 a{in.y, -in.x}, b{out.y, -out.x}, middle = Normalize(a + b);
        wide.push_back(points[i] + middle * (width / std::max(Dot(middle, a), 0.5f)));
    }
    return wide;
}

std::vector<Vector2> ReadOutline(LineReader& line) {
    std::string_view kind = line.Word();
    std::vector<Vector2> points;
    if (kind == "ellipse") {
        Vector2 center{line.Number(), 0};
        center.y = line.Number();
        float width = line.Number(), height = line.AtEnd() ? width : line.Number();
        int count = std::clamp(ToInt(8 + (width + height) / 2), 8, 24);
        for (int i = 0; i < count; ++i) {
            float angle = 2 * Pi * static_cast<float>(i) / static_cast<float>(count);
            points.push_back(center + Vector2{std::cos(angle) * width, std::sin(angle) * height});
        }
    } else if (kind == "box") {
        float x = line.Number(), y = line.Number(), width = line.Number(), height = line.Number();
        points = {{x, y}, {x + width, y}, {x + width, y + height}, {x, y + height}};
    } else if (kind == "polygon" || kind == "curve") {
        while (!line.AtEnd()) points.push_back(ToPair(line, line.Word()));
        if (points.size() < 3) line.Fail("an outline needs three points or more");
        if (points.size() > 1000) line.Fail("an outline may have 1000 points");
        if (kind == "curve") points = RoundOutline(points, 5);
    } else {
        line.Fail("\"{0}\" is no outline", kind);
    }
    float area = 0;
    for (size_t i = 0; i < points.size(); ++i) area += Turning({}, points[i], points[(i + 1) % points.size()]);
    if (area < 0) std::reverse(points.begin(), points.end());
    return points;
}

int FindBone(const SkeletonData& data, std::string_view name, const LineReader& line) {
    for (size_t i = 0; i < data.Bones.size(); ++i) {
        if (data.Bones[i].Name == name) return static_cast<int>(i);
    }
    line.Fail("there is no bone \"{0}\" above", name);
}

void ReadBone(SkeletonData& data, LineReader& line) {
    SkeletonData::Bone bone;
    bone.Name = line.Word();
    std::string_view parent = line.Word();
    bone.Parent = parent == "-" ? -1 : FindBone(data, parent, line);
    bone.SetUp.Position.x = line.Number();
    bone.SetUp.Position.y = line.Number();
    if (!line.AtEnd()) bone.SetUp.Angle = line.Number();
    data.Bones.push_back(std::move(bone));
}

void ReadShape(SkeletonData& data, LineReader& line) {
    SkeletonData::Shape shape;
    shape.Name = line.Word();
    shape.Bone = FindBone(data, line.Word(), line);
    std::string_view color = line.Word();
    for (; !color.empty() && (color.back() == '-' || color.back() == '+'); color.remove_suffix(1)) {
        shape.Shade += color.back() == '-' ? -1.0f : 1.0f;
    }
    auto known = std::find_if(data.Colors.begin(), data.Colors.end(), [&](auto& named) { return named.Name == color; });
    if (known == data.Colors.end()) {
        auto code = ParseColor(color);
        if (!code) line.Fail("there is no colour \"{0}\"", color);
        known = data.Colors.insert(known, {std::string(color), *code});
    }
    shape.Color = static_cast<int>(known - data.Colors.begin());
    shape.Flat = line.Take("flat");
    shape.Glow = line.Take("glow");
    shape.Hidden = line.Take("hidden");
    if (line.Take("in")) {
        SplitText(line.Word(), ',', [&](std::string_view skin) { shape.Skins.emplace_back(skin); });
    }
    shape.Points = ReadOutline(line);
    shape.Triangles = Triangulate(shape.Points);
    if (!shape.Flat) {
        shape.Rim = Widen(shape.Points, data.RimWidth * 0.8f);
        shape.Edge = Widen(shape.Points, data.RimWidth * 1.7f);
    }
    data.Shapes.push_back(std::move(shape));
}

void ReadChannel(SkeletonData& data, SkeletonData::Animation& animation, std::string_view target, LineReader& line) {
    SkeletonData::Channel channel;
    std::string_view kind = line.Word();
    if (kind == "show") {
        channel.Kind = SkeletonData::Show;
        channel.Shape = target;
    } else {
        channel.Kind = kind == "turn"   ? SkeletonData::Turn
                       : kind == "move" ? SkeletonData::Move
                       : kind == "size" ? SkeletonData::Size
                                        : SkeletonData::Show;
        if (channel.Kind == SkeletonData::Show) line.Fail("\"{0}\" is no channel", kind);
        channel.Bone = FindBone(data, target, line);
    }
    channel.Linear = line.Take("linear");
    while (!line.AtEnd()) {
        std::string_view key = line.Word();
        size_t colon = key.find(':');
        if (colon == std::string_view::npos) line.Fail("a key is written time:value");
        float time = line.ToNumber(key.substr(0, colon));
        if (!channel.Times.empty() && time <= channel.Times.back()) line.Fail("keys stand in order of time");
        channel.Times.push_back(time);
        channel.Values.push_back(ToPair(line, key.substr(colon + 1)));
    }
    if (channel.Times.empty()) line.Fail("a channel needs a key");
    animation.Channels.push_back(std::move(channel));
}

} // namespace

SkeletonData ParseSkeleton(std::string_view text, std::string_view nameForErrors) {
    SkeletonData data;
    data.Name = nameForErrors;
    SkeletonData::Animation* animation = nullptr;
    LineReader line(text, nameForErrors);
    while (line.Next()) {
        std::string_view word = line.Word();
        if (word == "unit") {
            data.Unit = line.Number();
        } else if (word == "rim") {
            data.RimWidth = line.Number();
        } else if (word == "edge") {
            data.EdgeColor = ParseColor(line.Word());
            if (!data.EdgeColor) line.Fail("the colour of the edge cannot be read");
        } else if (word == "skin") {
            data.FirstSkin = line.Word();
        } else if (word == "color") {
            std::string name(line.Word());
            auto color = ParseColor(line.Word());
            if (!color) line.Fail("the colour of \"{0}\" cannot be read", name);
            data.Colors.push_back({name, *color});
        } else if (word == "bone") {
            ReadBone(data, line);
        } else if (word == "shape") {
            ReadShape(data, line);
        } else if (word == "animation") {
            animation = &data.Animations.emplace_back();
            animation->Name = line.Word();
            animation->Duration = line.Number();
            if (animation->Duration < 0) line.Fail("an animation cannot end before it begins");
            while (!line.AtEnd()) animation->Words.push_back(Lower(line.Word()));
        } else if (!animation) {
            line.Fail("\"{0}\" is not known here", word);
        } else if (word == "event") {
            float time = line.Number();
            auto place = std::upper_bound(animation->Events.begin(), animation->Events.end(), time,
                                          [](float at, const SkeletonData::Event& event) { return at < event.Time; });
            animation->Events.insert(place, {time, std::string(line.Word())});
        } else {
            ReadChannel(data, *animation, word, line);
        }
    }
    if (data.Bones.empty()) throw Error("{0}: a figure needs a bone", nameForErrors);
    return data;
}

Vector2 SkeletonData::Channel::At(float time) const {
    auto next = std::upper_bound(Times.begin(), Times.end(), time);
    if (next == Times.begin()) return Values.front();
    if (next == Times.end()) return Values.back();
    size_t i = static_cast<size_t>(next - Times.begin());
    float t = (time - Times[i - 1]) / (Times[i] - Times[i - 1]);
    return Lerp(Values[i - 1], Values[i], Linear ? t : t * t * (3 - 2 * t));
}

const SkeletonData::Animation* SkeletonData::Find(std::string_view animation) const {
    for (const Animation& one : Animations) {
        if (one.Name == animation) return &one;
    }
    std::string lower = Lower(animation);
    for (const Animation& one : Animations) {
        if (Lower(one.Name) == lower) return &one;
    }
    for (const Animation& one : Animations) {
        for (const std::string& word : one.Words) {
            if (lower.find(word) != std::string::npos) return &one;
        }
    }
    return nullptr;
}

float SkeletonData::Duration(std::string_view animation) const {
    const Animation* found = Find(animation);
    return found ? found->Duration : 0;
}

std::vector<std::string> SkeletonData::Skins() const {
    std::vector<std::string> skins;
    for (const Shape& shape : Shapes) {
        for (const std::string& skin : shape.Skins) {
            if (std::find(skins.begin(), skins.end(), skin) == skins.end()) skins.push_back(skin);
        }
    }
    return skins;
}

bool SkeletonData::HasSkin(std::string_view skin) const {
    for (const Shape& shape : Shapes) {
        if (std::find(shape.Skins.begin(), shape.Skins.end(), skin) != shape.Skins.end()) return true;
    }
    return false;
}

std::vector<uint16_t> Triangulate(std::span<const Vector2> points) {
    std::vector<uint16_t> triangles, left(points.size());
    for (size_t i = 0; i < left.size(); ++i) left[i] = static_cast<uint16_t>(i);
    // Cuts off corner after corner that has no other point inside.
    while (left.size() >= 3) {
        size_t count = left.size(), ear = count;
        for (size_t i = 0; i < count && ear == count; ++i) {
            uint16_t a = left[(i + count - 1) % count], b = left[i], c = left[(i + 1) % count];
            if (Turning(points[a], points[b], points[c]) <= 0) continue;
            bool clear = std::none_of(left.begin(), left.end(), [&](uint16_t p) {
                return p != a && p != b && p != c && Turning(points[a], points[b], points[p]) >= 0 &&
                       Turning(points[b], points[c], points[p]) >= 0 && Turning(points[c], points[a], points[p]) >= 0;
            });
            if (clear) ear = i;
        }
        if (ear == count) ear = 0; // flat or crossing outlines: any cut will do
        triangles.insert(triangles.end(), {left[(ear + count - 1) % count], left[ear], left[(ear + 1) % count]});
        left.erase(left.begin() + static_cast<ptrdiff_t>(ear));
    }
    return triangles;
}

} // namespace Engine
