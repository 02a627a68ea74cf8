#pragma once
// The picture of a figure at this moment: every bone in its place, every shape with its colour.

#include "Engine/Animation/PosedShape.h"
#include "Engine/Animation/SkeletonAnimation.h"

namespace Engine {

class SkeletonPose {
public:
    std::string Skin;
    Color Tint;
    Color Flash{1, 1, 1, 0}; // covers the figure; its opacity says how much
    Vector2 Scale{1, 1};     // a negative x looks to the left

    // Goes on from what it showed last when an animation asks for a mix.
    void Update(const SkeletonAnimation& animation);
    PosedShapes Shapes() const { return shapes; }
    // The area that the shapes cover.
    Rect Area() const;
    // Where a bone stands, in the space of the shapes; none when there is no such bone.
    std::optional<Vector2> PlaceOf(std::string_view bone) const;

private:
    struct Placement {
        Vector2 X{1, 0}, Y{0, 1}, T;
        Vector2 Point(Vector2 p) const { return X * p.x + Y * p.y + T; }
        Vector2 Direction(Vector2 d) const { return X * d.x + Y * d.y; }
    };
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
    void DrawShapes();
    bool IsWorn(const SkeletonData::Shape& shape) const;

    std::shared_ptr<const SkeletonData> data;
    uint32_t poseNumber = 0, shownNumber = 0;
    std::vector<BonePose> bones;
    std::vector<Placement> places;
    std::vector<float> opacities; // of the shapes
    std::vector<char> touched;
    std::vector<char> worn; // by the skin below, of the shapes
    std::string wornSkin;
    std::vector<TrackMemory> tracks;
    std::vector<Vector2> points;
    std::vector<PosedShape> shapes;
};

} // namespace Engine
