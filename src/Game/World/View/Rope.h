#pragma once
// Rope on the ground to the nearest other object with a `Rope` within `Reach`.
//
//     rope  Rope Reach=4.5  GroundShape Shape=Box Color=#B98F5A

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
    static inline std::vector<const Rope*> all; // active ones
};

} // namespace Game
