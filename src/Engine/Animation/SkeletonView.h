#pragma once
// A figure in the scene: a unit, a chest, a house. Its object says where it stands, its address what it looks like.
//
//     auto& view = unit.Add<SkeletonView>();
//     view.Address = "Goblin_02";                                // without one, the object's name
//     view.Animation().Set(0, "Attack", false)->MixDuration = 0.2f;
//     view.Scale.x = -1;                                         // looks to the left
//     for (const PosedPart& part : view.Parts()) …               // the renderer

#include "Engine/Animation/Blow.h"
#include "Engine/Animation/SkeletonPose.h"
#include "Engine/Scene/Object.h"

namespace Engine {

class SkeletonView : public Component {
public:
    std::string Address, Skin;
    std::string StartAnimation = "Idle"; // plays when nothing else was asked for
    bool StartLoops = true;
    bool Unscaled = false; // goes on while the game's time is slowed
    Color Tint;
    Color Flash{1, 1, 1, 0}; // covers the figure for a moment; its opacity says how much
    Vector2 Scale{1, 1};
    Color OutlineColor;     // behind the figure, to make it stand out
    float OutlineWidth = 0; // in metres
    bool HasShadow = true;

    // What it does. The figure is there from the first call on, before the object is awake, too.
    SkeletonAnimation& Animation();
    const SkeletonData& Data();
    // Another body: all tracks end, and Animation().Rebuilt tells of it. The skin is the figure's own if none is named.
    void SetData(std::shared_ptr<const SkeletonData> data, std::string_view skin = {});

    // Shows that it was hit. A second blow takes the place of the first.
    void Strike(const Blow& blow);
    Vector3 Shift() const { return blow.ShiftAt(blowAge); } // from the object's place to where it is drawn

    // The picture of this moment, from back to front, in metres around the object's place. Made when somebody asks.
    std::span<const PosedPart> Parts();
    std::optional<Vector2> PlaceOf(std::string_view bone); // in metres, too
    float Uprightness();                                   // 1 as it was built, little when it lies
    Event<> Posed;                                         // there is a new picture

    // All that can be seen, for the renderer.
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
};

} // namespace Engine
