#pragma once
// Loads the figure for an address; without a file it builds a placeholder from the words of the address.
// Kinds.txt says which words choose which figure. The rest of the address chooses colours, so that units of a kind look
// related and can be told apart.

#include "Engine/Animation/Skeleton.h"

namespace Engine {

class FigureBook {
public:
    FigureBook(); // reads Kinds.txt

    // Never null: a figure file of that name, else a placeholder, else a plain shape when no file can be read.
    std::shared_ptr<SkeletonData> Make(std::string_view address);

private:
    struct Kind {
        std::string Figure, Skin;
        std::vector<std::string> Words;
    };
    struct Factor {
        float Size = 1;
        std::vector<std::string> Words;
    };
    struct Palette {
        std::string Figure, Skin, Name;
        std::vector<Color> Choices;
    };
    std::shared_ptr<SkeletonData> Dress(const std::string& name);

    std::vector<Kind> kinds;
    std::vector<Factor> factors;
    std::vector<Palette> palettes;
    std::unordered_map<std::string, std::shared_ptr<const SkeletonData>> builds;
};

} // namespace Engine
