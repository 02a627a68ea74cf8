#pragma once
// A light that the game puts into the world: the lamp of a zone, a campfire. It grows and goes out gently.
//
//     UnlockPoint  SkeletonView  Lamp DarkWhile=Unlit      # follows the figure beside it, whose event `light` lights it

#include "Engine/Base/Name.h"
#include "Engine/Scene/Object.h"

namespace Engine {

class Lamp final : public Component {
public:
    bool IsLit = true;
    std::string DarkWhile; // an animation of the figure beside it, which then decides in place of IsLit
    float Reach = 4.5f, Height = 2, Aside = 0; // metres; Aside: from its post to the right
    Engine::Color Color{1, 0.784f, 0.416f, 1};
    REFLECT(Lamp, IsLit, DarkWhile, Reach, Height, Aside, Color)

    float Glow() const { return glow; } // 0 to 1
    static std::span<Lamp* const> Shown();

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    static constexpr float Seconds = 0.35f; // from dark to bright
    bool ShouldGlow() const;
    float glow = 0;
};

} // namespace Engine
