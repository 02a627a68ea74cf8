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

// Twice the area of a triangle; below 0 when it runs clockwise.
float Turning(Vector2 a, Vector2 b, Vector2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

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

// One of the same name keeps its place in the order and what hangs on it.
void ReadBone(SkeletonData& data, LineReader& line) {
    SkeletonData::Bone bone;
    bone.Name = line.Word();
    std::string_view parent = line.Word();
    bone.Parent = parent == "-" ? -1 : FindBone(data, parent, line);
    bone.SetUp.Position.x = line.Number();
    bone.SetUp.Position.y = line.Number();
    if (!line.AtEnd()) bone.SetUp.Angle = line.Number();
    auto known = std::ranges::find(data.Bones, bone.Name, &SkeletonData::Bone::Name);
    if (known == data.Bones.end()) return data.Bones.push_back(std::move(bone));
    if (bone.Parent >= known - data.Bones.begin()) line.Fail("\"{0}\" stands below \"{1}\"", parent, bone.Name);
    *known = std::move(bone);
}

SkeletonData::Tone ReadTone(SkeletonData& data, LineReader& line) {
    SkeletonData::Tone tone;
    std::string_view color = line.Word();
    for (; !color.empty() && (color.back() == '-' || color.back() == '+'); color.remove_suffix(1)) {
        tone.Shade += color.back() == '-' ? -1.0f : 1.0f;
    }
    auto known = std::ranges::find(data.Colors, color, &SkeletonData::NamedColor::Name);
    if (known == data.Colors.end()) {
        auto code = ParseColor(color);
        if (!code) line.Fail("there is no colour \"{0}\"", color);
        known = data.Colors.insert(known, {std::string(color), *code});
    }
    tone.Color = static_cast<int>(known - data.Colors.begin());
    return tone;
}

void ReadShape(SkeletonData& data, LineReader& line) {
    SkeletonData::Shape shape;
    shape.Name = line.Word();
    shape.Bone = FindBone(data, line.Word(), line);
    shape.High = shape.Low = ReadTone(data, line);
    if (line.Take("to")) shape.Low = ReadTone(data, line);
    shape.Soft = line.Take("soft");
    shape.Flat = line.Take("flat") || shape.Soft;
    shape.Glow = line.Take("glow");
    shape.Hidden = line.Take("hidden");
    if (line.Take("in")) {
        SplitText(line.Word(), ',', [&](std::string_view skin) { shape.Skins.emplace_back(skin); });
    }
    shape.Points = ReadOutline(line);
    data.Shapes.push_back(std::move(shape));
}

SkeletonData::Animation& BeginAnimation(SkeletonData& data, LineReader& line) {
    SkeletonData::Animation animation;
    animation.Name = line.Word();
    animation.Duration = line.Number();
    if (animation.Duration < 0) line.Fail("an animation cannot end before it begins");
    while (!line.AtEnd()) animation.Words.push_back(Lower(line.Word()));
    auto known = std::ranges::find(data.Animations, animation.Name, &SkeletonData::Animation::Name);
    if (known == data.Animations.end()) return data.Animations.emplace_back(std::move(animation));
    return *known = std::move(animation);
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

SkeletonData ParseSkeleton(std::string_view text, std::string_view nameForErrors, const FigureSource& others) {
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
        } else if (word == "like") {
            std::string_view name = line.Word();
            auto other = others ? others(name) : nullptr;
            if (!other) line.Fail("there is no figure \"{0}\"", name);
            if (!data.Bones.empty()) line.Fail("\"like\" stands above all bones");
            data.Bones = other->Bones;
            data.Animations = other->Animations;
        } else if (word == "bone") {
            ReadBone(data, line);
        } else if (word == "shape") {
            ReadShape(data, line);
        } else if (word == "animation") {
            animation = &BeginAnimation(data, line);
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
    data.MakeParts();
    return data;
}

// Shapes that follow each other are one part when nothing ever moves or hides one of them alone.
void SkeletonData::MakeParts() {
    // A bone that no animation moves is as good as grown to the one it hangs on.
    struct Place {
        int Bone;
        Placement There;
    };
    std::vector<Place> carriers;
    auto moves = [&](int bone) {
        return std::ranges::any_of(Animations, [&](const Animation& animation) {
            return std::ranges::find(animation.Channels, bone, &Channel::Bone) != animation.Channels.end();
        });
    };
    std::vector<Placement> builds; // of all bones, as the figure was built
    for (int i = 0; i < static_cast<int>(Bones.size()); ++i) {
        const Bone& bone = Bones[static_cast<size_t>(i)];
        Placement own = bone.SetUp.Place();
        const Place* parent = bone.Parent < 0 ? nullptr : &carriers[static_cast<size_t>(bone.Parent)];
        builds.push_back(parent ? builds[static_cast<size_t>(bone.Parent)] * own : own);
        if (i == 0 || builds.back().T.y > TopHeight) {
            Top = i;
            TopHeight = builds.back().T.y;
        }
        carriers.push_back(parent && !moves(i) ? Place{parent->Bone, parent->There * own} : Place{i, {}});
    }
    auto isShown = [&](const std::string& shape) { // by an animation, so that it comes and goes
        return std::ranges::any_of(Animations, [&](const Animation& animation) {
            return std::ranges::any_of(animation.Channels, [&](const Channel& channel) {
                return channel.Kind == Show && channel.Shape == shape;
            });
        });
    };
    auto colorOf = [&](Tone tone) {
        return ShadeColor(Colors[static_cast<size_t>(tone.Color)].Value, tone.Shade * 0.8f);
    };
    std::vector<std::string> skins = Skins();
    skins.emplace_back();
    dresses.clear();
    for (const std::string& skin : skins) {
        Dress& dress = dresses.emplace_back();
        dress.Skin = skin;
        std::vector<FigurePart>& parts = dress.Parts;
        auto has = [&](const Shape& shape) { return std::ranges::find(shape.Skins, skin) != shape.Skins.end(); };
        for (const Shape& shape : Shapes) {
            // A shape without a skin gives way to one of the same name that the skin has.
            bool worn = shape.Skins.empty()
                            ? std::ranges::none_of(
                                  Shapes, [&](const Shape& other) { return other.Name == shape.Name && has(other); })
                            : has(shape);
            if (!worn) continue;
            const Place& carrier = carriers[static_cast<size_t>(shape.Bone)];
            bool isShadow = shape.Name == "shadow";
            std::string name = shape.Hidden || isShown(shape.Name) ? shape.Name : "";
            if (parts.empty() || parts.back().Bone != carrier.Bone || parts.back().Glow != shape.Glow ||
                parts.back().IsShadow != isShadow || parts.back().Name != name || parts.back().Hidden != shape.Hidden) {
                FigurePart part;
                part.Bone = carrier.Bone;
                part.Name = name;
                part.Hidden = shape.Hidden;
                part.Glow = shape.Glow;
                part.IsShadow = isShadow;
                part.RimWidth = RimWidth;
                part.EdgeColor = EdgeColor;
                parts.push_back(std::move(part));
            }
            FigurePart::Piece piece{{}, colorOf(shape.High), colorOf(shape.Low), shape.Flat, shape.Soft};
            for (Vector2 point : shape.Points) piece.Points.push_back(carrier.There.Point(point));
            parts.back().Pieces.push_back(std::move(piece));
        }
        for (FigurePart& part : parts) {
            part.Finish();
            if (part.Hidden) continue;
            for (FigurePart::Piece piece : part.Pieces) {
                for (Vector2& point : piece.Points) point = builds[static_cast<size_t>(part.Bone)].Point(point);
                dress.Silhouette.Pieces.push_back(std::move(piece));
            }
        }
        dress.Silhouette.Finish();
    }
    TopHeight *= Unit;
    Vector2 low{INFINITY, INFINITY}, high = -low;
    for (const FigurePart& part : Parts({})) {
        for (EPartLook look : {EPartLook::Line, EPartLook::Body}) {
            for (const FigurePart::Fill& fill : part.Paint(look)) {
                for (Vector2 point : fill.Points) {
                    Vector2 at = builds[static_cast<size_t>(part.Bone)].Point(point) * Unit;
                    low = {std::min(low.x, at.x), std::min(low.y, at.y)};
                    high = {std::max(high.x, at.x), std::max(high.y, at.y)};
                }
            }
        }
    }
    Body = low.x <= high.x ? Rect{low.x, low.y, high.x - low.x, high.y - low.y} : Rect{};
}

const SkeletonData::Dress& SkeletonData::FindDress(std::string_view skin) const {
    static const Dress nothing;
    if (dresses.empty()) return nothing;
    auto found = std::ranges::find(dresses, skin.empty() ? FirstSkin : skin, &Dress::Skin);
    return found == dresses.end() ? dresses.back() : *found;
}

std::span<const FigurePart> SkeletonData::Parts(std::string_view skin) const { return FindDress(skin).Parts; }
const FigurePart& SkeletonData::Silhouette(std::string_view skin) const { return FindDress(skin).Silhouette; }

std::vector<Color> SkeletonData::MainColors(std::string_view skin) const {
    std::vector<std::pair<float, Color>> found;
    for (const FigurePart& part : Parts(skin)) {
        for (const FigurePart::Piece& piece : part.Pieces) {
            // Eyes and patches of light have no rim.
            if (piece.Flat || part.Hidden || !piece.IsSolid()) continue;
            float area = 0;
            for (size_t i = 0; i < piece.Points.size(); ++i)
                area += Turning({}, piece.Points[i], piece.Points[(i + 1) % piece.Points.size()]);
            found.emplace_back(area, piece.High);
        }
    }
    if (found.empty()) return {};
    std::ranges::stable_sort(found, std::greater(), &std::pair<float, Color>::first);
    const Color first = found[0].second;
    std::vector<Color> colors{first, ShadeColor(first, 0.8f), ShadeColor(first, -0.8f)};
    for (auto& [area, color] : found) {
        bool isNew = std::ranges::none_of(colors, [&](Color c) {
            return std::abs(c.r - color.r) + std::abs(c.g - color.g) + std::abs(c.b - color.b) < 0.2f;
        });
        if (isNew && colors.size() < 5) colors.push_back(color);
    }
    return colors;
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

} // namespace Engine
