#pragma once
// Reads the templates of all screens, with their pictures and figures, during the first seconds after the start: a few in
// each frame. Without it, the first opening of a screen reads them all in one frame.

#include "Engine/Scene/Template.h"

namespace Engine {

class ReadAhead {
public:
    void Continue(); // once a frame

private:
    void ReadTemplate(std::string_view address);

    bool hasBegun = false;
    std::vector<std::function<void()>> steps;     // each reads one file; the last is the next
    std::vector<AssetHandle<Template>> templates; // kept, since unused assets are released whenever a scene is loaded
};

} // namespace Engine
