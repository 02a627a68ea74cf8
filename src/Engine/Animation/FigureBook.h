#pragma once
// Finds the figure for an address. One that has no file yet is dressed from the builds that are there: the words of the
// address say what it is, the rest of it chooses colours, so that units of a kind look related and everybody can be
// told apart. Which words mean what stands in Kinds.txt.

#include "Engine/Animation/Skeleton.h"

namespace Engine {

class FigureBook {
public:
    FigureBook(); // reads Kinds.txt

    // Always a figure: a file of that name, else a dressed one, a plain shape when nothing can be read.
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
