#pragma once
// The world in words, for people who look for a mistake.

#include "Engine/Entities/World.h"

namespace Engine {

// The name, the number and every component with its values, a line each.
std::string DescribeEntity(const World& world, Entity entity);
// A value by its field list: "{Value: 5, Target: #12}".
std::string DescribeValue(const TypeInfo& type, const void* value);

} // namespace Engine
