#pragma once
// The rope between two of a kind that are tied together: it lies on the ground, and comes off when they are led apart.
//
//     rope  Rope Reach=4.5  GroundShape Shape=Box Color=#7A5A3C

#include "Engine/Scene/Object.h"

namespace Game {

class Rope final : public Component {
public:
    float Reach = 4.5f; // metres
    REFLECT(Rope, Reach)

    void OnEnable() override { all.push_back(this); }
    void OnDisable() override { std::erase(all, this); }
    void Update() override;

private:
    static inline std::vector<const Rope*> all; // that are in sight
};

} // namespace Game
