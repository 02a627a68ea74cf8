/*
 * Turns the current entries of an animation's tracks into bone transforms and a list of parts to
 * draw. Each update starts from the rest pose and lets the tracks write over it in order, so a
 * later track wins where two move the same bone. A track whose entry has changed blends from the
 * bones of the previous update. The tracks are read but not advanced, so an update may be skipped
 * while nobody looks.
 */
#include "Engine/Animation/SkeletonPose.h"

namespace Engine {

namespace {

// Takes the shorter way round.
float LerpAngle(float from, float to, float t) { return from + std::remainder(to - from, 360.0f) * t; }

} // namespace

// A new pose number alone just forgets the tracks, which prevents blending. New data also drops
// what refers to the old figure: parts is a span into its data, and shown holds pointers to those
// parts.
void SkeletonPose::Prepare(const SkeletonAnimation& animation) {
    if (data == animation.Data() && poseNumber == animation.PoseNumber()) return;
    poseNumber = animation.PoseNumber();
    tracks.clear();
    if (data == animation.Data()) return;
    data = animation.Data();
    shown.clear();
    places.resize(data ? data->Bones.size() : 0);
    parts = {};
}

void SkeletonPose::Update(const SkeletonAnimation& animation) {
    Prepare(animation);
    if (!data) return;
    // A new entry on a track blends from the last pose.
    tracks.resize(static_cast<size_t>(animation.TrackCount()));
    for (size_t i = 0; i < tracks.size(); ++i) {
        TrackMemory& memory = tracks[i];
        std::shared_ptr<TrackEntry> entry = animation.Current(static_cast<int>(i));
        if (memory.Entry == entry) continue;
        memory.Before = memory.Entry ? memory.Entry->Animation : nullptr;
        // Blending needs a previous pose with as many bones, and no ResetPose since then:
        // shownNumber still has the number of the last update here.
        memory.Mixes = !bones.empty() && bones.size() == data->Bones.size() && shownNumber == poseNumber;
        // Must happen before the bones are reset below, while they still hold the last result,
        // including a blend that was under way.
        if (memory.Mixes) memory.From = bones;
        memory.Entry = std::move(entry);
    }
    shownNumber = poseNumber;

    bones.resize(data->Bones.size());
    // Bones that no track moves any longer return to rest this way.
    for (size_t i = 0; i < bones.size(); ++i) bones[i] = data->Bones[i].SetUp;
    if (parts.empty() || wornSkin != Skin) {
        parts = data->Parts(Skin);
        wornSkin = Skin;
    }
    opacities.clear();
    for (const FigurePart& part : parts) opacities.push_back(part.Hidden ? 0 : 1);
    for (TrackMemory& memory : tracks) {
        if (!memory.Entry) continue;
        const TrackEntry& entry = *memory.Entry;
        if (entry.Animation) Apply(*entry.Animation, entry.AnimationTime());
        // The comparison also keeps a MixDuration of 0 out of the division. At 0.1 of 0.4 seconds
        // the weight is 0.25, a quarter of the new pose.
        if (memory.Mixes && entry.MixTime < entry.MixDuration) Mix(memory, entry.MixTime / entry.MixDuration);
    }
    PlaceBones();
    PlaceParts();
}

void SkeletonPose::Apply(const SkeletonData::Animation& animation, float time) {
    for (const SkeletonData::Channel& channel : animation.Channels) {
        Vector2 value = channel.At(time);
        if (channel.Kind == SkeletonData::Show) {
            for (size_t i = 0; i < opacities.size(); ++i) {
                // Doesn't stop at the first match, because shapes of one name can be spread over
                // several parts.
                if (parts[i].Name == channel.Shape) opacities[i] = Clamp01(value.x);
            }
            continue;
        }
        size_t index = static_cast<size_t>(channel.Bone);
        const BonePose& built = data->Bones[index].SetUp;
        // Assigns relative to the rest pose instead of adding to the current value, so tracks
        // replace each other and don't pile up.
        if (channel.Kind == SkeletonData::Turn) bones[index].Angle = built.Angle + value.x;
        if (channel.Kind == SkeletonData::Move) bones[index].Position = built.Position + value;
        if (channel.Kind == SkeletonData::Size) bones[index].Scale = built.Scale * value;
    }
}

// Only bones that the old or the new animation moves; those of other tracks are not affected.
void SkeletonPose::Mix(TrackMemory& memory, float weight) {
    touched.assign(bones.size(), 0);
    // The old animation counts too: a bone that it alone moved has to glide back instead of
    // jumping.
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
    // Scale and the conversion to metres enter at the root, so all places below it are in metres.
    // Parents must come before their children here as well.
    Placement root{{Scale.x * data->Unit, 0}, {0, Scale.y * data->Unit}, {}};
    for (size_t i = 0; i < bones.size(); ++i) {
        int parent = data->Bones[i].Parent;
        places[i] = (parent < 0 ? root : places[static_cast<size_t>(parent)]) * bones[i].Place();
    }
}

void SkeletonPose::PlaceParts() {
    shown.clear();
    // One number for both axes, the geometric mean: a scale of 4 by 1 counts as 2. The sign of a
    // mirrored figure is dropped.
    const float unit = data->Unit * std::sqrt(std::abs(Scale.x * Scale.y));
    auto add = [&](EPartLook look, Color color, Vector2 aside = {}) {
        for (size_t i = 0; i < parts.size(); ++i) {
            if (opacities[i] <= 0 || !parts[i].Has(look)) continue;
            Placement place = places[static_cast<size_t>(parts[i].Bone)];
            // Added after the transform, so the shift is in metres whatever the bone's turn or
            // scale.
            place.T += aside;
            shown.push_back({&parts[i], look, place, unit, color.WithAlpha(color.a * opacities[i])});
        }
    };
    if (OutlineWidth > 0) {
        constexpr int steps = 8; // copies of the figure around it make the outline
        for (int i = 0; i < steps; ++i) {
            float angle = 2 * Pi * i / steps;
            add(EPartLook::Outline, OutlineColor, Vector2{std::cos(angle), std::sin(angle)} * OutlineWidth);
        }
    }
    // All lines come before the first body, so bodies cover the lines of their neighbours where
    // they overlap.
    add(EPartLook::Line, Tint);
    for (size_t i = 0; i < parts.size(); ++i) {
        if (opacities[i] <= 0) continue;
        const Placement& place = places[static_cast<size_t>(parts[i].Bone)];
        shown.push_back({&parts[i], EPartLook::Body, place, unit, Tint.WithAlpha(Tint.a * opacities[i])});
        if (Flash.a <= 0 || !parts[i].Has(EPartLook::Flash)) continue;
        // Follows its own body directly, so that parts further in front still cover it. Fades with
        // the tint and the part.
        shown.push_back({&parts[i], EPartLook::Flash, place, unit, Flash.WithAlpha(Flash.a * Tint.a * opacities[i])});
    }
}

std::optional<Vector2> SkeletonPose::PlaceOf(std::string_view bone) const {
    for (size_t i = 0; data && i < places.size(); ++i) {
        if (data->Bones[i].Name == bone) return places[i].T;
    }
    return {};
}

float SkeletonPose::Uprightness() const {
    float built = data ? data->TopHeight * Scale.y : 0;
    // A top bone at 0.5 m that rests at 2 m gives 0.25. A missing figure, or one with hardly any
    // or a negative height, counts as upright.
    return built > 0.01f ? std::clamp(places[static_cast<size_t>(data->Top)].T.y / built, 0.1f, 1.5f) : 1;
}

} // namespace Engine
