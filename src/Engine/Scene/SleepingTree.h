#pragma once
// Objects that stand in no scene and never wake: what templates are copied from, and scenes read before they live.

#include "Engine/Scene/Object.h"

namespace Engine {

class SleepingTree {
public:
    explicit SleepingTree(std::string_view name) : root(new Object(name)) {}
    ~SleepingTree() { delete root; }
    SleepingTree(const SleepingTree&) = delete;

    Object& Root() const { return *root; }

private:
    Object* root;
};

} // namespace Engine
