#include "Engine/Animation/SkeletonPose.h"

namespace Engine {

namespace {

// The shorter way round.
float LerpAngle(float from, float to, float t) { return from + std::remainder(to - from, 360.0f) * t; }

Color Shaded(Color color, float steps) { return ShadeColor(color, steps * 0.8f); }

} // namespace

void SkeletonPose::Prepare(const SkeletonAnimation& animation) {
    if (data == animation.Data() && poseNumber == animation.PoseNumber()) return;
    poseNumber = animation.PoseNumber();
    tracks.clear();
    if (data == animation.Data()) return;
    data = animation.Data();
    shapes.clear();
    size_t count = 0;
    if (data) {
        for (const auto& shape : data->Shapes) count += shape.Points.size() + shape.Rim.size() + shape.Edge.size();
        places.resize(data->Bones.size());
        shapes.reserve(data->Shapes.size() * 3);
    }
    points.resize(count);
}

void SkeletonPose::Update(const SkeletonAnimation& animation) {
    Prepare(animation);
    if (!data) return;
    // An entry that is new on its track mixes with what was shown last.
    tracks.resize(static_cast<size_t>(animation.TrackCount()));
    for (size_t i = 0; i < tracks.size(); ++i) {
        TrackMemory& memory = tracks[i];
        std::shared_ptr<TrackEntry> entry = animation.Current(static_cast<int>(i));
        if (memory.Entry == entry) continue;
        memory.Before = memory.Entry ? memory.Entry->Animation : nullptr;
        memory.Mixes = !bones.empty() && bones.size() == data->Bones.size() && shownNumber == poseNumber;
        if (memory.Mixes) memory.From = bones;
        memory.Entry = std::move(entry);
    }
    shownNumber = poseNumber;

    bones.resize(data->Bones.size());
    for (size_t i = 0; i < bones.size(); ++i) bones[i] = data->Bones[i].SetUp;
    opacities.clear();
    for (const auto& shape : data->Shapes) opacities.push_back(shape.Hidden ? 0 : 1);
    for (TrackMemory& memory : tracks) {
        if (!memory.Entry) continue;
        const TrackEntry& entry = *memory.Entry;
        if (entry.Animation) Apply(*entry.Animation, entry.AnimationTime());
        if (memory.Mixes && entry.MixTime < entry.MixDuration) Mix(memory, entry.MixTime / entry.MixDuration);
    }
    PlaceBones();
    DrawShapes();
}

void SkeletonPose::Apply(const SkeletonData::Animation& animation, float time) {
    for (const SkeletonData::Channel& channel : animation.Channels) {
        Vector2 value = channel.At(time);
        if (channel.Kind == SkeletonData::Show) {
            for (size_t i = 0; i < opacities.size(); ++i) {
                if (data->Shapes[i].Name == channel.Shape) opacities[i] = Clamp01(value.x);
            }
            continue;
        }
        size_t index = static_cast<size_t>(channel.Bone);
        const BonePose& built = data->Bones[index].SetUp;
        if (channel.Kind == SkeletonData::Turn) bones[index].Angle = built.Angle + value.x;
        if (channel.Kind == SkeletonData::Move) bones[index].Position = built.Position + value;
        if (channel.Kind == SkeletonData::Size) bones[index].Scale = built.Scale * value;
    }
}

// Only the bones that the old or the new animation moves: those of other tracks go on undisturbed.
void SkeletonPose::Mix(TrackMemory& memory, float weight) {
    touched.assign(bones.size(), 0);
    for (const auto& animation : {memory.Before, memory.Entry->Animation}) {
        if (!animation) continue;
        for (const auto& channel : animation->Channels) {
            if (channel.Bone >= 0) touched[static_cast<size_t>(channel.Bone)] = 1;
        }
    }
    for (size_t i = 0; i < bones.size(); ++i) {
        if (!touched[i]) continue;
        const BonePose& from = memory.From[i];
        bones[i].Position = Lerp(from.Position, bones[i].Position, weight);
        bones[i].Angle = LerpAngle(from.Angle, bones[i].Angle, weight);
        bones[i].Scale = Lerp(from.Scale, bones[i].Scale, weight);
    }
}

void SkeletonPose::PlaceBones() {
    Placement root{{Scale.x * data->Unit, 0}, {0, Scale.y * data->Unit}, {}};
    for (size_t i = 0; i < bones.size(); ++i) {
        const BonePose& bone = bones[i];
        int parent = data->Bones[i].Parent;
        const Placement& within = parent < 0 ? root : places[static_cast<size_t>(parent)];
        float sine = std::sin(bone.Angle * DegToRad), cosine = std::cos(bone.Angle * DegToRad);
        places[i] = {within.Direction(Vector2{cosine, sine} * bone.Scale.x),
                     within.Direction(Vector2{-sine, cosine} * bone.Scale.y), within.Point(bone.Position)};
    }
}

// A shape without a skin gives way to one of the same name that the skin has.
bool SkeletonPose::IsWorn(const SkeletonData::Shape& shape) const {
    const std::string& skin = Skin.empty() ? data->FirstSkin : Skin;
    auto in = [&](const SkeletonData::Shape& one) {
        return std::find(one.Skins.begin(), one.Skins.end(), skin) != one.Skins.end();
    };
    if (!shape.Skins.empty()) return in(shape);
    return std::none_of(data->Shapes.begin(), data->Shapes.end(),
                        [&](const auto& other) { return other.Name == shape.Name && in(other); });
}

void SkeletonPose::DrawShapes() {
    if (wornSkin != Skin || worn.size() != data->Shapes.size()) {
        wornSkin = Skin;
        worn.clear();
        for (const auto& shape : data->Shapes) worn.push_back(IsWorn(shape));
    }
    shapes.clear();
    size_t next = 0;
    auto draw = [&](const SkeletonData::Shape& shape, const std::vector<Vector2>& outline, Color color) {
        const Placement& place = places[static_cast<size_t>(shape.Bone)];
        std::span<Vector2> placed(&points[next], outline.size());
        for (size_t i = 0; i < outline.size(); ++i) placed[i] = place.Point(outline[i]);
        next += outline.size();
        shapes.push_back({placed, shape.Triangles, color, false});
    };
    auto colorOf = [&](const SkeletonData::Shape& shape) {
        return Shaded(data->Colors[static_cast<size_t>(shape.Color)].Value, shape.Shade) * Tint;
    };
    auto dark = [](Color color) { return ShadeColor(color, -3.6f); };
    // What one can see through, a shadow, does not flash; rims do less, so that the outline stays.
    auto flashOf = [&](const SkeletonData::Shape& shape) {
        return data->Colors[static_cast<size_t>(shape.Color)].Value.a > 0.95f ? Flash.a : 0;
    };
    // First the line round the whole of it. What can be seen through has none.
    for (size_t i = 0; i < data->Shapes.size(); ++i) {
        const SkeletonData::Shape& shape = data->Shapes[i];
        if (!worn[i] || opacities[i] < 1 || shape.Edge.empty()) continue;
        if (data->Colors[static_cast<size_t>(shape.Color)].Value.a < 1) continue;
        Color edge = data->EdgeColor ? *data->EdgeColor * Tint : dark(colorOf(shape));
        draw(shape, shape.Edge, Lerp(edge, Flash.WithAlpha(edge.a), flashOf(shape) * 0.35f));
    }
    for (size_t i = 0; i < data->Shapes.size(); ++i) {
        const SkeletonData::Shape& shape = data->Shapes[i];
        if (!worn[i] || opacities[i] <= 0) continue;
        Color color = colorOf(shape);
        color.a *= opacities[i];
        float flash = flashOf(shape);
        if (!shape.Rim.empty()) draw(shape, shape.Rim, Lerp(dark(color), Flash.WithAlpha(color.a), flash * 0.35f));
        draw(shape, shape.Points, Lerp(color, Flash.WithAlpha(color.a), flash));
        shapes.back().Glow = shape.Glow;
    }
}

Rect SkeletonPose::Area() const {
    if (shapes.empty()) return {};
    Vector2 low = shapes[0].Points[0], high = low;
    for (const PosedShape& shape : shapes) {
        for (Vector2 point : shape.Points) {
            low = {std::min(low.x, point.x), std::min(low.y, point.y)};
            high = {std::max(high.x, point.x), std::max(high.y, point.y)};
        }
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

std::optional<Vector2> SkeletonPose::PlaceOf(std::string_view bone) const {
    for (size_t i = 0; data && i < places.size(); ++i) {
        if (data->Bones[i].Name == bone) return places[i].T;
    }
    return {};
}

} // namespace Engine
