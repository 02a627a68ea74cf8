#pragma once
// Finds the figure for an address. One that has no file yet is dressed from the builds that are there: the words of the
// address say what it is, the rest of it chooses colours, so that units of a kind look related and everybody can be
// told apart. Which words mean what stands in Kinds.txt.

#include "Engine/Animation/Skeleton.h"

namespace Engine {

class FigureBook {
public:
    explicit FigureBook(std::string folder);

    // Always a figure, and the same one each time.
    std::shared_ptr<const SkeletonData> Find(std::string_view address);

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
    void ReadKinds();
    std::shared_ptr<const SkeletonData> Read(const std::string& name); // none when it is missing or broken
    std::shared_ptr<const SkeletonData> Dress(const std::string& name);

    std::string folder;
    std::vector<Kind> kinds;
    std::vector<Factor> factors;
    std::vector<Palette> palettes;
    std::unordered_map<std::string, std::shared_ptr<const SkeletonData>> files, figures;
};

} // namespace Engine
