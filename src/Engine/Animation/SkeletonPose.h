#pragma once
// Current pose of a figure: the transform of every bone, and the parts to draw.

#include "Engine/Animation/SkeletonAnimation.h"

namespace Engine {

class SkeletonPose {
public:
    std::string Skin;
    Color Tint;
    Color Flash{1, 1, 1, 0}; // colour over the whole figure; its alpha is the strength
    Vector2 Scale{1, 1};     // a negative x mirrors the figure, which then looks to the left
    Color OutlineColor;
    float OutlineWidth = 0; // in metres

    // When an animation wants blending, it starts from the last pose.
    void Update(const SkeletonAnimation& animation);
    // The parts to draw, from back to front.
    std::span<const PosedPart> Parts() const { return shown; }
    // Position of a bone in metres, relative to the figure; none when it doesn't exist.
    std::optional<Vector2> PlaceOf(std::string_view bone) const;
    // Current height as a share of the height at rest; small when the figure lies.
    float Uprightness() const;

private:
    struct TrackMemory {
        std::shared_ptr<TrackEntry> Entry;
        std::shared_ptr<const SkeletonData::Animation> Before;
        std::vector<BonePose> From;
        bool Mixes = false;
    };
    void Prepare(const SkeletonAnimation& animation);
    void Apply(const SkeletonData::Animation& animation, float time);
    void Mix(TrackMemory& memory, float weight);
    void PlaceBones();
    void PlaceParts();

    std::shared_ptr<const SkeletonData> data;
    uint32_t poseNumber = 0, shownNumber = 0;
    std::vector<BonePose> bones;
    std::vector<Placement> places;
    std::span<const FigurePart> parts; // of the current skin
    std::string wornSkin;
    std::vector<float> opacities; // of the parts
    std::vector<char> touched;
    std::vector<TrackMemory> tracks;
    std::vector<PosedPart> shown;
};

} // namespace Engine
