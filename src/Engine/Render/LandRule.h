#pragma once
// What the lines `sow` and `row` of a land's plan say (LandPlan.h). Only this module includes it.

#include "Engine/Render/LandPlan.h"

namespace Engine {

struct LandRule {
    struct Range {
        float Least = -INFINITY, Most = INFINITY;
        bool Contains(float value) const { return value >= Least && value <= Most; }
    };
    struct Where { // its things are allowed
        std::string Stroke;
        Range Distance;
        bool IsOff() const { return Distance.Most == INFINITY; }
    };
    std::vector<Name> Pictures;
    std::vector<Vector2> Measures; // of each picture, in metres
    LandThing Like;
    Vector2 Sizes{1, 1};
    std::vector<Where> Wheres;
    int Seed = 0;
    float Every = 1;
    // of sow
    float Share = 1, Patchy = 0;
    // of row
    std::string Along;
    std::optional<float> Side;
};

struct LandRules {
    std::vector<LandRule> Rows, Sown;
};

// Adds what the rules want, around what was put there by hand. `album`: of what only this land has.
void GrowThings(LandPlan& plan, const LandRules& rules, std::string_view album);

} // namespace Engine
