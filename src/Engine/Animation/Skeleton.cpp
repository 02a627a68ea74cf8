/*
 * Turns the text of a figure into SkeletonData and answers questions about the result.
 * ParseSkeleton takes the text line by line and picks a helper by the first word; the helpers then
 * consume the rest of the line from the same reader, so the order of their calls is the order of
 * words in the file. Names of bones become indices at once, which is why a bone has to stand above
 * the lines that mention it. Channels and events go to the animation begun last. When the text is
 * read, MakeParts derives what is drawn; Channel::At and Find serve playback.
 */
#include "Engine/Animation/Skeleton.h"
#include "Engine/Base/IgnoreCase.h"
#include "Engine/Base/LineReader.h"
#include "Engine/Base/Outline.h"

namespace Engine {

namespace {

// "3,4", or "3" for both.
Vector2 ToPair(const LineReader& line, std::string_view word) {
    size_t comma = word.find(',');
    if (comma == std::string_view::npos) return {line.ToNumber(word), line.ToNumber(word)};
    return {line.ToNumber(word.substr(0, comma)), line.ToNumber(word.substr(comma + 1))};
}

std::vector<Vector2> ReadOutline(LineReader& line) {
    std::string_view kind = line.Word();
    std::vector<Vector2> points;
    if (kind == "ellipse") {
        Vector2 center{line.Number(), 0};
        center.y = line.Number();
        // Both are radii, measured from the center. A single one makes a circle.
        float width = line.Number(), height = line.AtEnd() ? width : line.Number();
        // Larger ellipses get more corners, within limits: radii of 10 and 10 give 8 + 10 = 18,
        // radii of 40 and 40 would give 48 and stop at 24.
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
        // Counted as written, before a curve is rounded.
        if (points.size() > 1000) line.Fail("an outline may have 1000 points");
        if (kind == "curve") points = RoundOutline(points, 5);
    } else {
        line.Fail("\"{0}\" is no outline", kind);
    }
    // Gives all outlines the same winding, whichever way round the points were written.
    if (AreaOf(points) < 0) std::reverse(points.begin(), points.end());
    return points;
}

// Searches only the bones read so far and fails when there is no match. A parent found this way
// therefore has a lower index than a bone appended after it.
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
    // The replaced bone keeps its index, so its new parent must have a lower one. With hip 0,
    // chest 1 and hand 2, chest may move to hip, but not to hand or to itself; otherwise parents
    // would no longer come before their children.
    if (bone.Parent >= known - data.Bones.begin()) line.Fail("\"{0}\" stands below \"{1}\"", parent, bone.Name);
    *known = std::move(bone);
}

SkeletonData::Tone ReadTone(SkeletonData& data, LineReader& line) {
    SkeletonData::Tone tone;
    std::string_view color = line.Word();
    // Each sign at the end counts one step: "metal--" is the colour metal with a shade of -2, and
    // a + cancels a -.
    for (; !color.empty() && (color.back() == '-' || color.back() == '+'); color.remove_suffix(1)) {
        tone.Shade += color.back() == '-' ? -1.0f : 1.0f;
    }
    // Names come before codes. A code used directly is added to the list under its own text, so
    // the next shape with the same code finds that entry instead of adding another.
    auto known = std::ranges::find(data.Colors, color, &SkeletonData::NamedColor::Name);
    if (known == data.Colors.end()) {
        auto code = ParseColor(color);
        if (!code) line.Fail("there is no colour \"{0}\"", color);
        known = data.Colors.insert(known, {std::string(color), *code});
    }
    // An index and not a pointer, because the list can still grow and move.
    tone.Color = static_cast<int>(known - data.Colors.begin());
    return tone;
}

void ReadShape(SkeletonData& data, LineReader& line) {
    SkeletonData::Shape shape;
    shape.Name = line.Word();
    shape.Bone = FindBone(data, line.Word(), line);
    // Without "to" both ends have the same tone, which leaves no visible gradient.
    shape.High = shape.Low = ReadTone(data, line);
    if (line.Take("to")) shape.Low = ReadTone(data, line);
    shape.Soft = line.Take("soft");
    // Take stands first so that the word "flat" is consumed even after "soft". Were Soft tested
    // first, "flat" would stay in the line and be read as the kind of outline.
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
    // An animation of the same name, an inherited one for instance, is replaced as a whole, with
    // its channels, events and synonyms; nothing is merged.
    auto known = std::ranges::find(data.Animations, animation.Name, &SkeletonData::Animation::Name);
    if (known == data.Animations.end()) return data.Animations.emplace_back(std::move(animation));
    return *known = std::move(animation);
}

void ReadChannel(SkeletonData& data, SkeletonData::Animation& animation, std::string_view target, LineReader& line) {
    SkeletonData::Channel channel;
    std::string_view kind = line.Word();
    if (kind == "show") {
        channel.Kind = SkeletonData::Show;
        // Kept by name and not looked up here, so one channel can stand for several shapes of that
        // name in different skins.
        channel.Shape = target;
    } else {
        // A real "show" was handled above, so Show serves here as the mark of an unknown word.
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
        // Times must strictly increase: At searches them by halving and divides by the distance
        // between neighbours, which would be zero for two equal times.
        if (!channel.Times.empty() && time <= channel.Times.back()) line.Fail("keys stand in order of time");
        channel.Times.push_back(time);
        // A single number fills both components: "0.2:70" is stored as (70, 70).
        channel.Values.push_back(ToPair(line, key.substr(colon + 1)));
    }
    // At returns the first or last value outside the keys, so it needs at least one.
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
            // Without a source of figures, "like" fails in the same way as for an unknown name.
            auto other = others ? others(name) : nullptr;
            if (!other) line.Fail("there is no figure \"{0}\"", name);
            if (!data.Bones.empty()) line.Fail("\"like\" stands above all bones");
            // Only bones and animations are taken over; shapes, colours, unit and rim are not. The
            // inherited channels refer to bones by index. These stay right because the bones
            // arrive in the same order and ReadBone never moves one.
            data.Bones = other->Bones;
            data.Animations = other->Animations;
        } else if (word == "bone") {
            ReadBone(data, line);
        } else if (word == "shape") {
            ReadShape(data, line);
        } else if (word == "animation") {
            animation = &BeginAnimation(data, line);
        } else if (!animation) {
            // Before the first animation an unknown word is an error. After it, the word is taken
            // as the bone or shape that a channel moves.
            line.Fail("\"{0}\" is not known here", word);
        } else if (word == "event") {
            float time = line.Number();
            // Finds the place behind events of the same or an earlier time. The list stays sorted,
            // whatever the order of lines, and events at the same moment keep the order in which
            // they were written.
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

Vector2 SkeletonData::Channel::At(float time) const {
    // The first key later than `time`. Before the first key and from the last one on, the value is
    // held; a single key gives a constant.
    auto next = std::upper_bound(Times.begin(), Times.end(), time);
    if (next == Times.begin()) return Values.front();
    if (next == Times.end()) return Values.back();
    size_t i = static_cast<size_t>(next - Times.begin());
    float t = (time - Times[i - 1]) / (Times[i] - Times[i - 1]);
    // Eased, a step starts and ends slowly. Between 0:0 and 0.2:70 at time 0.05, t is 0.25: linear
    // gives 17.5, eased 0.0625 * 2.5 = 0.156 of the way, about 10.9.
    return Lerp(Values[i - 1], Values[i], Linear ? t : t * t * (3 - 2 * t));
}

// Three passes over all animations, so a weaker match never wins over a stronger one further down:
// first the exact name, then the name without regard to case, then synonyms. Among equals the
// first in the list wins.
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
            // The synonym must lie within the wanted name, not the reverse: "shoot" answers to
            // "Shoot_Bow". Both are in lower case, the synonyms since BeginAnimation.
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
            // Each skin once, in the order in which the shapes first mention it.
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
