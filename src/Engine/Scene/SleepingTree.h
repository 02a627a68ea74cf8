#pragma once
// Object tree outside all scenes, never active: the source that templates are copied from, and a scene before it
// starts.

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

// Reads the objects of a scene file into such a tree. All errors are logged in one line.
void ReadSceneFile(Object& holder, const std::string& file);

} // namespace Engine
