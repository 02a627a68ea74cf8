#pragma once
// A light source in the world: the lamp of a zone, a campfire. It fades in and out.
//
//     UnlockPoint  SkeletonView  Lamp DarkWhile=Unlit      # follows the figure beside it, whose event `light` lights it

#include "Engine/Base/Name.h"
#include "Engine/Scene/Object.h"

namespace Engine {

class Lamp final : public Component {
public:
    bool IsLit = true;
    std::string DarkWhile; // name of an animation of the SkeletonView beside it; if set, this decides in place of IsLit
    float Reach = 4.5f, Height = 2, Aside = 0; // metres; Aside: offset of the light from the lamp's post, to the right
    Engine::Color Color{1, 0.784f, 0.416f, 1};
    REFLECT(Lamp, IsLit, DarkWhile, Reach, Height, Aside, Color)

    float Glow() const { return glow; } // 0 to 1
    static std::span<Lamp* const> Shown();

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    static constexpr float Seconds = 0.35f; // duration of the fade
    bool ShouldGlow() const;
    float glow = 0;
};

} // namespace Engine
