#pragma once
// A skeletal figure in the scene: a unit, a chest, a house. `Address` chooses the figure.
//
//     auto& view = unit.Add<SkeletonView>();
//     view.Address = "Goblin_02";                                // empty: the object's name
//     view.Animation().Set(0, "Attack", false)->MixDuration = 0.2f;
//     view.Scale.x = -1;                                         // looks to the left
//     for (const PosedPart& part : view.Parts()) …               // for the renderer

#include "Engine/Animation/Blow.h"
#include "Engine/Animation/SkeletonPose.h"
#include "Engine/Scene/Object.h"

namespace Engine {

class SkeletonView : public Component {
public:
    std::string Address, Skin;
    std::string StartAnimation =
        "Idle"; // plays from its start whenever the object is enabled, unless another one was set
    bool StartLoops = true;
    bool Unscaled = false; // ignores pauses and slow motion
    Color Tint;
    Color Flash{1, 1, 1, 0}; // colour over the whole figure; its alpha is the strength
    Vector2 Scale{1, 1};
    Color OutlineColor;     // around the figure, to highlight it
    float OutlineWidth = 0; // in metres
    bool HasShadow = true;

    // Creates the figure on the first call, also before Awake.
    SkeletonAnimation& Animation();
    const SkeletonData& Data();
    // Replaces the figure: all tracks end, and Animation().Rebuilt fires. An empty `skin` is the figure's default.
    void SetData(std::shared_ptr<const SkeletonData> data, std::string_view skin = {});

    // Plays the hit reaction, and replaces one that is still playing.
    void Strike(const Blow& blow);
    Vector3 Shift() const { return blow.ShiftAt(blowAge); } // offset of the hit reaction, in metres

    // The parts to draw, from back to front, in metres around the object's place. Computed on demand.
    std::span<const PosedPart> Parts();
    std::optional<Vector2> PlaceOf(std::string_view bone); // in metres, relative to the object
    float Uprightness();                                   // 1 at rest, small when the figure lies
    float Extent(); // radius around the object that the figure and its shadow never leave, in metres
    Event<> Posed;  // fired after a new pose was computed

    // All enabled figures, for the renderer.
    static std::span<SkeletonView* const> Shown();

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    REFLECT(SkeletonView, Address, Skin, StartAnimation, StartLoops, Unscaled, Tint, Flash, Scale, OutlineColor,
            OutlineWidth, HasShadow)

private:
    void Pose();

    SkeletonAnimation animation;
    SkeletonPose pose;
    bool posed = false;
    Blow blow;
    float blowAge = Blow::Length;
    std::shared_ptr<TrackEntry> start; // the last StartAnimation
};

} // namespace Engine
