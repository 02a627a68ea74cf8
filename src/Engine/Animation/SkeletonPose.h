#pragma once
// The picture of a figure at this moment: every bone in its place, and what hangs on it.

#include "Engine/Animation/SkeletonAnimation.h"

namespace Engine {

class SkeletonPose {
public:
    std::string Skin;
    Color Tint;
    Color Flash{1, 1, 1, 0}; // covers the figure; its opacity says how much
    Vector2 Scale{1, 1};     // a negative x looks to the left
    Color OutlineColor;
    float OutlineWidth = 0; // in metres

    // Goes on from what it showed last when an animation asks for a mix.
    void Update(const SkeletonAnimation& animation);
    // What to draw, from back to front.
    std::span<const PosedPart> Parts() const { return shown; }
    // Where a bone stands, in metres from the figure's place; none when there is no such bone.
    std::optional<Vector2> PlaceOf(std::string_view bone) const;
    // How high it stands, as a share of how it was built: little when it lies.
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
    std::span<const FigurePart> parts; // of the skin below
    std::string wornSkin;
    std::vector<float> opacities; // of the parts
    std::vector<char> touched;
    std::vector<TrackMemory> tracks;
    std::vector<PosedPart> shown;
};

} // namespace Engine
