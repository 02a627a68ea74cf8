#pragma once
// Reads the templates of all screens, with their pictures and figures, in frames that have time left. Without it, the
// first opening of a screen reads them all in one frame.

#include "Engine/Base/Name.h"
#include "Engine/Scene/Template.h"

namespace Engine {

class ReadAhead {
public:
    void Continue(); // once a frame, until everything is read

private:
    void ReadTemplate(const std::string& file);

    std::vector<std::string> files; // of all templates
    size_t next = 0;                // index of the next file to read
    std::vector<Name> pictures;     // of the templates read so far; still to be read
    std::vector<AssetHandle<Template>> templates; // kept: unused assets are released whenever a scene is loaded
};

} // namespace Engine
