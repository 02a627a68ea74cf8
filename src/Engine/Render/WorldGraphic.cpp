/*
 * Keeps the enabled graphics in one list for painting and counts the enabled sorting groups, so
 * that scenes without groups skip the search through the parents.
 */
#include "Engine/Render/WorldGraphic.h"

namespace Engine {

namespace {

std::vector<WorldGraphic*> shown;
const std::vector<Name> layers{"Background", "Ground", "Default", "Effects", "Front"};
int groups = 0;

} // namespace

void WorldGraphic::OnEnable() { shown.push_back(this); }
void WorldGraphic::OnDisable() { std::erase(shown, this); }
// Erasing again does nothing if OnDisable already ran, and leaves no dangling pointer otherwise.
WorldGraphic::~WorldGraphic() { std::erase(shown, this); }
std::span<WorldGraphic* const> WorldGraphic::Shown() { return shown; }

// True when the object faces up or down.
bool WorldGraphic::LiesOnGround() const {
    Vector3 facing = Owner().WorldMatrix().Z;
    // The length cancels the object's scale; 0.7 means within about 45 degrees of the vertical.
    return std::abs(facing.y) > 0.7f * Length(facing);
}

int WorldGraphic::PlaceOfLayer(Name layer) {
    if (layer.Empty()) layer = "Default";
    auto found = std::find(layers.begin(), layers.end(), layer);
    if (found == layers.end()) found = std::find(layers.begin(), layers.end(), "Default");
    return static_cast<int>(found - layers.begin());
}

void SortingGroup::OnEnable() { ++groups; }
void SortingGroup::OnDisable() { --groups; }
SortingGroup* SortingGroup::Above(const Object& object) {
    return groups > 0 ? object.GetInParents<SortingGroup>() : nullptr;
}

} // namespace Engine
