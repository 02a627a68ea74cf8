#pragma once
// Parsed `sow` and `row` rules of a land plan (LandPlan.h). Internal header of this module.

#include "Engine/Render/LandPlan.h"

namespace Engine {

struct LandRule {
    struct Range {
        float Least = -INFINITY, Most = INFINITY;
        bool Contains(float value) const { return value >= Least && value <= Most; }
    };
    struct Where { // a condition: where things are allowed
        std::string Stroke;
        Range Distance;
        bool IsOff() const { return Distance.Most == INFINITY; }
    };
    std::vector<Name> Pictures;
    std::vector<Vector2> Measures; // size of each picture, in metres
    LandThing Like;
    Vector2 Sizes{1, 1};
    std::vector<Where> Wheres;
    int Seed = 0;
    float Every = 1;
    // only for `sow`
    float Share = 1, Patchy = 0;
    // only for `row`
    std::string Along;
    std::optional<float> Side;
};

struct LandRules {
    std::vector<LandRule> Rows, Sown;
};

// Adds things by the rules, around those that were `put`.
void GrowThings(LandPlan& plan, const LandRules& rules);

} // namespace Engine
